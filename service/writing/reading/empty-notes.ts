import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import { escapeHtml } from '../../texts/html.ts';
import { timesOf } from '../../transcripts/notices.ts';

// What notes say in which plain rules had nothing to write, or not all of it.

export const NOTHING_FOUND =
  '<p>Noterra found nothing that surely belongs here. What was said stands in the transcript.</p>';
/** The same in notes of earlier versions. */
const NOTHING_FOUND_BEFORE = '<p>Nothing was found on this in the transcript.</p>';

/** Words above what comes nearest to a note's subject, where nothing surely belongs there. */
export const UNSURE = '<p>Noterra isn’t sure that this belongs here:</p>';

const [UNCLEAR, IS_UNCLEAR] = ['<p>What was said on this ', ' couldn’t be made out.</p>'];

/** Note on whose subject somebody was asked, and gave an answer that was only guessed. */
export const notMadeOut = (lines: { start: number }[]): string => `${UNCLEAR}${timesOf(lines)}${IS_UNCLEAR}`;

const CANT_WRITE = '<p>Noterra can’t write this by itself: it quotes what was said on a subject, as in';
/** Note whose prompt asks for what plain rules can't write. */
export const NEEDS_MODEL = `${CANT_WRITE} “Reasons for leaving, in three bullets”, and can’t leave out what a prompt forbids. ${MODEL_HELPS}</p>`;

const [POINTS, POINTS_ON] = ['<p>What was said stands under “', '<p>The rest stands under “'];

/** Note of a talk that isn't sorted: with what surely belongs there, if anything, and the title under which all else is. */
export const withPointer = (html: string, title: string): string =>
  `${html}${html ? POINTS_ON : POINTS}${escapeHtml(title)}”, in the order of the talk.</p>`;

/** Whether a note only says why it is empty. */
export const saysNothing = (html: string | null | undefined): boolean =>
  html === NOTHING_FOUND ||
  html === NOTHING_FOUND_BEFORE ||
  html?.startsWith(CANT_WRITE) ||
  (html?.startsWith(UNCLEAR) === true && html.indexOf(IS_UNCLEAR) === html.length - IS_UNCLEAR.length) ||
  (html?.startsWith(POINTS) === true && html.indexOf('</p>') === html.length - 4);
