import { parsePhoneNumberFromString } from 'libphonenumber-js/max';
import type { AvailablePhoneNumber } from '../../src/voip/numbers/phone-numbers.ts';
import type { NumberType } from '../../src/voip/numbers/regions.ts';

/** Number that can be claimed as long as no team has it. */
export interface Offer extends AvailablePhoneNumber {
  type: NumberType;
}

interface Stock {
  countryCode: string;
  type: NumberType;
  location: string;
  /** First of a hundred numbers, which are reserved for fiction where the region has such ones. */
  from: string;
}

const STOCKS: Stock[] = [
  { countryCode: 'US', type: 'local', location: 'New York, NY', from: '+12125550100' },
  { countryCode: 'US', type: 'local', location: 'San Francisco, CA', from: '+14155550100' },
  { countryCode: 'US', type: 'local', location: 'Chicago, IL', from: '+13125550100' },
  { countryCode: 'US', type: 'local', location: 'Austin, TX', from: '+15125550100' },
  { countryCode: 'US', type: 'local', location: 'Seattle, WA', from: '+12065550100' },
  { countryCode: 'US', type: 'local', location: 'Washington, DC', from: '+12025550100' },
  { countryCode: 'CA', type: 'local', location: 'Toronto, ON', from: '+14165550100' },
  { countryCode: 'CA', type: 'local', location: 'Vancouver, BC', from: '+16045550100' },
  { countryCode: 'CA', type: 'local', location: 'Montreal, QC', from: '+15145550100' },
  { countryCode: 'GB', type: 'mobile', location: '', from: '+447700900100' },
  { countryCode: 'GB', type: 'mobile', location: '', from: '+447700900600' },
  { countryCode: 'GB', type: 'local', location: 'London', from: '+442079460100' },
  { countryCode: 'GB', type: 'local', location: 'Manchester', from: '+441614960100' },
  { countryCode: 'GB', type: 'local', location: 'Edinburgh', from: '+441314960100' },
  { countryCode: 'AU', type: 'mobile', location: '', from: '+61491570100' },
  { countryCode: 'AU', type: 'local', location: 'Sydney', from: '+61255500100' },
  { countryCode: 'AU', type: 'local', location: 'Melbourne', from: '+61355500100' },
  { countryCode: 'FR', type: 'mobile', location: '', from: '+33639980100' },
  { countryCode: 'FR', type: 'local', location: 'Paris', from: '+33199000100' },
  { countryCode: 'FR', type: 'local', location: 'Marseille', from: '+33465710100' },
  { countryCode: 'DE', type: 'local', location: 'Berlin', from: '+493023125100' },
  { countryCode: 'DE', type: 'local', location: 'Munich', from: '+498999998100' },
  { countryCode: 'IE', type: 'local', location: '', from: '+353209100100' },
  { countryCode: 'NL', type: 'mobile', location: '', from: '+31600000100' },
  { countryCode: 'NL', type: 'local', location: 'Amsterdam', from: '+31200000100' },
  { countryCode: 'NZ', type: 'local', location: 'Auckland', from: '+6495550100' },
];

/** Distance between two numbers on offer, so that none looks like its neighbour. */
const STEP = 7;

const offersOf = ({ from, ...stock }: Stock): Offer[] =>
  Array.from({ length: Math.ceil(100 / STEP) }, (_, index) => {
    const phoneNumber = `+${Number(from.slice(1)) + index * STEP}`;
    const friendlyName = parsePhoneNumberFromString(phoneNumber)?.formatInternational() ?? phoneNumber;
    return { ...stock, phoneNumber, friendlyName };
  });

/** Numbers on offer, ordered so that a short list has one of each place. */
const OFFERS: Offer[] = Object.values(
  Object.groupBy(
    STOCKS.map(offersOf).flatMap((offers) => [...offers.entries()]),
    ([index]) => index,
  ),
).flatMap((entries) => entries!.map(([, offer]) => offer));

const toDigits = (text: string) => text.replace(/\D/g, '');

const BY_NUMBER = new Map(OFFERS.map((offer) => [offer.phoneNumber, offer]));

export const findOffer = (phoneNumber: string) => BY_NUMBER.get(phoneNumber);

/** Offers of a region whose national or international form contains the digits. */
export const searchOffers = (countryCode: string, type: string | null, contains: string) =>
  OFFERS.filter(
    (offer) =>
      offer.countryCode === countryCode &&
      (!type || offer.type === type) &&
      [offer.friendlyName, offer.phoneNumber].some((text) => toDigits(text).includes(toDigits(contains))),
  );
