import { useEffect } from 'react';
import { matchScreen } from './match-screen.ts';
import { useSessionStorage } from './session-storage.ts';
import { theme } from './theme.ts';

const WIDE_WINDOW = theme.breakpoints.up('lg').replace('@media ', '');

/** Number of a page's selected tab, kept for the session. A window that becomes wide or narrow shows the first one. */
export function useKeptTab(key: string) {
  const [selected, select] = useSessionStorage(key, 0);
  useEffect(() => {
    const width = matchScreen(WIDE_WINDOW);
    let wasWide = width.matches;
    const showFirst = () => {
      if (width.matches !== wasWide) select(0);
      wasWide = width.matches;
    };
    width.addEventListener('change', showFirst);
    return () => width.removeEventListener('change', showFirst);
  }, [select]);
  return [selected, select] as const;
}
