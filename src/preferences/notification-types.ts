/** Types of e-mails that members can choose, in the order in which a choice is sent. */
export const notificationTypeMap = [
  'MeetingTypeAutoAssigned',
  'MeetingFollowUpMaterial',
  'MeetingDatabaseNotes',
  'MeetingFollowUpReminder',
  'MeetingPrivacyChanged',
  'IntegrationValidationFailed',
  'VoipVoicemail',
  'VoipMissedCall',
] as const;

export type NotificationType = (typeof notificationTypeMap)[number];
