import { lazy, Suspense } from 'react';

const PhoneNumber = lazy(async () => {
  const plain = { PhoneNumber: ({ value }: { value: string }) => value };
  const { PhoneNumber } = await import('./phone-number.tsx').catch(() => plain);
  return { default: PhoneNumber };
});

/** Phone number for what stands around all pages: the rules for its groups are large, and loaded when it is shown. */
export const LatePhoneNumber = ({ value }: { value: string }) => (
  <Suspense fallback={value}>
    <PhoneNumber value={value} />
  </Suspense>
);
