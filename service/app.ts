import { Hono } from 'hono';
import { cors } from 'hono/cors';
import packageFile from '../package.json' with { type: 'json' };
import { Refusal } from './refusal.ts';
import { captureRoutes } from './routes/capture.ts';
import { coreRoutes } from './routes/core.ts';
import { dashboardRoutes } from './routes/dashboard.ts';
import { integrationRoutes } from './routes/integrations.ts';
import { meetingTypeRoutes } from './routes/meeting-types.ts';
import { memberRoutes } from './routes/members.ts';
import { profileRoutes } from './routes/profile.ts';
import { reviewRoutes } from './routes/review.ts';
import { settingsRoutes } from './routes/settings.ts';
import { shellRoutes } from './routes/shell.ts';
import { sourceRoutes } from './routes/sources.ts';
import { telephonyRoutes } from './routes/telephony.ts';
import { voipRoutes } from './routes/voip.ts';
import { addRoutes, type Service } from './routing.ts';

/** The whole service as one function from requests to answers; tests call it without a socket. */
export function createApp(service: Service): Hono {
  const app = new Hono();
  app.use(
    cors({
      origin: service.settings.interfaceOrigins,
      exposeHeaders: [
        'x-access-token',
        'x-refresh-token',
        'x-tolv-token',
        'x-service-version',
        'Content-Disposition',
      ],
      maxAge: 3600,
    }),
  );
  app.use(async (context, next) => {
    await next();
    context.header('x-service-version', packageFile.version);
  });
  addRoutes(app, service, [
    ...coreRoutes,
    ...shellRoutes,
    ...settingsRoutes,
    ...voipRoutes,
    ...captureRoutes,
    ...sourceRoutes,
    ...dashboardRoutes,
    ...integrationRoutes,
    ...meetingTypeRoutes,
    ...memberRoutes,
    ...profileRoutes,
    ...telephonyRoutes,
    ...reviewRoutes,
  ]);
  app.notFound((context) =>
    context.json({ code: 'not_found', message: 'There is nothing at this address.' }, 404),
  );
  app.onError((error, context) => {
    if (error instanceof Refusal) {
      return context.json({ code: error.code, message: error.message }, error.status);
    }
    console.error(error);
    return context.json(
      { code: 'internal_server_error', message: 'Something went wrong in the service.' },
      500,
    );
  });
  return app;
}
