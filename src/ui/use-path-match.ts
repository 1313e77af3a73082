import { useLocation } from 'react-router';

/** Whether the pattern occurs anywhere in the current route's path. */
export const usePathMatch = (pattern: RegExp) => useLocation().pathname.search(pattern) !== -1;
