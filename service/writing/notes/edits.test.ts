/*
 * Runs instructions in plain words against short letters and notes, and compares the HTML that
 * comes back character by character. No model is in the settings, so the rules have to manage
 * alone. The first table holds edits that are carried out; the next two hold orders that must
 * reject with an error code instead of returning a text. A rule made more lenient for the first
 * table can break the other two, so they need to be run together.
 */
import { expect, test } from 'vitest';
import { rewrite } from './rewrite.ts';

/** No model is set. */
const edit = async (html: string, prompt: string) => (await rewrite({ settings: {} }, [html], prompt))[0];
/**
 * Has the same markup as an added bullet, `<li><p>…</p></li>`, which the exact comparison relies
 * on. Lines go in unescaped, so an ampersand would have to be given as an entity.
 */
const list = (...lines: string[]) => `<ul>${lines.map((line) => `<li><p>${line}</p></li>`).join('')}</ul>`;

/**
 * The pay and the phone share one sentence, so deleting by either word would lose the other. The
 * goodbye is a paragraph of its own, above which additions have to land.
 */
const LETTER =
  '<p>Dear Ada,</p><p>We offer you the job at Halden. Your daughter is welcome at our day care. The pay is 52,000, and you get a phone.</p><p>Kind regards,<br>Eva</p>';
/**
 * The pay section comes first, so `/^.*?<\/ul>/` cuts exactly its heading and list from the
 * expected text. Neither "salary" nor "compensation" occurs in it: those orders reach the heading
 * by its subject.
 */
const NOTE = `<h3>Pay</h3>${list('62k', 'Would take 60')}<h3>Family</h3>${list('Two daughters', 'Lives in Leeds')}`;

test.each([
  ['Replace Ada with Dan Moss, please', LETTER, LETTER.replace('Ada', 'Dan Moss')],
  ['Change 52,000 to 54,000', LETTER, LETTER.replace('52', '54')],
  [
    'replace “you get a phone” with “we pay for R&D”',
    LETTER,
    LETTER.replace('you get a phone', 'we pay for R&amp;D'),
  ],
  ['Replace Jon with John', '<p><b>Jon</b>: jon@jon.example</p>', '<p><b>John</b>: jon@jon.example</p>'],
  ['Replace May with June', '<p>He may start in May.</p>', '<p>He may start in June.</p>'],
  ['Add that we’ll call on Monday', LETTER, LETTER.replace('phone.</p>', '$&<p>We’ll call on Monday.</p>')],
  ['Add that he speaks German and French', '<p>Calm.</p>', '<p>Calm.</p><p>He speaks German and French.</p>'],
  ['Add a bullet saying she has a car', list('Calm'), list('Calm', 'She has a car.')],
  ['Please include that she has a car', list('Calm'), list('Calm', 'She has a car.')],
  // Where somebody lives is no commute.
  ['Remove the commute', list('Wants a short commute', 'Lives in Leeds'), list('Lives in Leeds')],
  ['Add a line that she can start in May', list('Calm'), list('Calm', 'She can start in May.')],
  ['Remove the part about her daughter', LETTER, LETTER.replace(/Your daughter.*?care\. /, '')],
  ['Could you leave the daughters out?', NOTE, NOTE.replace('<li><p>Two daughters</p></li>', '')],
  ["take out that she's pregnant", list('Calm', 'Off the record, I’m pregnant.'), list('Calm')],
  [
    'take out everything about salary',
    '<p>Salary: 38,000<br>Notice: A month, start: June</p>',
    '<p>Notice: A month, start: June</p>',
  ],
  ['Delete the pay section', NOTE, NOTE.replace(/^.*?<\/ul>/, '')],
  ['Remove the compensation', NOTE, NOTE.replace(/^.*?<\/ul>/, '')],
  ['Remove the pay details', NOTE, NOTE.replace(/^.*?<\/ul>/, '')],
  [
    'Remove "In the words of Speaker 2:"',
    `<p>In the words of Speaker 2:</p>${list('“Calm.”')}`,
    list('“Calm.”'),
  ],
  ['Delete “ and you get a phone”', LETTER, LETTER.replace(' and you get a phone', '')],
  ['Remove "Spark"', list('Python, Spark, SQL'), list('Python, SQL')],
  ['Remove "SQL"', list('Python, Spark, SQL'), list('Python, Spark')],
  ['as bullets', '<p>Calm. Waits.</p>', list('Calm.', 'Waits.')],
  ['Turn the list into paragraphs', list('Calm', 'Waits'), '<p>Calm. Waits.</p>'],
  ['Put the bullets in a paragraph', list('Calm', 'Waits'), '<p>Calm. Waits.</p>'],
  [
    'Make it one paragraph',
    `<p>Dear Ada,</p><p>Calm.</p>${list('Waits')}`,
    '<p>Dear Ada,</p><p>Calm. Waits.</p>',
  ],
  ['A numbered list, please', '<p>Calm. Waits.</p>', list('Calm.', 'Waits.').replaceAll('ul>', 'ol>')],
  ['Can you make it more concise?', '<p>Good morning. Earns 62k.</p>', '<p>Earns 62k.</p>'],
  ['Make it shorter', '<p>Good morning. Earns 62k.</p>', '<p>Earns 62k.</p>'],
  ['Shorten it', '<p>Good morning. Has a car. Earns 62k.</p>', '<p>Has a car. Earns 62k.</p>'],
  [
    'No more than two bullets',
    list('Hello', 'Earns 62k', 'Four weeks notice'),
    list('Earns 62k', 'Four weeks notice'),
  ],
])('an edit does what it is asked for: %s', async (prompt, html, edited) =>
  expect(await edit(html, prompt)).toBe(edited),
);

// These orders all run on one letter, in which Eva is also named beside the pay, so that deleting
// that sentence would still leave her in the goodbye. Either code will do, since an order may be
// refused outright or find nothing to change.
test.each([
  ...['Make it friendlier', 'Translate it to German and keep it short', 'Make the sentences shorter'],
  ...['No bullets', 'Two paragraphs', 'Only the pay', 'Remove the last sentence', 'Remove the second bullet'],
  ...['Change the pay to 70k', 'Replace Ada with Dan in the first line', 'Change it to Friday'],
  ...['Remove the pay and the phone', 'Remove everything except the pay', 'Leave out her name'],
  ...['Add a sentence that thanks her', 'Add that she can start and remove the phone', 'Remove the salary'],
  ...['Remove anything not about the pay', 'Delete all that isn’t about the pay'],
  // It stands below the letter, too.
  'Remove Eva',
  // It's a part of the pay, of which this tells nothing.
  'Remove the day rate',
])('an edit that rules can’t do changes nothing, and says so: %s', async (prompt) =>
  expect(edit(LETTER.replace('pay is', 'pay that Eva named is'), prompt)).rejects.toThrow(
    /^prompt_(?:not_followed|changed_nothing)$/,
  ),
);

// Here the rules get a hold on the text but can't finish, so only "not_followed" counts. "Remove
// Python" would take the whole bullet, and Spark and Snowflake with it; in quotation marks, just
// the word would go. "And that" marks a second order, which must not be written into the text as
// part of the first.
test.each([
  // What is named stands there in other words, too.
  ['Remove the salary', '<p>The salary was agreed on. You earn 62k.</p>'],
  // Something else would be lost with it.
  ['Remove the salary', '<p>Calm. The salary is 62k, and he lives in Leeds.</p>'],
  ['Remove the notice', list('“How long is your notice?” “Four weeks. And I fly to Rome on Friday.”')],
  ['Remove Python', list('Python, Spark and Snowflake')],
  ['Two bullets', LETTER],
  ['Add that he has a car and that he can start', '<p>Calm.</p>'],
  ['Make it one paragraph', NOTE],
  ['Max 3 words', list('Lives in Leeds with two daughters', 'Calm with everybody there')],
  ['Two paragraphs', list('Calm', 'Waits', 'Lives in Leeds')],
  ['Three more bullets', list('Calm', 'Waits', 'Lives in Leeds', 'Earns 62k')],
  ['Add a line that thanks her', LETTER],
  ['Add that she has a car below the pay', LETTER],
  ['Add "Has a car" under Family', NOTE],
  // None asks for what its last word names.
  ['Remove everything except what is about the pay', NOTE],
  ['Cut the text', list('Sends a text on Monday', 'Calm')],
])('an edit that would only be done in part is refused: %s', async (prompt, html) =>
  expect(edit(html, prompt)).rejects.toThrow('not_followed'),
);

test('no edit leaves half a bracket', async () => {
  // The question mark inside the brackets must not end the sentence: the notice period goes along
  // with the salary, and both brackets with them.
  const gap = '<p>Calm. [Salary expectation? Notice period]. Waits.</p>';
  expect(await edit(gap, 'Take out the salary')).toBe('<p>Calm. Waits.</p>');
  // Opening less closing brackets is 0 before. Without the first paragraph it would be -1, so the
  // edit is refused.
  await expect(edit('<p>[Salary</p><p>and notice]</p>', 'Take out the salary')).rejects.toThrow(
    'not_followed',
  );
});
