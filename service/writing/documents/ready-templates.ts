import { asList } from '../../texts/html.ts';
import { type ReadyText, sections, TOPICS } from '../ready-texts.ts';

const toParagraphs = (lines: string[]) =>
  lines
    .map((line) => (line.startsWith('• ') ? asList([line.slice(2)]) : `<p>${line}</p>`))
    .join('')
    .replaceAll('</ul><ul>', '');

/** Letter to somebody. What a prompt lists stands before its last line. */
export const letterTo = (reader: 'candidate' | 'client' | undefined, lines: string[]): string =>
  [
    `<p>Hi [First name${reader ? ` of the ${reader}` : ''}],</p>`,
    toParagraphs(lines.slice(0, -1)),
    TOPICS,
    toParagraphs(lines.slice(-1)),
    '<p>Kind regards,<br>[My name]</p>',
  ].join('');

/** Document whose first heading is its title. What a prompt lists stands behind its first section. */
const documentOf = (text: string): string => {
  const [first, ...others] = sections(text);
  const parts = others.map(({ heading, lines }) => `<h3>${heading}</h3>${toParagraphs(lines)}`);
  return [`<h2>${first!.heading}</h2>${toParagraphs(first!.lines)}`, TOPICS, ...parts].join('');
};

const QUESTIONS = 'If you have any questions, just reply to this email.';

/** Templates. Square brackets are filled after a meeting. Of two that a prompt names, the first is meant. */
export const TEMPLATES: ReadyText[] = [
  {
    name: 'rejection letter to a candidate after an interview',
    words: [
      /\breject(?:ing|ions?)?\b|\bregret (?:e-?mail|letter|mail|message)\b|\b(?:not (?:been )?(?:chosen|selected|successful)|(?<!feedback\b.*)unsuccessful)\b|\b(?:declin(?:e|ing)|turn(?:ing)? down) (?:an?|the) (?:applicant|candidate)\b/i,
    ],
    html: letterTo('candidate', [
      'Thank you for your time and for your interest in [Name of the position].',
      'We have decided to go on with other candidates.',
      'The reason, and some feedback: you convinced us with [Strengths]. This position needs more of [Missing requirements]',
      'I would like to stay in touch and write to you when a position fits better.',
    ]),
  },
  {
    name: 'feedback letter to a candidate after an interview',
    words: [/\bfeedback (?:e-?mail|letter|mail|message|to|for)\b|\b(?:candidate|interview) feedback\b/i],
    html: letterTo('candidate', [
      'Thank you for your time. What went well: [Strengths]',
      'What can be better: [Weaknesses]',
      QUESTIONS,
    ]),
  },
  {
    name: 'reference letter for a candidate',
    words: [/\b(?:recommendation|reference) letter\b|\bletter of recommendation\b/i],
    html: letterTo(undefined, [
      'I have worked with [Name of the candidate]. [Working relationship]',
      'What they do well: [Strengths]',
      '[Recommendation]',
    ]),
  },
  {
    name: 'letter that asks a referee for a reference on a candidate',
    words: [/\breference request\b|\b(?:ask|chas|request)\w* (?:\w+ ){0,3}reference\b/i],
    html: letterTo(undefined, [
      '[Name of the candidate] has applied for a position and named you as a referee.',
      'When would you have ten minutes for a call?',
    ]).replace('[First name]', '[First name of the referee]'),
  },
  {
    name: 'job offer letter to a candidate',
    words: [/\boffer (?:confirmation|e-?mail|letter|mail|message)\b|\b(?:employment|job) offer\b/i],
    html: letterTo('candidate', [
      'We would love to have you on the team. This is what we offer:',
      '• Position: [Name of the position]',
      '• Salary: [Agreed salary]',
      '• Start: [Start date]',
      'Please let me know by [Date of the decision] whether you accept.',
    ]),
  },
  {
    name: 'interview invitation to a candidate',
    words: [
      /\binterview (?:appointment|confirmation|details|invit\w+)|\b(?:arrang|book|confirm|invit|schedul)\w* (?:\w+ ){0,4}interview\b/i,
    ],
    html: letterTo('candidate', [
      'I would like to invite you to an interview on [Date of the interview]. This is how it goes: [Interview process]',
      'Do let me know if the time does not suit you.',
    ]),
  },
  {
    name: 'introduction of a candidate to a client',
    words: [
      /\b(?:introduc|present|propos|send|submit)\w* (?:(?!to\b)\w+ ){0,2}candidate\b(?! (?:an?|the)\b)|\bcandidate introduction\b|\bsubmission (?:e-?mail|letter|mail|message)\b|\bshortlist\b/i,
    ],
    html: letterTo('client', [
      'I would like to introduce [Name of the candidate] for your position. [Summary of the candidate]',
      'Why they are looking: [Motivation of the candidate]',
      'Salary expectation: [Salary expectation of the candidate]',
      'Notice period: [Notice period of the candidate]',
      'When would you like to meet them?',
    ]),
  },
  {
    name: 'progress report to a client',
    words: [
      /\b(?:(?:monthly|weekly) )?(?:monthly|progress|search|status|weekly) (?:report|update)\b|\bupdate (?:for|to) (?:an?|my|our|the) (?:client|hiring manager)\b|\bclient update\b/i,
    ],
    html: letterTo('client', [
      'Here is where we stand with the search for [Name of the position].',
      '[Summary of the progress]',
      'What I need from you: [Open questions]',
      'Next steps: [Next steps]',
    ]),
  },
  {
    name: 'thank-you letter to a candidate or a client after a conversation or an interview',
    words: [/\bthank[- ]?(?:s|you)\b|\bthank(?:ing)? (?:an?|our|the)\b/i],
    html: letterTo(undefined, [
      'Thank you for taking the time to speak with me on [Date]. [Summary of the conversation]',
      'This is what happens next: [Next steps]',
      QUESTIONS,
    ]),
  },
  {
    name: 'job ad for a position',
    words: [
      /\b(?:job|position|vacancy) (?:ad|advert\w*|announcement|description|post|posting|spec)s?\b|\b(?:ad|advert|post) for an? (?:job|position|role|vacancy)\b/i,
    ],
    html: documentOf(`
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
    name: 'report on a reference check for a candidate',
    words: [/\breference (?:check )?(?:form|notes|report|summary)\b|\breference check\b/i],
    html: documentOf(`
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
    name: 'candidate profile for a client',
    words: [
      /\b(?:profile|submittal|submission)\b|\bcandidate (?:assessment|evaluation|overview|presentation|report|summary|write[- ]?up)\b|\b(?:cv|r[ée]sum[ée]) summary\b|\bsummary of (?:a|the) candidate\b/i,
    ],
    html: documentOf(`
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
    name: 'follow-up letter to a candidate or a client after a conversation or an interview',
    words: [
      /\bfollow[- ]?up\b|\b(?:action items|next steps?|recap|summary) (?:e-?mail|letter|mail|message)\b|\b(?:e-?mail|letter|message) (?:to (?:\w+ ){1,3})?with (?:the )?next steps\b/i,
    ],
    html: letterTo(undefined, [
      'Thank you for our conversation on [Date]. [Summary of the conversation]',
      'What we agreed on: [Next steps]',
    ]),
  },
  {
    name: 'summary of a conversation with a candidate or a client',
    words: [
      /\bminutes\b|\b(?:call|conversation|de-?brief|intake|interview|meeting|screening) (?:notes|recap|report|summary|write[- ]?up)\b|\b(?:notes|recap|summary) (?:of|on) (?:an?|my|our|the) (?:call|conversation|interview|meeting)\b/i,
    ],
    html: documentOf(`
      # Conversation on [Date]
      [Summary of the conversation]
      # Next Steps
      [Next steps]`),
  },
];
