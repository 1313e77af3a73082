/** The mails that members can choose, in the order in which a choice is sent. */
export const NOTIFICATION_TYPES = [
  'MeetingTypeAutoAssigned',
  'MeetingFollowUpMaterial',
  'MeetingDatabaseNotes',
  'MeetingFollowUpReminder',
  'MeetingPrivacyChanged',
  'IntegrationValidationFailed',
  'VoipVoicemail',
  'VoipMissedCall',
] as const;

export type NotificationType = (typeof NOTIFICATION_TYPES)[number];
