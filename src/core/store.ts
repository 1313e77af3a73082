import { create } from 'zustand';
import { getStoredEnvironmentKey, storeEnvironmentPreference } from './environments.ts';
import type { Team } from './records.ts';

export interface DesktopPreferences {
  /** Whether the next live meeting page starts recording by itself. */
  autoStartRecording: boolean;
}

export interface GlobalState {
  /** No screen sets or reads it: the team in which the member works is in `useTeamStore`. */
  team: { selectedTeam: Team | null };
  desktopPreferences: DesktopPreferences;
  environment: { selectedEnvironment: string };
}

function sessionState() {
  return {
    team: { selectedTeam: null },
    desktopPreferences: { autoStartRecording: false },
  };
}

export type Action = (state: GlobalState) => Partial<GlobalState>;

const useStore = create<GlobalState>()(() => ({
  ...sessionState(),
  environment: { selectedEnvironment: getStoredEnvironmentKey() },
}));

/** State that outlives any one screen. It changes only through the actions below. */
export const store = {
  getState: useStore.getState,
  subscribe: useStore.subscribe,
  dispatch: (action: Action): void => useStore.setState(action),
};

export const useAppSelector = <Selected>(select: (state: GlobalState) => Selected): Selected =>
  useStore(select);
export const useAppDispatch = () => store.dispatch;

type Slice = keyof GlobalState;

function change<Name extends Slice>(slice: Name, fields: Partial<GlobalState[Name]>): Action {
  return (state) => ({ [slice]: { ...state[slice], ...fields } }) as Partial<GlobalState>;
}

/** Resets all that belongs to the signed-out session. */
export const logout = (): Action => () => sessionState();

export const teamActions = {
  setSelectedTeam: (selectedTeam: Team | null) => change('team', { selectedTeam }),
  reset: () => change('team', { selectedTeam: null }),
};

export const desktopPreferencesActions = {
  setAutoStartRecording: (autoStartRecording: boolean) =>
    change('desktopPreferences', { autoStartRecording }),
  clearDesktopPreferences: () => change('desktopPreferences', { autoStartRecording: false }),
};

export const environmentActions = {
  /** Takes effect at the next start, since the client reads its address only once. */
  setSelectedEnvironment: (selectedEnvironment: string): Action => {
    storeEnvironmentPreference(selectedEnvironment);
    return change('environment', { selectedEnvironment });
  },
};
