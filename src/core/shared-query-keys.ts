/**
 * Beginnings of query keys that are refreshed by folders below the query's own, such as a calendar's connection, which
 * brings new meetings. All others stand beside their queries.
 */

export const meetingsKey = (teamId?: string) => ['meetings', teamId];
export const scheduledMeetingsKey = (teamId?: string) => ['scheduled-meetings', teamId];
export const onboardingStatusKey = (teamId?: string) => ['onboarding-status', teamId];
