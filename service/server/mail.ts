import { kind, type Store } from './store.ts';

/** Mails that were sent. Nothing leaves the machine: the outbox page shows them. */
export const mails = kind<{ to: string; subject: string; text: string; link?: string }>('mails');

export function sendMail(
  store: Store,
  mail: { to: string; subject: string; text: string; link?: string },
): void {
  store.insert(mails, mail);
}
