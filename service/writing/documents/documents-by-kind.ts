import { REJECTION } from '../reading/find-kind.ts';
import type { Reader } from '../reading/read-request.ts';
import { type Section, sections } from '../sections.ts';

/** Kind of document. What a prompt names besides stands behind its first section. */
interface DocumentKind {
  /** Things that are named for it. */
  words: RegExp;
  sections: Section[];
}

/** Kind of letter, without greetings. What a prompt names besides stands before its last line. */
interface LetterKind {
  /** Things that are named for it. Verbs can mean many of them: who "turned down an offer" gets no rejection. */
  words: RegExp;
  /** For whom it is, if not for anybody. */
  reader?: Reader;
  /** For whom it never is, as it tells of work for others. */
  notFor?: Reader;
  lines: string[];
}

const QUESTIONS = 'If you have any questions, just reply to this email.';

/** Letter that sums up what was said, whatever else it is for. */
export const RECAP: LetterKind = {
  words: /\b(?:follow(?:ing)?[ -]?ups?|minutes|notes|recap\w*|sum(?:s|ming)? up|summar\w+)\b/i,
  lines: [
    'Thank you for our conversation on [Date]. [Summary of the conversation]',
    'What we agreed on: [Next steps]',
  ],
};

/** Tells a client of a candidate. */
const INTRODUCTION = [
  'I would like to introduce [Name of the candidate] for your position. [Summary of the candidate]',
  'Why they are looking: [Motivation]',
  'Salary expectation: [Salary expectation]',
  '[Notice period and start date]',
  'When would you like to meet them?',
];

/** Letters. Square brackets are filled after a meeting. Of two that the same words name, the first is meant. */
export const LETTERS: LetterKind[] = [
  {
    words: REJECTION,
    reader: 'candidate',
    lines: [
      'Thank you for your time and for your interest in [Name of the position].',
      'We have decided to go on with other candidates.',
      'The reason, and some feedback: you convinced us with [Strengths]. This position needs more of [Missing requirements]',
      'I would like to stay in touch and write to you when a position fits better.',
    ],
  },
  {
    words: /\bfeedback\b/i,
    reader: 'candidate',
    lines: [
      'Thank you for your time. What went well: [Strengths]',
      'What can be better: [Weaknesses]',
      QUESTIONS,
    ],
  },
  {
    words: /\breference letter\b|\brecommendation\b/i,
    lines: [
      'I have worked with [Name of the candidate]. [Working relationship]',
      'What they do well: [Strengths]',
      '[Recommendation]',
    ],
  },
  {
    words: /(?<!\bcounter[ -]?)\b(?:job )?offers?\b(?! (?:an?|her|him|the|them)\b)/i,
    reader: 'candidate',
    lines: [
      'We would love to have you on the team. This is what we offer:',
      '• Position: [Name of the position]',
      '• Salary: [Agreed salary]',
      '• Start: [Start date]',
      'Please let me know by [Date of the decision] whether you accept.',
    ],
  },
  {
    words:
      /\b(?:invit\w+(?=.*\binterview\b)|invitations?(?= (?:e-?mail|letter|mail|message)|$)|interview (?:appointment|confirmation|details|invit\w+)|confirm(?:ation of|ing)? (?:(?:an?|her|his|the|their) )?(?:\w+ )?interview)\b/i,
    reader: 'candidate',
    lines: [
      'I would like to invite you to an interview on [Date of the interview]. This is how it goes: [Interview process]',
      'Do let me know if the time does not suit you.',
    ],
  },
  { words: /\b(?:candidates?|cvs?|profiles?|shortlist)\b/i, reader: 'client', lines: INTRODUCTION },
  {
    words:
      /\b(?:progress|(?<!visa )status (?:report|update)s?|(?:client|project|search|weekly) (?:reports?|status|updates?))\b/i,
    notFor: 'candidate',
    lines: [
      'Here is where we stand with the search for [Name of the position].',
      '[Summary of the progress]',
      'What I need from you: [Open questions]',
      'Next steps: [Next steps]',
    ],
  },
  {
    words: /\bthank\w*\b/i,
    lines: [
      'Thank you for taking the time to speak with me on [Date]. [Summary of the conversation]',
      'This is what happens next: [Next steps]',
      QUESTIONS,
    ],
  },
  RECAP,
];

/** Other documents. */
export const DOCUMENTS: DocumentKind[] = [
  {
    words:
      /\b(?:(?:job )?(?:ads?|advert\w*)|job (?:posts?|postings?|descriptions?|specs?)|vacanc\w+|(?:are|now|we['’]re) hiring)\b/i,
    sections: sections(`
      # [Name of the position]
      [About the company]
      # What You Will Do
      [Responsibilities]
      # What You Bring
      [Must-have requirements]
      # What We Offer
      [Salary range]
      [Place of work]
      Write to [My name] to learn more.`),
  },
  {
    words: /\breferences?(?: (?:forms?|notes|reports?|summary))?\b/i,
    sections: sections(`
      # Reference for [Name of the candidate]
      [Working relationship]
      # Strengths
      [Strengths]
      # Weaknesses
      [Weaknesses]
      # Would They Hire Them Again?
      [Recommendation]`),
  },
  {
    words:
      /\b(?:(?:candidate )?(?:profiles?|submittals?|submissions?)|shortlist|bio|cvs?|r[ée]sum[ée]s?|one[ -]pager|pitch(?:es)?|(?:introduction|presentation|summary) of (?:an?|my|our|the|three|two) candidates?|candidate (?:brief|dossier|introduction|overview|presentation|report|sheet|summary|write-?up))\b/i,
    sections: sections(`
      # [Name of the candidate]
      [Summary of the candidate]
      # Experience
      [Experience]
      # Motivation
      [Motivation]
      # Terms
      [Salary expectation]
      [Notice period and start date]`),
  },
  {
    words:
      /\b(?:assessment|evaluation|feedback (?:forms?|sheets?)|score ?card|interview (?:feedback )?(?:forms?|notes?|reports?|sheets?|summary))\b/i,
    sections: sections(`
      # [Name of the candidate]
      [Summary of the candidate]
      # Next Steps
      [Next steps]`),
  },
  {
    words:
      /\b(?:minutes|notes?|protocol|recap|summar(?:y|ies)|write-?ups?|write up (?:my|our|the)|(?:call|meeting|talk|visit) reports?)\b/i,
    sections: sections(`
      # Conversation on [Date]
      [Summary of the conversation]
      # Next Steps
      [Next steps]`),
  },
];

/** Document of which only its topics are known, if those. */
export const ANY_DOCUMENT: DocumentKind = {
  words:
    /\b(?:agendas?|announcements?|checklists?|comparisons?|documents?|fl[iy]ers?|forms?|memos?|minutes|notes|overview|papers?|posts?|presentations?|recap|reports?|sheets?|summary)\b/i,
  sections: [{ heading: '[Title]', lines: [] }],
};
