const names = new Intl.DisplayNames('en', { type: 'region' });

/** "GB" is the United Kingdom. */
export const nameOfRegion = (code: string): string => names.of(code) ?? code;
