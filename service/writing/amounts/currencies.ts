/** Currencies that begin with the letters of their country. */
const OWN = `AED AFN ALL AMD AOA ARS AUD AWG AZN BAM BBD BDT BHD BIF BMD BND BOB BRL BSD BTN BWP BYN BZD CAD CDF CHF CLP CNY
  COP CRC CUP CVE CZK DJF DKK DOP DZD EGP ERN ETB FJD FKP GBP GEL GHS GIP GMD GNF GTQ GYD HKD HNL HTG HUF IDR ILS INR IQD IRR
  ISK JMD JOD JPY KES KGS KHR KMF KPW KRW KWD KYD KZT LAK LBP LKR LRD LSL LYD MAD MDL MGA MKD MMK MNT MOP MRU MUR MVR MWK MXN
  MYR MZN NAD NGN NIO NOK NPR NZD OMR PEN PGK PHP PKR PLN PYG QAR RON RSD RUB RWF SAR SBD SCR SDG SEK SGD SHP SLE SOS SRD SSP
  STN SYP SZL THB TJS TMT TND TOP TRY TTD TWD TZS UAH UGX USD UYU UZS VES VND VUV WST YER ZAR ZMW ZWG`;
/** Currencies of several countries. */
const COMMON = {
  EUR: `AD AT AX BE BG BL CY DE EE ES FI FR GF GP GR HR IE IT LT LU LV MC ME MF MQ MT NL PM PT RE SI SK SM VA XK YT`,
  USD: 'AS BQ EC FM GU IO MH MP PA PR PW SV TC TL UM VG VI',
  GBP: 'GG IM JE',
  AUD: 'CC CX KI NF NR TV',
  NZD: 'CK NU PN TK',
  CHF: 'LI',
  DKK: 'FO GL',
  NOK: 'SJ',
  ILS: 'PS',
  MAD: 'EH',
  XAF: 'CF CG CM GA GQ TD',
  XCD: 'AG AI DM GD KN LC MS VC',
  XCG: 'CW SX',
  XOF: 'BF BJ CI GW ML NE SN TG',
  XPF: 'NC PF WF',
};

const CURRENCIES = new Map([
  ...OWN.split(/\s+/).map((currency) => [currency.slice(0, 2), currency] as const),
  ...Object.entries(COMMON).flatMap(([currency, countries]) =>
    countries.split(' ').map((country) => [country, currency] as const),
  ),
]);

/** What people call the currencies of several countries. */
const NAMES: Record<string, string> = {
  $: 'USD CAD AUD NZD SGD HKD TWD BBD BMD BSD BZD FJD GYD JMD KYD LRD NAD TTD XCD',
  kr: 'SEK NOK DKK CZK ISK',
  peso: 'MXN PHP ARS CLP COP CUP DOP UYU',
  dinar: 'RSD KWD BHD JOD TND DZD IQD LYD',
  riyal: 'SAR QAR OMR YER',
  rupee: 'INR PKR LKR NPR MUR SCR',
  shilling: 'KES UGX TZS SOS',
};
/** Names that mean the first of their currencies wherever no other is at home. */
const IS_KNOWN_ABROAD = /^(?:\$|rupee)$/;

/** Currency that somebody calls so, where `local` are those that are at home in the talk, the likeliest first. */
export function meantCurrency(named: string | undefined, local: string[]): string | undefined {
  const meant = NAMES[named ?? '']?.split(' ');
  if (!meant) return named ?? local[0];
  return local.find((one) => meant.includes(one)) ?? (IS_KNOWN_ABROAD.test(named!) ? meant[0] : undefined);
}

/** Currency that is meant in a talk at home in these countries. */
export const findCurrency = (named: string | undefined, countries: string[]): string | undefined =>
  meantCurrency(
    named,
    countries.flatMap((country) => CURRENCIES.get(country) ?? []),
  );
