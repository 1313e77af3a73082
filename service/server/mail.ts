import { toOneLine } from '../../src/ui/text.ts';
import { kind, type Store } from './store.ts';

/** Subject and text of a mail; `mailTexts` has those of all mails. */
export interface MailText {
  subject: string;
  text: string;
}

export interface Mail extends MailText {
  to: string;
  link?: string;
}

/** Mails that were sent. Nothing leaves the machine: the outbox page shows them. */
export const mails = kind<Mail>('mails');

export function sendMail(store: Store, mail: Mail): void {
  // A line break within a subject would begin another header.
  store.insert(mails, { ...mail, subject: toOneLine(mail.subject) });
}
