/*
 * Serves one address as both ends of a request for access: the page links to the service's consent
 * page, and the answer comes back to it as query parameters. Nothing is kept between the two
 * visits.
 */
import { randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import { appPaths } from '../../src/core/app-paths.ts';
import { digest } from '../server/digest.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { ownPage } from '../server/own-pages.ts';
import type { Asks, Context } from '../server/routing.ts';
import { OUTSIDE_APPLICATION } from './applications.ts';

/** Page of an outside application: asks for access, and shows the answer. */
export function outsideApplicationPage(context: Context & Asks<'code'>): Promise<Response> {
  const { client, clientId, path } = OUTSIDE_APPLICATION;
  const link = interfaceLink(context, appPaths.oauthAuthorize, {
    response_type: 'code',
    client_id: clientId,
    redirect_uri: new URL(path, context.request.url).href,
    scope: 'read write',
    state: randomUUID(),
    code_challenge: digest(randomUUID()),
    code_challenge_method: 'S256',
  });
  // Empty on a first visit, which leaves out the article below.
  const answer = [...context.query];
  return ownPage(
    client.client_name,
    html`<main>
      <h2>${client.client_name}</h2>
      <p>This page stands for an application outside Noterra.</p>
      <p><a href="${link}">Ask for access to a Noterra account</a></p>
      ${
        answer.length > 0
          ? html`<article>
              <h3>${context.query.has('code') ? 'Access was allowed' : 'Access was denied'}</h3>
              ${answer.map(([name, value]) => html`<div><small>${name}</small> ${value}</div>`)}
            </article>`
          : ''
      }
    </main>`,
  );
}
