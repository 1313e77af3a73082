/** The regions in which numbers can be claimed. */
export const ALLOWED_COUNTRIES = [
  { code: 'US', name: 'United States' },
  { code: 'CA', name: 'Canada' },
  { code: 'GB', name: 'United Kingdom' },
  { code: 'AU', name: 'Australia' },
  { code: 'FR', name: 'France' },
  { code: 'DE', name: 'Germany' },
  { code: 'IE', name: 'Ireland' },
  { code: 'NL', name: 'Netherlands' },
  { code: 'NZ', name: 'New Zealand' },
] as const;

export type CountryCode = (typeof ALLOWED_COUNTRIES)[number]['code'];

export type NumberType = 'mobile' | 'local';

/** Types of numbers in each region, the preselected one first. */
export const VoIPNumberTypeConfig: Record<CountryCode, readonly [NumberType, ...NumberType[]]> = {
  US: ['local'],
  CA: ['local'],
  GB: ['local', 'mobile'],
  AU: ['local', 'mobile'],
  FR: ['local', 'mobile'],
  DE: ['local'],
  IE: ['local'],
  NL: ['local', 'mobile'],
  NZ: ['local'],
};

export const TYPE_LABELS: Record<NumberType, string> = { mobile: 'Mobile', local: 'Local' };
