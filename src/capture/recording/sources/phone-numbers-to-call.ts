import type { Region } from '../../../core/records.ts';

/** Numbers to offer, each once; national ones get the region's dial code. */
export function getNumbersToCall(
  phoneNumbers: readonly string[],
  region?: Pick<Region, 'dialCode'>,
): string[] {
  const full = phoneNumbers.map((number) =>
    number.startsWith('+') ? number : `${region?.dialCode ?? ''}${number}`,
  );
  return [...new Set(full)];
}
