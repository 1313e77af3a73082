import { getStoredEnvironment } from '../../core/environments.ts';
import { lazyPart } from '../../ui/lazy-part.tsx';
import type { ComplianceInquiry } from './regulatory-bundles.ts';

const Embed = lazyPart(
  async () => (await import('@twilio/twilio-compliance-embed')).TwilioComplianceEmbed,
  'The form',
);

/** The provider's form for a filing; it fills the space that it is given. */
export function ComplianceEmbed(inquiry: ComplianceInquiry) {
  const { key, baseUrl } = getStoredEnvironment();
  if (key !== 'local') return <Embed {...inquiry} />;
  const address = `${baseUrl}/inquiries/${inquiry.inquiryId}?key=${inquiry.inquirySessionToken}`;
  return (
    <iframe
      title="Identity and Address"
      src={address}
      style={{ width: '100%', height: '100%', border: 0, display: 'block' }}
    />
  );
}
