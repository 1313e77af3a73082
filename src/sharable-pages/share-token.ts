import { decodeJwtPayload } from '../core/decode-jwt-payload.ts';

/** Time at which a link expires, in milliseconds since 1970; undefined if the text is no share token. */
export function readExpiry(token: string): number | undefined {
  const { exp } = (decodeJwtPayload(token) ?? {}) as { exp?: unknown };
  return typeof exp === 'number' && exp > 0 ? exp * 1000 : undefined;
}
