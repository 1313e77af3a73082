import type { ServiceRoute } from '../../../service/app.ts';
import type { FilledPath } from '../path-builders.ts';

/** Path of a route as the table of paths has it, without what is only said of its query. */
type Bare<Path extends string> = Path extends `${infer Start}?${string}` ? Start : Path;

type PathOf<Address extends string> = Address extends FilledPath<infer Path> ? Path : Address;

/** Routes of the service by method and path. */
export type Routes = {
  [Each in ServiceRoute as `${Each['method']} ${Bare<Each['path']>}`]: Each;
};

/** Request as `Routes` names it. */
export type RequestTo<Method extends string, Address extends string> = `${Method} ${Bare<PathOf<Address>>}`;

/*
 * Both of these look their route up by "infer": otherwise the compiler joins the requests of all routes into one type,
 * which takes as long as everything else.
 */

/** What a request's body must be; undefined where the service reads none. */
export type BodyOf<Request> = Request extends keyof Routes
  ? Routes[Request] extends { sends?: { __outputType: infer Body } }
    ? Body
    : unknown
  : unknown;

/** What a request's query may have. */
export type QueryOf<Request> = Request extends keyof Routes
  ? Routes[Request] extends { asks?: infer Name extends string }
    ? { [Each in Name]?: unknown }
    : unknown
  : unknown;

interface NotReadByTheService {
  never: never;
}

type NameIn<Known> = Known extends unknown ? keyof Known : never;
type Part<Known, Name> = Known extends unknown ? (Name extends keyof Known ? Known[Name] : never) : never;

/** Refuses names that nobody reads, also in variables, where the compiler would let them pass. */
export type Read<Given, Known> = unknown extends Known
  ? unknown
  : {
      [Name in keyof Given]: Name extends NameIn<Known>
        ? Read<Given[Name], Part<Known, Name>>
        : NotReadByTheService;
    };
