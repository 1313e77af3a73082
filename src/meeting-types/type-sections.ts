import { useSessionStorage } from '../ui/session-storage.ts';
import type { MeetingType } from './meeting-types.ts';

type Scope = MeetingType['scope'];

/** Tabs of the list of meeting types. */
export const SECTIONS: { label: string; scope: Scope }[] = [
  { label: 'Personal', scope: 'account' },
  { label: 'Team Wide', scope: 'team' },
];

/** Tab that the list shows, kept for the session. */
export function useShownSection(): [scope: Scope, show: (scope: Scope) => void] {
  const [index, setIndex] = useSessionStorage('meetingTypes-tab-value', 0);
  const show = (scope: Scope) => setIndex(SECTIONS.findIndex((section) => section.scope === scope));
  return [SECTIONS[index]?.scope ?? 'account', show];
}
