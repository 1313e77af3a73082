import { jsonrepair } from 'jsonrepair';

// What has parts is asked for by a form. Most servers keep a model to its schema while it writes. The others may ignore or refuse
// it, and hardly any shows it to the model, so that the form stands beside the task in words, too.

/** Part of an answer, as a JSON schema. */
export interface Part {
  type?: 'array' | 'boolean' | 'null' | 'number' | 'object' | 'string';
  description?: string;
  enum?: string[];
  items?: Part;
  properties?: AnswerForm;
  required?: string[];
  additionalProperties?: false;
  anyOf?: Part[];
}

/** Parts of an answer by their names. */
export type AnswerForm = Record<string, Part>;

export const aText = (description?: string): Part => ({ type: 'string', description });
export const aNumber = (description?: string): Part => ({ type: 'number', description });
/** One of these names. Servers refuse a form with a list that is empty or repeats one, as people's dropdowns may. */
export const oneOf = (names: string[], description?: string): Part => ({
  type: 'string',
  enum: names.length > 0 ? [...new Set(names)] : undefined,
  description,
});
export const listOf = (items: Part, description?: string): Part => ({ type: 'array', items, description });
export const aRecord = (properties: AnswerForm): Part => ({
  type: 'object',
  properties,
  required: Object.keys(properties),
  additionalProperties: false,
});

/** Part with a place of its own for what the material doesn't tell. */
export const orNothing = ({ description, ...part }: Part): Part => ({
  anyOf: [part, { type: 'null' }],
  description,
});

/** Names for parts that are called by people's words. Some servers take nothing but plain letters. */
export function namesFor(words: string[]): string[] {
  const names: string[] = [];
  for (const text of words) {
    const plain = text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
    let name =
      plain
        .match(/[a-z0-9]+/g)
        ?.join('_')
        .slice(0, 40) ?? 'part';
    while (names.includes(name)) name += '_';
    names.push(name);
  }
  return names;
}

function tellPart({ type, anyOf, enum: names, items, properties = {} }: Part): string {
  if (anyOf) return anyOf.map(tellPart).join(' or ');
  if (names) return `one of ${names.map((name) => JSON.stringify(name)).join(', ')}`;
  if (items) return `[${tellPart(items)}, …]`;
  if (type === 'object') {
    const parts = Object.entries(properties).map(([name, part]) => `"${name}": ${tellPart(part)}`);
    return `{${parts.join(', ')}}`;
  }
  return { boolean: 'true or false', number: 'a number', null: 'null' }[type as string] ?? 'a text';
}

/** A form in words, for models that don't see its schema. */
export function tellForm(form: AnswerForm): string {
  const parts = Object.entries(form).map(
    ([name, part]) => `- "${name}"${part.description ? ` (${part.description})` : ''}: ${tellPart(part)}`,
  );
  return `Answer with one JSON object, and no word beside it. It has these parts, with null for what the material does not tell:\n${parts.join('\n')}`;
}

/** Letters and digits of a text, by which names of parts and copied words are known again. */
export const bare = (text: string): string => text.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

function findParts(found: unknown, form: AnswerForm): Record<string, unknown> | undefined {
  if (Object(found) !== found || Array.isArray(found)) return undefined;
  const written = Object.entries(found as object);
  const parts = Object.keys(form).flatMap((name) => {
    const part = written.find(([each]) => bare(each) === bare(name));
    return part ? [[name, part[1]]] : [];
  });
  // Some put all of it into another object.
  if (parts.length === 0 && written.length === 1) return findParts(written[0]![1], form);
  return parts.length > 0 || written.length === 0 ? Object.fromEntries(parts) : undefined;
}

/** Parts of an answer by their names. Undefined for a text that doesn't keep to its form. */
export function readAnswer(text: string, form: AnswerForm): Record<string, unknown> | undefined {
  const json = text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1);
  try {
    return findParts(JSON.parse(json), form);
  } catch {}
  const known = bare(JSON.stringify(form));
  // Quotes within a text may have ended it for the repair, which then takes its other words for names of parts.
  const refuseOthers = (name: string, part: unknown) => {
    if (known.includes(bare(name)) || Number(name) >= 0) return part;
    throw new SyntaxError(name);
  };
  try {
    return findParts(JSON.parse(jsonrepair(json), refuseOthers), form);
  } catch {}
}
