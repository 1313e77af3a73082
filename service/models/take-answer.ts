// Small models write around a text: "Here are the notes:", "Let me know if you'd like me to shorten them." So they are asked to put
// the text between tags, where it is taken from. Besides, its first and last line are looked at.

/** How a free text is asked for. */
export const TEXT_FORM =
  'Write the text itself between <answer> and </answer>, with no word about it: no introduction, no offer, no remark on how it was written.';

/** Line that announces a text. */
const ANNOUNCES =
  /^(?:(?:absolutely|certainly|of course|okay|sure(?: thing)?)[!,.]?(?: (?:here|i|let me)\b.*)?|(?:the )?(?:answer|notes?|result|summary):|(?:[^.:!]{0,20}[,.!] )?(?:based on the|below (?:are|is)|here(?:['’]s| are| is)|hier (?:ist|sind)|the following (?:answer|notes?|summary|text)|voici)\b.*:)$/i;

/** Line that speaks to whoever has asked, as a letter does with its reader, and words for the text itself. */
const OFFERS =
  /^(?:do you want|i hope (?:these|this)|is there anything|(?:please )?(?:feel free|let me know|note:? (?:that )?(?:i|this (?:answer|note|summary|text)))|would you like)\b/i;
const ON_TEXT =
  /\b(?:adjust\w*|anything else|chang(?:e|es|ing)|elaborate|expand\w*|further (?:assistance|help)|helps|modif\w+|more detail\w*|refin\w+|rephrase|revis\w+|rewrit\w+|shorten\w*|tweak\w*|(?:different|longer|shorter) version)\b/i;
/** A note tells of people. Its first or last line that speaks of the transcript, of the note, or of what "I" have written is no part of it. */
const OF_WRITER =
  /\btranscript\b|^note:|^(?:the above|these|this) (?:answer|bullet points|list|notes?|points|summary|text)\b|\bI(?:['’]ve| have) (?:\w+ )?(?:added|based|compiled|created|kept|listed|made|prepared|put|summari[sz]ed|used|written)\b/i;
const IS_ITEM = /^\s*(?:[-*•]\s|\d+[.)]\s|<li)/;

/** Words of a line, without the signs of Markdown and HTML around them. */
const bare = (line: string) =>
  line.replace(/<[^<>]*>/g, '').replace(/^[\s*•_#>(-]+|(?<![\s*_)])[\s*_)]+$/g, '');

/** Text without the thoughts that some models write first. Their opening tag may be missing. */
export const withoutThoughts = (text: string) =>
  text
    .replace(/^[\s\S]*<\/think(?:ing)?>/i, '')
    .replace(/^\s*<think(?:ing)?>(?![\s\S]*<answer>)[\s\S]*/i, '');

/** Tags around a text, whose first or last sign may be missing. */
const OPENING = /[<[]answer(?:[\]>]|[^\S\n]*$)|(?<![/\p{L}])answer>/imu;
const CLOSING = /[<[]\/answer\b[\]>]?|\/answer[\]>]/i;

/** Text between the tags. One of them may be missing, and some models put both around each line, or write all twice. */
function withinTags(text: string): string {
  const parts = text.split(OPENING).map((part) => part.split(CLOSING)[0]!.trim());
  const [first = '', ...others] = parts;
  return others.length > 0 ? [...new Set(others)].join('\n') : first;
}

/** Thoughts under a title of their own, up to that of the text. */
const TITLED_THOUGHTS =
  /^[*_#\s]*(?:analysis|reasoning|thinking|thoughts?)(?: process)?[*_ ]*:[\s\S]*?(?:\n[*_# ]*|\*\*)(?:final )?answer[*_ ]*:[*_]*\s*/i;

/** How often a line may stand in a row. Some models write one for ever. */
const MOST_ALIKE = 3;

/** Lines without those that a model repeats again and again, of which the first stays. */
function withoutRepeated(lines: string[]): string[] {
  const runs: { words: string; lines: string[] }[] = [];
  for (const line of lines) {
    const words = bare(line).replace(/^\d+[.)]\s*/, '');
    const last = runs.at(-1);
    if (last && (!words || words === last.words)) last.lines.push(line);
    else runs.push({ words, lines: [line] });
  }
  return runs.flatMap(({ words, lines }) => {
    const end = lines.findLastIndex((line) => bare(line));
    const isEndless = words && lines.filter((line) => bare(line)).length > MOST_ALIKE;
    return isEndless ? lines.filter((_, at) => at === 0 || at > end) : lines;
  });
}

/** Marks of code, which some models put around a text, with what stands beside them. */
const FENCE = /```(?:(?:html|json|markdown|md|plaintext|text)\b[^\n<{]*)?/gi;

/**
 * Takes the text that was asked for out of all that a model has written. `given` is what it was asked with: a line of that is no
 * talk around the text. A letter may end with an offer of its own.
 */
export function takeAnswer(written: string, { given = '', isLetter = true } = {}): string {
  const isWhole = /\/answer\b/i.test(written);
  const text = withinTags(withoutThoughts(written)).replace(TITLED_THOUGHTS, '').replace(FENCE, '');
  const lines = withoutRepeated(text.trim().split('\n'));
  const isNew = (line: string) => !given.includes(bare(line));
  const isOfWriter = (line: string) => !isLetter && OF_WRITER.test(bare(line)) && !IS_ITEM.test(line);
  const [first = ''] = lines;
  if (lines.length > 1 && (ANNOUNCES.test(bare(first)) || isOfWriter(first)) && isNew(first)) lines.shift();
  const last = lines.at(-1)!;
  const isOffer = OFFERS.test(bare(last)) && (!isLetter || (!isWhole && ON_TEXT.test(last)));
  if (lines.length > 1 && (isOffer || isOfWriter(last)) && !IS_ITEM.test(last) && isNew(last)) lines.pop();
  // Some models draw a line between the text and their talk.
  return lines
    .join('\n')
    .replace(/^(?:\s*-{3,}\s*\n)+|(?:\n\s*-{3,}\s*)+$/g, '')
    .trim();
}

const REFUSES =
  /^[^.!?\n]{0,60}\b(?:I(?:['’]m| am)? (?:can(?:not|['’]t| not)|not able to|unable to|won['’]t) (?:\w+ ){0,2}(?:assist|comply|fulfill?|help)|kann ich [^.!?\n]{0,40}nicht (?:weiter)?helfen)\b[^\n]{0,200}$/i;

/** In a letter, its author may say so, too: "I'm sorry, but I can't share their name." */
const SPEAKS_OF_ITSELF =
  /^(?:\*\*|_)?(?:(?:as an? (?:AI|language model)|(?:I(?:['’]m| am) )?sorry|I apologi[sz]e)\b[^.!?\n]{0,40}\bI(?:['’]m| am)? (?:can(?:not|['’]t| not)|not able|unable)|I(?:['’]m| am)? (?:can(?:not|['’]t| not)|not able to|unable to) \w+ (?:that|this|with (?:that|this))\b)/i;

/** Whether a model says that it does none of what it was asked for: "I'm sorry, but I can't help with that." */
export const isRefusal = (text: string, isLetter = true): boolean =>
  REFUSES.test(text) || (!isLetter && SPEAKS_OF_ITSELF.test(text));

/** What those write who have nothing to write: "N/A". */
const NONE =
  /^[^\p{L}\p{N}]*(?:n\/?a|none|nothing|null|tbd|unclear|unknown|not (?:applicable|available|known))?[^\p{L}\p{N}]*$/iu;

/** What is written of the material instead of from it: "The transcript doesn't mention the salary." */
const REMARK =
  /\btrans[ck]ript|\bno (?:\w+ )?information\b|(?:\bnot|\bnothing|\bnever|n['’]t)(?: \w+){0,2} (?:discuss|mention|say|specify|state|to note|(?:disclos|discuss|mention|not|promis|provid|specifi|stat)ed|said)\b/i;

/** Whether a note says only that there is nothing to note. What somebody has not said may be worth one. */
export const isNothing = (note: string): boolean =>
  NONE.test(note) ||
  (REMARK.test(note) &&
    /^\W*(?:there (?:is|was) )?(?:no|not|nothing|the transcript)\b/i.test(note) &&
    !/[,;.!?\n]\s*\p{L}/u.test(note));

/** Text of a part of an answer, as Markdown. Undefined where it says nothing. */
export function textOf(part: unknown): string | undefined {
  if (Array.isArray(part))
    return (
      part
        .flatMap((one) => textOf(one) ?? [])
        .map((one) => `- ${one}`)
        .join('\n') || undefined
    );
  const text = typeof part === 'string' || typeof part === 'number' ? String(part).trim() : '';
  return [NONE, REMARK].some((form) => form.test(text)) || isRefusal(text, false) ? undefined : text;
}
