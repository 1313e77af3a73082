import { useEffect } from 'react';
import { create } from 'zustand';
import { whenState } from '../when-state.ts';

const usePlaces = create<{ count: number }>()(() => ({ count: 0 }));
const change = (by: number) => usePlaces.setState(({ count }) => ({ count: count + by }));

/** Marks the page as holding unsaved text, so that it doesn't reload by itself. */
export function useHeldText(isHeld: boolean): void {
  useEffect(() => {
    if (!isHeld) return;
    change(1);
    return () => change(-1);
  }, [isHeld]);
}

export const isTextHeld = () => usePlaces.getState().count > 0;
export const useIsTextHeld = () => usePlaces(({ count }) => count > 0);

/** Settles once no dialog or page holds unsaved text. */
export const whenTextIsLetGo = () => whenState(usePlaces, ({ count }) => count === 0);
