import { asList, escapeHtml } from '../../texts/html.ts';
import { TURNS_DOWN } from '../reading/find-kind.ts';

export interface Section {
  heading: string;
  /** Questions and hints, in which "{role}" stands for the job's name. */
  lines: string[];
}

export const OPENING =
  'Thank them for their time, say how long the call takes, and ask whether recording is all right.';

/** Sections of an interview. "Skills" is empty, as they differ from job to job. */
export const INTERVIEW: Section[] = [
  {
    heading: 'Welcome',
    lines: [OPENING, 'Describe the {role} position and the team in three sentences.'],
  },
  {
    heading: 'Background',
    lines: [
      'What does your work look like today?',
      'Which result of the last two years are you most proud of, and what was your part in it?',
      'How has your work prepared you for this position?',
    ],
  },
  { heading: 'Skills', lines: [] },
  {
    heading: 'Motivation',
    lines: [
      'Why are you looking for something new?',
      'What must your next position have?',
      'What would make you turn an offer down?',
    ],
  },
  {
    heading: 'Salary and Notice',
    lines: ['Which salary do you expect?', 'When could you start?', 'Which other talks are you in?'],
  },
  {
    heading: 'Next Steps',
    lines: ['What do you want to know from us?', 'Explain what happens next and by when.'],
  },
];

/** People with whom recruiters talk. */
export type Side = 'candidate' | 'client' | 'colleague' | 'referee';

interface Conversation {
  /** Things that are named for it. */
  words: RegExp;
  /** With whom it is held, if not with anybody. */
  sides?: Side[];
  sections: Section[];
}

/** Kinds of conversations. */
export const CONVERSATIONS: Conversation[] = [
  {
    words:
      /\breferees?\b|\breferences\b|\breference (?:call|for|chat|check|interview|talk)|\b(?:ask|call) (?:\w+ )?reference\b/i,
    sections: [
      {
        heading: 'Opening',
        lines: [OPENING, 'How did you work together, and for how long?', 'What were they responsible for?'],
      },
      {
        heading: 'Work',
        lines: [
          'What do they do better than others?',
          'Which result of theirs do you remember best?',
          'Where did they need help?',
          'How did they take criticism?',
        ],
      },
      {
        heading: 'Conclusion',
        lines: [
          'What should a new manager know to get the best out of them?',
          'Why did they leave?',
          'Would you hire them again?',
        ],
      },
    ],
  },
  {
    words: /\bexit\b|\bleav(?:ers?|ing (?:colleague|employee|member|staff))\b/i,
    sections: [
      { heading: 'Opening', lines: [OPENING, 'Say who will read the notes, and what stays between you.'] },
      {
        heading: 'Reasons',
        lines: [
          'When did you first think about leaving, and what had happened?',
          'What does the new job offer that you missed here?',
          'What could have made you stay?',
        ],
      },
      {
        heading: 'Looking Back',
        lines: [
          'What should stay as it is?',
          'How did you work with your manager and your team?',
          'What does your successor have to know on the first day?',
        ],
      },
      {
        heading: 'Goodbye',
        lines: ['Would you come back or recommend us?', 'Explain what happens until the last day.'],
      },
    ],
  },
  {
    words: TURNS_DOWN,
    sides: ['candidate'],
    sections: [
      {
        heading: 'The Decision',
        lines: [
          'Say at once that it won’t be this position, and thank them for their time.',
          'Name one thing that spoke for them, and the reason for the decision as far as you may tell it.',
          'Give them time to answer, and promise nothing that you can’t keep.',
        ],
      },
      {
        heading: 'Their View',
        lines: ['How do you feel about it?', 'What would you have liked to know earlier?'],
      },
      {
        heading: 'What Comes Next',
        lines: [
          'What are you looking for now?',
          'May I call you when another position fits?',
          'Say when they will hear from you, if at all.',
        ],
      },
    ],
  },
  {
    words:
      /\b(?:interview prep\w*|prep(?:aration)? (?:call|talk)|prepare (?:\S+ ){1,2}for (?:her|his|their)|(?:brief|coach|prep|prepar)(?:e|ing)? (?:(?:an?|her|our|the) )?(?:applicants?|candidates?|her|him|somebody|someone|them))\b/i,
    sides: ['candidate'],
    sections: [
      {
        heading: 'The Interview',
        lines: [
          'Say when and where it is, how long it takes, and whom they will meet.',
          'Tell what the client needs most, and what convinced them so far.',
          'What do you know about the company already?',
        ],
      },
      {
        heading: 'Practice',
        lines: [
          'How would you tell in two minutes who you are?',
          'Which of your results fits this position best, and what was your part in it?',
          'Which question would you rather not hear, and how will you answer it?',
          'What do you want to ask them?',
        ],
      },
      {
        heading: 'On the Day',
        lines: ['What could keep you from being on time?', 'Agree on a call right after the interview.'],
      },
    ],
  },
  {
    words: /\b(?:debrief\w*|(?<!\bgiv(?:e|ing)\b.*)feedback|how (?:it|the \w+) went|how was)\b/i,
    sides: ['candidate'],
    sections: [
      {
        heading: 'How It Went',
        lines: [
          'How was it, and how long did it take?',
          'Whom did you meet, and what did they want to know?',
          'Was there a question that you would answer differently now?',
        ],
      },
      {
        heading: 'Their View',
        lines: [
          'What do you like about the position and the team?',
          'What makes you hesitate?',
          'If they made an offer tomorrow, what would you say?',
        ],
      },
      {
        heading: 'Next Steps',
        lines: [
          'Has anything changed in your other talks?',
          'Say what the client told you, and when you will call again.',
        ],
      },
    ],
  },
  {
    words:
      /\b(?:after (?:(?:\w+ )?start|\w+ (?:days?|months?|weeks?))|check(?:ing)?[ -]?in|first (?:day|week|month)|just started|one-on-one|1:1|onboarding|performance review|probation|settl(?:ed|ing) in|started (?:last|this))\b/i,
    sides: ['candidate', 'colleague'],
    sections: [
      {
        heading: 'How It Goes',
        lines: [OPENING, 'What went well since we last spoke?', 'What was harder than you expected?'],
      },
      {
        heading: 'Support',
        lines: [
          'What do you need from your manager or your team?',
          'What is still unclear about your work?',
          'Does the job match what you were promised?',
        ],
      },
      {
        heading: 'Next Steps',
        lines: ['What do you want to reach until we speak again?', 'Agree on a date for the next talk.'],
      },
    ],
  },
  {
    words:
      /\b(?:acquir\w*|business development call|cold call\w*|discovery|new business|pitch\w*|prospects?|sales call|sell(?:ing)?|win (?:an?|back|new|the))\b/i,
    sides: ['client'],
    sections: [
      {
        heading: 'Opening',
        lines: [OPENING, 'What made you take this call?', 'How do you find new people today?'],
      },
      {
        heading: 'Needs',
        lines: [
          'Which positions are the hardest to fill, and why?',
          'What does it cost you while they stay open?',
          'What did you like and dislike about agencies you worked with?',
        ],
      },
      {
        heading: 'Agreement',
        lines: [
          'Show one search like theirs, with its result.',
          'What would you have to see to try us with one position?',
          'Who decides, and when do we speak again?',
        ],
      },
    ],
  },
  {
    words:
      /\b(?:briefing|hiring (?:needs?|plans?)|intake|job (?:briefs?|orders?)|kick-?off|open positions?|(?:that|who) (?:\w+ )?(?:is hiring|needs?|wants?)|needs? (?:\w+ ){0,2}candidate|vacanc(?:y|ies))\b/i,
    sides: ['client'],
    sections: [
      {
        heading: 'The Position',
        lines: [
          OPENING,
          'Why is the position open, and since when?',
          'What has to be true three months after the new person starts?',
          'Who will they work with, and who leads them?',
        ],
      },
      {
        heading: 'The Person',
        lines: [
          'Which skills are a must, and which are nice to have?',
          'Who does this job well today, and what makes them good at it?',
          'What would rule somebody out?',
        ],
      },
      {
        heading: 'The Offer',
        lines: [
          'What is the salary range, and what else do you offer?',
          'Where and when is the work done?',
          'Why should a good candidate choose you?',
        ],
      },
      {
        heading: 'The Process',
        lines: [
          'Who interviews, in how many rounds, and how quickly do you decide?',
          'What has been tried so far?',
          'When do we speak again?',
        ],
      },
    ],
  },
  {
    words:
      /\b(?:after (?:\w+ )?start|candidates?|cvs?|debrief\w*|feedback|interviews|profiles?|reviews?|shortlist)\b/i,
    sides: ['client'],
    sections: [
      {
        heading: 'Candidates',
        lines: [
          OPENING,
          'What do you like about each candidate?',
          'What makes you hesitate, and what would you ask them about it?',
          'With whom do you want to go on?',
        ],
      },
      {
        heading: 'The Search',
        lines: [
          'What has changed in what you are looking for?',
          'What went well in our work since we last spoke, and what should we do differently?',
          'Which positions come next?',
        ],
      },
      { heading: 'Next Steps', lines: ['What do you need from us to decide?', 'When do we speak again?'] },
    ],
  },
  {
    // What their employer offers them to stay. A counter-offer that somebody makes them is an offer like any other.
    words:
      /(?<!\b(?:make|making|our)\b[^,.;:!?]{0,20})\bcounter[ -]?offer(?:s|ed)?\b|\boffered (?:(?:a|her|him|them|more|better|money|pay|raise|rise|salary) )*to stay\b/i,
    sides: ['candidate'],
    sections: [
      {
        heading: 'Where They Stand',
        lines: [OPENING, 'What has your employer offered you to stay?', 'What have you answered so far?'],
      },
      {
        heading: 'Staying or Leaving',
        lines: [
          'Why did you want to leave?',
          'Which of these reasons would the offer change?',
          'What still speaks for the new position?',
        ],
      },
      {
        heading: 'Next Steps',
        lines: ['What do you need from us to decide?', 'By when will you decide?', 'Agree on the next call.'],
      },
    ],
  },
  {
    words: /\b(?:counter[ -]?)?offers?\b|\bg[eo]t(?:s|ting)? the (?:job|position|role)\b|\bnegotiat\w*/i,
    sides: ['candidate'],
    sections: [
      {
        heading: 'The Offer',
        lines: [
          OPENING,
          'Say why the team wants them, then name salary, benefits and start date.',
          'How does that compare with what you hoped for?',
        ],
      },
      {
        heading: 'Open Points',
        lines: [
          'What would you need to say yes today?',
          'Which other offers are you considering?',
          'Who else has a say in your decision?',
        ],
      },
      {
        heading: 'Next Steps',
        lines: ['By when will you decide?', 'Explain how the contract is signed and who calls next.'],
      },
    ],
  },
  { words: /\b(?:interview\w*|(?:pre-?)?screen(?:ing|s)?)\b/i, sections: INTERVIEW },
];

/** Any other conversation. */
export const TALK: Section[] = [
  { heading: 'Opening', lines: [OPENING, 'Say what the conversation is for.'] },
  { heading: 'Open Points', lines: ['What is on your mind?'] },
  { heading: 'Next Steps', lines: ['Agree on who does what, and by when.', 'When do we speak again?'] },
];

/** Questions on skills, by the line of work that a prompt names. */
export const SKILLS: { words: RegExp; lines: string[] }[] = [
  {
    words:
      /\b(?:software|developers?|programmers?|devops|front-?end|back-?end|full-?stack|web|mobile (?:app|developers?)|qa|sre)\b/i,
    lines: [
      'Which languages and tools do you work with every day, and which of them do you know best?',
      'Describe a system that you built: what were its parts, and why did you cut it that way?',
      'Tell me about a bug that was hard to find. How did you find it?',
      'How do you test your code, and how does it reach the users?',
      'What do you look for when you review a colleague’s code?',
    ],
  },
  {
    words: /\b(?:data (?!entry)|machine learning|ml|ai|analysts?|analytics|scientists?|statistic\w*)\b/i,
    lines: [
      'Which data do you work with, and how large is it?',
      'Tell me about an analysis that changed a decision.',
      'How do you make sure that your numbers are right?',
      'How do you explain a result to people who don’t work with data?',
    ],
  },
  {
    words: /\b(?:sales|account (?:executives?|managers?)|business development|bdr|sdr)\b/i,
    lines: [
      'What did you sell last year, to whom, and how close did you come to your target?',
      'Walk me through your last deal, from the first call to the signature.',
      'Tell me about a deal that you lost. What did you change afterwards?',
      'How do you find new customers?',
    ],
  },
  {
    words: /\b(?:marketing|brand|content|seo|communications?|copywriters?)\b/i,
    lines: [
      'Which campaign are you proud of, and what did it bring?',
      'How do you decide where the budget goes?',
      'How do you measure whether a message works?',
      'Tell me about a campaign that failed. What did you learn?',
    ],
  },
  {
    words:
      /\b(?:account(?:ants?|ing)|controllers?|finance|financial|audit(?:ors?|s)?|bookkeep(?:ers?|ing)|tax|payroll)\b/i,
    lines: [
      'Which standards and systems do you work with?',
      'What is your part in the monthly and yearly closing?',
      'Tell me about a mistake in the books that you found. How did you deal with it?',
      'How do you explain figures to people outside finance?',
    ],
  },
  {
    words: /\b(?:design(?:ers?)?|ux|ui|creative|art)\b/i,
    lines: [
      'Show me a piece of work that you like. What was the problem, and which ways did you drop?',
      'How do you learn what people need?',
      'How do you deal with criticism of a design?',
      'How do you work with those who build it?',
    ],
  },
  {
    words: /\b(?:product (?:managers?|owners?)|project managers?|scrum|program(?:me)? managers?)\b/i,
    lines: [
      'How do you decide what is done next, and what is not done at all?',
      'Tell me about a project that went off its plan. What did you do?',
      'How do you get people to agree who want different things?',
      'How do you know that something you delivered is good?',
    ],
  },
  {
    words: /\b(?:hr|human resources|recruiters?|talent|people partners?)\b/i,
    lines: [
      'Which positions did you fill last year, and how did you find the people?',
      'How do you tell a manager that a wish can’t be met?',
      'Tell me about a conflict that you settled.',
      'Which figures do you watch?',
    ],
  },
  {
    words: /\b(?:support|customer (?:success|service|care)|help ?desk|call cent(?:er|re))\b/i,
    lines: [
      'What do customers ask you most often?',
      'Tell me about an angry customer. How did the talk end?',
      'How do you keep an overview when everything is urgent?',
      'What did you change so that fewer people had to ask?',
    ],
  },
  {
    words:
      /\b(?:nurses?|doctors?|physicians?|care(?:givers?|rs?)|care (?:assistants?|workers?)|medical|clinical|healthcare|therapists?|pharmacists?|midwi(?:fe|ves)|paramedics?)\b/i,
    lines: [
      'Which patients do you look after, and how many at a time?',
      'Which certificates and licences do you hold, and until when?',
      'Tell me about a situation in which you had to decide quickly.',
      'How do you hand over at the end of a shift?',
    ],
  },
  {
    words:
      /\b(?:operations?|logistics?|warehouse|supply|procurement|buyers?|production|drivers?|operators?|operatives?|pickers?|packers?)\b/i,
    lines: [
      'What has to run every day so that your area works?',
      'Tell me about a delay or a breakdown. What did you do first?',
      'What have you made quicker or cheaper, and by how much?',
      'How do you see to it that everybody works safely?',
    ],
  },
  {
    words: /\b(?:mechanical|electrical|civil|engineers?|technicians?|construction|architects?)\b/i,
    lines: [
      'Which projects have you worked on, from which phase to which?',
      'Which tools, standards and codes do you work with?',
      'Tell me about a technical problem that you solved. Which ways did you compare?',
      'How do you check your own work?',
    ],
  },
  {
    words: /\b(?:lawyers?|legal|counsel|paralegals?|attorneys?|compliance)\b/i,
    lines: [
      'In which fields of law do you work, and for whom?',
      'Tell me about a contract or a case that was difficult. What was your part?',
      'How do you tell people that something can’t be done the way they want it?',
      'How do you keep up with changes in the law?',
    ],
  },
  {
    words: /\b(?:teachers?|teaching|tutors?|trainers?|lecturers?|education)\b/i,
    lines: [
      'Whom do you teach, and in which subjects?',
      'How do you plan a lesson for people who know different amounts?',
      'Tell me about a learner who had given up. What did you do?',
      'How do you find out what has been understood?',
    ],
  },
];

/** Further questions for those who lead others. */
export const LEADERSHIP = {
  words:
    /\b(?:heads? of|director|chief|vp|vice president|team leads?|leaders?|c[efot]o|executives?|managers?)\b/i,
  lines: [
    'How many people do you lead, and how do you set their goals?',
    'Tell me about somebody in your team who did not do well. What did you do?',
  ],
};

/** Questions on any line of work. */
export const ANY_SKILLS = [
  'Which parts of your work do you do better than others?',
  'Which tools and methods do you use every day?',
  'Tell me about a problem at work that had no easy answer. What did you do?',
  'What do you still want to learn for this position?',
];

/** Sections as the page of a script. */
export function toScript(sections: Section[], role = '', hasHeadings = true): string {
  const nameRole = (line: string) => line.replace('{role} ', role && `${role} `);
  return sections
    .filter(({ lines }) => lines.length > 0)
    .map(({ heading, lines }) => {
      const title = hasHeadings ? `<h3>${escapeHtml(heading)}</h3>` : '';
      return title + asList(lines.map((line) => escapeHtml(nameRole(line))));
    })
    .join('');
}
