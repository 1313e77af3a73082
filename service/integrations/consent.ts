import { randomBytes } from 'node:crypto';
import { html } from 'hono/html';
import { object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import { appPaths } from '../../src/core/app-paths.ts';
import { findPart } from '../../src/integrations/integration-catalog.ts';
import { digest } from '../server/digest.ts';
import { ownAddress, ownPage, refuseOtherPages } from '../server/own-pages.ts';
import { teams } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import {
  type Asks,
  aForm,
  answerJson,
  type Context,
  check,
  type Sends,
  type SendsForm,
} from '../server/routing.ts';
import type { Settings } from '../server/settings.ts';
import { kind, type Stored } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import { checkValues, openConnection } from './connect.ts';
import { checkMayConnect } from './team-integrations.ts';

/** Request of a member to connect a system that asks for consent. */
interface ConsentRequest {
  teamId: string;
  accountId: string;
  key: string;
  /** Page of the interface on which the request began. */
  originUrl: string;
  /** Digest of the code that was given out. */
  codeDigest?: string;
}

const consentRequests = kind<ConsentRequest>('consent-requests');

const LIFETIME_MS = 10 * 60_000;

const isOpen = (request?: Stored): boolean =>
  request !== undefined && Date.parse(request.$createdAt) > Date.now() - LIFETIME_MS;

const aConnection = object({
  type: string().required(),
  teamId: string().required(),
  originUrl: string().required(),
  extras: string().default('{}'),
});

function parseRecord(text: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(text));
  } catch {
    throw new Refusal(400, 'validation_error');
  }
}

/**
 * Address that consent leads back to, if it began on a page of Noterra. Pages of an installed application are
 * files.
 */
function callbackOf({ interfaceOrigins, appUrl }: Settings, originUrl: string): URL | undefined {
  const page = URL.parse(originUrl);
  const origin = page?.protocol === 'file:' ? appUrl : interfaceOrigins.find((own) => own === page?.origin);
  return origin === undefined ? undefined : new URL(appPaths.oauthCallback, origin);
}

/**
 * Begins a connection that needs consent. The typed values are only checked here and go no further, since the
 * addresses that follow stay in the browser's history.
 */
export async function askForConsent(
  context: Context<typeof paths.v1.oauth.getOAuthInstallUrl> &
    Asks<keyof typeof aConnection.fields | 'accountId'>,
) {
  const { store, caller, query, settings } = context;
  const { type: key, teamId, originUrl, extras } = await check(Object.fromEntries(query), aConnection);
  checkMayConnect(caller, teamId, key);
  if (!findPart(key)?.hasConsent) throw new Refusal(400, 'validation_error');
  checkValues(key, parseRecord(extras));
  if (!callbackOf(settings, originUrl)) {
    throw new Refusal(400, 'validation_error', 'Consent can only lead back to a page of Noterra.');
  }
  const accountId = caller.account.$id;
  const { $id } = store.insert(consentRequests, { teamId, accountId, key, originUrl });
  // The interface expects the address outside "data".
  return answerJson({ url: ownAddress(settings, `/consent/${$id}`) });
}

type PageContext = Context<'{requestId}'>;

function findRequest({ store, params }: PageContext): (ConsentRequest & Stored) | undefined {
  const found = store.get(consentRequests, params.requestId);
  return isOpen(found) ? found : undefined;
}

/** Page for people who go back to a consent that is over. */
const expiredPage = () =>
  ownPage('Expired', html`<p>This page has expired. To connect, please begin again in Noterra.</p>`, 404);

/** Consent page, as an outside system would show it. */
export function showConsentPage(context: PageContext): Promise<Response> {
  const request = findRequest(context);
  if (!request) return expiredPage();
  const { key, teamId } = request;
  const system = findPart(key)?.integration;
  return ownPage(
    `Connect ${system}`,
    html`<main>
      <h2>${system}</h2>
      <p>Noterra asks for access to ${system}, for the team “${context.store.get(teams, teamId)?.name}”.</p>
      <small>This page stands for that of ${system}. Nothing leaves this computer.</small>
      <form method="post">
        <button name="answer" value="allow">Allow</button>
        <button name="answer" value="deny">Deny</button>
      </form>
    </main>`,
  );
}

/** Leads back to the interface, with a code that connects or with the refusal. */
export async function answerConsent(context: PageContext & SendsForm): Promise<Response> {
  refuseOtherPages(context);
  const request = findRequest(context);
  if (!request) return expiredPage();
  const { $id, accountId, teamId, key, originUrl } = request;
  const isAllowed = (await context.body(aForm)).get('answer') === 'allow';
  const code = randomBytes(32).toString('base64url');
  if (isAllowed) context.store.update(consentRequests, $id, { codeDigest: digest(code) });
  const callback = callbackOf(context.settings, originUrl)!;
  const state = JSON.stringify({ accountId, teamId, type: key, originUrl, extras: {} });
  callback.search = String(
    new URLSearchParams(isAllowed ? { code, state } : { error: 'access_denied', state }),
  );
  return new Response(null, { status: 303, headers: { Location: callback.href } });
}

const aCode = object({
  code: string().required(),
  type: string().nullable(),
  teamId: string().nullable(),
  ...unneeded('accountId', 'extras', 'redirectUrl'),
});

type CodeContext = Context & Sends<typeof aCode>;

/**
 * Takes a code once, and only from the account that asked for it shortly before. Otherwise a prepared link
 * could tie somebody else's account to the team.
 */
async function redeem({ store, caller, body }: CodeContext, wanted?: string): Promise<void> {
  const { code, type, teamId } = await body(aCode);
  const accountId = caller.account.$id;
  const found = store.first(consentRequests, { accountId, codeDigest: digest(code) });
  const isMeant =
    found &&
    isOpen(found) &&
    found.key === (wanted ?? type ?? found.key) &&
    found.teamId === (teamId ?? found.teamId);
  if (!isMeant) throw new Refusal(400, 'invalid_or_expired_code', 'Please connect again.');
  checkMayConnect(caller, found.teamId, found.key);
  store.transaction(() => {
    store.remove(consentRequests, found.$id);
    openConnection(store, found);
  });
}

export const connectByCode = (context: CodeContext) => redeem(context);
export const connectSlackByCode = (context: CodeContext) => redeem(context, 'slack');
