/*
 * Checks through the running routes that the outbox page escapes mails and puts the later one on
 * top.
 */
import { expect, test } from 'vitest';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { mails } from '../server/mail.ts';

test('the outbox shows mails as they are, newest first', async () => {
  const { store, app } = serviceInMemory();
  // The tags in the subject must reach the reader as text, not as bold type.
  const first = { to: 'a@b.example', subject: '<b>First</b>', text: 'Hello' };
  store.insert(mails, { ...first, $createdAt: '2026-01-01T00:00:00Z' });
  store.insert(mails, { to: 'a@b.example', subject: 'Second', text: '', link: 'https://x.example/?a=1&b=2' });
  const page = await (await app.request('/outbox')).text();
  expect(page.indexOf('Second')).toBeLessThan(page.indexOf('&lt;b&gt;First&lt;/b&gt;'));
  expect(page).toContain('href="https://x.example/?a=1&amp;b=2"');
});
