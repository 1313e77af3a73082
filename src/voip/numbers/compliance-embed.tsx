import { lazyPart } from '../../ui/lazy-part.tsx';
import type { ComplianceInquiry } from './regulatory-bundles.ts';

const Embed = lazyPart(
  async () => (await import('@twilio/twilio-compliance-embed')).TwilioComplianceEmbed,
  'The form',
);

/** The provider's form for a filing; it fills the space that it is given. */
export function ComplianceEmbed({ address, ...inquiry }: ComplianceInquiry) {
  if (!address) return <Embed {...inquiry} />;
  return (
    <iframe
      title="Identity and Address"
      src={address}
      style={{ width: '100%', height: '100%', border: 0, display: 'block' }}
    />
  );
}
