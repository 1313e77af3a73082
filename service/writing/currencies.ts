const EURO = 'AT BE BG CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK';
const OTHERS = `US USD, GB GBP, CH CHF, LI CHF, CA CAD, AU AUD, NZ NZD, SG SGD, HK HKD, SE SEK, NO NOK, DK DKK, PL PLN,
  CZ CZK, HU HUF, RO RON, TR TRY, UA UAH, IN INR, JP JPY, CN CNY, KR KRW, VN VND, AE AED, SA SAR, IL ILS, ZA ZAR, KE KES,
  NG NGN, BR BRL, MX MXN, PH PHP, MY MYR, TH THB`;

const CURRENCIES = new Map([
  ...EURO.split(' ').map((country) => [country, 'EUR'] as const),
  ...OTHERS.split(',').map((pair) => pair.trim().split(' ') as [string, string]),
]);

const DOLLARS = ['USD', 'CAD', 'AUD', 'NZD', 'SGD', 'HKD'];
const CROWNS = ['SEK', 'NOK', 'DKK', 'CZK'];

/**
 * Currency that is meant. `named` is what somebody called it, where "$" and "kr" are used in many countries; `countries`
 * are those in which the talk is at home, the likeliest first.
 */
export function findCurrency(named: string | undefined, countries: string[]): string | undefined {
  const local = countries.flatMap((country) => CURRENCIES.get(country) ?? []);
  if (named === '$') return local.find((one) => DOLLARS.includes(one)) ?? 'USD';
  if (named === 'kr') return local.find((one) => CROWNS.includes(one));
  return named ?? local[0];
}
