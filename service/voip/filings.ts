import type { ComplianceInquiry, RegulatoryBundle } from '../../src/voip/numbers/regulatory-bundles.ts';
import { newId } from '../server/ids.ts';
import { ownAddress } from '../server/own-pages.ts';
import type { Settings } from '../server/settings.ts';
import { kind, type Store, type Stored } from '../server/store.ts';

/** Details of a team for the provider: for the numbers of a country, or for the trust registration. */
export interface Filing {
  teamId: string;
  about: 'bundle' | 'team';
  countryCode?: string;
  numberType?: string;
  endUserType?: string;
  status: 'draft' | 'submitted' | 'rejected';
  /** Key that opens the form. */
  key: string;
  answers: Record<string, string>;
  submittedAt?: number;
}

export const filings = kind<Filing>('filings');

const NOTICED_MS = 4000;
const REVIEWED_MS = 8000;

/** State of a filing in the provider's words. A submitted one is reviewed for a while, then approved. */
export function stateOf({ status, submittedAt = 0 }: Filing): RegulatoryBundle['status'] {
  if (status === 'draft') return 'draft';
  if (status === 'rejected') return 'twilio-rejected';
  const waited = Date.now() - submittedAt;
  if (waited < NOTICED_MS) return 'pending-review';
  return waited < REVIEWED_MS ? 'in-review' : 'twilio-approved';
}

export const makeFiling = (
  store: Store,
  about: Pick<Filing, 'teamId' | 'about' | 'countryCode' | 'numberType' | 'endUserType'>,
): Filing & Stored => store.insert(filings, { ...about, status: 'draft', key: newId(), answers: {} });

export const FILING_PATH = '/inquiries/{inquiryId}';

export const openFiling = (settings: Settings, { $id, key }: Filing & Stored): ComplianceInquiry => ({
  inquiryId: $id,
  inquirySessionToken: key,
  address: ownAddress(settings, `${FILING_PATH.replace('{inquiryId}', $id)}?key=${key}`),
});
