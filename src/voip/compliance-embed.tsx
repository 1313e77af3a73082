import { Suspense } from 'react';
import { getStoredEnvironment } from '../core/environments.ts';
import { lazyPage } from '../core/page-loading.ts';
import type { ComplianceInquiry } from './regulatory-bundles.ts';

const Embed = lazyPage(() => import('@twilio/twilio-compliance-embed'), 'TwilioComplianceEmbed');

/** The telephone company's form for a filing, in a frame that fills its place. */
export function ComplianceEmbed(inquiry: ComplianceInquiry) {
  const { key, baseUrl } = getStoredEnvironment();
  if (key !== 'local') {
    return (
      <Suspense>
        <Embed {...inquiry} />
      </Suspense>
    );
  }
  const address = `${baseUrl}/inquiries/${inquiry.inquiryId}?key=${inquiry.inquirySessionToken}`;
  return (
    <iframe title="Identity and Address" src={address} style={{ width: '100%', height: '100%', border: 0 }} />
  );
}
