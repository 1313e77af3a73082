import { useEffect } from 'react';
import { create } from 'zustand';

const usePlaces = create<{ count: number }>()(() => ({ count: 0 }));
const change = (by: number) => usePlaces.setState(({ count }) => ({ count: count + by }));

/** Says that words stand here which would be lost with the page. Nothing puts it away by itself meanwhile. */
export function useHeldText(isHeld: boolean): void {
  useEffect(() => {
    if (!isHeld) return;
    change(1);
    return () => change(-1);
  }, [isHeld]);
}

export const isTextHeld = () => usePlaces.getState().count > 0;
export const useIsTextHeld = () => usePlaces(({ count }) => count > 0);
