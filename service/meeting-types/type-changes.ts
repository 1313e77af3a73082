/*
 * Serves the requests that make, change, copy, remove, archive and order a team's meeting types
 * and pick its default. A request body is parsed by a yup schema before its values are checked or
 * written, and a failed check throws, so nothing after it runs. Writes that must succeed together
 * share one store transaction. Names are compared through comparableName whenever a type is made,
 * renamed or copied, and the default type can be neither deleted nor archived while it holds that
 * place.
 */
import { array, boolean, object, string } from 'yup';
import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import {
  canBeDefault,
  comparableName,
  LONGEST_PAGE,
  LONGEST_TYPE_NAME,
  TEMPLATE_NAME,
} from '../../src/meeting-types/type-rules.ts';
import { hasVisibleText, toOneLine } from '../../src/ui/text.ts';
import { aLine } from '../server/a-line.ts';
import { meetingList, meetings, memberships } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { missingPermission, type Sends, type TeamContext } from '../server/routing.ts';
import { someOf } from '../server/some-of.ts';
import type { Condition, Store, Stored } from '../server/store.ts';
import {
  makeMeetingType,
  meetingTypes,
  reorderTypes,
  type StoredType,
  typesFor,
  typesOfTeam,
} from './meeting-types.ts';
import { aNoteCategory } from './note-category.ts';
import { mayChangeScope, mayWithType, type TypeContext } from './type-access.ts';

/**
 * The test lets undefined pass, so the same schema serves changes that leave the name out. Where a
 * name must be there, required() is added.
 */
const aName = aLine(LONGEST_TYPE_NAME).test(
  'visible',
  'A name is missing',
  (name) => name === undefined || hasVisibleText(name),
);
const aScope = string<MeetingType['scope']>().oneOf(['account', 'team']);
const aStatus = string<MeetingType['status']>().oneOf(['draft', 'published']);

/**
 * The value may be an empty string but has to be sent. Flags that weren't sent become false.
 */
const aTemplate = object({
  name: aName.matches(TEMPLATE_NAME).required(),
  value: string().defined(),
  upload: boolean().default(false),
  email: boolean().default(false),
});

/**
 * Schema of what meetings get from a type. The defaults keep objects that weren't sent from appearing with
 * empty fields.
 */
const contents = {
  script: object({ pages: array(string().defined().max(LONGEST_PAGE)).required() })
    .nullable()
    .optional()
    .default(undefined),
  noteTemplate: object({ categories: array(aNoteCategory).required(), email: boolean().default(false) })
    .nullable()
    .optional()
    .default(undefined),
  documentTemplates: array(aTemplate).nullable(),
};

export const aNewType = object({
  name: aName.required(),
  scope: aScope.required(),
  status: aStatus.required(),
});
const aTypeWithContents = aNewType.shape(contents);

/**
 * None of the fields is required, and one that wasn't sent stays undefined, which updateType takes
 * as "leave as it is".
 */
const aChange = object({
  name: aName.min(1),
  scope: aScope,
  status: aStatus,
  disabled: boolean(),
  activityType: aLine().nullable(),
  noteDestination: aLine().nullable(),
  autoLinkContact: boolean(),
  ...contents,
}).test(...someOf());

/**
 * Refuses a name that any type of the team has, also a draft, an archived type or a colleague's own. Own types of
 * people who left don't count, since nobody could rename them.
 */
function refuseUsedName(store: Store, teamId: string, name: string, ownId?: string): void {
  const wanted = comparableName(name);
  // An own type counts only while its creator has a membership in this team. The store is asked
  // for that last, after the name has matched, so most types cost no lookup.
  const isThere = ({ scope, createdBy }: StoredType) =>
    scope === 'team' || (createdBy && store.first(memberships, { teamId, accountId: createdBy }));
  const isUsed = typesOfTeam(store, teamId).some(
    (type) => type.$id !== ownId && comparableName(type.name) === wanted && isThere(type),
  );
  if (isUsed) throw new Refusal(409, 'validateMeetingType_duplicate_name');
}

/**
 * The three fields a type can't do without; the others may be left out. addType doesn't parse
 * them, so callers pass values that were checked before, as createType does.
 */
type NewType = Pick<MeetingType, 'name' | 'scope' | 'status'> & Partial<MeetingType>;

/**
 * Makes a type of the caller. If the page has given up waiting, none is made, since its name would block the
 * next try.
 */
export function addType({ store, caller, params: { teamId }, request }: TeamContext, type: NewType): string {
  if (type.scope === 'team' && !caller.may(teamId, 'meeting-types:team-wide.edit')) throw missingPermission();
  return store.transaction(() => {
    // The name is checked in the transaction that makes the type, so no other type can take it in
    // between.
    refuseUsedName(store, teamId, type.name);
    if (request.signal.aborted) throw new Refusal(400, 'request_given_up');
    return makeMeetingType(store, { teamId, accountId: caller.account.$id }, type).$id;
  });
}

export async function createType(context: TeamContext & Sends<typeof aTypeWithContents>): Promise<string> {
  const { documentTemplates, ...type } = await context.body(aTypeWithContents);
  // Templates that are null or weren't sent are stored as an empty list.
  return addType(context, { ...type, documentTemplates: documentTemplates ?? [] });
}

/** Refuses to take the default from the team, whose next meetings would begin without script and notes. */
function refuseForDefault(type: StoredType): void {
  if (type.default) throw new Refusal(409, 'meeting_type_is_default');
}

/** Changes the fields that were sent; null empties a field. */
export async function updateType({
  store,
  caller,
  type: { $id },
  body,
}: TypeContext & Sends<typeof aChange>): Promise<void> {
  const { documentTemplates, ...change } = await body(aChange);
  // Only the id comes from the context. The callback gets the stored type, so the checks and the
  // change rest on the same state, even if it changed while the body was awaited. A check that
  // throws leaves nothing to store.
  const updated = store.update(meetingTypes, $id, (type) => {
    // Passing the own id keeps a type from clashing with itself when its unchanged name is sent
    // along.
    if (change.name !== undefined) refuseUsedName(store, type.teamId, change.name, $id);
    if (change.scope && !mayChangeScope(caller, type, change.scope)) throw missingPermission();
    // Judges the type as it would be after the change. If that couldn't be the default, the change
    // is refused only when the type is the default now.
    if (!canBeDefault({ ...type, ...change })) refuseForDefault(type);
    // Templates that weren't sent are left out here, so the stored ones stay; null becomes an
    // empty list.
    return {
      ...change,
      ...(documentTemplates !== undefined && { documentTemplates: documentTemplates ?? [] }),
    };
  });
  if (!updated) throw new Refusal(404, 'meeting_type_not_found');
}

/**
 * Finds the first free name for a copy. An earlier ending is cut off first, so copying "Intro
 * (Copy 2)" tries "Intro (Copy)", then "Intro (Copy 2)", then "Intro (Copy 3)", and never stacks
 * endings. Unlike refuseUsedName, it also avoids names of types whose creators have left.
 */
function nameOfCopy(store: Store, teamId: string, name: string): string {
  const used = new Set(typesOfTeam(store, teamId).map((type) => comparableName(type.name)));
  const start = name.replace(/ \(Copy(?: \d+)?\)$/, '');
  for (let number = 1; ; number++) {
    const ending = number === 1 ? ' (Copy)' : ` (Copy ${number})`;
    // The start is shortened by the length of the ending, 7 characters for " (Copy)" and 9 for "
    // (Copy 2)", so a long name loses its tail and not its number.
    const free = toOneLine(start.slice(0, LONGEST_TYPE_NAME - ending.length)) + ending;
    if (!used.has(comparableName(free))) return free;
  }
}

const aCopy = object({ cloneScope: aScope.required() });

/** Copies a type for the caller. The copy can be used even when the original is archived. */
export async function cloneType({
  store,
  caller,
  type,
  body,
}: TypeContext & Sends<typeof aCopy>): Promise<string> {
  const { cloneScope: scope } = await body(aCopy);
  // Leaves out what belongs to the original alone. The remaining fields, among them the status, go
  // into the copy, so a copied draft is a draft too.
  const { teamId, $id: _id, $createdAt: _created, $updatedAt: _updated, ...contents } = type;
  if (!caller.may(teamId, scope === 'team' ? 'meeting-types.edit_team' : 'meeting-types.edit')) {
    throw missingPermission();
  }
  // Choosing the name and making the copy share a transaction, or two copies made at once could
  // get the same name.
  return store.transaction(() => {
    const name = nameOfCopy(store, teamId, type.name);
    const creator = { teamId, accountId: caller.account.$id };
    // The spread comes first so that the fields after it win over those of the original.
    const copy = { ...contents, name, scope, createdBy: creator.accountId, default: false, disabled: false };
    return makeMeetingType(store, creator, copy).$id;
  });
}

/** Removes the types, unless one is the default. Their meetings become "General", and keep their notes and script. */
function removeTypes(store: Store, types: (StoredType & Stored)[]): void {
  // Checked for all types before the first write, so one default among them keeps the others from
  // being removed too.
  types.forEach(refuseForDefault);
  store.transaction(() => {
    for (const { $id: meetingTypeId, teamId } of types) {
      const ofType: Condition = ['teamId = ? AND meetingTypeId = ?', teamId, meetingTypeId];
      for (const { $id } of store.findPage(meetingList, [ofType], { orderBy: 'id', limit: -1 })) {
        // Meetings are detached before their type goes, so none is left pointing to a type that
        // doesn't exist.
        store.update(meetings, $id, { meetingTypeId: null });
      }
      store.remove(meetingTypes, meetingTypeId);
    }
  });
}

export const deleteType = ({ store, type }: TypeContext): void => removeTypes(store, [type]);

const someTypes = object({ meetingTypeIds: array(string().required()).required() });

type TypesContext = TeamContext & Sends<typeof someTypes>;

/**
 * The named types of the team; unknown ids are ignored. Refuses all when the caller lacks the right to one.
 */
async function namedTypes(context: TypesContext, action: 'edit' | 'delete') {
  const { meetingTypeIds } = await context.body(someTypes);
  // Goes through the team's types rather than the sent ids. An id sent twice therefore yields its
  // type once, and ids of other teams count as unknown.
  const named = typesOfTeam(context.store, context.params.teamId).filter(({ $id }) =>
    meetingTypeIds.includes($id),
  );
  // With no known id the list is empty and passes, so the request then does nothing instead of
  // failing.
  if (!named.every((type) => mayWithType(context.caller, action, type))) throw missingPermission();
  return named;
}

export async function archiveTypes(context: TypesContext): Promise<void> {
  const types = await namedTypes(context, 'edit');
  // A default type refuses the whole request before any type is archived.
  types.forEach(refuseForDefault);
  context.store.transaction(() => {
    for (const { $id } of types) context.store.update(meetingTypes, $id, { disabled: true });
  });
}

export async function deleteTypes(context: TypesContext): Promise<void> {
  removeTypes(context.store, await namedTypes(context, 'delete'));
}

const anOrder = someTypes.shape({ scope: aScope.required() });

export async function reorder({
  store,
  caller,
  params: { teamId },
  body,
}: TeamContext & Sends<typeof anOrder>): Promise<void> {
  const { scope, meetingTypeIds } = await body(anOrder);
  // Keeps only ids of the sent scope that typesFor gives this caller. Filtering the sent list
  // preserves its order: from c, x, a with x in the other scope, c, a is passed on.
  const known = typesFor(store, caller, teamId).filter((type) => type.scope === scope);
  const isKnown = (id: string) => known.some(({ $id }) => $id === id);
  reorderTypes(store, teamId, meetingTypeIds.filter(isKnown));
}

const aDefault = object({ meetingTypeId: string().nullable() });

/** Makes one type the team's default, or none. */
export async function setDefault({
  store,
  caller,
  params: { teamId },
  body,
}: TeamContext & Sends<typeof aDefault>): Promise<void> {
  const { meetingTypeId } = await body(aDefault);
  // Null or a missing id skips these checks and matches no type below, which leaves the team
  // without a default.
  if (meetingTypeId) {
    const wanted = typesFor(store, caller, teamId).find(({ $id }) => $id === meetingTypeId);
    if (!wanted) throw new Refusal(404, 'meeting_type_not_found');
    if (!canBeDefault(wanted)) throw new Refusal(409, 'meeting_type_not_for_all');
  }
  store.transaction(() => {
    // Visits all types of the team, not just those typesFor gives the caller, so that no second
    // default remains. Only differences are written: going from A to B updates A and B and leaves
    // C alone.
    for (const type of typesOfTeam(store, teamId)) {
      const isDefault = type.$id === meetingTypeId;
      if (type.default !== isDefault) store.update(meetingTypes, type.$id, { default: isDefault });
    }
  });
}
