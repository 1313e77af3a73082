import { SignJWT } from 'jose';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Scope } from '../../src/core/scope-catalogue.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { memberships, roles } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { sharablePages } from './pages.ts';

const { store, stored, app, ask, add } = serviceInMemory();
const { teams } = endpoints.v1;
const { snippets } = teams.meetings;
const talk = readTalk(BROUGHT_TALK);

const HOUR_MS = 3_600_000;

let owner: Member;
let teamId: string;
let meetingId: string;
let snippetId: string;

async function makeSnippet(member: Member): Promise<[meetingId: string, snippetId: string]> {
  const { $id } = makeMeeting(store, member, {
    meeting: { status: 'completed' },
    contents: {
      documents: [{ name: 'Profile', text: '<p>Ada</p>', template: '', type: 'adhoc', updatedAt: '' }],
    },
  });
  const name = `recordings/${$id}/finished`;
  stored.set(name, talk);
  store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 157 });
  const cut = { title: 'Her <b>best</b> minute', start: 42, end: 50 };
  const { data } = await ask(member, 'POST', snippets.createRecordingSnippet(member.teamId, $id), cut);
  await vi.waitFor(() =>
    expect(store.get(meetings, $id)?.recordingSnippets).toMatchObject([{ status: 'completed' }]),
  );
  return [$id, data.$id];
}

beforeEach(async () => {
  owner = add('Contributor');
  teamId = owner.teamId;
  [meetingId, snippetId] = await makeSnippet(owner);
});

afterEach(() => vi.useRealTimers());

const snippetItem = () => ({ meetingId, type: 'snippet', sourceId: snippetId });
const documentItem = () => ({ meetingId, type: 'document', sourceId: 'Profile', nickname: 'Ada Byron' });
const pageOf = (...datasources: object[]) => ({
  title: 'For you',
  description: '',
  layoutId: 'mixed',
  datasources,
});
const create = (page: object, member = owner) => ask(member, 'POST', teams.createSharablePage(teamId), page);
const list = (member = owner, query = '') => ask(member, 'GET', teams.getSharablePage(teamId) + query);
const share = (referenceId: string, expiresIn = '1d', member = owner) =>
  ask(member, 'POST', teams.getSharablePageToken(teamId, referenceId), { expiresIn });

/** Reads a page as somebody without an account, who has only the link's token. */
async function read(referenceId: string, token: string) {
  const path = teams.getExternalSharablepage(teamId, referenceId);
  const answer = await app.request(path, { headers: { 'x-share-token': token } });
  return { status: answer.status, page: await answer.json() };
}

it('shows a page to whoever holds its link, and tells nothing else', async () => {
  const { data: made } = await create(pageOf(snippetItem(), documentItem()));
  const { token } = (await share(made.referenceId)).content;
  const { page } = await read(made.referenceId, token);
  expect(page).toEqual({
    referenceId: made.referenceId,
    title: 'For you',
    description: '',
    layoutId: 'mixed',
    datasources: [
      {
        $id: expect.any(String),
        type: 'snippet',
        nickname: 'Her <b>best</b> minute',
        mediaType: 'audio',
        duration: 8,
      },
      { $id: expect.any(String), type: 'document', nickname: 'Ada Byron' },
    ],
  });
  for (const { $id } of page.datasources) {
    const { data } = await ask(
      undefined,
      'GET',
      teams.getExternalDatasourceUrl(teamId, made.referenceId, $id, token),
    );
    expect(data).toMatch(/^https:\/\/storage.example\/(snippets|shared-documents)\//);
  }
});

it('refuses every other token, and each once its time is over', async () => {
  const { data: one } = await create(pageOf(snippetItem()));
  const { data: other } = await create(pageOf(snippetItem()));
  const { token } = (await share(one.referenceId)).content;
  const { access } = await owner.signIn();
  const foreign = await new SignJWT({ sub: one.referenceId, exp: Date.now() })
    .setProtectedHeader({ alg: 'HS256' })
    .sign(Buffer.from(store.secret('session-tokens'), 'base64'));
  for (const refused of [access, foreign, '', 'a.b.c', (await share(other.referenceId)).content.token]) {
    expect(await read(one.referenceId, refused)).toMatchObject({ status: 403 });
  }
  const item = teams.getExternalDatasourceUrl(teamId, one.referenceId, one.datasources[0].$id, token);
  vi.useFakeTimers({ now: Date.now() + 25 * HOUR_MS, toFake: ['Date'] });
  expect(await read(one.referenceId, token)).toMatchObject({ status: 403 });
  expect(await ask(undefined, 'GET', item)).toMatchObject({ status: 403 });
  expect(await share(one.referenceId, '2d')).toMatchObject({ status: 400 });
});

it('shows nothing of a meeting that was deleted or is private, and of a sample talk no snippet', async () => {
  const { data: made } = await create(pageOf(snippetItem(), documentItem()));
  const { token } = (await share(made.referenceId)).content;
  const gone = { nickname: 'Resource Unavailable' };
  const changes = [
    [{ private: true }, gone],
    // No document holds any of the sample.
    [{ private: false, hasSampleTalk: true }, { nickname: 'Ada Byron' }],
    [{ hasSampleTalk: false, deletionId: 'x' }, gone],
  ] as const;
  for (const [change, document] of changes) {
    store.update(meetings, meetingId, change);
    const { page } = await read(made.referenceId, token);
    expect(page.datasources).toMatchObject([gone, document]);
    const item = teams.getExternalDatasourceUrl(teamId, made.referenceId, page.datasources[0].$id, token);
    expect(await ask(undefined, 'GET', item)).toMatchObject({ status: 404 });
  }
  await ask(owner, 'DELETE', teams.deleteSharablePage(teamId, made.$id));
  expect(await read(made.referenceId, token)).toMatchObject({ status: 404 });
});

it("tells colleagues no name of a private meeting's snippet", async () => {
  await ask(owner, 'POST', teams.createSnippetSubmittal(teamId, meetingId, snippetId), { expiresIn: '1d' });
  const colleague = add('Admin', teamId);
  const titles = async (member: Member, query = '') =>
    (await list(member, query)).data.sharablePages.map(({ title }: { title: string }) => title);
  const [named] = await titles(colleague);
  expect(named).toContain('best');
  store.update(meetings, meetingId, { private: true });
  expect(await titles(colleague)).toEqual(['Private snippet']);
  expect(await titles(colleague, 'title=best')).toEqual([]);
  const [shown] = (await list(colleague)).data.sharablePages;
  const { title, layoutId, datasources } = shown;
  const changed = { title, description: 'Hello', layoutId, datasources };
  expect(await ask(colleague, 'PUT', teams.updateSharablePage(teamId, shown.$id), changed)).toMatchObject({
    status: 200,
  });
  expect(await titles(owner)).toEqual([named]);
});

it('takes only what its author may see and show', async () => {
  const stranger = add('Contributor');
  const [elsewhere, foreignSnippet] = await makeSnippet(stranger);
  const foreign = { meetingId: elsewhere, type: 'snippet', sourceId: foreignSnippet };
  for (const [item, status] of [
    [foreign, 404],
    [{ ...snippetItem(), sourceId: 'x' }, 404],
    [{ ...snippetItem(), type: 'recording' }, 400],
  ] as const) {
    expect(await create(pageOf(item))).toMatchObject({ status });
  }
  expect(await create({ ...pageOf(snippetItem()), layoutId: 'round' })).toMatchObject({ status: 400 });
  expect(await create(pageOf())).toMatchObject({ status: 400 });
  store.update(meetings, meetingId, { private: true });
  expect(await create(pageOf(snippetItem()))).toMatchObject({ status: 404 });
});

it('keeps the ids of its items, and lists a page under each of its meetings', async () => {
  const [second, secondSnippet] = await makeSnippet(owner);
  const item = { meetingId: second, type: 'snippet', sourceId: secondSnippet };
  const { data: made } = await create(pageOf(snippetItem(), item));
  const changed = { ...pageOf(item, snippetItem()), title: '' };
  const { data } = await ask(owner, 'PUT', teams.updateSharablePage(teamId, made.$id), changed);
  expect(data).toMatchObject({ title: 'Untitled Page', datasources: made.datasources.toReversed() });
  await create(pageOf(snippetItem()));
  expect((await list(owner, `meetingId=${meetingId}`)).data.total).toBe(2);
  expect((await list(owner, `meetingId=${second}`)).data.sharablePages).toMatchObject([{ $id: made.$id }]);
});

it('leaves on the page what its editor may not see, and tells nothing of it', async () => {
  const admin = add('Admin', teamId);
  const [theirs] = await makeSnippet(admin);
  const hiddenItem = { meetingId: theirs, type: 'document', sourceId: 'Profile', nickname: 'Offer' };
  const { data: made } = await create(pageOf(snippetItem(), hiddenItem), admin);
  const role = { name: 'Editor', description: '', type: 'custom', status: 'published' } as const;
  const scopes: Scope[] = ['meetings.view', 'shareable-pages.edit_team'];
  store.insert(roles, { ...role, teamId, scopes });
  const [membership] = store.find(memberships, { accountId: owner.accountId });
  store.update(memberships, membership!.$id, { roleId: store.first(roles, { teamId, name: 'Editor' })!.$id });

  const { datasources } = (await list()).data.sharablePages[0];
  const { $id } = made.datasources[1];
  // Whoever named the item may have named somebody.
  expect(datasources[1]).toEqual({ $id, meetingId: theirs, type: 'document', sourceId: $id, isHidden: true });
  const put = (page: object) => ask(owner, 'PUT', teams.updateSharablePage(teamId, made.$id), page);
  const { data: told } = await put(pageOf(datasources[1], snippetItem()));
  expect(told.datasources[0]).toEqual(datasources[1]);
  expect(store.get(sharablePages, made.$id)).toMatchObject({
    // The colleague still finds the page at the meeting.
    meetingIds: [theirs, meetingId],
    datasources: made.datasources.toReversed(),
  });
  const { token } = (await share(made.referenceId, '1d', admin)).content;
  expect((await read(made.referenceId, token)).page.datasources[0]).toMatchObject({ nickname: 'Offer' });
  // Ids of another page's items open nothing.
  const { data: other } = await create(pageOf(hiddenItem), admin);
  const foreign = { ...hiddenItem, sourceId: other.datasources[0].$id };
  for (const item of [foreign, hiddenItem]) {
    expect((await put(pageOf(item, snippetItem()))).status).toBeGreaterThanOrEqual(403);
  }
});

it('keeps the places of what a deleted meeting has brought until that is restored or erased', async () => {
  const [second, secondSnippet] = await makeSnippet(owner);
  const item = { meetingId: second, type: 'snippet', sourceId: secondSnippet };
  const { data: made } = await create(pageOf(item, snippetItem()));
  const opened = (await list()).data.sharablePages[0];
  const put = (page: object) => ask(owner, 'PUT', teams.updateSharablePage(teamId, made.$id), page);
  store.update(meetings, second, { description: 'Intake', deletionId: 'x' });
  const [first] = (await list()).data.sharablePages[0].datasources;
  // It stays the same item for editors that were opened before, which would list it twice.
  const told = { isHidden: true, title: 'Her <b>best</b> minute', deletedMeeting: 'Intake' };
  expect(first).toMatchObject({ ...item, ...told });
  // Whoever opened the page before the deletion may save it, too, with the name that they have typed.
  const renamed = { ...opened.datasources[0], nickname: 'Her plans' };
  for (const datasources of [
    [first, snippetItem()],
    [renamed, opened.datasources[1]],
  ]) {
    expect(await put({ ...pageOf(...datasources), title: 'Changed' })).toMatchObject({ status: 200 });
  }
  store.update(meetings, second, { deletionId: null });
  expect((await list()).data.sharablePages[0]).toMatchObject({
    title: 'Changed',
    datasources: [{ ...made.datasources[0], nickname: 'Her plans' }, made.datasources[1]],
  });
});

it('goes by the scopes of the member over the owner', async () => {
  const { data: made } = await create(pageOf(snippetItem()));
  const viewer = add('Viewer', teamId);
  const colleague = add('Contributor', teamId, 'Colleague');
  const admin = add('Admin', teamId);
  for (const [member, expected] of [
    [viewer, { day: 200, month: 403, create: 403, snippet: 403, remove: 403 }],
    // Sees colleagues' pages and meetings, but makes pages of own meetings only.
    [colleague, { day: 200, month: 403, create: 403, snippet: 403, remove: 403 }],
    [admin, { day: 200, month: 200, create: 200, snippet: 200, remove: 204 }],
  ] as const) {
    const snippetPage = teams.createSnippetSubmittal(teamId, meetingId, snippetId);
    expect({
      day: (await share(made.referenceId, '1d', member)).status,
      month: (await share(made.referenceId, '30d', member)).status,
      create: (await create(pageOf(snippetItem()), member)).status,
      snippet: (await ask(member, 'POST', snippetPage, { expiresIn: '1d' })).status,
      remove: (await ask(member, 'DELETE', teams.deleteSharablePage(teamId, made.$id))).status,
    }).toEqual(expected);
  }
  expect(await share(made.referenceId, '1d', add('Owner'))).toMatchObject({ status: 404 });
});
