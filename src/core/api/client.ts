import axios, { type AxiosResponse, type InternalAxiosRequestConfig, isAxiosError } from 'axios';
import { create } from 'zustand';
import { isStillThere } from '../../ui/chosen-file.ts';
import { isPageNeeded } from '../../ui/typed-text/page-guard.ts';
import { appRoutes } from '../app-routes.ts';
import { decodeJwtPayload } from '../decode-jwt-payload.ts';
import { currentRoute, openRoute } from '../desktop-form.ts';
import { getStoredEnvironment } from '../environments.ts';
import { isWorkOngoing, whenWorkEnds } from '../ongoing-work.ts';
import {
  ACCESS_TOKEN,
  getAccessToken,
  getRefreshToken,
  getSessionMark,
  getTolvToken,
  REFRESH_TOKEN,
  setAccessToken,
  setRefreshToken,
  setTolvToken,
  TOLV_TOKEN,
} from '../session.ts';
import { settings } from '../settings.ts';
import { askToSignInAgain, whenSignedInAgain } from '../sign-in-again.ts';
import type { ServiceClient } from './answers.ts';
import { noteLatestChange } from './change-stored.ts';
import { endpoints } from './endpoints.ts';
import { ServiceError } from './errors.ts';
import { APP_VERSION, checkApiVersion } from './service-version.ts';

declare module 'axios' {
  interface InternalAxiosRequestConfig {
    /** Session in which the request was made. */
    sessionMark?: string;
  }
}

/** Body of a successful answer. */
export interface ApiResponse<Payload> {
  data: Payload;
}

function getInitialBaseUrl(): string {
  return getStoredEnvironment().baseUrl;
}

/** Client for the Noterra service, the only one. Requests to signed storage addresses don't use it. */
export const instance = axios.create({
  baseURL: getInitialBaseUrl(),
  timeout: 60_000,
  headers: { 'App-Key': settings.appKey, 'App-Version': APP_VERSION },
  // Repeats a list's name for each value, without brackets.
  paramsSerializer: { indexes: null },
}) as ServiceClient;

/** Sets the header that goes with every request from the first account load until the logout. */
export function setAccountHeader(accountId: string | undefined): void {
  if (accountId) instance.defaults.headers.common['Account-Id'] = accountId;
  else delete instance.defaults.headers.common['Account-Id'];
}

/** Set by the logout itself, which needs this client and so can't be imported here. */
let logout: () => Promise<void> = async () => {};

export function logOutWith(performLogout: () => Promise<void>): void {
  logout = performLogout;
}

const { createEmailSession, magicLinkRequest, getCurrentSession } = endpoints.v1.session;

/** Whether a request signs its sender in or out. A refusal then says nothing about the present session. */
const isSignInOrOut = ({ url, method }: InternalAxiosRequestConfig) =>
  url === createEmailSession ||
  url === magicLinkRequest ||
  (url === getCurrentSession && method === 'delete');

const getToken = () => getAccessToken() ?? getTolvToken();

/** Whether this page still records for its member while another window has signed somebody else in. */
function isOfSomebodyElse(): boolean {
  const member = instance.defaults.headers.common['Account-Id'];
  const current = decodeJwtPayload(getToken() ?? '')?.accountId;
  return isWorkOngoing() && member !== undefined && current !== undefined && current !== member;
}

async function handleRequest(request: InternalAxiosRequestConfig): Promise<InternalAxiosRequestConfig> {
  if (!isSignInOrOut(request)) {
    // Somebody else may sign in in another window meanwhile, who must not send what this page's member typed.
    await whenSignedInAgain();
    if (isOfSomebodyElse()) throw new ServiceError('unauthorized', 401);
  }
  const tokens = {
    [ACCESS_TOKEN]: getAccessToken(),
    [REFRESH_TOKEN]: getRefreshToken(),
    [TOLV_TOKEN]: getTolvToken(),
  };
  for (const [name, token] of Object.entries(tokens)) {
    if (token) request.headers.set(name, token);
    else request.headers.delete(name);
  }
  request.headers.set('x-request-id', crypto.randomUUID());
  request.sessionMark = getSessionMark();
  request.validateStatus = () => true;
  return request;
}

function storeRotatedTokens(headers: Record<string, unknown>): void {
  const stores = {
    'x-access-token': setAccessToken,
    'x-refresh-token': setRefreshToken,
    'x-tolv-token': setTolvToken,
  };
  for (const [name, store] of Object.entries(stores)) {
    const token = headers[name];
    if (typeof token === 'string' && token !== '') store(token);
  }
}

/** Whether a session that the service has refused stays until the end of what is being recorded. */
export const useSessionRefusal = create<{ isWaiting: boolean }>()(() => ({ isWaiting: false }));

let ending: Promise<boolean> | undefined;

/**
 * Logs out after a refusal, once for all requests that fail together. A recording or call goes on to its end first, and
 * unsaved words keep their page. Returns whether the member has signed in again there.
 */
function endSession(): Promise<boolean> {
  const refused = getToken();
  useSessionRefusal.setState({ isWaiting: isWorkOngoing() });
  ending ??= whenWorkEnds()
    .then(async () => {
      // The member may have signed in again in another window.
      if (getToken() !== refused) return false;
      // Only the signed-in screens can ask for the sign-in.
      if (isPageNeeded() && currentRoute().startsWith(appRoutes.dashboard)) {
        await askToSignInAgain(refused);
        return true;
      }
      const from = currentRoute();
      await logout();
      openRoute(`${appRoutes.login}?${new URLSearchParams({ error: 'unauthorized', from })}`);
      return false;
    })
    .finally(() => {
      ending = undefined;
      useSessionRefusal.setState({ isWaiting: false });
    });
  return ending;
}

/** Whether the member has signed in again, so that what was refused can be sent once more. */
async function isBackAfterRefusal(
  { headers }: InternalAxiosRequestConfig,
  isOfThisSession: boolean,
): Promise<boolean> {
  const signIn = whenSignedInAgain();
  if (signIn) return signIn.then(() => true);
  if (!isOfThisSession || currentRoute().startsWith(appRoutes.login)) return false;
  // A sign-in in another window arrives here value by value, and the request took the token from before it.
  if ((headers.get(ACCESS_TOKEN) ?? headers.get(TOLV_TOKEN)) !== getToken()) return true;
  const ended = endSession();
  return !isWorkOngoing() && ended;
}

/** Reads the reason of a refusal. It is JSON even where a text or a file was asked for. */
async function readRefusal(data: unknown): Promise<{ code?: string; message?: string } | undefined> {
  const text = data instanceof Blob || data instanceof ArrayBuffer ? await new Response(data).text() : data;
  if (typeof text !== 'string') return text as object | undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Time for which the service keeps an outcome for a page without a connection, with some seconds to spare. */
const LONGEST_BREAK_MS = 25_000;

/** Asks for the outcome of long work until it is there, also after a moment without a connection. */
async function askForOutcome(config: InternalAxiosRequestConfig, work: unknown): Promise<AxiosResponse> {
  const params: Record<string, unknown> = { work };
  const lastTry = Date.now() + LONGEST_BREAK_MS;
  for (;;) {
    try {
      return await instance.request({ ...config, data: undefined, params });
    } catch (error) {
      const isAway = error instanceof ServiceError && error.message === 'no_connection';
      if (!isAway || Date.now() > lastTry) throw error;
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
  }
}

async function handleResponse(response: AxiosResponse): Promise<AxiosResponse> {
  const { config, status } = response;
  const headers = response.headers as Record<string, unknown>;
  checkApiVersion(headers);
  noteLatestChange(headers);

  // An answer from before a logout or a new sign-in must not change the present session.
  const sessionMark = config.sessionMark;
  const isOfThisSession =
    sessionMark !== undefined && sessionMark === getSessionMark() && !isSignInOrOut(config);
  if (isOfThisSession) storeRotatedTokens(headers);
  if (status === 202 && response.data?.work) return askForOutcome(config, response.data.work);
  if (status >= 200 && status < 300) return response;

  if (status === 401) {
    const isShared = config.headers.has('X-SHARE-TOKEN');
    if (!isShared && !isSignInOrOut(config) && (await isBackAfterRefusal(config, isOfThisSession))) {
      return instance.request(config);
    }
    throw new ServiceError('unauthorized', status);
  }
  const refusal = await readRefusal(response.data);
  if (status === 403 && refusal?.code === 'insufficient_permissions') {
    throw new ServiceError(refusal.message || refusal.code, status);
  }
  const { code = '', message } = refusal ?? {};
  // The service gives each refusal a code. A company's proxy, or what else stands before it, says nothing about the request, unless
  // that was too large.
  if (!code && status < 500 && status !== 413) throw new ServiceError('no_connection');
  const advice = code.startsWith('model_') && message?.endsWith('.') ? message : undefined;
  throw new ServiceError(code || 'internal_server_error', status, advice);
}

/** Whether a file that was to be sent can't be read any more. Browsers tell that as if there were no connection. */
async function hasLostFile(body: unknown): Promise<boolean> {
  const files = body instanceof FormData ? [...body.values()].filter((value) => value instanceof File) : [];
  return (await Promise.all(files.map(isStillThere))).includes(false);
}

/** Handles requests without an answer. The error goes on without the request, which holds the tokens. */
async function handleFailure(error: unknown): Promise<never> {
  if (!isAxiosError(error)) throw error;
  if (error.response) checkApiVersion(error.response.headers as Record<string, unknown>);
  const isCancelled = axios.isCancel(error);
  const reason = (await hasLostFile(error.config?.data)) ? 'file_moved' : 'no_connection';
  const failure = new ServiceError(isCancelled ? error.message : reason);
  // Callers tell a cancelled request by this name.
  if (isCancelled) failure.name = 'CanceledError';
  throw failure;
}

instance.interceptors.request.use(handleRequest);
instance.interceptors.response.use(handleResponse, handleFailure);
