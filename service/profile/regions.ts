import { getCountries, getCountryCallingCode } from 'libphonenumber-js/max';
import { object, string } from 'yup';
import type { Region } from '../../src/core/records.ts';
import { accounts } from '../server/records.ts';
import { nameOfRegion } from '../server/region-names.ts';
import type { Context, Sends } from '../server/routing.ts';

/** Countries that have phone numbers, sorted by name. */
const REGIONS: Region[] = getCountries()
  .map((code) => ({ code, name: nameOfRegion(code), dialCode: `+${getCountryCallingCode(code)}` }))
  .sort((a, b) => a.name.localeCompare(b.name));

export const listRegions = () => ({ regions: REGIONS });

const aRegion = object({
  code: string()
    .oneOf(REGIONS.map((region) => region.code))
    .required(),
});

export async function setRegion({ store, caller, body }: Context & Sends<typeof aRegion>): Promise<void> {
  const { code } = await body(aRegion);
  const defaultRegion = REGIONS.find((region) => region.code === code);
  store.update(accounts, caller.account.$id, ({ prefs }) => ({
    prefs: { ...prefs, defaultRegion, onboardingRegionSet: true },
  }));
}
