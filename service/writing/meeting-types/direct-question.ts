const THEY = '(?<who>he|she|they)';
const AUXILIARY = 'are|can|could|did|do|does|had|has|have|is|should|was|were|will|would';
const ASKS =
  'how(?: (?:far|long|many|much|often|old|well))?|what(?: kind of \\w+)?|when|where|which \\w+|who|why';

/** "Can he drive", "whether she is afraid of dogs", "how long he worked there", "what we could have done". */
const [DIRECT, WHETHER, INDIRECT, OURS] = [
  `^(?:(?<asks>${ASKS}) )?(?<verb>${AUXILIARY}) ${THEY}\\b(?<rest>.*)$`,
  `^(?:if|whether) ${THEY}(?:(?<short>['’](?:re|s))| (?<verb>[a-z]+))\\b(?<rest>.*)$`,
  `^(?<asks>${ASKS}) ${THEY}(?:(?<short>['’](?:re|s))| (?<verb>[a-z]+))\\b(?<rest>.*)$`,
  '^(?<asks>how|what|when|where|why) (?:i|we) (?<verb>can|could|did|should|would)\\b(?<rest>.*)$',
].map((pattern) => new RegExp(pattern, 'i')) as [RegExp, RegExp, RegExp, RegExp];

/** Forms with "you" and "they". */
const PLURAL: Record<string, string> = { does: 'do', has: 'have', is: 'are', was: 'were' };

/** Past forms of which the rest is the verb, unlike "liked" and "carried". */
const REGULAR =
  /^(?:ask|call|earn|end|happen|help|last|learn|need|play|report|start|stay|talk|treat|want|work)ed$/;

/** Verb in a question: "wants" as "do … want", "worked" as "did … work". Undefined for other forms. */
function splitVerb(verb: string, rest: string): [auxiliary: string, main: string] | undefined {
  const isPerfect = /^ (?:\w+ly |already |ever |never )?(?:been|done|had|led|\w+ed)\b/.test(rest);
  if (/^(?:has|have)$/.test(verb) && !isPerfect) return ['do', ' have'];
  if (new RegExp(`^(?:${AUXILIARY})$`).test(verb)) return [PLURAL[verb] ?? verb, ''];
  if (REGULAR.test(verb)) return ['did', ` ${verb.slice(0, -2)}`];
  if (/ed$/.test(verb)) return undefined;
  if (/(?:sh|ch|ss|x|o)es$/.test(verb)) return ['do', ` ${verb.slice(0, -2)}`];
  return /[^s]s$/.test(verb) ? ['do', ` ${verb.slice(0, -1)}`] : undefined;
}

/** Words on somebody as words to them, or to whoever knows them: "{your} dog". */
const turn = (words: string) =>
  words
    .replace(/\b(?:he|she|they|him|them)\b|\bher(?=[.,]|$| (?:again|at|in|on|to)\b)/gi, '{you}')
    .replace(/\b(?:her|his|their)\b/gi, '{your}');

/**
 * Question that a prompt wants to be asked about somebody, with "{you}" and "{your}" for whoever that is. Undefined where the
 * words are no such question, or one that can't be turned surely.
 */
export function directQuestion(words: string): string | undefined {
  const text = words.trim();
  const found = [DIRECT, WHETHER, INDIRECT, OURS].map((pattern) => pattern.exec(text)?.groups).find(Boolean);
  if (!found) return undefined;
  const { asks = '', short, rest = '' } = found;
  const verb = short ? 'is' : found.verb!.toLowerCase();
  const split = DIRECT.test(text) || OURS.test(text) ? [PLURAL[verb] ?? verb, ''] : splitVerb(verb, rest);
  if (!split) return undefined;
  const who = OURS.test(text) ? 'we' : '{you}';
  const question = [asks.toLowerCase(), split[0], who].filter(Boolean).join(' ') + split[1] + turn(rest);
  return `${question.charAt(0).toUpperCase()}${question.slice(1).replace(/[.,;!?\s]+$/, '')}?`;
}
