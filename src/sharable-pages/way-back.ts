import { useLocation } from 'react-router';

/** State with which the editor returns to the meeting, so that the submittal is in sight there. */
export interface SavedPage {
  savedPageId: string;
}

/** Id of the submittal that the member has just published. */
export const useSavedPage = () => (useLocation().state as SavedPage | null)?.savedPageId;
