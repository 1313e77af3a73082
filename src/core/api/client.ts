import axios, { type AxiosResponse, type InternalAxiosRequestConfig, isAxiosError } from 'axios';
import { create } from 'zustand';
import { appRoutes } from '../app-routes.ts';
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
import { ServiceError } from './errors.ts';
import { APP_VERSION, checkApiVersion } from './service-version.ts';

declare module 'axios' {
  interface InternalAxiosRequestConfig {
    /** The session in which the request was made. */
    sessionMark?: string;
  }
}

/** The body of an answer that succeeded. */
export interface ApiResponse<Payload> {
  data: Payload;
}

function getInitialBaseUrl(): string {
  return getStoredEnvironment().baseUrl;
}

/** The one client for the Noterra service. Signed storage addresses don't go through it. */
export const instance = axios.create({
  baseURL: getInitialBaseUrl(),
  timeout: 60_000,
  headers: { 'App-Key': settings.appKey, 'App-Version': APP_VERSION },
  // A list is its name repeated, without brackets.
  paramsSerializer: { indexes: null },
});

/** Sent with every request from the first account load until the logout. */
export function setAccountHeader(accountId: string | undefined): void {
  if (accountId) instance.defaults.headers.common['Account-Id'] = accountId;
  else delete instance.defaults.headers.common['Account-Id'];
}

/** Handed over by the logout itself, which needs this client. */
let logout: () => Promise<void> = async () => {};

export function logOutWith(performLogout: () => Promise<void>): void {
  logout = performLogout;
}

function handleRequest(request: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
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

/** Set once the service has refused a session that stays until the end of what is being recorded. */
export const useSessionRefusal = create<{ isWaiting: boolean }>()(() => ({ isWaiting: false }));

const getToken = () => getAccessToken() ?? getTolvToken();

let ending: Promise<void> | undefined;

/** Requests that fail together end the session once. A recording or call goes on to its end first. */
function endSession(): Promise<void> {
  const refused = getToken();
  useSessionRefusal.setState({ isWaiting: isWorkOngoing() });
  ending ??= whenWorkEnds()
    .then(async () => {
      // The member may have signed in again in another window.
      if (getToken() !== refused) return;
      const from = currentRoute();
      await logout();
      openRoute(`${appRoutes.login}?${new URLSearchParams({ error: 'unauthorized', from })}`);
    })
    .finally(() => {
      ending = undefined;
      useSessionRefusal.setState({ isWaiting: false });
    });
  return ending;
}

/** A refusal is JSON, also where a text or a file was asked for. */
async function readRefusal(data: unknown): Promise<{ code?: string; message?: string } | undefined> {
  const text = data instanceof Blob || data instanceof ArrayBuffer ? await new Response(data).text() : data;
  if (typeof text !== 'string') return text as object | undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

async function handleResponse(response: AxiosResponse): Promise<AxiosResponse> {
  const { config, status } = response;
  const headers = response.headers as Record<string, unknown>;
  checkApiVersion(headers);

  // An answer that comes after a logout, or from the session before, has no say in this one.
  const sessionMark = config.sessionMark;
  const isOfThisSession = sessionMark !== undefined && sessionMark === getSessionMark();
  if (isOfThisSession) storeRotatedTokens(headers);
  if (status >= 200 && status < 300) return response;

  if (status === 401) {
    const isShared = config.headers.has('X-SHARE-TOKEN');
    if (isOfThisSession && !isShared && !currentRoute().startsWith(appRoutes.login)) {
      const ended = endSession();
      if (!isWorkOngoing()) await ended;
    }
    throw new ServiceError('unauthorized', status);
  }
  const refusal = await readRefusal(response.data);
  if (status === 403 && refusal?.code === 'insufficient_permissions') {
    throw new ServiceError(refusal.message || refusal.code, status);
  }
  throw new ServiceError(refusal?.code || 'internal_server_error', status);
}

/** No answer came. The error goes on without the request, which holds the tokens. */
function handleFailure(error: unknown): never {
  if (!isAxiosError(error)) throw error;
  if (error.response) checkApiVersion(error.response.headers as Record<string, unknown>);
  const isCancelled = axios.isCancel(error);
  const failure = new ServiceError(isCancelled ? error.message : 'no_connection');
  // Callers tell a cancelled request by this name.
  if (isCancelled) failure.name = 'CanceledError';
  throw failure;
}

instance.interceptors.request.use(handleRequest);
instance.interceptors.response.use(handleResponse, handleFailure);
