import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { formatTime } from '../../../src/ui/dates.ts';
import type { WrittenSentence } from '../reading/passages.ts';

/** Escapes signs of Markdown and HTML, so that they are shown as they were said. */
const escapeMarkdown = (text: string) =>
  text.replace(/[\\`*_[\]<>&|~#]/g, '\\$&').replace(/^(\d+)([.)])|^([-+])/, '$1\\$2$3');

/** Notes under their titles. */
export const layOutNotes = (notes: WrittenSentence[]): string[] =>
  [...Map.groupBy(notes, ({ category }) => category)].map(([name, lines]) =>
    [`**${escapeMarkdown(name)}**`, '', ...lines.map(({ text }) => `- ${escapeMarkdown(text)}`)].join('\n'),
  );

/** Lines of the transcript as a table. */
export function layOutSpeech(speech: TranscriptSegment[]): string[] {
  if (speech.length === 0) return [];
  const isNamed = speech.some(({ speaker }) => speaker);
  const rows = speech.map(({ start, speaker, text }) => [
    formatTime(start / 1000),
    ...(isNamed ? [escapeMarkdown(speaker)] : []),
    escapeMarkdown(text.replace(/\s+/g, ' ')),
  ]);
  const titles = isNamed ? ['Time', 'Speaker', 'Said'] : ['Time', 'Said'];
  return [[titles, titles.map(() => '---'), ...rows].map((cells) => `| ${cells.join(' | ')} |`).join('\n')];
}
