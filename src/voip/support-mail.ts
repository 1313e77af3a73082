import { settings } from '../core/settings.ts';

/** Hands a mail to support over to the member's e-mail program. */
export function openSupportMail(subject: string): void {
  window.open(`mailto:${settings.supportEmail}?subject=${encodeURIComponent(subject)}`);
}
