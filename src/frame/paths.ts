const ID = '[A-Za-z0-9]+';

/** Matches when any of the patterns occurs in a screen's path; {id} stands for an id. */
function anyOf(...patterns: string[]): RegExp {
  return new RegExp(patterns.map((pattern) => pattern.replaceAll('{id}', ID)).join('|'));
}

/** No navigation at all. */
export const BAR_HIDDEN = anyOf('/app/teams/{id}/sharable-pages', '/app/teams/{id}/onboarding');

/** The primary bar alone. */
export const SECONDARY_BAR_HIDDEN = anyOf(
  '/app/teams/{id}/meetings/{id}',
  '/app/team/{id}/meetings/{id}/history',
  '/app/teams/{id}/settings/training-data',
  '/app/teams/{id}/settings/meeting-types/{id}',
  '/app/teams/{id}/persons/{id}',
  '/app/start-meeting',
  '/app/profile',
  '/app/teams/{id}/onboarding',
);

export const MEETING_TYPE_PATH_REGEX = anyOf('/app/teams/{id}/settings/meeting-types/{id}');
export const TRAINING_DATA_PATH_REGEX = anyOf('/app/teams/{id}/settings/training-data');
export const PERSON_RECORDS = anyOf('/app/teams/{id}/people', '/app/teams/{id}/persons/{id}');

/** Screens without the account button. */
export const HIDDEN_ACCOUNT_MENU_PATHS = anyOf(
  '/app/teams/{id}/meetings/{id}',
  '/app/team/{id}/meetings/{id}/history',
  '/app/teams/{id}/settings/meeting-types/{id}',
  '/app/start-meeting',
  '/login',
  '/app/teams/{id}/onboarding',
);

const BOOSTERS_HIDDEN = anyOf('/app/profile', '/app/teams/{id}/persons/{id}');

/** Whether announcements may put banners and pop-ups over the screen; never over work in progress. */
export function allowsBoosters(pathname: string): boolean {
  return (
    pathname.includes('/app') && !HIDDEN_ACCOUNT_MENU_PATHS.test(pathname) && !BOOSTERS_HIDDEN.test(pathname)
  );
}
