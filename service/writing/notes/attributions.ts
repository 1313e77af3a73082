import { isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { parseHtml, toHtml } from '../../texts/html.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import type { TeamTexts } from '../reading/passages.ts';

type About = Pick<TeamTexts, 'isGuestAbsent' | 'isContact'>;

// Stored notes are known by these words as well: `toldSpeakers` has to read all that were ever written.

/** What stands above quotes of which each says who speaks. */
export const FROM_TRANSCRIPT = 'From the transcript:';
const NAMES_NOBODY = 'From the transcript, which names no speaker:';
const FROM_TALK_ABOUT = 'From the transcript of a talk about the candidate:';
const IN_TALK_ABOUT = ', in a talk about the candidate';

/** Words above quotes that tell whose they are. In a candidate's record, those of others would be taken for theirs. */
export function tellSource([only = '', ...others]: string[], { isGuestAbsent, isContact }: About): string {
  const isAbout = isGuestAbsent && !isContact;
  const isOne = others.length === 0;
  if (isOne && only) return `In the words of ${only}${isAbout && !isNamed(only) ? IN_TALK_ABOUT : ''}:`;
  if (isAbout) return FROM_TALK_ABOUT;
  return isOne ? NAMES_NOBODY : FROM_TRANSCRIPT;
}

/** Speakers of whom such words tell. Undefined for any other text. */
function toldSpeakers(source: string): string[] | undefined {
  const [, name] = /^In the words of (.+?)(?:, in a talk about the candidate)?:$/.exec(source) ?? [];
  if (name) return [name];
  if (source === NAMES_NOBODY) return [''];
  return source === FROM_TRANSCRIPT || source === FROM_TALK_ABOUT ? ['', ''] : undefined;
}

/** Whether a text only tells whose the quotes below it are. */
export const isSource = (text: string): boolean => toldSpeakers(text) !== undefined;

/** Note (HTML) whose quotes stand under the names that their speakers have now, by those that they had. */
export function withSpeakers(html: string, names: ReadonlyMap<string, string>, about: About): string {
  const nodes = parseHtml(html);
  let isChanged = false;
  const nameNow = (name: string) => names.get(name) ?? name;
  for (const text of DomUtils.filter(isText, nodes)) {
    const speakers = toldSpeakers(text.data);
    const renamed = speakers
      ? tellSource(speakers.map(nameNow), about)
      : text.data.replace(/[^“”:]{1,200}(?=: “)/g, (words) => {
          const name = words.trim();
          return words.replace(name, () => nameNow(name));
        });
    isChanged ||= renamed !== text.data;
    text.data = renamed;
  }
  return isChanged ? toHtml(nodes) : html;
}
