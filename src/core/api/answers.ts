import type { AxiosInstance, AxiosRequestConfig, AxiosResponse, ResponseType } from 'axios';
import type { Later } from '../../../service/server/later.ts';
import type { JsonResponse } from '../../../service/server/routing.ts';
import type { BodyOf, QueryOf, Read, RequestTo, Routes } from './requests.ts';

// State no types where the service is called: `instance.get(path)` has the type of what the route returns, and only what the
// route's context says it reads can be sent.

/** Content of an answer, as `addRoutes` sends what a route returns. */
type ContentOf<Result> =
  Result extends Later<infer Outcome>
    ? ContentOf<Outcome>
    : Result extends JsonResponse<infer Content>
      ? unknown extends Content
        ? unknown
        : Content
      : Result extends void
        ? undefined
        : { data: Result };

type JsonAnswer<Request> = Request extends keyof Routes
  ? ContentOf<Awaited<ReturnType<Routes[Request]['answer']>>>
  : unknown;

interface OtherAnswers {
  arraybuffer: ArrayBuffer;
  blob: Blob;
  text: string;
}

type Answer<Request, Type extends ResponseType> = Promise<
  AxiosResponse<Type extends keyof OtherAnswers ? OtherAnswers[Type] : JsonAnswer<Request>>
>;

/** Address of a request, unless no route of the service answers it. */
type Answered<Method extends string, Address extends string> =
  RequestTo<Method, Address> extends keyof Routes
    ? Address
    : 'an address that a route of the service answers';

interface Config<Request, Query, Type extends ResponseType> extends AxiosRequestConfig {
  params?: Query & Read<Query, QueryOf<Request>>;
  responseType?: Type;
}

type Get = <
  Address extends string,
  Query extends QueryOf<RequestTo<'GET', Address>>,
  Type extends ResponseType = 'json',
>(
  address: Answered<'GET', Address>,
  config?: Config<RequestTo<'GET', Address>, Query, Type>,
) => Answer<RequestTo<'GET', Address>, Type>;

type Delete = <
  Address extends string,
  Query extends QueryOf<RequestTo<'DELETE', Address>>,
  Body extends BodyOf<RequestTo<'DELETE', Address>>,
>(
  address: Answered<'DELETE', Address>,
  config?: Config<RequestTo<'DELETE', Address>, Query, 'json'> & {
    data?: Body & Read<Body, BodyOf<RequestTo<'DELETE', Address>>>;
  },
) => Answer<RequestTo<'DELETE', Address>, 'json'>;

type Write<Method extends string> = <
  Address extends string,
  Body extends BodyOf<RequestTo<Method, Address>>,
  Type extends ResponseType = 'json',
>(
  address: Answered<Method, Address>,
  ...rest: Sent<RequestTo<Method, Address>, Body, Type>
) => Answer<RequestTo<Method, Address>, Type>;

/** Body and options of a request. The body may only be left out where the service reads none. */
type Sent<Request, Body, Type extends ResponseType> =
  undefined extends BodyOf<Request>
    ? [body?: Body, config?: Config<Request, never, Type>]
    : [body: Body & Read<Body, BodyOf<Request>>, config?: Config<Request, never, Type>];

/** Client whose requests and answers have the types of the service's routes. Only types come from there. */
export interface ServiceClient
  extends Pick<AxiosInstance, 'defaults' | 'getUri' | 'interceptors' | 'request'> {
  get: Get;
  delete: Delete;
  post: Write<'POST'>;
  put: Write<'PUT'>;
  patch: Write<'PATCH'>;
}
