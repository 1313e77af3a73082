import { DIAL_IN_NUMBERS } from '../../src/core/dial-in-numbers.ts';
import { sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { TeamContext } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';

/** Extensions by which members who dial in are known; the id is the account's. */
const extensions = kind<{ extension: string }>('dial-in-extensions');

const FIRST_EXTENSION = 1001;

export function extensionOf(store: Store, accountId: string): string {
  return store.transaction(() => {
    const known = store.get(extensions, accountId);
    if (known) return known.extension;
    const extension = String(FIRST_EXTENSION + store.count(extensions, []));
    return store.insert(extensions, { $id: accountId, extension }).extension;
  });
}

/** Mails the member a contact card with the numbers to dial in from any phone. */
export function sendContactCard({ store, caller: { account } }: TeamContext): void {
  const extension = extensionOf(store, account.$id);
  const numbers = Object.entries(DIAL_IN_NUMBERS).map(
    ([region, number]) => `${region}: ${number},${extension}`,
  );
  sendMail(store, {
    to: account.email,
    ...mailTexts.contactCard(numbers),
  });
}
