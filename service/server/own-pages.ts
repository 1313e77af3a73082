import { html } from 'hono/html';
import { Refusal } from './refusal.ts';
import type { Context } from './routing.ts';
import type { Settings } from './settings.ts';

export const time = (date: string) =>
  html`<time datetime="${date}">${new Date(date).toLocaleString()}</time>`;

/** Script that keeps the marked parts of a page up to date, and leaves those in which somebody types, speaks or listens. */
export const refreshing = (address: string) => html`<script>
  setInterval(async () => {
    const news = new DOMParser().parseFromString(await (await fetch('${address}')).text(), 'text/html');
    for (const shown of document.querySelectorAll('[data-live]')) {
      const fresh = news.getElementById(shown.id);
      if (fresh.innerHTML === shown.dataset.last || shown.querySelector('input:focus, [data-busy]')) continue;
      shown.innerHTML = shown.dataset.last = fresh.innerHTML;
    }
  }, 1000);
</script>`;

/** Page of the service itself, on which people play the world outside. */
export async function ownPage(title: string, content: unknown, status = 200): Promise<Response> {
  const page = await html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>${title} | Noterra</title>
        <style>
          body { max-width: 44rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; }
          article { margin: 1rem 0; padding: 1rem 1.5rem; border: 1px solid #ccc; border-radius: 8px; overflow-wrap: anywhere; }
          h3 { margin: 0; font-size: 1.1rem; }
          small { color: #555; }
          p, td { white-space: pre-wrap; }
          form { display: flex; flex-wrap: wrap; gap: 0.75rem; align-items: end; margin: 0.75rem 0 0; }
          label { display: grid; color: #555; }
          input, select, button { font: inherit; padding: 0.3rem 0.6rem; }
          [role='alert'] { color: #b00020; }
          table { width: 100%; border-collapse: collapse; }
          th, td { padding: 0.5rem 0; border-bottom: 1px solid #ccc; text-align: left; }
          th:last-child, td:last-child { text-align: right; }
        </style>
      </head>
      <body>
        ${content}
      </body>
    </html>`;
  return new Response(String(page), { status, headers: { 'Content-Type': 'text/html; charset=utf-8' } });
}

/** Origins of the service's own pages. */
export const ownOrigins = ({ port }: Settings): string[] =>
  ['localhost', '127.0.0.1'].map((host) => `http://${host}:${port}`);

/**
 * Address of one of the service's own pages, for links from the interface. They stay on the service's port: on the
 * interface's, they could read the member's session.
 */
export const ownAddress = (settings: Settings, path: string): string => `${ownOrigins(settings)[0]}${path}`;

/** Refuses a form that another site's page sends; browsers name the sender. */
export function refuseOtherPages({ request, settings }: Pick<Context, 'request' | 'settings'>): void {
  if (!ownOrigins(settings).includes(request.headers.get('origin') ?? '')) {
    throw new Refusal(403, 'forbidden');
  }
}
