import { kind, type Store } from './store.ts';

/** Nothing leaves the machine: mails are kept here and shown on the outbox page. */
export const mails = kind<{ to: string; subject: string; text: string; link?: string }>('mails');

export function sendMail(
  store: Store,
  mail: { to: string; subject: string; text: string; link?: string },
): void {
  store.insert(mails, mail);
}
