import { format } from 'date-fns/format';
import { formatTime } from '../../../src/ui/dates.ts';
import { UNCLEAR, UNHEARD } from '../../transcripts/notices.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import { findCurrency } from '../amounts/name-currency.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { correctTalk } from './correct-talk.ts';
import { attachedText, isGuestHeard, speechOf, type TeamTexts } from './passages.ts';

const LIST = new Intl.ListFormat('en');
const LANGUAGES = new Intl.DisplayNames('en', { type: 'language' });

const KINDS = { candidate: ' (candidate)', contact: ' (contact at a client)', job: '' };

/** Name of the person whom a meeting is about. */
export const personOf = ({ contactName, contactType, guestName }: TeamTexts): string | undefined =>
  contactType === 'job' ? guestName : (contactName ?? guestName);

/** Who a meeting is linked with. That alone doesn't tell who speaks. */
function tellPerson(meeting: TeamTexts, person: string): string {
  if (meeting.isGuestAbsent) return `Spoken of, but not there: ${person}`;
  return isGuestHeard(meeting)
    ? `Met with: ${person}`
    : `Arranged with: ${person}. Somebody else may speak in their place.`;
}

/** What is known of a meeting, so that a model need not guess who is who. */
function factsOf(meeting: TeamTexts): string {
  const { startTime, hostName, contactType, jobName, languages = [] } = meeting;
  // Nobody speaks in a sample talk who was in the meeting.
  if (meeting.isSample && meeting.speechData) return '';
  const person = personOf(meeting);
  const kind = contactType ? KINDS[contactType] : '';
  const speakers = [...new Set(speechOf(meeting).map(({ speaker }) => speaker))].filter(Boolean);
  const currency = findCurrency(undefined, [...(meeting.countries ?? []), meeting.countryOfHost ?? '']);
  const team = speakers.filter((speaker) => meeting.teamNames.includes(speaker) && speaker !== hostName);
  const numbered = speakers.filter((speaker) => !isNamed(speaker));
  const lines = [
    startTime && `Date of the meeting: ${format(startTime, 'EEEE, d MMMM yyyy')}`,
    hostName && `Recruiter: ${hostName}`,
    team.length > 0 && `Colleagues of the recruiter: ${LIST.format(team)}`,
    person && tellPerson(meeting, person + kind),
    jobName && `Job: ${jobName}`,
    currency && `Money is in ${currency} where nobody says otherwise`,
    languages.length > 0 && `Language: ${languages.map((code) => LANGUAGES.of(code)).join(' or ')}`,
    numbered.length > 0 &&
      `Not known by name: ${LIST.format(numbered)}. What they say shows who they are, such as the candidate or the client.`,
    meeting.guesses?.length && `Marked “(unclear: …)”: words that may have been misheard`,
  ];
  return lines.filter(Boolean).join('\n');
}

/** Guessed words without their numbers, of which nothing around them would tell that they are wrong. */
function withoutNumbers(text: string): string {
  let rest = text;
  for (const { start, end } of findNumbers(text).toReversed())
    rest = rest.slice(0, start) + UNHEARD + rest.slice(end);
  return rest;
}

/** Transcript in which guessed words stand with a mark: a model can tell by the others what was meant. */
function talkText(meeting: TeamTexts): string {
  const guessesIn = (from: number, to: number) =>
    (meeting.guesses ?? []).filter(({ start }) => start >= from && start <= to).map(({ text }) => text);
  return speechOf(meeting)
    .map(({ start, end, speaker, text }) => {
      const guessed = text === UNCLEAR ? withoutNumbers(guessesIn(start, end).join(' ')) : '';
      return `${formatTime(start / 1000)} ${speaker && `${speaker}: `}${guessed ? `(unclear: ${guessed})` : text}`;
    })
    .join('\n');
}

/**
 * What a model reads first for any task on a meeting. A server needn't read again what begins with the same words, so whatever
 * differs from task to task comes after it.
 */
export const talkMaterial = (meeting: TeamTexts) => ({
  facts: factsOf(meeting),
  transcript: talkText(correctTalk(meeting)),
  attached: attachedText(meeting),
});
