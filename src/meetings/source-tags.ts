/** Tags that say where a meeting's recording came from, in the order of the dashboard's filter. */
export const SOURCE_TAGS = [
  { value: 'voicemail', label: 'Voicemail' },
  { value: 'outbound_phone', label: 'Outbound Phone' },
  { value: 'inbound_phone', label: 'Inbound Phone' },
  { value: 'phone', label: 'Phone Calls' },
  { value: 'local', label: 'Local' },
  { value: 'conference', label: 'Conference' },
  { value: 'upload', label: 'Upload' },
  { value: 'audio', label: 'Audio' },
  { value: 'video', label: 'Video' },
] as const;

/** Tags of meetings that a bot joins. */
export const BOT_TAGS = [
  { value: 'autoJoinManuallySet', label: 'Bot Added Manually' },
  { value: 'autoJoin', label: 'Bot Added Automatically' },
] as const;

export type SourceTag = (typeof SOURCE_TAGS | typeof BOT_TAGS)[number]['value'];
