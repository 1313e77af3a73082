/*
 * Renders the stored mails as one HTML page, which stands in for a mailbox. It reads all of them
 * on each call, without pages or a limit. Values put into an `html` template are escaped, while
 * nested `html` parts go in as markup, so a mail's text can't add elements.
 */
import { html } from 'hono/html';
import { mails } from './mail.ts';
import type { Store } from './store.ts';

/** The mails that would have been sent, newest first, as a page. */
export async function outboxPage(store: Store): Promise<Response> {
  const newestFirst = store.find(mails).reverse();
  // The template may give a promise, hence the `await`. Line breaks in mail texts show only
  // because of `pre-wrap` on paragraphs.
  const page = await html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>Mails | Noterra</title>
        <style>
          body { max-width: 44rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; }
          article { margin: 1rem 0; padding: 1rem 1.5rem; border: 1px solid #ccc; border-radius: 8px; }
          h2 { margin: 0; font-size: 1.1rem; }
          small { color: #555; }
          article { overflow-wrap: anywhere; }
          p { white-space: pre-wrap; }
        </style>
      </head>
      <body>
        <h1>Mails</h1>
        ${newestFirst.length === 0 ? html`<p>Nothing has been sent yet.</p>` : ''}
        ${newestFirst.map(
          ({ to, subject, text, link, $createdAt }) => html`<article>
            <h2>${subject}</h2>
            <small>To ${to}, <time datetime="${$createdAt}">${new Date($createdAt).toLocaleString()}</time></small>
            <p>${text}</p>
            ${link ? html`<a href="${link}">${link}</a>` : ''}
          </article>`,
        )}
      </body>
    </html>`;
  return new Response(String(page), { headers: { 'Content-Type': 'text/html; charset=utf-8' } });
}
