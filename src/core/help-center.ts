import { settings } from './settings.ts';

const article = (path = '') => settings.helpCenterUrl && settings.helpCenterUrl + path;

/** Addresses of the help centre's articles, by subject; empty where no setting names a help centre. */
export const knowldgeHubUrls = {
  knowledgeHub: article(),
  fullName: article('/profile/full-name'),
  regionInfo: article('/profile/calling-region'),
  voiceBioMetrics: article('/profile/voice-biometrics'),
  localRecording: article('/profile/join-with-microphone'),
  directCalling: article('/calling/direct-calling'),
  callerId: article('/calling/set-up'),
  meetingType: article('/meeting-types'),
  script: article('/meeting-types/scripts'),
  notesInfo: article('/meeting-types/note-categories'),
  manualOnly: article('/meeting-types/manual-notes'),
  promptInfo: article('/meeting-types/writing-prompts'),
  docGenInfo: article('/meeting-types/document-generation'),
  templateInfo: article('/meeting-types/document-generation'),
  connectBot: article('/meetings/assistant'),
  connectPhoneCall: article('/calling/set-up'),
};
