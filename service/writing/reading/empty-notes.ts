import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import { escapeHtml } from '../../texts/html.ts';
import { timesOf } from '../../transcripts/notices.ts';

// What notes say in which plain rules had nothing to write, or not all of it. Those that say nothing else are known by their words:
// whoever rewords one adds it to `SENTENCES`, and leaves the former one there.

export const NOTHING_FOUND =
  '<p>Noterra found nothing that surely belongs here. What was said stands in the transcript.</p>';

/** Note on whose subject somebody was asked, and gave an answer that was only guessed. */
export const notMadeOut = (lines: { start: number }[]): string =>
  `<p>What was said on this ${timesOf(lines)} couldn’t be made out.</p>`;

/** Note whose prompt asks for what plain rules can't write. */
export const NEEDS_MODEL = `<p>Noterra can’t write this by itself: it quotes what was said on a subject, as in “Reasons for leaving, in three bullets”, and can’t leave out what a prompt forbids. ${MODEL_HELPS}</p>`;

/** Note of a talk that isn't sorted: with what surely belongs there, if anything, and the title under which all else is. */
export const withPointer = (html: string, title: string): string =>
  `${html}<p>${html ? 'The rest' : 'What was said'} stands under “${escapeHtml(title)}”, in the order of the talk.</p>`;

/** Words above remarks that are not sorted. Stored notes are known by them: `areUnsorted` and `notesOf` have to know any former ones, too. */
export const UNSORTED =
  '<p>Not sorted by title, as Noterra doesn’t know this kind of talk. In the order in which it was said:</p>';

/**
 * What empty notes say, in all words that any version has stored. Notes keep these for years, and none may reach people's
 * records.
 */
const SENTENCES = [
  /Noterra found nothing that surely belongs here\. What was said stands in the transcript\./,
  /Nothing was found on this in the transcript\./,
  /What was said on this at [^<]+ couldn’t be made out\./,
  /What was said stands under “[^<]+”, in the order of the talk\./,
  /Noterra can’t write this by itself: it quotes what was said on a subject, as in “[^<]+ how to set (?:one up|its address)\./,
];

const LINE = `<p>(?:${SENTENCES.map(({ source }) => source).join('|')})</p>`;
/** Earlier versions have made a list of such a sentence, too. */
const BLOCK = `(?:<ul><li>${LINE}</li></ul>|${LINE})`;
const [ONLY, ANY] = [new RegExp(`^${BLOCK}$`), new RegExp(BLOCK, 'g')];

/** Whether a note only says why it is empty. */
export const saysNothing = (html: string | null | undefined): boolean => ONLY.test(html ?? '');

/** Note without the words that say why it was empty. People may have typed theirs beside them. */
export const withoutReason = (html: string): string => html.replace(ANY, '');
