import { MenuList, type MenuListProps } from '@mui/material';
import { Children, useEffect, useRef, useState } from 'react';

/** More than a menu shows at a time. */
const ENTRIES_AT_ONCE = 50;

/** A menu's list for any number of entries: those further down are drawn once somebody scrolls towards them. */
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
          {/* Reaches up from the end, so that it is seen before the end is. */}
          <span ref={end} style={{ position: 'absolute', bottom: 0, width: 1, height: 600 }} />
        </li>
      )}
    </MenuList>
  );
}
