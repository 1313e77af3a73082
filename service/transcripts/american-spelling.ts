/** Words on "-our", which speech models mostly write as the British do. Names begin with a capital, and stay. */
const BRITISH = /\b(behavi|col|fav|flav|hon|hum|lab|neighb|rum)our/g;

/** Text in which such words are spelled as Americans do. */
export const spellAmerican = (text: string): string => text.replace(BRITISH, '$1or');
