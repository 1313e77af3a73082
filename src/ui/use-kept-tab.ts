import { useEffect } from 'react';
import { useSessionStorage } from './session-storage.ts';
import { theme } from './theme.ts';

const WIDE_WINDOW = theme.breakpoints.up('lg').replace('@media ', '');

/** Number of a page's selected tab, kept for the session. A window that becomes wide or narrow shows the first one. */
export function useKeptTab(key: string) {
  const [selected, select] = useSessionStorage(key, 0);
  useEffect(() => {
    const width = window.matchMedia(WIDE_WINDOW);
    const showFirst = () => select(0);
    width.addEventListener('change', showFirst);
    return () => width.removeEventListener('change', showFirst);
  }, [select]);
  return [selected, select] as const;
}
