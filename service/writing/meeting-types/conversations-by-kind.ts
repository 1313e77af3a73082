/*
 * Holds outlines of conversations, each with the pattern that names it in a text and the sides it
 * suits. They are built once, as the module loads. Their order carries meaning, since patterns
 * overlap: "exit interview" and "mock interview" also fit the plain interview entry, and "counter
 * offer" fits the one for offers, so the narrower entries stand first. Where the same words serve
 * two entries, as "intro call" and "debrief" do for candidate and client, it is the sides that
 * tell them apart. Moving an entry up, or widening its pattern, can therefore take texts away from
 * those below it.
 */
import { REJECTION } from '../reading/find-kind.ts';
import { type Section, sections } from '../sections.ts';
import { INTERVIEW, OPENING } from './conversations.ts';

/** People with whom recruiters talk. */
export type Side = 'candidate' | 'client' | 'colleague';

/**
 * An entry without sides sets no limit on who is spoken to, while an empty list names no side at
 * all. Both entries for references rest on that difference: "reference check" fits the first,
 * which has no sides, but "ask for references" fits only the second, whose list is empty. The
 * patterns written out here ignore case and have no "g" flag, so one can be tested on text after
 * text without keeping a position. Gaps in them are counted in words: "after the second client
 * interview" still names a debrief, but with a fourth word in between it only fits the plain
 * interview entry.
 */
interface Conversation {
  /** Things that are named for it. Verbs can mean many of them: who "turns down an offer" gets no rejection. */
  words: RegExp;
  /** With whom it is held, if not with anybody. */
  sides?: Side[];
  /**
   * Place and wording both matter once arrange in arrange-script.ts gets such sections. The first
   * one that remains stays in front and the last at the end, with the topics asked for in between,
   * unless the plan has only topics. Given a deed, usualOf cuts the first section down to the
   * opening and that deed, so its other lines drop out. A topic with the same heading, in whatever
   * case, takes over the section's lines. The opening has to equal OPENING to the letter, or the
   * minutes of the call aren't put into it, and a section headed "Skills" gets its lines from the
   * job instead.
   */
  sections: Section[];
}

/**
 * Two entries of CONVERSATIONS hold this same list, so a change made in place would show in both
 * and last as long as the module does. arrange copies the lines before it adds or removes some.
 * Within a section the order decides what is lost first, as limit takes the last question of the
 * section that has the most. If asks picks the lines with a question mark, there are 2, 4 and 3.
 * For at most 7, "How did they take criticism?" goes first; Work and Conclusion then tie at 3, the
 * sort keeps their order, and "Where did they need help?" follows.
 */
const REFERENCE = sections(`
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
      Would you hire them again?`);

/** Kinds of conversations. Of two that the same words name, the first is meant. */
export const CONVERSATIONS: Conversation[] = [
  {
    words:
      /\breferees?\b|\b(?:to|with) (?:\w+ )?references\b|\breference (?:calls?|chat|check\w*|interviews?|questions|talk)\b/i,
    sections: REFERENCE,
  },
  // Candidates are asked for references.
  { words: /\breferences?\b/i, sides: [], sections: REFERENCE },
  {
    words: /\b(?:exit|leaving|offboarding) (?:call|chat|conversation|interview|meeting|questions|talk)\b/i,
    sections: sections(`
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
    words: REJECTION,
    sides: ['candidate'],
    sections: sections(`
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
    words:
      /\b(?:(?:interview |candidate )?prep(?:aration)?|prepar(?:e|ing) (?:(?:an?|my|our|the) )?(?:applicant|candidate|her|him)|prepar(?:e|ing) (?:an?|my|our|the)(?= $)|mock interviews?)\b/i,
    sides: ['candidate'],
    sections: sections(`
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
  {
    words:
      /\b(?:de-?brief\w*|feedback (?:call|chat|meeting|talk)|feedback\b.*\binterview|interview feedback|after (?:\S+ ){0,3}interviews?)\b/i,
    sides: ['candidate'],
    sections: sections(`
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
    words:
      /\b(?:check(?:ing)?[ -]?ins?|onboarding|one-on-one|1:1|probation(?: review)?|(?:performance|annual) review|stay interviews?|catch[ -]?up|after (?:\S+ ){0,2}(?:day|week|month)s?)\b/i,
    sides: ['candidate', 'colleague'],
    sections: sections(`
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
    words:
      /\b(?:interview(?:ing|s)?|(?:phone |pre-?)?screen(?:ing|s)?|(?:first|initial|intro\w*) (?:(?:client|phone|video) )?(?:call|chat|conversation|meeting|talk)|questions (?:for|to ask))\b/i,
    sides: ['candidate'],
    sections: INTERVIEW,
  },
  {
    words: /\b(?:business development|cold[ -]call\w*|discovery|new business|pitch|prospects?|sales call)\b/i,
    sides: ['client'],
    sections: sections(`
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
  {
    words:
      /\b(?:briefing|(?:first|initial|intro\w*) (?:(?:client|phone|video) )?(?:call|chat|conversation|meeting|talk)|hiring (?:needs?|plans?)|to hire|intake|job (?:briefs?|orders?|spec)|kick[ -]?off|open positions?|vacanc(?:y|ies))\b/i,
    sides: ['client'],
    sections: sections(`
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
  },
  {
    words:
      /\b(?:cvs|de-?brief\w*|feedback (?:call|chat|meeting|talk)|feedback\b.*\binterview|interview feedback|profiles|shortlist|after (?:\S+ ){0,3}interviews?)\b/i,
    sides: ['client'],
    sections: sections(`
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
  },
  {
    // What their employer offers them to stay.
    words: /\bcounter[ -]?offers?\b/i,
    sides: ['candidate'],
    sections: sections(`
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
    words: /\b(?:job )?offers?\b|\bnegotiations?\b/i,
    sides: ['candidate'],
    sections: sections(`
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
];
