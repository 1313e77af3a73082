import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { judgeManner } from './manners.ts';
import { findSpokenNames } from './spoken-names.ts';

/** What is known of the people who may speak in a talk, beside what is said. */
export interface People {
  /** The member who has recorded it, or uploaded the recording. */
  member?: string;
  /** Whom the meeting is linked to, or the only person who was invited. */
  guest?: { name: string; isCandidate: boolean };
  /** Other members who were invited. Any of them may speak in the member's place. */
  invited?: string[];
  /** Others who were invited from outside the team. Any of them may speak in the guest's place. */
  otherGuests?: string[];
  /** All other members of the team. They may have held a talk that somebody else uploads. */
  colleagues?: string[];
  /** Whether the meeting's type says that the talk is about the linked person, as a reference check is. */
  isAboutGuest?: boolean;
  /** Members whose voices are known from their samples. */
  known?: ReadonlyMap<Who, string>;
  /** Members whose samples are like none of the voices. */
  absent?: string[];
}

interface NamedVoices {
  names: Map<Who, string>;
  /** Whether the linked person is surely only spoken of, as in a reference check. */
  isAboutGuest: boolean;
}

/** How much more like a recruiter one of two people talks where it is sure that they are. */
const CLEARLY = 5;

/** How much somebody speaks of themselves as only a candidate would. */
const LIKE_CANDIDATE = 0.6;

/** How much a talk is like one about somebody who isn't there, where it may be one and where it surely is. */
const [MAYBE_OF_ANOTHER, SURELY_OF_ANOTHER] = [-2.6, -0.5];

/** Somebody who says "I" for the person whom they interpret. */
const INTERPRETS =
  /\b(?:interpreter|(?:i['’]ll|to|will) (?:interpret|translate)|(?:interpret|translat)\w* for)\b/i;

/**
 * Names the voices of a talk by evidence: a voice sample, the member's own telephone, names that are said, and how somebody
 * speaks of themselves. To be linked or invited is none. Where the evidence contradicts itself, a voice has no name.
 */
export function nameVoices(lines: readonly HeardLine[], people: People): NamedVoices {
  const { member, guest, invited = [], otherGuests = [], colleagues = [], absent = [] } = people;
  const names = new Map(people.known);
  const voices = [...new Set(lines.flatMap(({ who }) => who ?? []))];
  const expected = [member, guest?.name, ...invited, ...otherGuests].filter((name) => name !== undefined);
  const spoken = findSpokenNames(lines, expected, colleagues);
  const others = [...invited, ...colleagues];
  const isAlone = invited.length + otherGuests.length === 0;
  const says = (who: Who) => spoken.own.get(who) ?? [];
  // A colleague may use the member's telephone.
  const isOwnPhone = voices.includes('member') && !says('member').some((name) => others.includes(name));
  if (isOwnPhone && member && !names.has('member')) names.set('member', member);

  /** Names to which somebody answers. Anybody may answer when a colleague is greeted whose microphone is off. */
  const answers = (who: Who) =>
    (spoken.answered.get(who) ?? []).filter((name) => !others.includes(name) && name !== names.get('member'));
  /** Where more than two may speak, somebody else may answer first. */
  const isCalled = (who: Who, name: string) =>
    answers(who).filter((own) => own === name).length > (isAlone && voices.length === 2 ? 0 : 1);
  const canBe = (who: Who, name: string) =>
    !names.has(who) &&
    ![...names.values(), ...absent].includes(name) &&
    [...says(who), ...answers(who)].every((own) => own === name) &&
    voices.every((other) => other === who || !says(other).includes(name));

  const manners = new Map(
    voices.map((who) => [who, judgeManner(lines.flatMap((line) => (line.who === who ? [line.text] : [])))]),
  );
  const { ofAnother } = judgeManner(lines.map(({ text }) => text)) ?? {};
  const isOfThemselves = ofAnother !== undefined && ofAnother < MAYBE_OF_ANOTHER;
  const isRecruiter = (who: Who) =>
    voices.some((other) => {
      const [own, theirs] = [manners.get(who), manners.get(other)];
      return own && theirs && own.recruiter - theirs.recruiter > CLEARLY;
    });

  const isGuest = (who: Who, { name, isCandidate }: NonNullable<People['guest']>) => {
    const isElsewhere = spoken.mentioned.has(name) || (isCandidate && spoken.forOthers.has(who));
    if (isElsewhere || !canBe(who, name)) return false;
    // Who greets the member by name, too, knows that they were meant.
    const isMutual = voices.some(
      (other) => other !== who && spoken.answered.get(other)?.includes(member ?? ''),
    );
    const isLikeCandidate = (manners.get(who)?.candidate ?? 0) > LIKE_CANDIDATE;
    return (
      says(who).includes(name) ||
      (isCalled(who, name) && (isMutual || isOfThemselves)) ||
      (isCandidate && isLikeCandidate && isOfThemselves && voices.length === 2 && otherGuests.length === 0)
    );
  };
  const isInterpreted = lines.some(({ text }) => INTERPRETS.test(text));
  const found =
    guest && !people.isAboutGuest && !isInterpreted ? voices.filter((who) => isGuest(who, guest)) : [];
  const guestVoice = found.length === 1 ? found[0] : undefined;
  if (guest && guestVoice) names.set(guestVoice, guest.name);

  for (const who of voices) {
    // Nobody knows who else is at the other end of a call.
    if (who === 'guest') continue;
    const isOneOfTwo = voices.length === 2;
    const isLeft = isOneOfTwo && isAlone && guestVoice !== undefined;
    const isAsking = isOneOfTwo && invited.length === 0 && isRecruiter(who);
    const isGreeted = (one: Who) => spoken.answered.get(one)?.includes(member ?? '') === true;
    const isMeant = isOneOfTwo && isAlone && isGreeted(who) && voices.filter(isGreeted).length === 1;
    // A guest may have the first name of somebody from the team.
    const isOurs = isRecruiter(who) || (says(who)[0] === member && !voices.some(isRecruiter));
    const own = isOurs ? [member, ...others].find((name) => name && says(who).includes(name)) : undefined;
    const name = own ?? (isLeft || isAsking || isMeant ? member : undefined);
    if (name && canBe(who, name)) names.set(who, name);
  }
  const isAboutGuest = guest !== undefined && !guestVoice && (ofAnother ?? -1) > SURELY_OF_ANOTHER;
  return { names, isAboutGuest: people.isAboutGuest || isAboutGuest };
}
