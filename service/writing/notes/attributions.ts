import { isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { parseHtml, toHtml } from '../../texts/html.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import type { TeamTexts } from '../reading/passages.ts';

type About = Pick<TeamTexts, 'isGuestAbsent' | 'isContact'>;

const SOMEBODY = 'somebody who was asked about them';

/** Words above quotes that tell whose they are. In a candidate's record, those of others would be taken for theirs. */
export function tellSource(speaker: string | undefined, { isGuestAbsent, isContact }: About): string {
  const somebody = isGuestAbsent && !isContact ? SOMEBODY : undefined;
  const name = speaker && isNamed(speaker) ? speaker : somebody;
  return name ? `In the words of ${name}:` : 'From the transcript:';
}

/** Note (HTML) whose quotes stand under the names that their speakers have now, by those that they had. */
export function withSpeakers(html: string, names: ReadonlyMap<string, string>, about: About): string {
  const nodes = parseHtml(html);
  let isChanged = false;
  for (const text of DomUtils.filter(isText, nodes)) {
    const renamed = text.data
      .replace(/^(?:From the transcript|In the words of (.+)):$/, (source, name = SOMEBODY) =>
        names.has(name) || name === SOMEBODY ? tellSource(names.get(name), about) : source,
      )
      .replace(/[^“”:]{1,200}(?=: “)/g, (words) => {
        const name = words.trim();
        return words.replace(name, () => names.get(name) ?? name);
      });
    isChanged ||= renamed !== text.data;
    text.data = renamed;
  }
  return isChanged ? toHtml(nodes) : html;
}
