import { MenuList, type MenuListProps } from '@mui/material';
import { Children, useEffect, useRef, useState } from 'react';

/** Number of entries rendered at first and added each time, more than fit into a menu's window. */
const ENTRIES_AT_ONCE = 50;

/** Menu list for any number of entries; those further down are rendered on scrolling. */
export function LongMenuList({ children, ...props }: MenuListProps) {
  const [drawn, setDrawn] = useState(ENTRIES_AT_ONCE);
  const entries = Children.toArray(children);
  const hasMore = entries.length > drawn;
  const end = useRef<HTMLSpanElement>(null);

  useEffect(() => {
    if (!hasMore) return;
    const observer = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) setDrawn(drawn + ENTRIES_AT_ONCE);
    });
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [hasMore, drawn]);

  return (
    <MenuList {...props}>
      {entries.slice(0, drawn)}
      {hasMore && (
        <li key="end" aria-hidden style={{ position: 'relative' }}>
          {/* Begins 600 px above the end, so that more entries are added before the end comes into view. */}
          <span ref={end} style={{ position: 'absolute', bottom: 0, width: 1, height: 600 }} />
        </li>
      )}
    </MenuList>
  );
}
