import type { HttpBindings } from '@hono/node-server';
import type { Hono, Context as HonoContext } from 'hono';
import { type AnySchema, type InferType, mixed, type Schema, ValidationError } from 'yup';
import type { PathParameter } from '../../src/core/api/paths.ts';
import type { Scope } from '../../src/core/scope-catalogue.ts';
import { MAX_FILE_SIZE_MB } from '../../src/ui/chosen-file.ts';
import { workFor } from './beside.ts';
import { type Body, withBody } from './bodies.ts';
import { makeChange } from './changes.ts';
import type { Files } from './files.ts';
import { findWork, Later } from './later.ts';
import { inPlace } from './member-places.ts';
import { Refusal } from './refusal.ts';
import { type Caller, callerOf, identify, readCaller } from './sessions.ts';
import type { Settings } from './settings.ts';
import type { Store } from './store.ts';

/** Data, files and settings that every route works with. */
export interface Service {
  store: Store;
  files: Files;
  settings: Settings;
}

/** Request as a route sees it. */
export interface Context<Path extends string = string> extends Service {
  params: Record<PathParameter<Path>, string>;
  request: Pick<Request, 'headers' | 'signal' | 'url'>;
  /** Instant at which the page gives up waiting, as `Date.now()` tells the time. */
  deadline: number;
  /** Signed-in account and its teams. Routes that are open to anyone must not ask for it. */
  caller: Caller;
  /** Refuses a caller who has lost the right since. Work that took long asks this before it changes anything. */
  checkAgain(): void;
}

/**
 * Context of a route that reads a body, and by which schema. The interface takes from here what it may send, so a
 * handler that reads by another schema, or doesn't say that it reads, is no valid TypeScript.
 */
export interface Sends<Body extends Checking> {
  /** Reads the body, checked and stripped of what the schema does not know. */
  body: <Given extends Checking>(schema: Given & Same<Given, Body>) => Promise<ContentOf<Body>>;
  /** Never there: only the compiler looks for the schema here. */
  sends?: Body;
}

/** Schema, as far as the compiler must know it. It takes far longer to compare whole ones. */
interface Checking {
  readonly __outputType: unknown;
}

type ContentOf<Body extends Checking> = Body['__outputType'];

type Same<Given extends Checking, Named extends Checking> =
  Required<ContentOf<Named>> extends Required<ContentOf<Given>> ? Named : 'the schema that the context names';

/** Schema of requests without a body. */
type Nothing = Schema<undefined>;

/** Context of a route that reads these names of the query. */
export interface Asks<Name extends string> {
  query: Query<Name>;
}

interface Query<Name extends string> extends Iterable<[name: string, value: string]> {
  get: (name: Name) => string | null;
  getAll: (name: Name) => string[];
  has: (name: Name) => boolean;
}

/** Names in the query of a path such as "/v1/things?type={type}&size={size}". */
type QueryIn<Path extends string> = Path extends `${string}${'?' | '&'}${infer Name}={${string}}${infer Rest}`
  ? Name | QueryIn<Rest>
  : never;

/** Body of a request that brings a form, mostly with files. */
export const aForm = mixed((content): content is FormData => content instanceof FormData).required();

export type SendsForm = Sends<typeof aForm>;

export type TeamContext = Context<'{teamId}'>;

export type MemberContext = Context<'{teamId}/{accountId}'>;

/**
 * Check that runs before a route and throws a `Refusal`. What it finds on the way, such as the record in the path, is
 * handed to the answer. Only `anyone` and `anyoneWho` work without a session.
 */
export type Access<Found = unknown> = (context: AccessContext) => Found;

interface AccessContext extends Omit<Context, 'deadline' | 'params' | 'checkAgain'> {
  params: Record<string, string>;
}

/** Route with the types of its request and answer, by which the interface knows what goes to the path and comes back. */
interface Route<
  Method extends string = string,
  Path extends string = string,
  Result = unknown,
  // biome-ignore lint/suspicious/noExplicitAny: a list holds routes of all kinds.
  Body extends Checking = any,
  // biome-ignore lint/suspicious/noExplicitAny: see above.
  Name extends string = any,
> {
  method: Method;
  path: Path;
  access: Access;
  answer: (context: Context) => Result;
  /** What the handler's context names. Never there: only the compiler looks here. */
  sends?: Body;
  asks?: Name;
  /** Largest size of a request; otherwise `LARGEST_BODY`. */
  megabytes?: number;
}

/** Time that an answer may take, unless it comes later. The interface waits ten seconds longer. */
const LONGEST_ANSWER_MS = 50_000;

/** Largest size of a request in megabytes. Most bring a few short texts. */
const LARGEST_BODY = 0.1;

/** Bounds of routes that take long texts or lists, and a document of people's. */
export const LONG_TEXT = { megabytes: 1 };
export const WITH_DOCUMENT = { megabytes: MAX_FILE_SIZE_MB + 1 };

function route<Method extends string>(method: Method) {
  return <Path extends string, Found, Result, Body extends Checking = Nothing, Name extends string = never>(
    // A path that is only known as a text would hide those of all others from the interface. Names in a path's query must
    // be read.
    path: string extends Path ? never : [QueryIn<Path>] extends [Name] ? Path : never,
    access: Access<Found>,
    answer: (context: Context<NoInfer<Path>> & NoInfer<Found> & Sends<Body> & Asks<Name>) => Result,
    options: Pick<Route, 'megabytes'> = {},
  ): Route<Method, Path, Result, Body, Name> => ({
    method,
    path,
    access,
    answer: answer as (context: Context) => Result,
    ...options,
  });
}

export const get = route('GET');
export const post = route('POST');
export const put = route('PUT');
export const patch = route('PATCH');
export const del = route('DELETE');

export const anyone: Access = () => {};
export const signedIn: Access = () => {};

/** Checks that let in who has no session. */
const open = new WeakSet<Access>([anyone]);

/** Lets in anyone who passes a check, which must not ask for the caller. */
export function anyoneWho<Found>(check: Access<Found>): Access<Found> {
  open.add(check);
  return check;
}

/** Lets callers at their own account. */
export const self: Access = ({ caller, params }) => {
  if (params.accountId !== caller.account.$id) throw new Refusal(403, 'forbidden');
};

/** Lets in every member of the team in the path. */
export const member: Access = ({ caller, params }) => {
  if (!caller.teams.has(params.teamId ?? '')) throw new Refusal(404, 'team_not_found');
};

/** Lets callers at their own membership in the team in the path. */
export const ownMembership: Access = (context) => {
  member(context);
  self(context);
};

/** Lets in members of the team in the path whose role grants one of the scopes. */
export function may(...scopes: Scope[]): Access {
  return (context) => {
    member(context);
    const teamId = context.params.teamId ?? '';
    if (!scopes.some((scope) => context.caller.may(teamId, scope))) throw missingPermission();
  };
}

/** Lets callers at their own settings in the team in the path, where the role allows changes. */
export const ownSettings: Access = (context) => {
  self(context);
  may('settings:member.edit')(context);
};

/** Lets callers at their own records, and at those of others when the role grants the scope. */
export function selfOr(scope: Scope): Access {
  return (context) => {
    member(context);
    if (context.params.accountId !== context.caller.account.$id) may(scope)(context);
  };
}

export function missingPermission(): Refusal {
  return new Refusal(403, 'forbidden', "Your role doesn't have permission to do this.");
}

/** Answer in JSON that keeps the type of its content. */
export interface JsonResponse<Content> extends Response {
  json(): Promise<Content>;
}

/** Answer that is no `data`, as some paths have it. */
export const answerJson = <Content>(content: Content, status = 200): JsonResponse<Content> =>
  Response.json(content, { status });

/** Answer with another status than 200. */
export const reply = <Data>(status: number, data: Data): JsonResponse<{ data: Data }> =>
  answerJson({ data }, status);

/** Checks the content of a request, and strips it of what the schema does not know. */
export async function check<Wanted extends AnySchema>(
  content: unknown,
  schema: Wanted,
): Promise<InferType<Wanted>> {
  try {
    return await schema.validate(content, { stripUnknown: true, strict: false });
  } catch (error) {
    // A value of another kind than the schema expects can fail in other ways than by its rules.
    const { message, type, params } = error instanceof ValidationError ? error : {};
    const isTooLong = type === 'max' && typeof params?.value === 'string';
    throw new Refusal(400, isTooLong ? 'text_too_long' : 'validation_error', message);
  }
}

/** Refuses what is too large before any of it is read. */
function checkSize({ headers }: Request, megabytes: number): void {
  // A body that comes piece by piece doesn't tell its size; browsers send none.
  const isUnknown = headers.has('transfer-encoding');
  if (isUnknown || Number(headers.get('content-length')) > megabytes * 1024 * 1024) {
    throw new Refusal(413, 'content_too_large', `No more than ${megabytes} MB can be sent here.`);
  }
}

/** Sorts "/a/fixed" before "/a/{id}", whatever the order in which areas list them. */
const openSegments = ({ path }: Route) =>
  path.replace(/\/([^/]?)[^/]*/g, (_, first) => (first === '{' ? '1' : '0'));

export function addRoutes(app: Hono, service: Service, routes: Route[]): void {
  const inOrder = routes.toSorted((a, b) => openSegments(a).localeCompare(openSegments(b)));
  for (const { method, path, access, answer, megabytes = LARGEST_BODY } of inOrder) {
    const [pattern = ''] = path.replace(/\{(\w+)\}/g, ':$1').split('?');
    const respond = async (hono: HonoContext, headers: Headers, caller?: Caller) => {
      const params = hono.req.param() as Record<string, string>;
      const request = hono.req.raw;
      const context = {
        ...service,
        params,
        query: new URL(request.url).searchParams,
        request,
        deadline: Date.now() + LONGEST_ANSWER_MS,
        caller,
        checkAgain(this: Context) {
          const { account, sessionId } = this.caller ?? {};
          if (account) this.caller = callerOf(service.store, account, sessionId);
          Object.assign(this, access(this));
        },
      } as Context & Asks<string>;
      Object.assign(context, access(context));
      // Nothing is read of what nobody may send.
      checkSize(request, megabytes);
      const accountId = caller?.account.$id;
      const workId = new URL(request.url).searchParams.get('work');
      const begin = async (sent: Body) => {
        const body = async (schema: AnySchema) =>
          check(await (schema === aForm ? sent.form() : sent.json(megabytes)), schema);
        Object.assign(context, { body });
        const work = () => workFor(accountId, () => answer(context));
        if (method === 'GET') return work();
        // A request can take minutes to arrive, and its line may break off meanwhile. Nobody waits for it, and its sender has the
        // rights of the moment in which it is there.
        await sent.whole();
        return makeChange(new URL(request.url).pathname, request.headers.get('x-latest-change'), () => {
          if (caller) context.caller = readCaller(service.store, caller.sessionId);
          context.checkAgain();
          return work();
        });
      };
      const begun = workId ? findWork(workId) : await withBody(service.files, request, accountId, begin);
      const result = begun instanceof Later ? await begun.soon(request.signal) : begun;
      if (result instanceof Later) return hono.json({ work: result.id }, 202);
      // Pages forget what they have sent as soon as they have the answer.
      if (method !== 'GET') await service.store.lasts();
      if (result === undefined) return hono.body(null, 204);
      if (!(result instanceof Response)) return hono.json({ data: result });
      for (const [name, value] of headers) result.headers.set(name, value);
      return result;
    };
    app.on(method, pattern, async (hono) => {
      const headers = new Headers();
      if (open.has(access)) return respond(hono, headers);
      const caller = await identify(service.store, hono.req.raw, headers);
      // Renewed tokens travel on refusals too.
      for (const [name, value] of headers) hono.header(name, value);
      // Tests ask without a server.
      const { outgoing } = (hono.env ?? {}) as Partial<HttpBindings>;
      return inPlace(caller.account.$id, outgoing, async (hasWaited) =>
        respond(hono, headers, hasWaited ? readCaller(service.store, caller.sessionId) : caller),
      );
    });
  }
}
