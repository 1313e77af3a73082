import { appPaths } from '../core/app-paths.ts';
import { anyOf } from '../core/app-routes.ts';

/** Screens without any navigation. */
export const BAR_HIDDEN = anyOf(appPaths.sharablePage, appPaths.onboarding);

/** Screens with the primary bar alone. */
export const SECONDARY_BAR_HIDDEN = anyOf(
  appPaths.meeting,
  appPaths.meetingHistorySingular,
  appPaths.trainingDataList,
  appPaths.meetingType,
  appPaths.person,
  appPaths.startMeetingLink,
  appPaths.profile,
  appPaths.onboarding,
);

export const MEETING_TYPE_PATH_REGEX = anyOf(appPaths.meetingType);
export const TRAINING_DATA_PATH_REGEX = anyOf(appPaths.trainingDataList);
export const PERSON_RECORDS = anyOf(appPaths.people, appPaths.person);

/** Screens without the account button. */
export const HIDDEN_ACCOUNT_MENU_PATHS = anyOf(
  appPaths.meeting,
  appPaths.meetingHistorySingular,
  appPaths.meetingType,
  appPaths.startMeetingLink,
  appPaths.login,
  appPaths.onboarding,
);

const BOOSTERS_HIDDEN = anyOf(appPaths.profile, appPaths.person);

/** Whether announcements may put banners and pop-ups over the screen; never over work in progress. */
export function allowsBoosters(pathname: string): boolean {
  return (
    pathname.includes(appPaths.dashboard) &&
    !HIDDEN_ACCOUNT_MENU_PATHS.test(pathname) &&
    !BOOSTERS_HIDDEN.test(pathname)
  );
}
