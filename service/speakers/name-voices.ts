import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { isTooShort, judgeTalk, talksLikeRecruiter } from './manners.ts';
import { findSpokenNames, type SpokenNames } from './spoken-names.ts';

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
const CLEARLY = 2.5;

/** How much more one of two voices talks like a recruiter than the other; 0 where it can't be told. */
function compareManners(lines: readonly HeardLine[], [one, other]: Who[]): number {
  const [first = [], second = []] = [one, other].map((voice) =>
    lines.flatMap(({ who, text }) => (who === voice ? [text] : [])),
  );
  return isTooShort(first) || isTooShort(second) ? 0 : talksLikeRecruiter(first) - talksLikeRecruiter(second);
}

/** How much a talk is like one with a reference where it probably is one. */
const LIKE_REFERENCE = -1.5;

/** How much a talk has to be like one with a candidate, by how often the candidate is spoken of in it. */
const [LEAST_OF_CANDIDATE, LEAST_IF_SPOKEN_OF] = [-0.4, 0.2];

/** Whether somebody may be only spoken of in a talk, as by a client who has met them. */
function maybeAbsent(
  { name, isCandidate }: NonNullable<People['guest']>,
  talk: ReturnType<typeof judgeTalk>,
  { mentions, named }: SpokenNames,
): boolean {
  const often = mentions.get(name) ?? 0;
  if ([...named.values()].includes(name)) return false;
  const least = often > 0 ? LEAST_IF_SPOKEN_OF : LEAST_OF_CANDIDATE;
  return often > 1 || (isCandidate && talk !== undefined && talk.candidate < least);
}

/**
 * Names the voices of a talk by evidence, the strongest first: a voice sample, the channel, names that are spoken, and how
 * somebody talks. Where that contradicts itself, a voice has no name.
 */
export function nameVoices(lines: readonly HeardLine[], people: People): NamedVoices {
  const {
    member,
    guest,
    invited = [],
    otherGuests = [],
    colleagues = [],
    known = new Map<Who, string>(),
    absent = [],
  } = people;
  const voices = [...new Set(lines.flatMap(({ who }) => who ?? []))];
  const expected = [member, guest?.name, ...invited, ...otherGuests].filter((name) => name !== undefined);
  const spoken = findSpokenNames(lines, expected, colleagues);
  const talk = judgeTalk(lines.map(({ text }) => text));
  const isAboutGuest =
    guest !== undefined &&
    (people.isAboutGuest === true || (talk?.reference ?? Number.NEGATIVE_INFINITY) > LIKE_REFERENCE);
  const isGuestAbsent = isAboutGuest || (guest !== undefined && maybeAbsent(guest, talk, spoken));

  const names = new Map<Who, string>();
  const give = (who: Who, name: string | undefined) => {
    const isOpen = name && !names.has(who) && ![...names.values()].includes(name);
    const isSomebodyElse =
      spoken.strangers.has(who) ||
      [...spoken.named].some(([other, own]) => (other === who) !== (own === name));
    // A member's own telephone tells more than what somebody says of them.
    const isSpokenOf = who !== 'member' && spoken.mentions.has(name ?? '');
    const isElsewhere = name === guest?.name ? isGuestAbsent : absent.includes(name ?? '') || isSpokenOf;
    if (isOpen && !isSomebodyElse && !isElsewhere) names.set(who, name);
  };

  for (const [who, name] of known) if ((spoken.named.get(who) ?? name) === name) names.set(who, name);
  if (voices.includes('member')) give('member', member);
  // At the other end of a call, the guest is known as well where nobody else can sit there.
  const isAlone = invited.length + otherGuests.length === 0;
  const [one, other, ...more] = voices;
  const areTwo = one !== undefined && other !== undefined && more.length === 0;
  if (voices.includes('guest') && isAlone && !areTwo) give('guest', guest?.name);
  const difference = areTwo ? compareManners(lines, voices) : 0;
  const recruiter = difference >= CLEARLY ? one : difference <= -CLEARLY ? other : undefined;
  for (const [who, name] of spoken.named) {
    // A guest may have the first name of a member who isn't there.
    if (!colleagues.includes(name) || who === recruiter) give(who, name);
  }
  if (!areTwo) return { names, isAboutGuest };
  const pairs = [
    [one, other],
    [other, one],
  ] as const;
  for (const [who, partner] of pairs) {
    const isPartnerOurs = names.has(partner) && names.get(partner) !== guest?.name;
    const isLeft = isAlone && isPartnerOurs && who !== recruiter;
    // A colleague who was invited talks like a recruiter, too, but another guest doesn't.
    if (isLeft || (partner === recruiter && otherGuests.length === 0)) give(who, guest?.name);
  }
  for (const [who, partner] of pairs) {
    const isPartnerGuest = names.has(partner) && names.get(partner) === guest?.name;
    const isLeft = isAlone && isPartnerGuest && partner !== recruiter;
    if (isLeft || (who === recruiter && invited.length === 0)) give(who, member);
  }
  return { names, isAboutGuest };
}
