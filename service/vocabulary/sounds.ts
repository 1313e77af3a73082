// Phonetic keys of English words.

/** Names that are said like others, which are written as they sound. */
const SAID_LIKE = new Map(
  Object.entries({
    anthony: 'antony',
    davies: 'davis',
    gillian: 'jillian',
    kathryn: 'katherine',
    leigh: 'lee',
    nicholas: 'nicolas',
    reid: 'reed',
    sean: 'shaun',
    stuart: 'stewart',
  }),
);

/**
 * How English spellings sound, the special ones first. Capital vowels are long, as in their names; "S" stands for "sh"
 * and "C" for "ch".
 */
const RULES = (
  [
    [/^mc/, 'mac'],
    // As in Stephen, Geoffrey, Elisabeth, Thomas, Thompson, Matthew, Schmidt, Fischer, Whyte and Grey.
    [/^stephen/, 'steven'],
    [/^geoff/, 'jeff'],
    [/^elisab/, 'elizab'],
    [/^th(?=om|eresa)/, 't'],
    [/mps(?=on$)/, 'ms'],
    [/tth/, 'th'],
    [/dt$/, 't'],
    [/sch(?=er$)/, 'sh'],
    [/y(?=[^aeiouy]es?$)/, 'i'],
    [/(?<=^[^aeiouy]+)ey$/, 'ay'],
    [/^(?:k|g|p)n/, 'n'],
    [/^ps/, 's'],
    [/^wr/, 'r'],
    [/^x/, 'z'],
    // Polish names end so.
    [/(?<=[eo])w(?=sk[aiy]$)/, 'v'],
    [/[ts]ion/, 'Sun'],
    [/sch(?![aeiou])|sh|sz/, 'S'],
    [/sch/, 'sk'],
    [/t?ch(?=[^rl]|$)|cz/, 'C'],
    [/ph/, 'f'],
    [/eigh/, 'A'],
    [/igh/, 'I'],
    [/(?<=[aou])gh(?![aeiouy])/, ''],
    [/th/, 'T'],
    [/([gw])h/, '$1'],
    [/dg/, 'j'],
    [/que$/, 'k'],
    [/qu/, 'kw'],
    [/c(?=[eiy])/, 's'],
    [/c?k|ch|c|q/, 'k'],
    [/x/, 'ks'],
    [/mb$/, 'm'],
    // Vowels of short words such as "tied" and "by", and those before a silent "e".
    [/(?<=^[^aeiouy]*)(?:ie|y)(?=[sd]?$)/, 'I'],
    [/(?<=[^tdaeiou])e(?=d$)/, ''],
    [/(?<![aeiouy])[aiou](?=[^aeiourwy]es?$)/, (vowel: string) => vowel.toUpperCase()],
    [/(?<=[aeiouyAIOU].*)e$|(?<=[aeiouyAIOU][^aeiouy])e(?=s$)/, ''],
    [/o?ur$/, 'er'],
    [/(?<=[aeiouyAIOU].*)e?y$|e[ea]|ie(?!n)/, 'E'],
    [/[ae][iy]/, 'A'],
    [/oa|oe|ow(?![aeiouy])/, 'O'],
    [/o[ou]|ue|eu|ew(?![aeiouy])/, 'U'],
    [/au|aw(?![aeiouy])/, 'o'],
    [/(?<=[aeiouAEIOU])h|w(?![aeiouyAEIOU])/, ''],
    [/y/, 'i'],
    [/(.)\1/, '$1'],
  ] as [RegExp, string][]
).map(([spelling, sound]) => [new RegExp(spelling, 'g'), sound] as const);

/** Letters that Unicode doesn't take apart into a plain one and its accent. */
const PLAIN: Record<string, string> = { ß: 'ss', ø: 'o', ł: 'l', đ: 'd', ı: 'i', æ: 'e', œ: 'e' };

/** Small letters of a text, without accents, blanks and signs. */
export const lettersOf = (text: string): string =>
  text
    .normalize('NFD')
    .toLowerCase()
    .replace(/[ßøłđıæœ]/g, (letter) => PLAIN[letter]!)
    .replace(/[^\p{L}\p{N}]/gu, '');

/** Sounds of a word, a letter for each. */
export function soundsOf(word: string): string {
  const letters = lettersOf(word);
  const spoken = SAID_LIKE.get(letters) ?? letters;
  return RULES.reduce((sounds, [spelling, sound]) => sounds.replace(spelling, sound), spoken);
}

/** Names of women that differ from those of men in nothing but their stress, as "Danielle" and "Daniel" do. */
const STRESSED_END = /(?:elle|ette|iane|ouise|^marie)$/;

/**
 * Sounds by which names are the same for ears. Without stress, all short vowels sound alike, as in "Olsen" and "Olson", and so
 * do the ends of "Lindsay" and "Lindsey".
 */
export const soundsOfName = (name: string): string =>
  soundsOf(name)
    .replace(/(?<=[aeiouAEIOU][^aeiouAEIOU]+)(?:a?E|A|i)$/, 'E')
    .replace(/(?<=[aeiouAEIOU].*)[aeiou](?!$)/g, 'e') + (STRESSED_END.test(lettersOf(name)) ? "'" : '');

const isVowel = (sound: string) => /[aeiou]/i.test(sound);

/** Sounds that are easily taken for each other. */
const ALIKE = [
  'aeiou',
  'aA',
  'eE',
  'iIE',
  'oO',
  'uU',
  'tdT',
  'pb',
  'fv',
  'bv',
  'wv',
  'kg',
  'gj',
  'sz',
  'sS',
  'SC',
  'jC',
];
const alike = new Set(
  ALIKE.flatMap((group) => [...group].flatMap((one) => [...group].map((other) => one + other))),
);

function differenceOf(one: string, other: string): number {
  if (one === other) return 0;
  if (alike.has(one + other)) return 0.3;
  return isVowel(one) && isVowel(other) ? 0.6 : 1.2;
}

const weightOf = (sound: string) => (/[hw]/.test(sound) ? 0.4 : 1.2);

/** Sounds of several words, spoken without a pause: of "hard talk", only one "t" is heard. */
export const speak = (words: string[]): string =>
  words.reduce((all, word) => {
    const isOne = all && word && !isVowel(word[0]!) && differenceOf(all.at(-1)!, word[0]!) < 0.5;
    return (isOne ? all.slice(0, -1) : all) + word;
  }, '');

/** Distance between two texts' sounds: 0 for the same, more than 1 for each that is another one or missing. */
export function distance(one: string, other: string): number {
  let row = [0];
  for (const sound of other) row.push(row.at(-1)! + weightOf(sound));
  for (const sound of one) {
    const next = [row[0]! + weightOf(sound)];
    for (const [index, heard] of [...other].entries()) {
      next.push(
        Math.min(
          row[index]! + differenceOf(sound, heard),
          row[index + 1]! + weightOf(sound),
          next[index]! + weightOf(heard),
        ),
      );
    }
    row = next;
  }
  return row.at(-1)!;
}

/** Consonants in groups of the like. Texts that sound alike have the same ones, so that they are found by them. */
export const consonantsOf = (sounds: string): string =>
  sounds
    .replace(/[aeiouh]/gi, '')
    .replace(/[bfvw]/g, 'p')
    .replace(/[dT]/g, 't')
    .replace(/[gj]/g, 'k')
    .replace(/[zSC]/g, 's')
    .replace(/(.)\1+/g, '$1');
