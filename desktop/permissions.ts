import { session } from 'electron';
import { isInterface } from './interface-address.ts';

const NEEDED = [
  'media',
  'display-capture', // what the computer plays
  'speaker-selection',
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
  'screen-wake-lock', // a computer that nobody touches while it records
  'loopback-network', // a service on this computer
];

/** Grants the interface what its screens use, and any other page nothing. */
export function limitPermissions() {
  const { defaultSession } = session;
  defaultSession.setPermissionRequestHandler((_contents, permission, answer, details) => {
    const wantsCamera =
      permission === 'media' && 'mediaTypes' in details && details.mediaTypes?.includes('video');
    answer(NEEDED.includes(permission) && !wantsCamera && isInterface(details.requestingUrl));
  });
  defaultSession.setPermissionCheckHandler(
    (_contents, permission, _origin, { requestingUrl }) =>
      NEEDED.includes(permission) && isInterface(requestingUrl),
  );
}
