import { useEffect, useRef } from 'react';

/** Gives a question for work that outlasts a screen: whether the component is still there when the work is done. */
export function useIsShown(): () => boolean {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return () => isShown.current;
}
