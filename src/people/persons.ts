import {
  infiniteQueryOptions,
  queryOptions,
  skipToken,
  useInfiniteQuery,
  useQuery,
} from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useListRefresh } from '../core/api/list-refresh.ts';
import { nextPageRequest, type PageRequest } from '../core/api/paged-lists.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useChange } from '../core/change.ts';
import { useFailureAlert } from '../core/failure-alert.ts';
import { meetingListKeys } from '../meetings/meetings.ts';
import type { SelectOption } from '../ui/select-option.ts';
import type { PersonField } from './field-types.ts';

const { getPersons: listPath, getPersonById: personPath, updatePersonMeta: metaPath } = endpoints.v1.teams;

export interface PersonEmail {
  value: string;
  /** One of `EMAIL_TYPES`. */
  type: string;
}

export interface PersonPhoneNumber {
  /** Phone number in international form. */
  value: string;
  /** One of `PHONE_TYPES`. */
  type: string;
}

/** Somebody outside the team with whom its members have spoken. */
export interface Person {
  $id: string;
  $createdAt: string;
  $updatedAt: string;
  firstName?: string;
  lastName?: string;
  /** The person's types, from `TYPES_FILTERS_OPTIONS`. */
  tags?: string[];
  emails?: PersonEmail[];
  phoneNumbers?: PersonPhoneNumber[];
  /** The team's own fields with this person's values. */
  fields?: PersonField[];
}

/** A person's full name; empty if only an address or a phone number is known. */
export const getPersonName = ({ firstName = '', lastName = '' }: Person) =>
  `${firstName.trim()} ${lastName.trim()}`.trim();

export type PersonSortOrder =
  'RELEVANCE' | 'UPDATED_AT_DESC' | 'UPDATED_AT_ASC' | 'ALPHABETICAL_ASC' | 'ALPHABETICAL_DESC';

export const SORTING_ORDER_OPTIONS: SelectOption<PersonSortOrder>[] = [
  { label: 'Relevance', value: 'RELEVANCE' },
  { label: 'New To Old', value: 'UPDATED_AT_DESC' },
  { label: 'Old To New', value: 'UPDATED_AT_ASC' },
  { label: 'A - Z', value: 'ALPHABETICAL_ASC' },
  { label: 'Z - A', value: 'ALPHABETICAL_DESC' },
];

export const EMAIL_TYPES: SelectOption[] = [
  { label: 'Work', value: 'work' },
  { label: 'Other', value: 'other' },
];

export const PHONE_TYPES: SelectOption[] = [
  { label: 'Home', value: 'home' },
  { label: 'Mobile', value: 'mobile' },
  { label: 'Work', value: 'work' },
  { label: 'Other', value: 'other' },
];

export const PERSONS_PAGE_LIMIT = 20;

interface PersonFilters {
  limit?: number;
  orderBy?: PersonSortOrder;
  /** Part of a name, an e-mail address or a phone number. */
  hint?: string;
  /** Types, one of which a person must have. */
  tag?: string[];
  personIds?: string[];
}

export interface PersonListPage {
  items: Person[];
  /** Number of matching persons on all pages. */
  total: number;
  next?: string | null;
}

async function getPersons(
  { teamId, limit, cursor, orderBy, hint, tag, personIds }: PersonFilters & PageRequest & { teamId: string },
  signal?: AbortSignal,
) {
  const params = {
    limit: limit || undefined,
    cursor,
    orderBy,
    hint: hint || undefined,
    tag,
    personIds,
  };
  return (await instance.get(listPath(teamId), { params, signal })).data;
}

const NOBODY: ApiResponse<PersonListPage> = { data: { items: [], total: 0 } };

type PersonsOfTeam = PersonFilters & { teamId?: string };

const readPersons =
  ({ teamId, ...filters }: PersonsOfTeam) =>
  async (request: PageRequest, signal?: AbortSignal) =>
    teamId ? getPersons({ ...filters, ...request, teamId }, signal) : NOBODY;

const personsKey = (teamId?: string) => ['persons', teamId];

function personsQuery({ teamId, ...filters }: PersonsOfTeam) {
  const { limit, orderBy, hint, tag, personIds, ...others } = filters;
  return infiniteQueryOptions({
    // Whatever else is filtered by belongs to the key as well, or the old list would stay.
    queryKey: [...personsKey(teamId), limit, orderBy, hint, tag, personIds, ...Object.values(others)],
    queryFn: ({ pageParam, signal }) => readPersons({ teamId, ...filters })(pageParam, signal),
    initialPageParam: { limit } as PageRequest,
    getNextPageParam: ({ data: { next } }, pages) =>
      nextPageRequest(
        next,
        pages.reduce((sum, { data }) => sum + data.items.length, 0),
      ),
  });
}

/** A team's persons, page after page. */
export function usePersons({ config, ...filters }: PersonsOfTeam & { config?: ReadConfig }) {
  const query = personsQuery(filters);
  const list = useInfiniteQuery({ ...query, ...config });
  useListRefresh('items', { queryKey: query.queryKey, readPage: readPersons(filters), list: list.data });
  useFailureAlert(list.error);
  return list;
}

export interface PersonIds {
  teamId: string;
  personId: string;
}

async function getPersonById({ teamId, personId }: PersonIds) {
  return (await instance.get(personPath(teamId, personId))).data;
}

const personQuery = (ids: PersonIds) =>
  queryOptions({
    queryKey: ['person-by-id', ids.teamId, ids.personId],
    queryFn: () => getPersonById(ids),
    select: ({ data }) => data,
  });

export function useGetPersonById(ids: PersonIds, config?: ReadConfig) {
  // Colleagues and meetings add to a person whose page is open.
  return useQuery({ ...personQuery(ids), refetchOnWindowFocus: 'always', ...config });
}

/** Name of the team's person with this phone number; empty if there is none. */
export const nameAtNumberQuery = (teamId?: string, phoneNumber?: string) =>
  queryOptions({
    queryKey: [...personsKey(teamId), 'at', phoneNumber],
    queryFn:
      teamId && phoneNumber ? ({ signal }) => getPersons({ teamId, hint: phoneNumber }, signal) : skipToken,
    select: ({ data }) => {
      const isTheirs = ({ phoneNumbers = [] }: Person) =>
        phoneNumbers.some(({ value }) => value === phoneNumber);
      return data.items.filter(isTheirs).map(getPersonName).find(Boolean) ?? '';
    },
  });

/** Query keys of the person and of every list that shows it. */
export const personKeys = (ids: PersonIds) => [personQuery(ids).queryKey, personsKey(ids.teamId)];

type Contact = PersonEmail | PersonPhoneNumber;

/**
 * Merges an edited list with the stored one: keeps what others added meanwhile, and leaves out what they
 * removed.
 */
function joinLists<Entry extends Contact>(now: Entry[], before: Entry[], edited: Entry[]): Entry[] {
  const holds = (list: Entry[], { value }: Entry) => list.some((entry) => entry.value === value);
  return [
    ...edited.filter((entry) => holds(now, entry) || !holds(before, entry)),
    ...now.filter((entry) => !holds(before, entry) && !holds(edited, entry)),
  ];
}

type PersonMeta = Pick<Person, 'firstName' | 'lastName' | 'tags' | 'emails' | 'phoneNumbers'>;

/** Applies the member's edits to the person as it is stored now. */
function applyChange(now: Person, before: Person, edited: PersonMeta): Person {
  const changed = Object.entries(edited).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name as keyof PersonMeta]),
  );
  const person: Person = { ...now, ...Object.fromEntries(changed) };
  for (const name of ['emails', 'phoneNumbers'] as const) {
    const list = edited[name];
    if (list) person[name] = joinLists<Contact>(now[name] ?? [], before[name] ?? [], list);
  }
  return person;
}

interface MetaUpdate {
  teamId: string;
  /** The person as it was when editing began. */
  person: Person;
  edited: PersonMeta;
}

/**
 * Changes a person's names, types, e-mail addresses or phone numbers. What others have changed since stays.
 */
async function updatePersonMeta({ teamId, person, edited }: MetaUpdate): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { data: now } = await getPersonById({ teamId, personId: person.$id });
    const { $id, $createdAt, $updatedAt, ...body } = applyChange(now, person, edited);
    await instance.put(metaPath(teamId, $id), body, unlessOvertaken);
  });
}

export const useUpdatePersonMeta = (success: string) =>
  useChange(updatePersonMeta, {
    success,
    // A number that is entered brings along the meetings that were held with it.
    refresh: ({ teamId, person }) => [
      ...personKeys({ teamId, personId: person.$id }),
      ...meetingListKeys({ teamId }),
    ],
  });
