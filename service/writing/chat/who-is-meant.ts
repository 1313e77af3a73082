import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { splitSentences } from '../../texts/html.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import { isPromise } from '../reading/find-promises.ts';
import { speechOf, type TeamTexts } from '../reading/passages.ts';
import { tellingWords } from '../reading/telling-words.ts';

/** Names of those who take part in a talk, or whom it is about. */
function namesIn(meeting: TeamTexts): Set<string> {
  const speakers = speechOf(meeting).map(({ speaker }) => speaker);
  const names = [...speakers.filter(isNamed), ...meeting.teamNames, meeting.guestName ?? ''];
  return new Set(names.flatMap((name) => name.toLowerCase().match(/\p{L}{2,}/gu) ?? []));
}

/** Whether a text has any part of a name. */
const mentions = (text: string, name: string) => name.split(' ').some((part) => text.includes(part));

/** What is meant by the question who a guest is. */
const WHO_THEY_ARE = 'What is their current job?';

/**
 * Question without the names of those who take part: they stand before each of their sentences, and tell nothing of what is
 * asked.
 */
export function withoutNames(meeting: TeamTexts, question: string): string {
  const names = namesIn(meeting);
  const rest = question.replace(/\p{Lu}\p{L}+(?:['’]s)?/gu, (word) =>
    names.has(word.toLowerCase().replace(/['’]s$/, '')) ? 'they' : word,
  );
  if (rest === question || tellingWords(rest).size > 0) return rest;
  return meeting.teamNames.some((name) => mentions(question, name)) ? question : WHO_THEY_ARE;
}

/** Question for what somebody has promised, with whoever did. */
const PROMISED =
  /\b(\p{L}+) (?:promis(?:e|ed|es|ing)|(?:say|said|tell|told)(?: (?:her|him|them|me|us))? (?:that )?(?:I|we|he|she|they)(?:['’](?:d|ll)| would| will)|(?:agree|offer)(?:ed)? to)\b/iu;

/** Lines in which somebody promises what a question asks for. Undefined where it asks for something else. */
export function findPromised(meeting: TeamTexts, question: string): TranscriptSegment[] | undefined {
  const who = PROMISED.exec(question)?.[1]?.toLowerCase();
  if (!who) return undefined;
  const { teamNames } = meeting;
  const speech = speechOf(meeting);
  const isTeamKnown = speech.some(({ speaker }) => teamNames.includes(speaker));
  const isByTeam = /^(?:i|we)$/.test(who) || teamNames.join(' ').toLowerCase().split(' ').includes(who);
  const isAsked = (speaker: string) => {
    if (teamNames.includes(speaker)) return isByTeam;
    // Beside a member's name, everybody else is a guest. Where nobody is known, it may be anybody.
    return !isByTeam || !(isNamed(speaker) || isTeamKnown);
  };
  return speech.filter(({ speaker, text }) => isAsked(speaker) && splitSentences(text).some(isPromise));
}
