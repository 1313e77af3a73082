/** An outside address if it is safe as a link: only http and https, never a protocol that runs code. */
export function toWebAddress(address: string | null | undefined): string | undefined {
  if (!address || !URL.canParse(address)) return undefined;
  return ['http:', 'https:'].includes(new URL(address).protocol) ? address : undefined;
}
