import { useLayoutEffect, useRef, useState } from 'react';

/** Width and height of an element's content; undefined until they are first measured. */
export function useResizeObserver<Measured extends Element>() {
  const ref = useRef<Measured>(null);
  const [size, setSize] = useState<{ width?: number; height?: number }>({});

  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSize({ width: entry.contentRect.width, height: entry.contentRect.height });
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return { ref, ...size };
}
