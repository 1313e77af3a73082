import type { HeardLine, Who } from '../writing/hear-recording.ts';
import { judgeTalk, talksLikeRecruiter } from './manners.ts';
import { findSpokenNames } from './spoken-names.ts';

/** What is known of the people who may speak in a talk, beside what is said. */
export interface People {
  /** The member who has recorded it, or uploaded the recording. */
  member?: string;
  /** Whom the meeting is linked to, or the only person who was invited. */
  guest?: { name: string; isCandidate: boolean };
  /** Others who were invited: anybody may speak in place of the member or the guest. */
  invited?: string[];
  /** All other members of the team. They may have held a talk that somebody else uploads. */
  colleagues?: string[];
  /** Whether the talk is about the linked person, as a reference check is, so that they aren't there. */
  isAboutGuest?: boolean;
  /** Members whose voices are known from their samples. */
  known?: ReadonlyMap<Who, string>;
  /** Members whose samples are like none of the voices. */
  absent?: string[];
}

/** How much more like a recruiter one of two people talks where it is sure that they are. */
const CLEARLY = 2.5;

/** Words without which nobody's manner of talking is known. */
const FEWEST_WORDS = 40;

/** How much a talk is like one with a reference, or unlike one with a candidate, where candidates may not be there. */
const [MOST_OF_REFERENCE, LEAST_OF_CANDIDATE] = [-1.5, -0.4];

/** How much more one of two voices talks like a recruiter than the other; 0 where it can't be told. */
function compareManners(lines: readonly HeardLine[], [one, other]: Who[]): number {
  const [first, second] = [one, other].map((voice) =>
    lines.flatMap(({ who, text }) => (who === voice ? [text] : [])),
  );
  const areShort = [first!, second!].some((own) => own.join(' ').split(' ').length < FEWEST_WORDS);
  return areShort ? 0 : talksLikeRecruiter(first!) - talksLikeRecruiter(second!);
}

/**
 * Names the voices of a talk by evidence, the strongest first: a voice sample, the channel, names that are spoken, and how
 * somebody talks. Where that contradicts itself, a voice has no name.
 */
export function nameVoices(lines: readonly HeardLine[], people: People): Map<Who, string> {
  const {
    member,
    guest,
    invited = [],
    colleagues = [],
    isAboutGuest = false,
    known = new Map(),
    absent = [],
  } = people;
  const voices = [...new Set(lines.flatMap(({ who }) => who ?? []))];
  const texts = lines.filter(({ who }) => who !== undefined).map(({ text }) => text);
  const talk = judgeTalk(texts);
  const isHeldWithGuest =
    guest !== undefined &&
    !isAboutGuest &&
    talk.reference < MOST_OF_REFERENCE &&
    (!guest.isCandidate || talk.candidate > LEAST_OF_CANDIDATE);

  const expected = [member, guest?.name, ...invited].filter((name) => name !== undefined);
  const spoken = findSpokenNames(lines, expected, colleagues);
  const names = new Map<Who, string>();
  const isOpen = (who: Who | undefined, name: string | undefined): boolean =>
    who !== undefined &&
    name !== undefined &&
    !names.has(who) &&
    ![...names.values()].includes(name) &&
    !spoken.strangers.has(who) &&
    !spoken.absent.has(name) &&
    !absent.includes(name) &&
    (spoken.named.get(who) ?? name) === name &&
    [...spoken.named].every(([other, own]) => own !== name || other === who);
  const give = (who: Who | undefined, name: string | undefined) => {
    if (isOpen(who, name)) names.set(who!, name!);
  };

  for (const [who, name] of known) if ((spoken.named.get(who) ?? name) === name) names.set(who, name);
  if (voices.includes('member')) give('member', member);
  const [one, other, ...more] = voices;
  const difference = other !== undefined && more.length === 0 ? compareManners(lines, voices) : 0;
  const recruiter = difference >= CLEARLY ? one : difference <= -CLEARLY ? other : undefined;
  for (const [who, name] of spoken.named) {
    if (name === guest?.name && (isAboutGuest || talk.reference >= MOST_OF_REFERENCE)) continue;
    // A guest may have the first name of a member who isn't there.
    if (colleagues.includes(name) && who !== recruiter) continue;
    give(who, name);
  }
  if (more.length > 0 || other === undefined) return names;
  const isMember = (who: Who) => names.has(who) && names.get(who) !== guest?.name;
  const isGuest = (who: Who) => names.get(who) === guest?.name;
  const others = new Map([
    [one!, other],
    [other, one!],
  ]);
  for (const [who, partner] of others) {
    // Any of the invited may sit in the member's or the guest's place.
    const isPartnerKnown = invited.length === 0 && (isMember(partner) || partner === recruiter);
    if (who !== recruiter && isHeldWithGuest && (isPartnerKnown || partner === recruiter))
      give(who, guest?.name);
  }
  for (const [who, partner] of others) {
    const isPartnerKnown = isGuest(partner) && partner !== recruiter;
    if (invited.length === 0 && typeof who === 'number' && (who === recruiter || isPartnerKnown))
      give(who, member);
  }
  return names;
}
