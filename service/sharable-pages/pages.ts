import { array, object, string } from 'yup';
import { LONGEST_PAGE_TITLE } from '../../src/core/text-limits.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import {
  getSharablePageScope,
  LAYOUT_OPTIONS,
  type LayoutId,
  MOST_DESCRIPTION,
} from '../../src/sharing/page-tables.ts';
import type { NewDatasource, SharablePageRecord } from '../../src/sharing/sharable-pages.ts';
import { containsText } from '../../src/ui/text.ts';
import { findMeeting, type MeetingContext, mayWithMeeting } from '../meetings/meeting-access.ts';
import { meetings, nameOfMeeting } from '../meetings/meetings.ts';
import { aLine } from '../server/a-line.ts';
import { newId } from '../server/ids.ts';
import { findAll, readAll, replyLong } from '../server/read-long-lists.ts';
import { Refusal } from '../server/refusal.ts';
import {
  type Access,
  type Asks,
  answerJson,
  member,
  missingPermission,
  type Sends,
  type TeamContext,
} from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { isEqual, kind, type Store, type Stored } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import { findSnippet } from '../snippets/snippets.ts';
import { issueShareToken, readLifetime } from './share-tokens.ts';
import { findSource, findSources } from './sources.ts';

type Page = SharablePageRecord & { teamId: string };

export const sharablePages = kind<Omit<Page, keyof Stored>>('sharable-pages', { mostOfTeam: 5_000_000 });

type Action = 'view' | 'edit' | 'delete';

/** Whether the caller's role allows an action on pages of the given owner. */
const mayDoWith = (caller: Caller, action: Action, teamId: string, ownerId: string) =>
  caller.may(teamId, getSharablePageScope(action, ownerId, caller.account.$id));

type Meetings = Pick<Map<string, Meeting>, 'get'>;

/** Right to one page, among the meetings that it shows. Their owners may see it too. */
function mayWithPage(
  caller: Caller,
  action: Action,
  page: Omit<Page, keyof Stored>,
  shown: Meetings = new Map(),
): boolean {
  const { teamId, accountId, meetingIds } = page;
  const { $id: ownId } = caller.account;
  if (mayDoWith(caller, action, teamId, accountId)) return true;
  return (
    action === 'view' &&
    mayDoWith(caller, action, teamId, ownId) &&
    meetingIds.some((id) => shown.get(id)?.accountId === ownId)
  );
}

const meetingsOf = (store: Store, { meetingIds }: Pick<Page, 'meetingIds'>) =>
  store.getAll(meetings, meetingIds);

type PageAccess = Access<{ page: Page & Stored }>;

function mayDo(action: Action): PageAccess {
  return (context) => {
    member(context);
    const { store, caller, params } = context;
    const { teamId, sharablePageId, referenceId } = params;
    const page = sharablePageId
      ? store.get(sharablePages, sharablePageId)
      : store.first(sharablePages, { teamId, referenceId });
    if (page?.teamId !== teamId) throw new Refusal(404, 'submittal_not_found');
    if (!mayWithPage(caller, action, page!, meetingsOf(store, page!))) throw missingPermission();
    return { page: page! };
  };
}

/** Access to the page in the path, which the route then has as `page`. */
export const mayViewPage = mayDo('view');
export const mayEditPage = mayDo('edit');
export const mayDeletePage = mayDo('delete');

type PageContext = TeamContext & { page: Page & Stored };

/**
 * Page as the caller may know it: of a meeting that the caller may not see, items have nothing but their own id, and a page that
 * was named for a snippet has another name. Those of a deleted meeting keep their places until it's restored.
 */
function tellPage(caller: Caller, page: Page & Stored, shown: Meetings): Page & Stored {
  let { title } = page;
  const datasources = page.datasources.map((item) => {
    const { $id, meetingId, type, sourceId, nickname } = item;
    const meeting = shown.get(meetingId);
    if (!meeting) return { $id, meetingId, type, sourceId: '' };
    const snippet = meeting.recordingSnippets.find((one) => one.$id === sourceId);
    if (mayWithMeeting(caller, 'view', meeting)) {
      if (!meeting.deletionId) return item;
      const itsTitle = nickname || (type === 'snippet' ? snippet?.title : sourceId);
      // Editors that were opened before know it by its source.
      return { ...item, isHidden: true, title: itsTitle, deletedMeeting: nameOfMeeting(meeting) };
    }
    if (snippet?.title === page.title) title = 'Private snippet';
    return { $id, meetingId, type, sourceId: $id, isHidden: true };
  });
  return { ...page, title, datasources };
}

/** Right to make pages of a meeting: it is the right to edit those of the meeting's owner. */
function mayMakePageOf(caller: Caller, meeting: Meeting | undefined): boolean {
  return meeting !== undefined && mayDoWith(caller, 'edit', meeting.teamId, meeting.accountId);
}

type ListContext = TeamContext & Asks<'meetingId' | 'title' | 'createdBy' | 'sortOrder'>;

export const listPages = (context: ListContext) => replyLong(() => findPages(context));

async function findPages({ store, caller, params, query }: ListContext) {
  const { teamId } = params;
  const meetingId = query.get('meetingId');
  if (meetingId) findMeeting({ store, caller }, 'view', { teamId, meetingId });
  const title = query.get('title') ?? '';
  const createdBy = query.get('createdBy');
  const asked = (await findAll(store, sharablePages, [isEqual('teamId', teamId)])).filter(
    (page) =>
      (!meetingId || page.meetingIds.includes(meetingId)) && (!createdBy || page.accountId === createdBy),
  );
  const shown = await readAll(
    store,
    meetings,
    asked.flatMap(({ meetingIds }) => meetingIds),
  );
  const pages = asked
    .filter((page) => mayWithPage(caller, 'view', page, shown))
    .map((page) => tellPage(caller, page, shown))
    .filter((page) => containsText(page.title, title));
  if (query.get('sortOrder') !== 'dateASC') pages.reverse();
  return { sharablePages: pages, total: pages.length };
}

/** Most items of a page: whoever opens it has all their meetings read. */
const MOST_ITEMS = 100;

const aPage = object({
  title: aLine(LONGEST_PAGE_TITLE).defined(),
  description: string().defined().max(MOST_DESCRIPTION),
  layoutId: string<LayoutId>()
    .oneOf([...LAYOUT_OPTIONS])
    .required(),
  datasources: array(
    object({
      meetingId: string().required(),
      type: string<NewDatasource['type']>().oneOf(['snippet', 'document']).required(),
      sourceId: string().required(),
      nickname: aLine(LONGEST_PAGE_TITLE),
    }),
  )
    .min(1)
    .max(MOST_ITEMS, `A page has room for ${MOST_ITEMS} snippets and documents.`)
    .required(),
  ...unneeded('meetingIds'),
});

/**
 * Reads the page that a member sends. Items that the member may not see, or nobody outside, are refused, but those that
 * are on the page already stay there.
 */
async function readPage(
  { store, caller, params, body }: TeamContext & Sends<typeof aPage>,
  before: Page['datasources'] = [],
) {
  const { title, datasources: sent, ...rest } = await body(aPage);
  const isSame = (a: NewDatasource, b: NewDatasource) =>
    a.meetingId === b.meetingId && a.type === b.type && a.sourceId === b.sourceId;
  // Its meeting may have been deleted since the page was opened.
  const isDeleted = ({ meetingId }: NewDatasource) => Boolean(store.get(meetings, meetingId)?.deletionId);
  const datasources = sent.map((source) => {
    const hidden = before.find(({ $id }) => $id === source.sourceId);
    const deleted = before.find((one) => isSame(one, source) && isDeleted(one));
    return hidden ?? (deleted ? { ...source, $id: deleted.$id } : source);
  });
  const added = datasources.filter((source) => !('$id' in source));
  const sources = await findSources(store, added);
  for (const [index, { meetingId }] of added.entries()) {
    const meeting = store.get(meetings, meetingId);
    if (meeting?.teamId !== params.teamId || !sources[index]) {
      throw new Refusal(404, 'submittal_item_not_found');
    }
    if (!mayWithMeeting(caller, 'view', meeting)) throw missingPermission();
  }
  return {
    ...rest,
    title: title || 'Untitled Page',
    meetingIds: [...new Set(datasources.map(({ meetingId }) => meetingId))],
    // Items keep their ids, by which open pages ask for them.
    datasources: datasources.map((source) => ({
      ...source,
      $id: before.find((one) => isSame(one, source))?.$id ?? newId(),
    })),
  };
}

export async function createPage(context: TeamContext & Sends<typeof aPage>) {
  const { store, caller, params } = context;
  const page = await readPage(context);
  if (!page.meetingIds.some((id) => mayMakePageOf(caller, store.get(meetings, id))))
    throw missingPermission();
  const { teamId } = params;
  return store.insert(sharablePages, {
    ...page,
    teamId,
    referenceId: newId(),
    accountId: caller.account.$id,
  });
}

export async function updatePage(context: PageContext & Sends<typeof aPage>) {
  const { store, caller, page } = context;
  const sent = await readPage(context, page.datasources);
  // Whoever was told another name has left the real one alone.
  const title =
    sent.title === tellPage(caller, page, meetingsOf(store, page)).title ? page.title : sent.title;
  const changed = store.update(sharablePages, page.$id, { ...sent, title });
  if (!changed) throw new Refusal(404, 'submittal_not_found');
  return tellPage(caller, changed, meetingsOf(store, changed));
}

const anExpiry = object({ expiresIn: string() });

const readExpiry = async ({ body }: Sends<typeof anExpiry>) => readLifetime((await body(anExpiry)).expiresIn);

/** Link to a page. One for a day is the members' own preview, for which the right to view is enough. */
export async function sharePage(context: PageContext & Sends<typeof anExpiry>) {
  const { store, caller, page } = context;
  const { days } = await readExpiry(context);
  if (days > 1 && !mayWithPage(caller, 'edit', page)) throw missingPermission();
  return answerJson({ token: await issueShareToken(store, page.referenceId, days) });
}

/** Page of a single snippet, with a link to it. */
export async function shareSnippet(context: MeetingContext<'{recordingSnippetId}'> & Sends<typeof anExpiry>) {
  const { store, caller, meeting, params } = context;
  if (!mayMakePageOf(caller, meeting)) throw missingPermission();
  const { days } = await readExpiry(context);
  const { $id: sourceId, title } = findSnippet(meeting, params.recordingSnippetId);
  const source = { meetingId: meeting.$id, type: 'snippet', sourceId } as const;
  if (!findSource(store, source)) throw new Refusal(409, 'submittal_item_not_found');
  const sharablePage = store.insert(sharablePages, {
    teamId: meeting.teamId,
    accountId: caller.account.$id,
    referenceId: newId(),
    title,
    description: '',
    layoutId: 'stacked',
    meetingIds: [meeting.$id],
    datasources: [{ $id: newId(), ...source }],
  });
  return answerJson({ token: await issueShareToken(store, sharablePage.referenceId, days), sharablePage });
}

/** Takes an erased meeting's items off all pages, and removes the pages that showed nothing else. */
export function removeFromPages(store: Store, { $id, teamId }: Pick<Meeting, '$id' | 'teamId'>): void {
  for (const page of store.find(sharablePages, { teamId })) {
    const others = page.meetingIds.filter((id) => id !== $id);
    const datasources = page.datasources.filter(({ meetingId }) => meetingId !== $id);
    if (others.length === 0) store.remove(sharablePages, page.$id);
    else if (others.length < page.meetingIds.length) {
      store.update(sharablePages, page.$id, { meetingIds: others, datasources });
    }
  }
}
