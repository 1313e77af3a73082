/** An outside address as a link may carry it: only the web's own protocols, never one that runs code. */
export function toWebAddress(address: string | null | undefined): string | undefined {
  if (!address || !URL.canParse(address)) return undefined;
  return ['http:', 'https:'].includes(new URL(address).protocol) ? address : undefined;
}
