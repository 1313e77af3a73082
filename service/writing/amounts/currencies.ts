/** What is known of a currency. */
export interface Currency {
  /** Countries in which it is at home, as two letters. */
  countries: string;
  /** What people call it, as patterns. It may share a name with others: then the one is meant that is at home. */
  names: string;
  /** Names that also mean people or things. They mean money only behind an amount. */
  behind?: string;
  /** Whose it is, which tells it from others of its name: "Swedish crowns". */
  of?: string;
  /** Whether that is said alone, too: "Thirty nine an hour, Australian." */
  isNamedByPeople?: boolean;
  /** Signs and letters that stand beside an amount. "CVE" and the like stand beside other numbers, too. */
  signs?: string;
  /** Whether its name means this one wherever none of that name is at home. */
  isMeantAbroad?: boolean;
  /** For which time pay is counted in lakhs, of 100,000 each, and in crores, of a hundred lakhs. */
  lakhs?: 'monthly' | 'yearly';
  /**
   * Most that an amount is a month's pay where no time is named, which is about six times what people usually get. More is a
   * year's. 0 where hardly anybody names a month's pay without saying so.
   */
  monthly: number;
  /**
   * What a short number means where people name their pay by the year: up to the first of these an hour's pay, from the
   * second to the third a year's in thousands. "Fifty" in Australia may be either.
   */
  alone?: [hourly: number, thousands: number, most: number];
}

// Names that several currencies share
const CROWN = 'kroner?|kr[oó]n[ae]|kr[oó]nur';
/**
 * Stands under `behind` in the rows of CZK, DKK, ISK, NOK and SEK, while the spellings of CROWN
 * stand under their `names`. So the English word counts as money only behind an amount. "Thirty
 * nine thousand crowns" is SEK in Sweden, but DKK there if "Danish" comes first. None of the five
 * is meant abroad, so elsewhere the word alone doesn't settle which one it is.
 */
const CROWNS = 'crowns?';
/**
 * Shared by eight rows: BHD, DZD, IQD, JOD, KWD, LYD, RSD and TND. None has `isMeantAbroad`, so
 * outside their countries it takes a word such as "Kuwaiti" to tell them apart. Much hangs on
 * that, as `monthly` runs from 4000 for JOD to 6,000,000 for IQD. The "denars" of MKD have a
 * pattern of their own, which this one doesn't match.
 */
const DINAR = 'dinars?';
/**
 * Shared by AED and MAD. AED has `isMeantAbroad`, so "nine thousand dirhams a month" is 9000 AED
 * in Britain, yet 9000 MAD in Morocco, where the other is at home. Setting that flag in both rows
 * would leave nothing to choose by abroad.
 */
const DIRHAM = 'dirhams?';
/**
 * "Bucks" goes with every dollar here, not just that of the US. The bar isn't in a group, so a
 * pattern that puts a word before this one has to wrap it: `us dollars?|bucks?` would tie "us" to
 * "dollars" alone. USD is the one with `isMeantAbroad`, and a Canadian, Australian or other dollar
 * is meant where it is at home or where its `of` is said.
 */
const DOLLAR = 'dollars?|bucks?';
/**
 * CHF is the one meant where no franc is at home. XAF and XOF both take "CFA" as their `of`, so
 * "CFA francs" fits either, and the country has to decide: Cameroon (CM) leads to XAF, Senegal
 * (SN) to XOF. Their `monthly` is the same 2,000,000, so a mix-up of the two wouldn't change
 * whether an amount is a month's or a year's.
 */
const FRANC = 'francs?';
/**
 * Used by the row of XCG, which is at home in CW and SX and told by "Caribbean". The florins of
 * Aruba aren't covered: AWG has its own pattern, which asks for "Aruban" before the word.
 */
const GUILDER = 'guilders?';
/**
 * Shared by MWK and ZMW, of which ZMW is meant abroad. Their `monthly` differs sixtyfold, so the
 * choice also settles the time. Two hundred thousand kwacha without a time is a month's pay in
 * Malawi, being below 3,000,000, and a year's in Zambia, being above 50,000.
 */
const KWACHA = 'kwachas?';
/**
 * Both forms are written out, since the plural "lei" isn't "leu" with an ending. Shared by MDL and
 * RON, with RON meant abroad. Sixty thousand lei without a time is within the 90,000 of MDL and so
 * a month's pay, but beyond the 40,000 of RON and so a year's.
 */
const LEU = 'lei|leu';
/**
 * Shared by AZN and TMT, neither of which is meant abroad. Outside both countries it takes
 * "Azeri", "Azerbaijani" or "Turkmen" to tell them apart. Ten thousand manats without a time is a
 * year's pay for AZN, whose limit is 6000, and a month's for TMT, whose limit is 20,000.
 */
const MANAT = 'manats?';
/**
 * Shared by ARS, CLP, COP, CUP, DOP, MXN, PHP and UYU. None is meant abroad, since the bare word
 * points to no single one of them. Their `monthly` runs from 50,000 for CUP to 30,000,000 for COP,
 * so a new row needs its own figure and can't borrow that of a neighbour.
 */
const PESO = 'pesos?';
/**
 * Stands under `behind` in each of its rows, as pounds are a weight, too. GBP has `names` besides,
 * such as "quid", which need no amount before them. The others, such as EGP and LBP, leave `names`
 * empty. In mentions.ts, `isWeight` looks for a name that begins with "GBP ": "fifty pounds" in
 * the US has no time, is below 1000 and has no pound at home, so it is dropped.
 */
const POUND = 'pounds?';
/**
 * Covers both spellings for IRR, OMR, QAR, SAR and YER, so the spelling doesn't tell which is
 * meant; the country or `of` does. None is meant abroad. The gap is the widest among the shared
 * names: `monthly` is 5000 for OMR and 1,500,000,000 for IRR. The "riels" of KHR don't match.
 */
const RIYAL = 'riyals?|rials?';
/**
 * The optional "u" takes "rouble" as well as "ruble". Shared by BYN and RUB, with RUB meant where
 * neither is at home. Fifty thousand roubles without a time is a year's pay in Belarus, whose
 * limit is 12,000, and a month's in Russia, whose limit is 600,000.
 */
const ROUBLE = 'rou?bles?';
/**
 * Shared by INR, LKR, MUR, NPR, PKR and SCR, with INR meant abroad. The choice also decides how
 * lakhs are taken: by the year for INR, by the month for LKR, NPR and PKR, while MUR and SCR have
 * no `lakhs`. "Two lakh twenty thousand" is 2 × 100,000 + 20,000 = 220,000. Rupiahs and rufiyaas
 * have patterns of their own.
 */
const RUPEE = 'rupees?';
/**
 * Shared by KES, SOS, TZS and UGX. None is meant abroad, so elsewhere "Kenyan" or the like has to
 * be said. Two million shillings without a time is beyond the 900,000 of KES and so a year's pay,
 * but well within the 20,000,000 of UGX and so a month's.
 */
const SHILLING = 'shillings?';

/** All currencies, by their codes. To add one, add its row. */
export const CURRENCIES: Record<string, Currency> = {
  USD: {
    countries: 'US AS BQ EC FM GU IO MH MP PA PR PW SV TC TL UM VG VI',
    of: 'us',
    names: DOLLAR,
    signs: 'usd us$',
    isMeantAbroad: true,
    monthly: 0,
    alone: [39.99, 50, 450],
  },
  EUR: {
    countries:
      'AD AT AX BE BG BL CY DE EE ES FI FR GF GP GR HR IE IT LT LU LV MC ME MF MQ MT NL PM PT RE SI SK SM VA XK YT',
    names: 'euros?',
    signs: 'eur €',
    monthly: 10_000,
    alone: [19.99, 30, 150],
  },
  GBP: {
    countries: 'GB GG IM JE',
    of: 'british',
    names: 'quid|sterling|pounds? sterling',
    behind: POUND,
    signs: 'gbp £',
    isMeantAbroad: true,
    monthly: 0,
    alone: [19.99, 20, 130],
  },
  CHF: {
    countries: 'CH LI',
    of: 'swiss',
    names: FRANC,
    signs: 'chf',
    isMeantAbroad: true,
    monthly: 10_000,
    alone: [40, 55, 250],
  },
  CAD: {
    countries: 'CA',
    of: 'canadian',
    names: DOLLAR,
    isNamedByPeople: true,
    signs: 'cad c$ ca$',
    monthly: 0,
    alone: [45, 55, 250],
  },
  AUD: {
    countries: 'AU CC CX KI NF NR TV',
    of: 'aussie|australian',
    names: DOLLAR,
    isNamedByPeople: true,
    signs: 'aud a$ au$',
    monthly: 0,
    alone: [45, 70, 250],
  },
  NZD: {
    countries: 'NZ CK NU PN TK',
    of: 'kiwi|new zealand',
    names: DOLLAR,
    isNamedByPeople: true,
    signs: 'nzd nz$',
    monthly: 0,
    alone: [45, 60, 250],
  },
  SGD: {
    countries: 'SG',
    of: 'sing(?:apore)?',
    names: DOLLAR,
    signs: 'sgd s$',
    monthly: 10_000,
    alone: [0, 30, 130],
  },
  AED: {
    countries: 'AE',
    of: 'emirati|uae',
    names: DIRHAM,
    signs: 'aed',
    isMeantAbroad: true,
    monthly: 100_000,
  },
  AFN: { countries: 'AF', names: 'afghan afghanis?', monthly: 100_000 },
  ALL: { countries: 'AL', names: '', behind: 'lek[es]?', monthly: 400_000 },
  AMD: { countries: 'AM', names: 'armenian drams?', monthly: 1_500_000 },
  AOA: { countries: 'AO', names: '', behind: 'kwanzas?', monthly: 1_000_000 },
  ARS: { countries: 'AR', of: 'argentin(?:e|ian)', names: PESO, signs: 'ars', monthly: 8_000_000 },
  AWG: { countries: 'AW', names: 'aruban florins?', monthly: 25_000 },
  AZN: { countries: 'AZ', of: 'azer(?:baijan)?i', names: MANAT, signs: 'azn', monthly: 6000 },
  BAM: { countries: 'BA', names: 'bosnian marks?', monthly: 10_000 },
  BBD: { countries: 'BB', of: 'barbadian', names: DOLLAR, monthly: 20_000 },
  BDT: { countries: 'BD', names: '', behind: 'takas?', signs: 'bdt ৳', lakhs: 'monthly', monthly: 300_000 },
  BHD: { countries: 'BH', of: 'bahraini', names: DINAR, signs: 'bhd', monthly: 5000 },
  BIF: { countries: 'BI', of: 'burund(?:i|ian)', names: FRANC, monthly: 2_000_000 },
  BMD: { countries: 'BM', of: 'bermud(?:a|ian)', names: DOLLAR, monthly: 20_000 },
  BND: { countries: 'BN', of: 'brunei', names: DOLLAR, monthly: 15_000 },
  BOB: { countries: 'BO', names: '', behind: 'bolivianos?', monthly: 25_000 },
  BRL: { countries: 'BR', names: 'reais|brazilian reals?', signs: 'brl r$', monthly: 40_000 },
  BSD: { countries: 'BS', of: 'bahamian', names: DOLLAR, monthly: 15_000 },
  BTN: { countries: 'BT', names: 'ngultrums?', monthly: 200_000 },
  BWP: { countries: 'BW', names: 'pula', signs: 'bwp', monthly: 50_000 },
  BYN: { countries: 'BY', of: 'belarus(?:s?ian)?', names: ROUBLE, monthly: 12_000 },
  BZD: { countries: 'BZ', of: 'belize(?:an)?', names: DOLLAR, monthly: 12_000 },
  CDF: { countries: 'CD', of: 'congolese', names: FRANC, monthly: 3_000_000 },
  CLP: { countries: 'CL', of: 'chilean', names: PESO, signs: 'clp', monthly: 6_000_000 },
  CNY: { countries: 'CN', names: 'yuan|renminbi|rmb', signs: 'cny', monthly: 70_000 },
  COP: { countries: 'CO', of: 'colombian', names: PESO, monthly: 30_000_000 },
  CRC: { countries: 'CR', names: 'costa rican col[oó]n(?:e?s)?', monthly: 4_000_000 },
  CUP: { countries: 'CU', of: 'cuban', names: PESO, monthly: 50_000 },
  CVE: { countries: 'CV', names: 'escudos?', monthly: 250_000 },
  CZK: {
    countries: 'CZ',
    of: 'czech',
    names: `${CROWN}|korun(?:as?|y)?`,
    behind: CROWNS,
    signs: 'czk kč',
    monthly: 300_000,
  },
  DJF: { countries: 'DJ', of: 'djibouti(?:an)?', names: FRANC, monthly: 700_000 },
  DKK: {
    countries: 'DK FO GL',
    of: 'danish',
    names: CROWN,
    behind: CROWNS,
    signs: 'dkk kr',
    monthly: 200_000,
  },
  DOP: { countries: 'DO', of: 'dominican', names: PESO, monthly: 250_000 },
  DZD: { countries: 'DZ', of: 'algerian', names: DINAR, monthly: 400_000 },
  EGP: { countries: 'EG', of: 'egyptian', names: '', behind: POUND, signs: 'egp', monthly: 120_000 },
  ERN: { countries: 'ER', names: 'nakfas?', monthly: 20_000 },
  ETB: { countries: 'ET', names: 'birrs?', monthly: 100_000 },
  FJD: { countries: 'FJ', of: 'fiji(?:an)?', names: DOLLAR, monthly: 12_000 },
  FKP: { countries: 'FK', of: 'falkland(?: islands?)?', names: '', behind: POUND, monthly: 12_000 },
  GEL: { countries: 'GE', names: '', behind: 'laris?', monthly: 12_000 },
  GHS: { countries: 'GH', names: 'cedis?', signs: 'ghs', monthly: 30_000 },
  GIP: { countries: 'GI', of: 'gibraltar', names: '', behind: POUND, monthly: 12_000 },
  GMD: { countries: 'GM', names: 'dalasis?', monthly: 60_000 },
  GNF: { countries: 'GN', of: 'guinean', names: FRANC, monthly: 20_000_000 },
  GTQ: { countries: 'GT', names: 'quetzal(?:e?s)?', monthly: 35_000 },
  GYD: { countries: 'GY', of: 'guyan(?:a|ese)', names: DOLLAR, monthly: 1_200_000 },
  HKD: { countries: 'HK', of: 'hong kong', names: DOLLAR, signs: 'hkd hk$', monthly: 150_000 },
  HNL: { countries: 'HN', names: 'lempiras?', monthly: 100_000 },
  HTG: { countries: 'HT', names: 'gourdes?', monthly: 150_000 },
  HUF: { countries: 'HU', names: 'forints?', signs: 'huf', monthly: 3_000_000 },
  IDR: { countries: 'ID', names: 'rupiahs?', signs: 'idr', monthly: 100_000_000 },
  ILS: { countries: 'IL PS', names: 'sh?ekels?|sheqels?', signs: '₪', monthly: 80_000 },
  INR: {
    countries: 'IN',
    of: 'indian',
    names: RUPEE,
    signs: 'inr ₹',
    isMeantAbroad: true,
    lakhs: 'yearly',
    monthly: 300_000,
  },
  IQD: { countries: 'IQ', of: 'iraqi', names: DINAR, monthly: 6_000_000 },
  IRR: { countries: 'IR', of: 'iranian', names: RIYAL, monthly: 1_500_000_000 },
  ISK: { countries: 'IS', of: 'icelandic', names: CROWN, behind: CROWNS, monthly: 2_500_000 },
  JMD: { countries: 'JM', of: 'jamaican', names: DOLLAR, monthly: 800_000 },
  JOD: { countries: 'JO', of: 'jordanian', names: DINAR, monthly: 4000 },
  JPY: { countries: 'JP', names: 'yen', signs: 'jpy ¥', monthly: 1_500_000 },
  KES: { countries: 'KE', of: 'kenyan', names: SHILLING, signs: 'kes ksh', monthly: 900_000 },
  KGS: { countries: 'KG', names: 'kyrgyz soms?', monthly: 250_000 },
  KHR: { countries: 'KH', names: 'riels?', monthly: 8_000_000 },
  KMF: { countries: 'KM', of: 'comorian', names: FRANC, monthly: 500_000 },
  KPW: { countries: 'KP', names: 'north korean won', monthly: 200_000 },
  KRW: { countries: 'KR', names: '(?:south )?korean won', signs: 'krw ₩', monthly: 15_000_000 },
  KWD: { countries: 'KW', of: 'kuwaiti', names: DINAR, signs: 'kwd', monthly: 7000 },
  KYD: { countries: 'KY', of: 'cayman(?: islands?)?', names: DOLLAR, monthly: 20_000 },
  KZT: { countries: 'KZ', names: 'tenges?', signs: 'kzt', monthly: 2_500_000 },
  LAK: { countries: 'LA', names: 'lao(?:tian)? kips?', monthly: 25_000_000 },
  LBP: { countries: 'LB', of: 'lebanese', names: '', behind: POUND, monthly: 500_000_000 },
  LKR: {
    countries: 'LK',
    of: 'sri lankan',
    names: RUPEE,
    signs: 'lkr',
    lakhs: 'monthly',
    monthly: 1_000_000,
  },
  LRD: { countries: 'LR', of: 'liberian', names: DOLLAR, monthly: 250_000 },
  LSL: { countries: 'LS', names: 'malotis?', monthly: 40_000 },
  LYD: { countries: 'LY', of: 'libyan', names: DINAR, monthly: 10_000 },
  MAD: { countries: 'MA EH', of: 'moroccan', names: DIRHAM, monthly: 50_000 },
  MDL: { countries: 'MD', of: 'moldovan', names: LEU, monthly: 90_000 },
  MGA: { countries: 'MG', names: 'ariary', monthly: 4_000_000 },
  MKD: { countries: 'MK', names: 'denars?', monthly: 250_000 },
  MMK: { countries: 'MM', names: 'kyats?', monthly: 4_000_000 },
  MNT: { countries: 'MN', names: 't[uö]gri[kg]s?', monthly: 12_000_000 },
  MOP: { countries: 'MO', names: 'patacas?', monthly: 100_000 },
  MRU: { countries: 'MR', names: 'ouguiyas?', monthly: 70_000 },
  MUR: { countries: 'MU', of: 'mauriti(?:an|us)', names: RUPEE, monthly: 250_000 },
  MVR: { countries: 'MV', names: 'rufiyaas?', monthly: 90_000 },
  MWK: { countries: 'MW', of: 'malawi(?:an)?', names: KWACHA, monthly: 3_000_000 },
  MXN: { countries: 'MX', of: 'mexican', names: PESO, signs: 'mxn', monthly: 120_000 },
  MYR: { countries: 'MY', names: 'ringgits?', signs: 'myr', monthly: 30_000 },
  MZN: { countries: 'MZ', names: 'meticai?s?|meticals?', monthly: 150_000 },
  NAD: { countries: 'NA', of: 'namibian', names: DOLLAR, monthly: 100_000 },
  NGN: { countries: 'NG', names: 'nairas?', signs: 'ngn ₦', monthly: 5_000_000 },
  NIO: { countries: 'NI', names: 'nicaraguan c[oó]rdobas?', monthly: 90_000 },
  NOK: {
    countries: 'NO SJ',
    of: 'norwegian',
    names: CROWN,
    behind: CROWNS,
    signs: 'nok kr',
    monthly: 200_000,
  },
  NPR: { countries: 'NP', of: 'nepal(?:ese|i)', names: RUPEE, lakhs: 'monthly', monthly: 300_000 },
  OMR: { countries: 'OM', of: 'omani', names: RIYAL, monthly: 5000 },
  PEN: { countries: 'PE', names: '', behind: 'soles', monthly: 25_000 },
  PGK: { countries: 'PG', names: '', behind: 'kinas?', monthly: 20_000 },
  PHP: { countries: 'PH', of: 'philippine|filipino', names: PESO, signs: '₱', monthly: 300_000 },
  PKR: { countries: 'PK', of: 'pakistani', names: RUPEE, signs: 'pkr', lakhs: 'monthly', monthly: 1_000_000 },
  PLN: { countries: 'PL', names: 'zlot(?:y|ys|ies|ych)', signs: 'pln zł', monthly: 50_000 },
  PYG: { countries: 'PY', names: 'paraguayan guaran[ií](?:e?s)?', monthly: 30_000_000 },
  QAR: { countries: 'QA', of: 'qatari', names: RIYAL, signs: 'qar', monthly: 80_000 },
  RON: { countries: 'RO', of: 'romanian', names: LEU, isMeantAbroad: true, monthly: 40_000 },
  RSD: { countries: 'RS', of: 'serbian', names: DINAR, monthly: 900_000 },
  RUB: { countries: 'RU', of: 'russian', names: ROUBLE, signs: '₽', isMeantAbroad: true, monthly: 600_000 },
  RWF: { countries: 'RW', of: 'rwandan', names: FRANC, signs: 'rwf', monthly: 3_000_000 },
  SAR: { countries: 'SA', of: 'saudi', names: RIYAL, monthly: 80_000 },
  SBD: { countries: 'SB', of: 'solomon(?: islands?)?', names: DOLLAR, monthly: 25_000 },
  SCR: { countries: 'SC', of: 'seychell(?:es|ois)', names: RUPEE, monthly: 100_000 },
  SDG: { countries: 'SD', of: 'sudanese', names: '', behind: POUND, monthly: 1_000_000 },
  SEK: {
    countries: 'SE',
    of: 'swedish',
    names: `kronor|${CROWN}`,
    behind: CROWNS,
    signs: 'sek kr',
    monthly: 200_000,
  },
  SHP: { countries: 'SH', of: 'saint helena', names: '', behind: POUND, monthly: 12_000 },
  SLE: { countries: 'SL', names: 'sierra leonean leones?', monthly: 25_000 },
  SOS: { countries: 'SO', of: 'somali', names: SHILLING, monthly: 10_000_000 },
  SRD: { countries: 'SR', of: 'suriname(?:se)?', names: DOLLAR, monthly: 100_000 },
  SSP: { countries: 'SS', of: 'south sudanese', names: '', behind: POUND, monthly: 1_000_000 },
  STN: { countries: 'ST', names: 'dobras?', monthly: 40_000 },
  SYP: { countries: 'SY', of: 'syrian', names: '', behind: POUND, monthly: 10_000_000 },
  SZL: { countries: 'SZ', names: 'emalangeni|lilangeni', monthly: 50_000 },
  THB: { countries: 'TH', names: 'bahts?', signs: 'thb ฿', monthly: 300_000 },
  TJS: { countries: 'TJ', names: 'somonis?', monthly: 15_000 },
  TMT: { countries: 'TM', of: 'turkmen', names: MANAT, monthly: 20_000 },
  TND: { countries: 'TN', of: 'tunisian', names: DINAR, monthly: 9000 },
  TOP: { countries: 'TO', names: "pa['’]?angas?", monthly: 12_000 },
  TRY: { countries: 'TR', names: '', behind: 'liras?', signs: '₺', monthly: 300_000 },
  TTD: { countries: 'TT', of: 'trinidad(?:ian)?', names: DOLLAR, monthly: 40_000 },
  TWD: { countries: 'TW', of: '(?:new )?taiwan(?:ese)?', names: DOLLAR, signs: 'twd nt$', monthly: 300_000 },
  TZS: { countries: 'TZ', of: 'tanzanian', names: SHILLING, signs: 'tzs', monthly: 10_000_000 },
  UAH: { countries: 'UA', names: 'hr[yi]vnias?|hr[yi]vnya', signs: 'uah ₴', monthly: 200_000 },
  UGX: { countries: 'UG', of: 'ugandan', names: SHILLING, signs: 'ugx', monthly: 20_000_000 },
  UYU: { countries: 'UY', of: 'uruguayan', names: PESO, monthly: 300_000 },
  UZS: { countries: 'UZ', names: 'uzbek so[mu]s?', monthly: 40_000_000 },
  VES: { countries: 'VE', names: 'venezuelan bol[ií]var(?:e?s)?', monthly: 200_000 },
  VND: { countries: 'VN', names: 'vietnamese dongs?', signs: 'vnd ₫', monthly: 200_000_000 },
  VUV: { countries: 'VU', names: 'vatus?', monthly: 400_000 },
  WST: { countries: 'WS', names: '', behind: 'talas?', monthly: 12_000 },
  XAF: { countries: 'CF CG CM GA GQ TD', of: '(?:central african )?cfa', names: FRANC, monthly: 2_000_000 },
  XCD: { countries: 'AG AI DM GD KN LC MS VC', of: 'east(?:ern)? caribbean', names: DOLLAR, monthly: 18_000 },
  XCG: { countries: 'CW SX', of: 'caribbean', names: GUILDER, monthly: 25_000 },
  XOF: {
    countries: 'BF BJ CI GW ML NE SN TG',
    of: '(?:west african )?cfa',
    names: FRANC,
    monthly: 2_000_000,
  },
  XPF: { countries: 'NC PF WF', of: 'pacific|cfp', names: FRANC, monthly: 1_500_000 },
  YER: { countries: 'YE', of: 'yemeni', names: RIYAL, monthly: 1_000_000 },
  ZAR: { countries: 'ZA', names: 'rands?', signs: 'zar r', monthly: 150_000 },
  ZMW: { countries: 'ZM', of: 'zambian', names: KWACHA, isMeantAbroad: true, monthly: 50_000 },
  ZWG: { countries: 'ZW', names: 'zimbabwean (?:dollars?|gold)', monthly: 40_000 },
};
