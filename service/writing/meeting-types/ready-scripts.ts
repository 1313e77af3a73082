/*
 * Holds ready pages with questions and reminders for the talks of a recruiter, each with a name
 * and the patterns that a prompt is compared with. The texts are cut into sections and rendered
 * once, when the module loads, with `TOPICS` behind the first section. `SCRIPTS` depends on its
 * order, as the first of several fitting entries is meant: special talks stand before general
 * ones, and interviews come last because their patterns fit much else. Patterns that belong
 * together share one `words`, while alternatives are entries of their own with the same name and
 * page.
 */
import { asList, escapeHtml } from '../../texts/html.ts';
import { type ReadyText, type Section, sections, TOPICS } from '../ready-texts.ts';
import { ANY_WORK, BY_WORK } from './skills.ts';

/**
 * Goes into the texts below as one line among others, so it has to stay a single line to remain a
 * single item. It speaks of "them", which fits candidates, clients and referees alike. The scripts
 * for a rejection, for preparing a candidate and for a debrief after an interview begin without
 * it. As the texts are put together on loading, it must be defined above them.
 */
const OPENING =
  'Thank them for their time, say how long the call takes, and ask whether recording is all right.';

/** Sections of an interview, in which "{role}" stands for the job's name. "Skills" is empty, as they differ from job to job. */
export const INTERVIEW = sections(`
  # Welcome
  ${OPENING}
  Describe the {role} position and the team in three sentences.
  # Background
  What does your work look like today?
  Which result of the last two years are you most proud of, and what was your part in it?
  How has your work prepared you for this position?
  # Skills
  # Motivation
  Why are you looking for something new?
  What must your next position have?
  What would make you turn an offer down?
  # Terms
  Which salary do you expect?
  When could you start?
  Which other talks are you in?
  # Next Steps
  What do you want to know from us?
  Explain what happens next and by when.`);

/** Sections as the page of a script. */
export const toScript = (all: Section[], role = ''): string =>
  all
    .filter(({ lines }) => lines.length > 0)
    .map(({ heading, lines }) => {
      // The space belongs to what is replaced, so that no double space is left without a role.
      // "Describe the {role} position" becomes "Describe the chef position" for "chef", and
      // "Describe the position" for an empty role. A placeholder that isn't followed by a space
      // would stay in the page, and only the first in a line is filled in. Escaping comes after
      // the replacement, so that the role is escaped along with its line.
      const named = lines.map((line) => escapeHtml(line.replace('{role} ', role && `${role} `)));
      // `asList` gets lines that are already escaped, and the heading is escaped here by itself.
      // Headings don't get the role, so a placeholder in one would be shown as it stands. Sections
      // without lines were filtered out before, which keeps a heading from standing above an empty
      // list.
      return `<h3>${escapeHtml(heading)}</h3>${asList(named)}`;
    })
    .join('');

/** Script with what a prompt lists behind its first section. */
const arrange = ([first, ...others]: Section[]): string => toScript([first!]) + TOPICS + toScript(others);
/**
 * Takes a text from its "# " headings to the finished page. The text needs at least one section,
 * as `arrange` renders the first one without checking for it. What is listed for a prompt lands
 * between the first and the second section, so the first should be the one that opens the talk. No
 * role is passed on, so a placeholder for it would simply drop out.
 */
const scriptOf = (text: string): string => arrange(sections(text));

/**
 * Finds the section by its exact heading. If "Skills" were renamed in `INTERVIEW`, the questions
 * would go nowhere, and the section would vanish without an error because it has no lines. New
 * objects are made for each script, as `INTERVIEW` is exported and shared by all interviews and
 * must keep its empty section. The role stays empty here, so the welcome asks to "Describe the
 * position and the team in three sentences."
 */
const interviewOn = (skills: string[]): string =>
  arrange(INTERVIEW.map(({ heading, lines }) => ({ heading, lines: heading === 'Skills' ? skills : lines })));

/**
 * Fits "phone screen", "interviewing" and also "questions for a chef", which doesn't name an
 * interview at all. "Interviews" and "interviewer" don't fit, because a word has to end right
 * there. It fits "exit interview", "mock interview" and "interview feedback" too, and so the
 * entries for those have to stand earlier in `SCRIPTS`. It serves twice: next to the names of a
 * line of work, and alone for interviews on any work.
 */
const IS_INTERVIEW =
  /\b(?:(?:phone )?screen(?:ing)?|interview(?:ing)?|questions for (?:an?|the)|registration)\b/i;
/**
 * Allows one word in between, so "intro call", "first phone call" and "initial client meeting"
 * fit, but "first interview" is left to `IS_INTERVIEW`. What it means depends on its company:
 * together with `WITH_CLIENT` it leads to the intake on an open position, and alone to an
 * interview with a candidate. The intake has to come first in the list, or "intro call with a
 * client" would bring up questions for a candidate.
 */
const IS_FIRST =
  /\b(?:first|initial|intro(?:duct(?:ion|ory))?) (?:(?:client|phone|video) )?(?:call|chat|conversation|meeting|talk)\b|\bcandidate call\b/i;
/**
 * Says only who takes part, which is too little to choose a script, so it is always paired with a
 * second pattern. "Feedback from the client" leads to the check-in on a shortlist, whereas
 * "feedback call" without a client falls through to the debrief with a candidate. A manager counts
 * only as a "hiring manager", since a plain "manager" may just as well be the boss of an employee.
 */
const WITH_CLIENT = /\b(?:clients?|customers?|hiring managers?)\b/i;

/** Any conversation, with what it is for in the words of a prompt. */
export const frameFor = (purpose: string): string =>
  `${toScript([{ heading: 'Opening', lines: [OPENING] }])}<p>[${purpose}]</p>${toScript([
    { heading: 'Next Steps', lines: ['Agree on who does what, and by when.'] },
  ])}`;

/** Scripts. Of two that a prompt names, the first is meant. */
export const SCRIPTS: ReadyText[] = [
  {
    name: 'script for a reference check on a candidate',
    words: [/\breference (?:call|chat|check\w*|interview|questions|talk)\b|\breferees?\b/i],
    html: scriptOf(`
      # Opening
      ${OPENING}
      How did you work together, and for how long?
      What were they responsible for?
      # Work
      What do they do better than others?
      Which result of theirs do you remember best?
      Where did they need help?
      How did they take criticism?
      # Conclusion
      What should a new manager know to get the best out of them?
      Why did they leave?
      Would you hire them again?`),
  },
  {
    name: 'script for an exit interview with an employee',
    words: [/\b(?:exit|leaving|offboarding) (?:call|chat|conversation|interview|meeting|talk)\b/i],
    html: scriptOf(`
      # Opening
      ${OPENING}
      Say who will read the notes, and what stays between you.
      # Reasons
      When did you first think about leaving, and what had happened?
      What does the new job offer that you missed here?
      What could have made you stay?
      # Looking Back
      What should stay as it is?
      How did you work with your manager and your team?
      What does your successor have to know on the first day?
      # Goodbye
      Would you come back or recommend us?
      Explain what happens until the last day.`),
  },
  {
    name: 'script for the rejection of a candidate after an interview',
    words: [
      /\breject(?:ing|ions?)?\b|\bbad news\b|\b(?:did not|didn['’]t) get the job\b|\b(?:declin(?:e|ing)|turn(?:ing)? down) (?:an?|the) (?:applicant|candidate)\b/i,
    ],
    html: scriptOf(`
      # The Decision
      Say at once that it won’t be this position, and thank them for their time.
      Name one thing that spoke for them, and the reason for the decision as far as you may tell it.
      Give them time to answer, and promise nothing that you can’t keep.
      # Their View
      How do you feel about it?
      What would you have liked to know earlier?
      # What Comes Next
      What are you looking for now?
      May I call you when another position fits?
      Say when they will hear from you, if at all.`),
  },
  {
    name: 'script for the preparation of a candidate for an interview',
    words: [
      /\b(?:candidate|interview) (?:coaching|prep(?:aration)?)\b|\bpre-interview\b|\bprep(?:aration)? (?:call|chat|talk)\b|\bprep(?:ar\w+)? (?:an?|my|our|the) (?:applicant|candidate)\b|\bmock interview\b/i,
    ],
    html: scriptOf(`
      # The Interview
      Say when and where it is, how long it takes, and whom they will meet.
      Tell what the client needs most, and what convinced them so far.
      What do you know about the company already?
      # Practice
      How would you tell in two minutes who you are?
      Which of your results fits this position best, and what was your part in it?
      Which question would you rather not hear, and how will you answer it?
      What do you want to ask them?
      # On the Day
      What could keep you from being on time?
      Agree on a call right after the interview.`),
  },
  ...[
    [/\bshortlist\b/i],
    [
      WITH_CLIENT,
      /\b(?:(?:account|business|quarterly|service) review|catch[ -]?up|check[ -]?in|de-?brief(?:ing)?|feedback|follow[- ]?up|satisfaction|(?:monthly|update|weekly) (?:call|meeting|sync))\b/i,
    ],
  ].map((words) => ({
    name: 'script for a check-in with a client, with feedback on a shortlist of candidates',
    words,
    html: scriptOf(`
      # Candidates
      ${OPENING}
      What do you like about each candidate?
      What makes you hesitate, and what would you ask them about it?
      With whom do you want to go on?
      # The Search
      What has changed in what you are looking for?
      What went well in our work since we last spoke, and what should we do differently?
      Which positions come next?
      # Next Steps
      What do you need from us to decide?
      When do we speak again?`),
  })),
  {
    name: 'script for a debrief with a candidate after an interview',
    words: [
      /\bde-?brief(?:ing)?\b|\bfeedback (?:call|chat|meeting|talk)\b|\binterview feedback\b|\bpost-interview\b/i,
    ],
    html: scriptOf(`
      # How It Went
      How was it, and how long did it take?
      Whom did you meet, and what did they want to know?
      Was there a question that you would answer differently now?
      # Feedback
      Say what the client told you, and what they liked.
      What do you like about the position and the team?
      What makes you hesitate?
      # Next Steps
      Has anything changed in your other talks?
      If they made an offer tomorrow, what would you say?
      Say when you will call again.`),
  },
  {
    name: 'script for a check-in with a candidate or an employee',
    words: [
      /\b(?:aftercare|catch[ -]?up|check[ -]?in|one-on-one|1:1|stay interview)\b|\b(?:annual|performance|probation) (?:meeting|review|talk)\b|\b(?:day|month|week) review\b/i,
    ],
    html: scriptOf(`
      # How It Goes
      ${OPENING}
      What went well since we last spoke?
      What was harder than you expected?
      # Support
      What do you need from your manager or your team?
      What is still unclear about your work?
      Does the job match what you were promised?
      # Next Steps
      What do you want to reach until we speak again?
      Agree on a date for the next talk.`),
  },
  {
    name: 'script for a sales call with a new client',
    words: [
      /\b(?:business development|cold[ -]call(?:ing)?|discovery|new (?:business|client (?:call|meeting))|outreach|pitch|prospect(?:s|ing)?|sales (?:call|chat|conversation|meeting|talk))\b/i,
    ],
    html: scriptOf(`
      # Opening
      ${OPENING}
      What made you take this call?
      How do you find new people today?
      # Needs
      Which positions are the hardest to fill, and why?
      What does it cost you while they stay open?
      What did you like and dislike about agencies you worked with?
      # Agreement
      Show one search like theirs, with its result.
      What would you have to see to try us with one position?
      Who decides, and when do we speak again?`),
  },
  ...[
    [/\b(?:briefing|hiring needs|intake|job (?:brief|order|spec)|kick[ -]?off)\b/i],
    [WITH_CLIENT, IS_FIRST],
    [WITH_CLIENT, /\b(?:vacanc(?:y|ies)|(?:new|open) (?:position|role)s?)\b/i],
  ].map((words) => ({
    name: 'script for an intake on an open position with a client',
    words,
    html: scriptOf(`
      # The Position
      ${OPENING}
      Why is the position open, and since when?
      What has to be true three months after the new person starts?
      Who will they work with, and who leads them?
      # The Person
      Which skills are a must, and which are nice to have?
      Who does this job well today, and what makes them good at it?
      What would rule somebody out?
      # The Offer
      What is the salary range, and what else do you offer?
      Where and when is the work done?
      Why should a good candidate choose you?
      # The Process
      Who interviews, in how many rounds, and how quickly do you decide?
      What has been tried so far?
      When do we speak again?`),
  })),
  {
    name: 'script for a talk on a counter offer with a candidate',
    words: [/\bcounter[ -]?offers?\b/i],
    html: scriptOf(`
      # Where They Stand
      ${OPENING}
      What have you been offered, and what have you answered so far?
      # Staying or Leaving
      Why did you want to leave?
      Which of these reasons would the offer change?
      What still speaks for the new position?
      # Next Steps
      What do you need from us to decide?
      By when will you decide?
      Agree on the next call.`),
  },
  {
    name: 'script for a job offer to a candidate',
    words: [
      /\b(?:closing call|job offer|offer (?:call|chat|conversation|discussion|meeting|talk)|(?:extend|mak|present)(?:e|ing)? (?:an|our|the) offer|offer(?:ing)? (?:an?|the) candidate|(?:offer|pay|salary) (?:discussion|negotiation)|negotiat(?:e|ing) (?:an?|the) (?:offer|pay|salary))\b/i,
    ],
    html: scriptOf(`
      # The Offer
      ${OPENING}
      Say why the team wants them, then name salary, benefits and start date.
      How does that compare with what you hoped for?
      # Open Points
      What would you need to say yes today?
      Which other offers are you considering?
      Who else has a say in your decision?
      # Next Steps
      By when will you decide?
      Explain how the contract is signed and who calls next.`),
  },
  // Interviews, first those for a line of work.
  ...BY_WORK.map(({ heading, lines }) => ({
    name: `script for an interview (${heading.replace(/,.*/, '')})`,
    words: [IS_INTERVIEW, new RegExp(`\\b(?:${heading.replaceAll(', ', '|')})s?\\b`, 'i')],
    html: interviewOn(lines),
  })),
  ...[IS_INTERVIEW, IS_FIRST].map((words) => ({
    name: 'script for an interview with a candidate',
    words: [words],
    html: interviewOn(ANY_WORK),
  })),
];
