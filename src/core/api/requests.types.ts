import { object, string } from 'yup';
import type * as routing from '../../../service/server/routing.ts';
import type { ServiceClient } from './answers.ts';
import { endpoints } from './endpoints.ts';

/*
 * What the compiler must refuse in requests, and what it must let pass: a marked line that compiles fails the check of
 * types. Nothing loads this file.
 */

declare const instance: ServiceClient;
declare const { post, signedIn }: Pick<typeof routing, 'post' | 'signedIn'>;

const { noteCategories, notes, sources } = endpoints.v1.teams.meetings;
const note = notes.updateNote('t', 'm', 'n');

instance.post(note, { manualNote: 'Hello', basis: [] });
// @ts-expect-error The note has no text of this name.
instance.post(note, { typedNote: 'Hello' });
const withMore = { manualNote: 'Hello', typedNote: 'Hello' };
// @ts-expect-error Nor may a variable have it beside others.
instance.post(note, withMore);
const category = {
  name: 'Pay',
  prompt: '',
  detailLevel: 1,
  manualOnly: false,
  externalFieldIds: [],
  colour: 1,
};
// @ts-expect-error Nor may a part of the body.
instance.post(noteCategories.createNoteCategory('t', 'm'), { noteCategory: category });
// @ts-expect-error The text is missing.
instance.post(endpoints.v1.session.magicLinkRequest);

instance.post(notes.emailNote('t', 'm'));
// @ts-expect-error This route reads no body.
instance.post(notes.emailNote('t', 'm'), { note: 'Hello' });

instance.get(endpoints.v1.teams.listTeamMembers('t'), { params: { page: 1, limit: 5 } });
// @ts-expect-error The page has another name.
instance.get(endpoints.v1.teams.listTeamMembers('t'), { params: { pages: 1 } });
const query = { page: 1, size: 5 };
// @ts-expect-error Nor is the size read.
instance.get(endpoints.v1.teams.listTeamMembers('t'), { params: query });

instance.get(endpoints.v1.regions.getRegions);
// @ts-expect-error The table has this path, but no route answers it.
instance.get(endpoints.v1.teams.meetings.heartbeat.getHeartBeat('t', 'm'));
// @ts-expect-error This path can only be read.
instance.delete(endpoints.v1.regions.getRegions);

const form = new FormData();
instance.put(endpoints.v1.teams.uploadTeamBanner('t'), form);
// @ts-expect-error Pictures come as a form.
instance.put(endpoints.v1.teams.uploadTeamBanner('t'), { banner: '' });
instance.get(sources.getActiveSource('t', 'm'));

const aName = object({ name: string().required() });
const aPerson = aName.shape({ email: string() });

post('/a', signedIn, ({ body }: routing.Context & routing.Sends<typeof aName>) => body(aName));
// @ts-expect-error The context names another schema.
post('/a', signedIn, ({ body }: routing.Context & routing.Sends<typeof aName>) => body(aPerson));
// @ts-expect-error The context names none.
post('/a', signedIn, ({ body }) => body(aName));
post('/a?size={size}', signedIn, ({ query }: routing.Asks<'size'>) => query.get('size'));
// @ts-expect-error The context doesn't name this part of the query.
post('/a', signedIn, ({ query }: routing.Asks<'size'>) => query.get('sizes'));
// @ts-expect-error The path has a query that nobody reads.
post('/a?size={size}&page={page}', signedIn, ({ query }: routing.Asks<'size'>) => query.get('size'));
