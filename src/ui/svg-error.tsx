import type { SVGProps } from 'react';

/** Error icon: a red diamond with an exclamation mark, by default 24 px. */
export const SvgError = (props: SVGProps<SVGSVGElement>) => (
  <svg viewBox="0 0 24 24" width={24} height={24} aria-hidden {...props}>
    <rect x="4" y="4" width="16" height="16" rx="3" transform="rotate(45 12 12)" fill="#FF382A" />
    <path d="M12 6.8v6.4M12 16.8v.01" stroke="#fff" strokeWidth="2.4" strokeLinecap="round" />
  </svg>
);
