import { createContext, type ReactNode, useContext, useState } from 'react';
import { useStore } from 'zustand';
import { Player, type PlayerState } from './player.ts';

const MediaContext = createContext<Player>(new Player());

/** One player for all parts of a screen that follow or steer it. */
export function MediaProvider({ duration, children }: { duration?: number; children: ReactNode }) {
  const [player] = useState(() => new Player(duration));
  return <MediaContext value={player}>{children}</MediaContext>;
}

export const useMediaContext = () => useContext(MediaContext);

/** Part of the player's state; the component is drawn anew only when that part changes. */
export function usePlayerState<Part>(select: (state: PlayerState) => Part): Part {
  return useStore(useMediaContext().state, select);
}
