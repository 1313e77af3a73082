import type { Region } from '../../../core/records.ts';
import { getNumberToDial } from '../../../ui/form/typed-phone-number.ts';

/** Numbers to offer, each once; national ones are those of the region. */
export function getNumbersToCall(phoneNumbers: readonly string[], region?: Pick<Region, 'code'>): string[] {
  const full = phoneNumbers.map((number) => (region && getNumberToDial(number, region.code)) ?? number);
  return [...new Set(full)];
}
