import type { StoreApi } from 'zustand';

/** Settles once the state of a store meets a condition. */
export function whenState<State>(
  store: Pick<StoreApi<State>, 'getState' | 'subscribe'>,
  isMet: (state: State) => boolean,
): Promise<void> {
  return new Promise((resolve) => {
    if (isMet(store.getState())) return resolve();
    const stop = store.subscribe((state) => {
      if (!isMet(state)) return;
      stop();
      resolve();
    });
  });
}
