import { Hono } from 'hono';
import { cors } from 'hono/cors';
import packageFile from '../package.json' with { type: 'json' };
import { analyticsRoutes } from './analytics/routes.ts';
import { applicationRoutes } from './applications/routes.ts';
import { brandingRoutes } from './branding/routes.ts';
import { chatRoutes } from './chat/routes.ts';
import { documentRoutes } from './documents/routes.ts';
import { feedbackRoutes } from './feedback/routes.ts';
import { fieldRoutes } from './fields/routes.ts';
import { integrationRoutes } from './integrations/routes.ts';
import { meetingTypeRoutes } from './meeting-types/routes.ts';
import { mayStillAdd, mayStillUse } from './meetings/file-access.ts';
import { meetingRoutes } from './meetings/routes.ts';
import { memberRoutes } from './members/routes.ts';
import { noteRoutes } from './notes/routes.ts';
import { outboxRoutes } from './outbox/routes.ts';
import { peopleRoutes } from './people/routes.ts';
import { preferenceRoutes } from './preferences/routes.ts';
import { processingRoutes } from './processing/routes.ts';
import { profileRoutes } from './profile/routes.ts';
import { recordingRoutes } from './recordings/routes.ts';
import { noteSent } from './recordings/sources.ts';
import type { BuiltInterface } from './server/built-interface.ts';
import { latestChange } from './server/changes.ts';
import { answerFile } from './server/file-requests.ts';
import { FILES_PATH, type Grant } from './server/files.ts';
import { ownOrigins } from './server/own-pages.ts';
import { Refusal } from './server/refusal.ts';
import { serverRoutes } from './server/routes.ts';
import { addRoutes, type Service } from './server/routing.ts';
import { DESKTOP_ORIGIN } from './server/settings.ts';
import { sharablePageRoutes } from './sharable-pages/routes.ts';
import { signInRoutes } from './sign-in/routes.ts';
import { snippetRoutes } from './snippets/routes.ts';
import { teamRoutes } from './teams/routes.ts';
import { telephonyRoutes } from './telephony/routes.ts';
import { vocabularyRoutes } from './vocabulary/routes.ts';
import { voipRoutes } from './voip/routes.ts';
import { webhookRoutes } from './webhooks/routes.ts';

const routes = [
  ...analyticsRoutes,
  ...applicationRoutes,
  ...brandingRoutes,
  ...chatRoutes,
  ...documentRoutes,
  ...feedbackRoutes,
  ...fieldRoutes,
  ...integrationRoutes,
  ...meetingTypeRoutes,
  ...meetingRoutes,
  ...memberRoutes,
  ...noteRoutes,
  ...outboxRoutes,
  ...peopleRoutes,
  ...preferenceRoutes,
  ...processingRoutes,
  ...profileRoutes,
  ...recordingRoutes,
  ...serverRoutes,
  ...sharablePageRoutes,
  ...signInRoutes,
  ...snippetRoutes,
  ...teamRoutes,
  ...telephonyRoutes,
  ...vocabularyRoutes,
  ...voipRoutes,
  ...webhookRoutes,
];

/** Every route with its answer; the interface's client takes its types from here. */
export type ServiceRoute = (typeof routes)[number];

const OWN_NAMES = ['localhost', '127.0.0.1'];

/** What the interface calls. Its own addresses, those of screens and files, never begin like this. */
const CALLED = /^\/(v\d|line|recording-consents)\//;

/**
 * Service as one function from requests to answers; tests call it without a socket. With the built interface, it is the
 * form for the interface's port, which then calls nothing across origins. Pages that play the world outside would share the
 * session there, and are left out.
 */
export function createApp(service: Service, builtInterface?: BuiltInterface): Hono {
  const app = new Hono();
  // A page elsewhere can lead a name of its own to this machine, and would then count as the service's own page.
  app.use(async (context, next) => {
    if (!OWN_NAMES.includes(new URL(context.req.url).hostname)) throw new Refusal(403, 'unknown_host');
    await next();
  });
  app.use(
    cors({
      origin: service.settings.interfaceOrigins,
      exposeHeaders: [
        'x-access-token',
        'x-refresh-token',
        'x-tolv-token',
        'x-service-version',
        'x-latest-change',
        'Content-Disposition',
        'Content-Range',
        'x-ms-error-code',
      ],
      maxAge: 3600,
    }),
  );
  const knownOrigins = [
    ...service.settings.interfaceOrigins,
    ...ownOrigins(service.settings),
    DESKTOP_ORIGIN,
  ];
  // Some of the service's own pages stand within the interface.
  const framedBy = `frame-ancestors ${builtInterface ? "'none'" : [...service.settings.interfaceOrigins, 'file:'].join(' ')}`;
  app.use(async (context, next) => {
    // A page of another site can't read answers, but could lock a member out or fill the outbox.
    const origin = context.req.header('origin');
    if (origin && !knownOrigins.includes(origin)) throw new Refusal(403, 'unknown_origin');
    await next();
    context.header('x-service-version', packageFile.version);
    context.header('x-latest-change', String(latestChange()));
    const { headers } = context.res;
    // A page elsewhere on this machine could have members press what they don't see.
    if (!headers.has('Content-Security-Policy')) context.header('Content-Security-Policy', framedBy);
    if (!headers.has('Cache-Control')) context.header('Cache-Control', 'no-store');
  });
  if (!builtInterface) {
    const { store, files } = service;
    const rights = {
      mayStill: (grant: Grant) => mayStillUse(store, grant),
      mayStillAdd: (grant: Grant) => mayStillAdd(store, grant),
    };
    app.all(`${FILES_PATH}*`, ({ req }) =>
      answerFile(files, req.raw, rights, (grant) => noteSent(service, grant, rights.mayStill(grant))),
    );
  }
  addRoutes(app, service, builtInterface ? routes.filter(({ path }) => CALLED.test(path)) : routes);
  if (builtInterface) {
    app.get('*', ({ req }, next) => (CALLED.test(req.path) ? next() : builtInterface(req.path)));
  }
  app.notFound((context) =>
    context.json({ code: 'not_found', message: 'There is nothing at this address.' }, 404),
  );
  app.onError((error, context) => {
    if (error instanceof Refusal) {
      return context.json({ code: error.code, message: error.message }, error.status);
    }
    // The page that asked has gone, and the work on the answer was stopped, or never all of the request has arrived.
    const isGone = error.name === 'AbortError' || (error as NodeJS.ErrnoException).code === 'ECONNRESET';
    if (isGone && context.req.raw.signal.aborted) return context.body(null, 408);
    console.error(error);
    return context.json(
      { code: 'internal_server_error', message: 'Something went wrong in the service.' },
      500,
    );
  });
  return app;
}
