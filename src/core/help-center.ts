import { settings } from './settings.ts';

const BASE_URL = settings.helpCenterUrl;

/** Addresses of the help centre's articles, by subject. */
export const knowldgeHubUrls = {
  knowledgeHub: BASE_URL,
  fullName: `${BASE_URL}/profile/full-name`,
  regionInfo: `${BASE_URL}/profile/calling-region`,
  voiceBioMetrics: `${BASE_URL}/profile/voice-biometrics`,
  localRecording: `${BASE_URL}/profile/join-with-microphone`,
  directCalling: `${BASE_URL}/calling/direct-calling`,
  callerId: `${BASE_URL}/calling/set-up`,
  meetingType: `${BASE_URL}/meeting-types`,
  script: `${BASE_URL}/meeting-types/scripts`,
  notesInfo: `${BASE_URL}/meeting-types/note-categories`,
  manualOnly: `${BASE_URL}/meeting-types/manual-notes`,
  promptInfo: `${BASE_URL}/meeting-types/writing-prompts`,
  docGenInfo: `${BASE_URL}/meeting-types/document-generation`,
  templateInfo: `${BASE_URL}/meeting-types/document-generation`,
  connectBot: `${BASE_URL}/meetings/assistant`,
  connectPhoneCall: `${BASE_URL}/calling/set-up`,
} as const;
