import { findFilterTags } from '../../src/integrations/integration-catalog.ts';
import { BOT_TAGS, SOURCE_TAGS } from '../../src/meetings/source-tags.ts';
import { toPlainLetters } from '../../src/ui/text.ts';
import { listIntegrations } from '../integrations/team-integrations.ts';
import { searchFor, toHint } from '../people/person-list.ts';
import { personList } from '../people/persons.ts';
import { pauseIfDue } from '../server/let-others-work.ts';
import { readPage } from '../server/read-page.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, TeamContext } from '../server/routing.ts';
import { type Condition, holdsOneOf, isOneOf, passesTicks } from '../server/store.ts';
import { listedSource, neverHeld } from './feeding-sources.ts';
import { followCalendars } from './follow-calendars.ts';
import { meetingList } from './meetings.ts';
import { withParticipants } from './persons-met.ts';

function readStatuses(text: string): string {
  try {
    const statuses: unknown = JSON.parse(text);
    if (Array.isArray(statuses) && statuses.every((one) => typeof one !== 'object')) return text;
  } catch {
    // Refused below, like any JSON that is no list.
  }
  throw new Refusal(400, 'validation_error', 'status must be a list as JSON text');
}

export function readTime(text: string): string {
  const time = new Date(text);
  // JavaScript takes "5" for a date too, and February 30 for March 2.
  const day = text.slice(0, 10);
  const midnight = new Date(`${day}T00:00Z`);
  const isDay = !Number.isNaN(midnight.getTime()) && midnight.toISOString().startsWith(day);
  if (!isDay || Number.isNaN(time.getTime()))
    throw new Refusal(400, 'validation_error', `"${text}" is no date`);
  return time.toISOString();
}

const PICTURES = ['audio', 'video'];
const BOTS: string[] = BOT_TAGS.map(({ value }) => value);
/** Tags that tell by which way a meeting's sound came. */
const WAYS: string[] = SOURCE_TAGS.map(({ value }) => value).filter((tag) => !PICTURES.includes(tag));

const hasTag = (tags: string[]) =>
  `EXISTS (SELECT 1 FROM json_each(tags) WHERE value IN ('${tags.join("', '")}'))`;

const hasGuests = 'json_array_length(personIds) > 0';

const IS_EMPTY = `status IN ('completed', 'failed') AND duration = 0`;

/** Conditions for tags that no meeting has stored, since they follow from its other fields. */
const KINDS = Object.entries({
  unknown_source: `duration > 0 AND NOT ${hasTag([...WAYS, ...PICTURES, ...BOTS])}`,
  audio: `${hasTag(WAYS)} AND NOT ${hasTag(['video'])}`,
  empty: IS_EMPTY,
  external: hasGuests,
  internal: `status = 'completed' AND NOT private AND NOT ${hasGuests}
    AND participantCount > 0`,
});

function hasOneTag(tags: string[]): Condition {
  const kinds = KINDS.filter(([tag]) => tags.includes(tag)).map(([, isOfKind]) => ` OR (${isOfKind})`);
  return [holdsOneOf('tags') + kinds.join(''), JSON.stringify(tags)];
}

/** What the boxes of a filter ask of a meeting. Some questions are only about those that have one of the options. */
interface Question {
  options: string[];
  isOfSome?: boolean;
}

const ABOUT_SOURCES: Question[] = [
  { options: [...WAYS, 'unknown_source'] },
  { options: ['voicemail', 'outbound_phone', 'inbound_phone'], isOfSome: true },
  { options: PICTURES },
];

const aboutTags = (systems: string[]): Question[] => [
  { options: [...systems, ...BOTS] },
  { options: BOTS, isOfSome: true },
  { options: ['internal', 'external'] },
];

/**
 * Condition for the filters "Sources" and "Tags", which come in one list. A meeting has to pass each question of which a box is
 * ticked, so that an unticked one hides what no other answer brings. Within a question, a further tick only adds.
 */
function passesTags(ticked: string[], team: TeamContext): Condition {
  const systems = findFilterTags(listIntegrations(team), ticked).map(({ value }) => value);
  const conditions = [ABOUT_SOURCES, aboutTags(systems)].flatMap((questions) => {
    const boxes = new Set(questions.flatMap(({ options }) => options));
    const areMostTicked = ticked.filter((tag) => boxes.has(tag)).length > boxes.size / 2;
    return questions.flatMap(({ options, isOfSome = false }) => {
      const chosen = options.filter((tag) => ticked.includes(tag));
      return chosen.length > 0 ? [passesTicks(options, chosen, hasOneTag, isOfSome || areMostTicked)] : [];
    });
  });
  const isAnyTag = aboutTags(systems).some(({ options }) => options.some((tag) => ticked.includes(tag)));
  if (isAnyTag && !ticked.includes('empty')) conditions.push([`(${IS_EMPTY}) IS NOT TRUE`]);
  if (!isAnyTag && ticked.includes('empty')) conditions.push([IS_EMPTY]);
  return [
    conditions.map(([text]) => `(${text})`).join(' AND ') || 'TRUE',
    ...conditions.flatMap(([, ...values]) => values),
  ];
}

/**
 * Condition for a text in a meeting's name or among its participants. Those of calls are known as persons only. The host
 * has a filter of their own.
 */
function holdsWords(text: string): Condition {
  const words = toPlainLetters(text.trim());
  // Two or three digits stand in many phone numbers.
  const persons = /^\d{1,3}$/.test(words) ? [] : searchFor(toHint(text));
  const isMeant = persons.map(([condition]) => `(${condition})`).join(' AND ') || 'FALSE';
  const meant = `SELECT id FROM ${personList.table} WHERE ${isMeant}`;
  const values = persons.flatMap(([, ...wanted]) => wanted);
  return [
    // Mostly nobody is meant, and then each meeting's persons needn't be looked at.
    `instr(searchText, ?) > 0
     OR (EXISTS (${meant}) AND EXISTS (SELECT 1 FROM json_each(personIds) WHERE value IN (${meant})))`,
    ...[words, ...values, ...values],
  ];
}

/** Conditions for the filters of a request. */
export const FILTERS = {
  fromDate: ([from = '']) => ['startTime >= ?', readTime(from)],
  toDate: ([to = '']) => ['startTime <= ?', readTime(to)],
  status: ([statuses = '']) => [isOneOf('status'), readStatuses(statuses)],
  description: ([text = '']) => holdsWords(text),
  accountId: (ids) => [isOneOf('accountId'), JSON.stringify(ids)],
  // The text "null" asks for the built-in type, and for no linked record.
  meetingTypeId: (ids) => [isOneOf(`coalesce(meetingTypeId, 'null')`), JSON.stringify(ids)],
  externalContactId: (ids) => [isOneOf(`coalesce(externalContactId, 'null')`), JSON.stringify(ids)],
  tag: passesTags,
  personIds: (ids) => [holdsOneOf('personIds'), JSON.stringify(ids)],
} satisfies Record<string, (values: string[], team: TeamContext) => Condition>;

export async function listMeetings(
  context: TeamContext & Asks<keyof typeof FILTERS | 'cursor' | 'orderBy' | 'limit' | 'page'>,
) {
  const {
    caller,
    store,
    params: { teamId },
    query,
  } = context;
  const { $id: ownId } = caller.account;
  // Calendars are followed every second. A list that is opened sooner after connecting one would lack its meetings for long.
  followCalendars(store, { teamId, accountId: ownId });
  const filters = Object.entries(FILTERS).flatMap(([name, toCondition]) => {
    const values = query.getAll(name as keyof typeof FILTERS).filter((value) => value !== '');
    return values.length > 0 ? [toCondition(values, context)] : [];
  });
  const rights = (action: 'view' | 'delete') =>
    [caller.may(teamId, `meetings.${action}`), caller.may(teamId, `meetings.${action}_team`)].map(Number);
  const isVisible: Condition = ['(accountId = ? AND ?) OR (private = 0 AND ?)', ownId, ...rights('view')];
  // Lists show a deleted meeting, with a mark, to those who may restore it.
  const isThere: Condition = ['deletionId IS NULL OR iif(accountId = ?, ?, ?)', ownId, ...rights('delete')];
  const conditions: Condition[] = [['teamId = ?', teamId], isVisible, isThere, ...filters];

  // The cursor holds the time and id of the last meeting before the page, and the total, which isn't counted again.
  const [time = '0', id = '', known] = query.get('cursor')?.split('_') ?? [];
  const isFirst = time === '0';
  const [direction, beyond] = query.get('orderBy') === 'dateASC' ? ['ASC', '>'] : ['DESC', '<'];
  const after: Condition = [`(startTime, id) ${beyond} (?, ?)`, time, id];
  const { limit, offset } = readPage(query, 25);
  const began = performance.now();
  const { found, isLast } = store.findPart(meetingList, isFirst ? conditions : [...conditions, after], {
    orderBy: `startTime ${direction}, id ${direction}`,
    limit,
    offset,
  });
  const isWhole = isFirst && offset === 0 && isLast;
  if (isFirst && !isWhole) await pauseIfDue(began);
  const total = isWhole ? found.length : isFirst ? store.count(meetingList, conditions) : Number(known);
  const last = found.at(-1);
  const named = await withParticipants(store, found);
  return {
    meetings: named.map((meeting) => ({
      ...meeting,
      activeSource: listedSource(store, meeting),
      neverHeld: neverHeld(store, meeting),
    })),
    total,
    next: !isLast && last ? `${last.startTime}_${last.$id}_${total}` : null,
  };
}
