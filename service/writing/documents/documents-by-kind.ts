/** Part of a document: a paragraph, or some under a heading. */
export interface Part {
  heading?: string;
  lines: string[];
}

/** Kind of document, with its parts before and after those that a prompt names. */
export interface Kind {
  words: RegExp;
  before: Part[];
  after: Part[];
}

const says = (...lines: string[]): Part[] => lines.map((line) => ({ lines: [line] }));

const QUESTIONS = 'If you have any questions, just reply to this email.';

/**
 * Letters, without their greetings. A prompt means the first whose words it holds. Square brackets are filled after a
 * meeting.
 */
export const LETTERS: Kind[] = [
  {
    // Whoever is turned down without a conversation can't be thanked for one.
    words:
      /^(?=.*\b(?:reject\w*|turn\w* down|unsuccessful)\b).*(?:\b(?:before|never|not|without)(?: \w+){0,3} (?:interview\w*|met|meeting|spoke\w*)\b|n['’]t (?:interview\w*|meet|met|speak)|\bunsolicited\b)/is,
    before: says(
      'Thank you for your application and for your interest in [Name of the position].',
      'We have decided to go on with other candidates.',
    ),
    after: says('I would like to stay in touch and write to you when a position fits better.'),
  },
  {
    words: /\bthank\w*\b/i,
    before: says('Thank you for taking the time to speak with me on [Date]. [Summary of the conversation]'),
    after: says('This is what happens next: [Next steps]', QUESTIONS),
  },
  {
    words:
      /\b(?:declin(?:e|ing)|did ?n[o'’]t get|didn['’]t get|not (?:been )?(?:chosen|selected|successful)|reject\w*|turn(?:ing)? (?:\w+ ){0,2}down|unsuccessful)\b/i,
    before: says(
      'Thank you for the open conversation on [Date].',
      'We have decided to go on with other candidates. What spoke for you: [Strengths].',
      'The reason is what this position needs more of: [Missing requirements]',
    ),
    after: says('I would like to stay in touch and write to you when a position fits better.'),
  },
  {
    words: /\bremind\w*\b/i,
    before: says('This is a short reminder {purpose}.'),
    after: says(QUESTIONS),
  },
  {
    words: /\b(?:ask(?:s|ing)?|request(?:s|ing)?)\b(?!.*\bfeedback\b)/i,
    before: says('Could you please send me {purpose}?'),
    after: says('Just reply to this email. Thank you!'),
  },
  {
    words:
      /\b(?:candidate|profile|cv|résumé|resume|shortlist|submittal|submission)s?\b.*\bto (?:(?:a|our|the) )?(?:client|company|customer|employer|hiring manager)|\b(?:introduc\w*|present\w*|submit\w*|submission)\b/i,
    before: says(
      'I would like to introduce [Name of the candidate] for your position. [Summary of the candidate]',
      'Why they are looking: [Motivation]',
      'Salary expectation: [Salary expectation]',
      '[Notice period and start date]',
    ),
    after: says('When would you like to meet them?'),
  },
  {
    words: /\boffers?\b/i,
    before: says(
      'We would love to have you on the team. This is what we offer:',
      '• Position: [Name of the position]',
      '• Salary: [Agreed salary]',
      '• Start: [Start date]',
    ),
    after: says('Please let me know by [Date of the decision] whether you accept.'),
  },
  {
    words: /\b(?:invit\w*|confirm\w*|schedul\w*)\b/i,
    before: says(
      'I would like to invite you to the next interview. This is how it goes: [Interview process]',
    ),
    after: says('Do let me know if the time does not suit you.'),
  },
  {
    words: /\b(?:ask\w*|request\w*)\b.*\bfeedback\b|\bfeedback (?:request|reminder)\b/i,
    before: says(
      'You have met [Name of the candidate] on [Date of the interview]. What convinced you, and what makes you hesitate?',
      'Would you like to go on with them?',
    ),
    after: says('I will pass on what you want them to know.'),
  },
  {
    words:
      /(?<!\b(?:marital|residence|visa|work) )\bstatus\b|\b(?:client|progress|project|search)\b.*\b(?:reports?|updates?)\b/i,
    before: says(
      'Here is where we stand with the search for [Name of the position].',
      '[Summary of the progress]',
    ),
    after: says('What I need from you: [Open questions]', 'Next steps: [Next steps]'),
  },
  {
    words: /\b(?:follow(?:ing)?[ -]?up|minutes|notes|recap\w*|summar\w+|sum(?:s|ming)? up)\b/i,
    before: says('Thank you for our conversation on [Date]. [Summary of the conversation]'),
    after: says('What we agreed on: [Next steps]'),
  },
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
      /\b(?:submittals?|submissions?|profiles?|presentations?|cv|résumés?|resumes?|candidate (?:introduction|overview|report|sheet|summary|write-?up))\b/i,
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
      /\bnotes (?:about|for|on)\b|\b(?:notes?|reports?|sheets?)\b.*\binterviews?\b|\binterview (?:notes?|reports?|sheets?)\b/i,
    before: [{ heading: '[Name of the candidate]', lines: ['[Summary of the candidate]'] }],
    after: [{ heading: 'Next Steps', lines: ['[Next steps]'] }],
  },
  {
    words: /\b(?:minutes|notes|recap|summary)\b.*\b(?:boss|colleagues?|team|us)\b/i,
    before: [{ heading: 'Conversation on [Date]', lines: ['[Summary of the conversation]'] }],
    after: [{ heading: 'Next Steps', lines: ['[Next steps]'] }],
  },
];
