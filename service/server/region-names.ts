const names = new Intl.DisplayNames('en', { type: 'region' });

/** Name of a region, such as "United Kingdom" for "GB". */
export const nameOfRegion = (code: string): string => names.of(code) ?? code;
