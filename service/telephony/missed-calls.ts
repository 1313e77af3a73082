import { appPaths } from '../../src/core/app-paths.ts';
import { nameAt } from '../people/persons.ts';
import { notify, wantsMail } from '../preferences/notifications.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { Service } from '../server/routing.ts';
import type { PhoneCall } from './phone-calls.ts';

/** Mails a member about a call to their number that nobody answered. One that left a message is mailed with its words. */
export function mailMissedCall(service: Service, call: PhoneCall): void {
  const { store } = service;
  const { teamId, fromNumber, toNumber, callDirection, tags } = call;
  if (callDirection !== 'inbound') return;
  if (tags.includes('voicemail') && wantsMail(store, call, 'VoipVoicemail')) return;
  const mail = mailTexts.missedCall(nameAt(store, teamId, fromNumber), fromNumber, toNumber);
  notify(store, call, 'VoipMissedCall', { ...mail, link: interfaceLink(service, appPaths.calls) });
}
