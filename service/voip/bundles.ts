import { object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import type { NumberType } from '../../src/voip/numbers/regions.ts';
import type { ComplianceInquiry, RegulatoryBundle } from '../../src/voip/numbers/regulatory-bundles.ts';
import { Refusal } from '../server/refusal.ts';
import { nameOfRegion } from '../server/region-names.ts';
import { type Context, reply, type Sends, type TeamContext } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import { type Filing, filings, makeFiling, openFiling, stateOf } from './filings.ts';
import type { Offer } from './offers.ts';

/** Numbers that a team gets only after it has filed who and where it is. */
const REGULATED: Record<string, NumberType[]> = {
  AU: ['mobile', 'local'],
  DE: ['local'],
  FR: ['mobile', 'local'],
  GB: ['mobile'],
  IE: ['local'],
  NL: ['mobile', 'local'],
};

const isRegulated = (countryCode: string, type: string) =>
  (REGULATED[countryCode] as string[] | undefined)?.includes(type) ?? false;

const bundlesOf = (store: Store, teamId: string) => store.find(filings, { teamId, about: 'bundle' });

export const mayHold = (store: Store, teamId: string, { countryCode, type }: Offer): boolean =>
  !isRegulated(countryCode, type) ||
  bundlesOf(store, teamId).some(
    (bundle) =>
      bundle.countryCode === countryCode &&
      bundle.numberType === type &&
      stateOf(bundle) === 'twilio-approved',
  );

const nameOf = ({ countryCode = '', numberType, endUserType }: Filing) =>
  `${nameOfRegion(countryCode)} - ${numberType} ${endUserType}`;

export const listBundles = ({ store, params }: TeamContext): RegulatoryBundle[] =>
  bundlesOf(store, params.teamId).map((bundle) => ({
    sid: bundle.$id,
    friendlyName: nameOf(bundle),
    status: stateOf(bundle),
  }));

const aBundle = object({
  countryCode: string()
    .matches(/^([A-Z]{2})?$/)
    .defined(),
  phoneNumberType: string<NumberType>().oneOf(['mobile', 'local']).required(),
  complianceRegulationEndUserType: string<'business' | 'individual'>()
    .oneOf(['business', 'individual'])
    .required(),
  statusNotificationEmail: string().email().required(),
});

/** Starts a filing; the answer is empty when these numbers need none. */
export async function startBundle({
  store,
  settings,
  params: { teamId },
  body,
}: TeamContext & Sends<typeof aBundle>): Promise<ComplianceInquiry | undefined> {
  const bundle = await body(aBundle);
  const { countryCode, phoneNumberType: numberType, complianceRegulationEndUserType: endUserType } = bundle;
  if (!countryCode) throw new Refusal(400, 'region_missing');
  if (!isRegulated(countryCode, numberType)) return undefined;
  return store.transaction(() => {
    const about = { teamId, about: 'bundle', countryCode, numberType, endUserType } as const;
    if (store.first(filings, about)) throw new Refusal(409, 'bundle_already_exists');
    return openFiling(settings, makeFiling(store, about));
  });
}

export function resumeBundle({
  store,
  settings,
  params: { teamId, bundleSid },
}: Context<
  typeof paths.v1.teams.phoneNumbers.regulatoryCompliance.resumeRegulatoryBundle
>): ComplianceInquiry {
  const bundle = bundlesOf(store, teamId).find(({ $id }) => $id === bundleSid);
  if (!bundle) throw new Refusal(404, 'bundle_not_found');
  if (bundle.status === 'submitted') throw new Refusal(409, 'bundle_submitted');
  return openFiling(settings, bundle);
}

const aRegistration = object(unneeded('notificationEmail'));

/** Trust registration of the team: its form, or a message with its state. */
export function registerTeam({
  store,
  settings,
  params: { teamId },
}: TeamContext & Sends<typeof aRegistration>) {
  const about = { teamId, about: 'team' } as const;
  const filing = store.transaction(() => store.first(filings, about) ?? makeFiling(store, about));
  if (filing.status !== 'submitted') return openFiling(settings, filing);
  if (stateOf(filing) === 'twilio-approved') return {};
  return reply(202, 'Your trust registration has been submitted and is not approved yet.');
}
