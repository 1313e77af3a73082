import type { AxiosInstance, AxiosRequestConfig, AxiosResponse, ResponseType } from 'axios';
import type { ServiceRoute } from '../../../service/app.ts';
import type { JsonResponse } from '../../../service/server/routing.ts';
import type { FilledPath } from '../path-builders.ts';

/** Path of a route as the table of paths has it, without what is only said of its query. */
type Bare<Path extends string> = Path extends `${infer Start}?${string}` ? Start : Path;

/** What each route returns, by method and path. */
type Results = {
  [Each in ServiceRoute as `${Each['method']} ${Bare<Each['path']>}`]: Awaited<ReturnType<Each['answer']>>;
};

/** Content of an answer, as `addRoutes` sends what a route returns. */
type ContentOf<Result> =
  Result extends JsonResponse<infer Content>
    ? unknown extends Content
      ? unknown
      : Content
    : Result extends void
      ? undefined
      : { data: Result };

type PathOf<Address> = Address extends FilledPath<infer Path> ? Path : Address;

type JsonAnswer<
  Method extends string,
  Address extends string,
> = `${Method} ${Bare<PathOf<Address>>}` extends infer Key extends keyof Results
  ? ContentOf<Results[Key]>
  : unknown;

interface OtherAnswers {
  arraybuffer: ArrayBuffer;
  blob: Blob;
  text: string;
}

type Answer<
  Method extends string,
  Address extends string,
  Type extends ResponseType,
> = Type extends keyof OtherAnswers ? OtherAnswers[Type] : JsonAnswer<Method, Address>;

type Config<Type extends ResponseType> = AxiosRequestConfig & { responseType?: Type };

type Read<Method extends string> = <Address extends string, Type extends ResponseType = 'json'>(
  address: Address,
  config?: Config<Type>,
) => Promise<AxiosResponse<Answer<Method, Address, Type>>>;

type Write<Method extends string> = <Address extends string, Type extends ResponseType = 'json'>(
  address: Address,
  content?: unknown,
  config?: Config<Type>,
) => Promise<AxiosResponse<Answer<Method, Address, Type>>>;

/** Client whose answers have the types that the service's routes return. Only types come from the service. */
export interface ServiceClient
  extends Pick<AxiosInstance, 'defaults' | 'getUri' | 'interceptors' | 'request'> {
  get: Read<'GET'>;
  delete: Read<'DELETE'>;
  post: Write<'POST'>;
  put: Write<'PUT'>;
  patch: Write<'PATCH'>;
}
