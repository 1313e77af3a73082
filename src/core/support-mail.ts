import { settings } from './settings.ts';

/** Opens a mail to support in the member's e-mail program. */
export function openSupportMail(subject: string, body = ''): void {
  const text = encodeURIComponent(body.replace(/\r?\n/g, '\r\n'));
  const query = `subject=${encodeURIComponent(subject)}${text && `&body=${text}`}`;
  window.open(`mailto:${settings.supportEmail}?${query}`);
}
