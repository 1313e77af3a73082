import { ComingPage } from '../core/simple-pages.tsx';
import { useEmailVerificationLink } from './email-verification.ts';

/** The member's profile. Links of verification mails lead here. */
export function Profile() {
  useEmailVerificationLink();
  return <ComingPage title="Profile" />;
}
