import { createHash } from 'node:crypto';
import { RESIZE_SCRIPT } from '../src/branding/resize-script.ts';

const LOCAL_SERVICE = 'http://localhost:* http://127.0.0.1:*';

/** Digest of the script in the frames of a submittal's header and footer, to which the page's policy applies too. */
const resizeDigest = createHash('sha256').update(RESIZE_SCRIPT).digest('base64');

/**
 * Policy for the page beside the bridge. Scripts come with the application, but for the announcements' widget.
 * The service, its storage and the telephone companies answer on many addresses, so any secure one will do.
 */
export const PAGE_POLICY = [
  "default-src 'self'",
  `script-src 'self' blob: https://cdn.announcekit.app 'sha256-${resizeDigest}'`,
  "style-src 'self' 'unsafe-inline' https:",
  "font-src 'self' data: https:",
  `img-src 'self' data: blob: https: ${LOCAL_SERVICE}`,
  `media-src 'self' data: blob: https: ${LOCAL_SERVICE}`,
  `connect-src 'self' data: blob: https: wss: ${LOCAL_SERVICE} ws://localhost:* ws://127.0.0.1:*`,
  `frame-src https: ${LOCAL_SERVICE}`,
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');
