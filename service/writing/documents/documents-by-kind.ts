import { TURNS_DOWN } from '../reading/find-kind.ts';
import type { Reader } from '../reading/read-request.ts';

/** Part of a document: a paragraph, or some under a heading. */
export interface Part {
  heading?: string;
  lines: string[];
  /** Words of those who want to do without it. */
  isLeft?: RegExp;
}

/** Kind of document, with its parts before and after those that a prompt names. */
export interface Kind {
  /** Things that are named for it. */
  words: RegExp;
  /** For whom it is, if not for anybody. */
  reader?: Reader;
  before: Part[];
  after: Part[];
}

export const says = (...lines: string[]): Part[] => lines.map((line) => ({ lines: [line] }));

const QUESTIONS = 'If you have any questions, just reply to this email.';

/** Letter that sums up what was said, whatever else it is for. */
export const RECAP: Kind = {
  words: /\b(?:follow(?:ing)?[ -]?up|minutes|notes|recap\w*|summar\w+|sum(?:s|ming)? up)\b/i,
  before: says('Thank you for our conversation on [Date]. [Summary of the conversation]'),
  after: says('What we agreed on: [Next steps]'),
};

/** Letter to a client that tells of a candidate. */
const INTRODUCTION: Kind = {
  words: /\b(?:candidates?|cvs?|introduc\w*|present\w*|profiles?|r[ée]sum[ée]s?|shortlist|submi\w+)\b/i,
  reader: 'client',
  before: says(
    'I would like to introduce [Name of the candidate] for your position. [Summary of the candidate]',
    'Why they are looking: [Motivation]',
    'Salary expectation: [Salary expectation]',
    '[Notice period and start date]',
  ),
  after: says('When would you like to meet them?'),
};

/** Letters, without their greetings. Square brackets are filled after a meeting. */
export const LETTERS: Kind[] = [
  {
    words: TURNS_DOWN,
    before: [
      ...says(
        'Thank you for your time and for your interest in [Name of the position].',
        'We have decided to go on with other candidates.',
      ),
      {
        lines: [
          'What spoke for you: [Strengths]',
          'The reason is what this position needs more of: [Missing requirements]',
        ],
        isLeft: /\b(?:explanations?|feedback|reasons?|why)\b/i,
      },
    ],
    after: says('I would like to stay in touch and write to you when a position fits better.'),
  },
  {
    words: /\bfeedback\b/i,
    reader: 'client',
    before: says(
      'You have met [Name of the candidate] on [Date of the interview]. What convinced you, and what makes you hesitate?',
      'Would you like to go on with them?',
    ),
    after: says('I will pass on what you want them to know.'),
  },
  {
    words: /\bfeedback\b/i,
    reader: 'candidate',
    before: says('Thank you for your time. What went well: [Strengths]', 'What can be better: [Weaknesses]'),
    after: says(QUESTIONS),
  },
  {
    words: /\breference letter\b|\bletter of re\w+|\brecommendation\b/i,
    before: says(
      'I have worked with [Name of the candidate]. [Working relationship]',
      'What they do well: [Strengths]',
    ),
    after: says('[Recommendation]'),
  },
  {
    words: /\b(?:job offer|offers?|got the (?:job|position|role))\b/i,
    before: says(
      'We would love to have you on the team. This is what we offer:',
      '• Position: [Name of the position]',
      '• Salary: [Agreed salary]',
      '• Start: [Start date]',
    ),
    after: says('Please let me know by [Date of the decision] whether you accept.'),
  },
  {
    words:
      /\b(?:invit\w*|appointment)\b|\b(?:confirm\w*|letter|(?:e-?)?mail|message)\b.*\binterview|\binterview\b.*\b(?:confirm\w*|letter|mail|message)\b/i,
    before: says(
      'I would like to invite you to the next interview. This is how it goes: [Interview process]',
    ),
    after: says('Do let me know if the time does not suit you.'),
  },
  INTRODUCTION,
  {
    ...INTRODUCTION,
    reader: undefined,
    words: /\b(?:candidate|cv|profile) (?:intro\w*|presentation|submi\w+)\b|\bintro\w* (?:an?|of|our|the) /i,
  },
  {
    words:
      /(?<!\b(?:marital|residence|visa|work) )\bstatus\b|\b(?:client|progress|project|search|team|weekly)\b.*\b(?:reports?|updates?)\b/i,
    before: says(
      'Here is where we stand with the search for [Name of the position].',
      '[Summary of the progress]',
    ),
    after: says('What I need from you: [Open questions]', 'Next steps: [Next steps]'),
  },
  {
    words: /\bthank\w*\b/i,
    before: says('Thank you for taking the time to speak with me on [Date]. [Summary of the conversation]'),
    after: says('This is what happens next: [Next steps]', QUESTIONS),
  },
  RECAP,
];

/** Other documents. */
export const DOCUMENTS: Kind[] = [
  {
    words: /\b(?:job (?:ads?|advert\w*|posts?|postings?|descriptions?)|vacanc\w+)\b/i,
    before: [
      { heading: '[Name of the position]', lines: ['[About the company]'] },
      { heading: 'What You Will Do', lines: ['[Responsibilities]'] },
      { heading: 'What You Bring', lines: ['[Must-have requirements]'] },
    ],
    after: [
      {
        heading: 'What We Offer',
        lines: ['[Salary range]', '[Place of work]', 'Write to [My name] to learn more.'],
      },
    ],
  },
  {
    words: /\breferences?\b/i,
    before: [
      { heading: 'Reference for [Name of the candidate]', lines: ['[Working relationship]'] },
      { heading: 'Strengths', lines: ['[Strengths]'] },
      { heading: 'Weaknesses', lines: ['[Weaknesses]'] },
    ],
    after: [{ heading: 'Would They Hire Them Again?', lines: ['[Recommendation]'] }],
  },
  {
    words:
      /\b(?:submittals?|submissions?|profiles?|shortlist|bio|cvs?|r[ée]sum[ée]s?|(?:candidate|one)[ -](?:\w+ )?(?:dossier|introduction|overview|pager|presentation|report|sheet|summary|write-?up))\b/i,
    before: [
      { heading: '[Name of the candidate]', lines: ['[Summary of the candidate]'] },
      { heading: 'Experience', lines: ['[Experience]'] },
      { heading: 'Motivation', lines: ['[Motivation]'] },
    ],
    after: [
      {
        heading: 'Salary and Availability',
        lines: ['[Salary expectation]', '[Notice period and start date]'],
      },
    ],
  },
  {
    words:
      /\b(?:assessment|evaluation|score ?card)\b|\binterviews?\b.*\b(?:(?:feedback )?forms?|notes?|reports?|sheets?|summary)\b|\bnotes\b.*\binterviews?\b/i,
    before: [{ heading: '[Name of the candidate]', lines: ['[Summary of the candidate]'] }],
    after: [{ heading: 'Next Steps', lines: ['[Next steps]'] }],
  },
  {
    words:
      /\b(?:forms?|info|minutes|notes?|overview|protocol|recap|(?<!\b(?:client|progress|project|search|status|weekly) )reports?|sheets?|summar\w+)\b/i,
    before: [{ heading: 'Conversation on [Date]', lines: ['[Summary of the conversation]'] }],
    after: [{ heading: 'Next Steps', lines: ['[Next steps]'] }],
  },
];
