/*
 * Answers a request for a team's persons, one page at a time. Hint, ids and types become
 * conditions for the database, and the order becomes a sort key in two forms, as SQL and as a
 * function. The function writes the last person's key into the cursor, which the next request
 * compares with the SQL key. Both forms must therefore give the same text, or persons would be
 * skipped or repeated.
 */
import { TYPES_FILTERS_OPTIONS } from '../../src/people/person-types.ts';
import type { PersonListPage } from '../../src/people/persons.ts';
import { toPlainLetters, typedNumber } from '../../src/ui/text.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, TeamContext } from '../server/routing.ts';
import { type Condition, holdsOneOf, isOneOf, passesTicks } from '../server/store.ts';
import { fieldsOnPersons } from './person-fields.ts';
import { ofTeam, personList, type StoredPerson, toPerson, toPlain, withHeardValues } from './persons.ts';

const LARGEST_PAGE = 1000;
const LONGEST_HINT = 255;

/** Order of a list, once for the database and once for a found person, from whom the next page starts. */
interface Sorting {
  key: Condition;
  keyOf: (person: StoredPerson) => string;
  isDescending: boolean;
}

function sortingOf(order: string, hint: string): Sorting {
  const isDescending = !order.endsWith('_ASC');
  const nameOf = ({ sortName }: StoredPerson) => toPlainLetters(sortName);
  if (order.startsWith('ALPHABETICAL')) return { key: ['sortName'], keyOf: nameOf, isDescending };
  if (order.startsWith('UPDATED_AT') || !hint) {
    return { key: ['updatedAt'], keyOf: (person) => person.$updatedAt, isDescending };
  }
  // Persons with a name that begins with the hint come first.
  return {
    key: [`(instr(' ' || sortName, ?) = 0) || sortName`, ` ${hint}`],
    // For the hint "ann", "anna berg" becomes "0anna berg" and "joanna ohart" becomes "1joanna
    // ohart". The space in front ties the hint to the beginning of a word.
    keyOf: (person) => (` ${nameOf(person)}`.includes(` ${hint}`) ? '0' : '1') + nameOf(person),
    isDescending: false,
  };
}

/** Form of a typed text for searching. A longer one would have more words than the database takes conditions. */
export const toHint = (text: string) => toPlain(toPlainLetters(text.slice(0, LONGEST_HINT)));

/** Conditions for a hint. */
export const searchFor = (hint: string): Condition[] => {
  const number = typedNumber(hint);
  // A phone number stays one run of digits despite its spaces. Other words may stand in any order,
  // but each must be found.
  const words = number === undefined ? hint.split(' ') : [number];
  return words.map((word) => ['instr(searchText, ?) > 0', word]);
};

const TYPES = TYPES_FILTERS_OPTIONS.map(({ value }) => value);

const hasOneType = (types: string[]): Condition => [holdsOneOf('tags'), JSON.stringify(types)];

const unlessEmpty = (condition: string, values: string[]): Condition[] =>
  values.length > 0 ? [[condition, JSON.stringify(values)]] : [];

/** Cursor of a page: sort key and id of the last person before it. */
function readCursor(cursor: string): [key: string, id: string] {
  // The id comes first because a key such as "anna berg" has spaces itself, which the join
  // restores.
  const [id, ...key] = Buffer.from(cursor, 'base64url').toString().split(' ');
  if (!id) throw new Refusal(400, 'validation_error', 'There is no such cursor');
  return [key.join(' '), id];
}

const writeCursor = (key: string, id: string) => Buffer.from(`${id} ${key}`).toString('base64url');

export function listPersons({
  store,
  params: { teamId },
  query,
}: TeamContext & Asks<'hint' | 'personIds' | 'tag' | 'orderBy' | 'cursor' | 'limit'>): PersonListPage {
  const hint = toHint(query.get('hint') ?? '');
  const types = query.getAll('tag');
  // Kept apart from the cursor's condition, so that the total counts all pages.
  const conditions = [
    ofTeam(teamId),
    ...searchFor(hint),
    ...unlessEmpty(isOneOf('id'), query.getAll('personIds')),
    ...(types.length > 0 ? [passesTicks(TYPES, types, hasOneType)] : []),
  ];
  const { key, keyOf, isDescending } = sortingOf(query.get('orderBy') ?? 'RELEVANCE', hint);
  const [text, ...values] = key;
  const direction = isDescending ? 'DESC' : 'ASC';
  const cursor = query.get('cursor');
  // The id decides between equal keys. Values for the key's own placeholder come before the
  // cursor's, as in the SQL.
  const after: Condition[] = cursor
    ? [[`(${text}, id) ${isDescending ? '<' : '>'} (?, ?)`, ...values, ...readCursor(cursor)]]
    : [];
  // A missing, zero or unreadable limit gives 25, -5 gives 1 and 5000 gives 1000.
  const limit = Math.min(Math.max(Number(query.get('limit')) || 25, 1), LARGEST_PAGE);
  const fields = fieldsOnPersons(store, teamId);
  // Each person is sent with the whole list of fields, so its length is passed along too.
  const { found, isLast } = store.findPart(personList, [...conditions, ...after], {
    orderBy: [`${text} ${direction}, id ${direction}`, ...values],
    limit,
    beside: JSON.stringify(fields).length,
  });
  const last = found.at(-1);
  return {
    items: found.map((person) => toPerson(withHeardValues(store, person), fields)),
    total: store.count(personList, conditions),
    next: !isLast && last ? writeCursor(keyOf(last), last.$id) : null,
  };
}
