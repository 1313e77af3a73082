import type { paths } from '../core/api/paths.ts';
import type { IconName } from '../ui/app-icon.tsx';

/** Preferences of a member's work in a team. A team can set them for its members. */
export interface MemberPreferences {
  callLanguageCodes: string[];
  /** Seconds; null for no limit. */
  shortMeetingDuration: number | null;
  playConsentMessage: boolean;
  recordingConsentLanguageCode: ConsentLanguage;
  recordFromStart: boolean;
  recordingMode: string | null;
  discardAudioRecording: boolean;
  autoJoinBotsExternal: boolean;
  autoJoinBotsInternal: boolean;
  /** Seconds. */
  botEarlyJoinTiming: number;
  playAudioConsent: boolean;
  sendChatConsent: boolean;
  meetingTitleBehaviour: string;
  privacy: boolean;
}

export type PreferenceName = keyof MemberPreferences;

export interface PreferenceOption {
  id: string;
  name: string;
}

const CALL_LANGUAGES: PreferenceOption[] = [
  { id: 'zh', name: 'Chinese' },
  { id: 'da', name: 'Danish' },
  { id: 'nl', name: 'Dutch' },
  { id: 'en', name: 'English (Global)' },
  { id: 'en_au', name: 'English (AU)' },
  { id: 'en_uk', name: 'English (UK)' },
  { id: 'en_us', name: 'English (US)' },
  { id: 'fi', name: 'Finnish' },
  { id: 'fr', name: 'French' },
  { id: 'de', name: 'German' },
  { id: 'el', name: 'Greek' },
  { id: 'hi', name: 'Hindi' },
  { id: 'it', name: 'Italian' },
  { id: 'ja', name: 'Japanese' },
  { id: 'ko', name: 'Korean' },
  { id: 'no', name: 'Norwegian' },
  { id: 'pl', name: 'Polish' },
  { id: 'pt', name: 'Portuguese' },
  { id: 'ro', name: 'Romanian' },
  { id: 'ru', name: 'Russian' },
  { id: 'es', name: 'Spanish' },
  { id: 'sv', name: 'Swedish' },
  { id: 'de_ch', name: 'Swiss German' },
  { id: 'tr', name: 'Turkish' },
  { id: 'uk', name: 'Ukrainian' },
  { id: 'vi', name: 'Vietnamese' },
];

const NONE: PreferenceOption = { id: 'none', name: 'None' };

const DURATION: PreferenceOption[] = [
  NONE,
  ...[1, 2, 3, 4, 5].map((minutes) => ({ id: String(minutes * 60), name: `${minutes} min` })),
];

const RECORDING_MODES: PreferenceOption[] = [
  { id: 'audio_only', name: 'Audio Only' },
  { id: 'speaker_view', name: 'Speaker View' },
  { id: 'gallery_view', name: 'Gallery View' },
];

const MEETING_TITLE_BEHAVIOUR_OPTIONS: PreferenceOption[] = [
  { id: 'ai_generated', name: 'AI-generated titles' },
  { id: 'contact_name', name: 'Prefer contact names' },
  { id: 'off', name: "Don't rename meetings" },
];

const MEETING_TITLE_MESSAGES: Record<string, string> = {
  ai_generated: 'New meetings will be titled using AI-generated titles',
  contact_name: "Meetings matched to a contact will use the contact's name. All others will be AI-titled",
  off: 'Automatic meeting renaming is turned off. Titles will stay as automatically assigned',
};

const RECORDING_CONSENT_LANGUAGES = [
  { id: 'en-US', name: 'English (US)' },
  { id: 'en-GB', name: 'English (UK)' },
  { id: 'en-AU', name: 'English (Australia)' },
  { id: 'en-IE', name: 'English (Ireland)' },
  { id: 'en-NZ', name: 'English (New Zealand)' },
  { id: 'fr-FR', name: 'French (France)' },
  { id: 'fr-CA', name: 'French (Canada)' },
  { id: 'de-DE', name: 'German' },
  { id: 'nl-NL', name: 'Dutch' },
  { id: 'es-ES', name: 'Spanish' },
] as const;

/** Language in which people hear that they are recorded. */
export type ConsentLanguage = (typeof RECORDING_CONSENT_LANGUAGES)[number]['id'];

const BOT_EARLY_JOIN_TIMING_OPTIONS: PreferenceOption[] = [0, 1, 2, 3, 5, 10].map((minutes) => ({
  id: String(minutes * 60),
  name: `${minutes} ${minutes === 1 ? 'minute' : 'minutes'}`,
}));

/** Sections of the settings that hold preferences, in their order. */
export const PREFERENCE_SECTIONS = {
  general: {
    title: 'General Information',
    description: "View your team's general information and update the outbound phone number.",
  },
  voip: {
    title: 'VoIP Phone Settings',
    description:
      'Assign and manage your VoIP phone number settings including caller ID, recording consent and auto-record settings.',
  },
  bot: {
    title: 'Bot Settings',
    description: 'Update your bot cover photo. These changes will be reflected only in your individual bot.',
  },
  consent: {
    title: 'Bot Call Consent Recording & Disclosure Settings',
    description:
      'Control how participants are notified when the Noterra note-taking bot joins a call. These settings apply only to meetings where a bot joins (Zoom, Google Meet, Microsoft Teams). VoIP call disclosures are managed in the VoIP Phone Settings section.',
  },
  meetings: {
    title: 'Meeting Settings',
    description:
      'Manage how your meetings are processed, titled, and stored. These preferences apply to all your new meetings on Noterra.',
  },
};

export type PreferenceSection = keyof typeof PREFERENCE_SECTIONS;

type ReadPath = keyof typeof paths.v2.teams.members.preferences;
type WritePath = keyof typeof paths.v1.teams.members.preferences | 'setPrivacy';

export interface Preference<Value = MemberPreferences[PreferenceName]> {
  section: PreferenceSection;
  icon: IconName;
  title: string;
  description: string;
  /** Longer explanation behind the help sign. */
  hint?: string;
  /** Kind of control: on or off, one option from a short or a long list, or several options. */
  control: 'switch' | 'select' | 'search' | 'several';
  /** Options, whose ids are stored as text. A preference without options is on or off. */
  options?: PreferenceOption[];
  /** Value for members and teams who have chosen nothing. */
  absent: Value;
  /** Value that new teams start with, where `absent` is not enough to work with. */
  initial?: Value;
  read: ReadPath;
  write: WritePath;
  /** Whether the read returns several preferences, each under its name. */
  isNested?: boolean;
  /** Name in the body of a change, if it differs. */
  field?: string;
  /** Name among the team's defaults, if it differs. */
  teamKey?: string;
  /** First part of the read's query key. */
  queryKey: string;
  /** Text of the alert after a change; `names` are those of the chosen options. */
  success?: (value: Value, names: string) => string;
}

/**
 * All preferences. The settings tabs, the service calls and the service's routes are made from this table.
 */
export const PREFERENCES: { [Name in PreferenceName]: Preference<MemberPreferences[Name]> } = {
  callLanguageCodes: {
    section: 'general',
    icon: 'mdi:earth',
    title: 'Call Languages',
    description: 'Select languages you want your calls to be transcribed in.',
    control: 'several',
    options: CALL_LANGUAGES,
    absent: [],
    initial: ['en'],
    read: 'getCallLanguageCodes',
    write: 'setCallLanguageCodes',
    isNested: true,
    queryKey: 'call-language-codes',
    success: (_, names) => `Call language updated to ${names || 'none'}`,
  },
  shortMeetingDuration: {
    section: 'general',
    icon: 'mdi:clock-outline',
    title: 'Short Meeting Duration',
    description:
      'Meetings that fall below this duration will be deleted automatically.\nNotes and documents will not be generated, and no data will be pushed to the ATS for deleted meetings.',
    control: 'select',
    options: DURATION,
    absent: null,
    read: 'getShortMeetingDuration',
    write: 'setShortMeetingDuration',
    queryKey: 'short-meeting-duration',
    success: (seconds, name) =>
      seconds
        ? `Meetings shorter than ${name} will be deleted automatically`
        : 'Short meetings will no longer be deleted automatically',
  },
  playConsentMessage: {
    section: 'voip',
    icon: 'material-symbols:album',
    title: 'VOIP Call Recording Disclosure',
    description:
      'When enabled, an automated message will be played to the other party at the start of a recorded call to inform them that the call is being recorded. Turn this off to record calls without playing a disclosure message.',
    control: 'switch',
    absent: true,
    read: 'getPlayConsentMessage',
    write: 'setPlayConsentMessage',
    queryKey: 'play-consent-message',
    success: (isOn, language) =>
      isOn
        ? `Recording consent announcement will play in ${language}`
        : 'Recording consent announcement turned off',
  },
  recordingConsentLanguageCode: {
    section: 'voip',
    icon: 'material-symbols:album',
    title: 'VOIP Call Recording Disclosure Language',
    description:
      'Choose the language for the automated recording disclosure message played at the start of calls being recorded, both VOIP and Bot-recorded meetings.',
    control: 'search',
    options: [...RECORDING_CONSENT_LANGUAGES],
    absent: 'en-US',
    read: 'getRecordingConsentLanguage',
    write: 'setRecordingConsentLanguage',
    queryKey: 'recording-consent-language',
    success: (_, name) => `Recording consent message will be played in ${name}`,
  },
  recordFromStart: {
    section: 'voip',
    icon: 'material-symbols:fiber-smart-record-outline',
    title: 'Start Recordings Automatically',
    description:
      'When enabled, all meetings will start recording automatically. Turn this off if you prefer to start recordings manually.',
    hint: 'This is about phone calls. Microphones and meeting bots record as soon as you connect them.',
    control: 'switch',
    absent: true,
    read: 'getMemberRecordFromStart',
    write: 'setMemberRecordFromStart',
    queryKey: 'record-from-start',
    success: (isOn) =>
      isOn
        ? 'Your meetings will start recording automatically'
        : "Recordings won't start automatically. You'll need to start them manually",
  },
  recordingMode: {
    section: 'bot',
    icon: 'mdi:record-rec',
    title: 'Recording Mode',
    description: 'Select how you want Noterra to record video calls.',
    hint: 'Recording mode determines how Noterra will record your calls. You can choose between recording only audio or recording video in speaker view or gallery view.',
    control: 'search',
    options: RECORDING_MODES,
    absent: null,
    initial: 'speaker_view',
    read: 'getRecordingMode',
    write: 'setRecordingMode',
    queryKey: 'recording-mode',
    success: (_, name) => `Calls will now record in ${name} mode`,
  },
  discardAudioRecording: {
    section: 'bot',
    icon: 'mdi:delete-empty',
    title: 'Discard Recordings',
    description: 'Manage how raw audio or video data is stored after being processed.',
    hint: 'Force Noterra to discard all raw audio and video data after the call is processed. Derived information such as transcripts, notes and follow-up material will not be deleted.',
    control: 'switch',
    absent: false,
    read: 'getDiscardRecording',
    write: 'setDiscardRecordings',
    queryKey: 'discard-recordings',
    success: (isOn) =>
      isOn
        ? 'Raw recordings will be discarded after processing'
        : 'Raw recordings will be retained after processing',
  },
  autoJoinBotsExternal: {
    section: 'bot',
    icon: 'fluent:bot-24-regular',
    title: 'Bots Auto Join External Calls',
    description:
      'External calls scheduled through the calendar will auto join bots if possible. External calls include participants outside of your organization.',
    control: 'switch',
    absent: false,
    read: 'getBotPreferences',
    write: 'botPreferences',
    isNested: true,
    queryKey: 'bot-preferences',
  },
  autoJoinBotsInternal: {
    section: 'bot',
    icon: 'fluent:bot-sparkle-24-regular',
    title: 'Bots Auto Join Internal Calls',
    description:
      'Internal calls scheduled through the calendar will auto join bots if possible. Internal calls include only participants within your organization.',
    control: 'switch',
    absent: false,
    read: 'getBotPreferences',
    write: 'botPreferences',
    isNested: true,
    queryKey: 'bot-preferences',
  },
  botEarlyJoinTiming: {
    section: 'bot',
    icon: 'fluent:bot-sparkle-24-regular',
    title: 'Bot Early Join Timing',
    description:
      'Choose how early Noterra should try to join before the scheduled start (timing may vary with waiting rooms or lobbies). This only applies to meetings scheduled going forward. To apply it to existing meetings, disconnect and reconnect your calendar under Integrations.',
    control: 'select',
    options: BOT_EARLY_JOIN_TIMING_OPTIONS,
    absent: 120,
    read: 'getBotPreferences',
    write: 'botPreferences',
    isNested: true,
    queryKey: 'bot-preferences',
  },
  playAudioConsent: {
    section: 'consent',
    icon: 'mingcute:voice-line',
    title: 'Voice announcement',
    description: 'Play voice announcement when bot joins.',
    hint: 'Plays a short audio message when the note-taking bot joins a call to inform participants that the meeting is being recorded.',
    control: 'switch',
    absent: false,
    read: 'getPlayAudioConsent',
    write: 'getPlayAudioConsent',
    teamKey: 'botAudioConsent',
    queryKey: 'play-bot-audio-consent',
    success: (isOn) =>
      isOn
        ? 'A voice announcement will play when your bot joins a call'
        : 'Voice announcement disabled. Your bot will join silently',
  },
  sendChatConsent: {
    section: 'consent',
    icon: 'material-symbols:chat-outline',
    title: 'Chat announcement',
    description: 'Play chat message when bot joins.',
    hint: 'Posts a message in the meeting chat when the note-taking bot joins, explaining that the call is being recorded for automatic notes.',
    control: 'switch',
    absent: false,
    read: 'getSendChatConsent',
    write: 'getSendChatConsent',
    teamKey: 'botChatConsent',
    queryKey: 'send-bot-chat-consent',
    success: (isOn) =>
      isOn
        ? 'A chat message will be posted when your bot joins a call'
        : 'Chat announcement disabled. Your bot will join without messaging',
  },
  meetingTitleBehaviour: {
    section: 'meetings',
    icon: 'mdi:auto-fix',
    title: 'Meeting Title Behaviour',
    description:
      "Choose how Noterra handles titles for meetings that were automatically named. Meetings you've titled yourself — in your calendar or on Noterra — are never renamed.",
    control: 'select',
    options: MEETING_TITLE_BEHAVIOUR_OPTIONS,
    absent: 'off',
    read: 'getMeetingTitlePreference',
    write: 'getMeetingTitlePreference',
    queryKey: 'meeting-title-preference',
    success: (id) => MEETING_TITLE_MESSAGES[id] ?? '',
  },
  privacy: {
    section: 'meetings',
    icon: 'material-symbols:lock-outline',
    title: 'Automatically Set My Meetings to Private',
    description:
      "When enabled, all new meetings you create will be private and won't sync with your ATS. Existing meetings on your calendar stay non-private unless you disconnect and reconnect your calendar.",
    control: 'switch',
    absent: false,
    read: 'getMeetingPrivacy',
    write: 'setPrivacy',
    field: 'isPrivate',
    queryKey: 'get-privacy',
    success: (isOn) =>
      isOn
        ? 'New meetings are private by default. Reconnect calendar to apply to future scheduled meetings.'
        : 'Private-by-default is now off. To change existing meetings, reconnect your calendar.',
  },
};

export const PREFERENCE_NAMES = Object.keys(PREFERENCES) as PreferenceName[];

export const preferencesIn = (section: PreferenceSection) =>
  PREFERENCE_NAMES.filter((name) => PREFERENCES[name].section === section);

/** A preference without its value's type, for code that treats all preferences alike. */
export const definitionOf = (name: PreferenceName) => PREFERENCES[name] as Preference<unknown>;

/** A preference's name among the team's defaults. */
export const teamKeyOf = (name: PreferenceName): string => PREFERENCES[name].teamKey ?? name;

/** The value that is stored for an option: numbers as such, null for "None". */
export function optionValue({ absent, options }: Preference<unknown>, id: string): string | number | null {
  if (id === NONE.id) return null;
  return typeof absent === 'number' || options === DURATION ? Number(id) : id;
}

/** The option for a stored value; undefined if the list lacks it. */
export function findOption(
  { options, absent }: Preference<unknown>,
  value: unknown,
): PreferenceOption | undefined {
  const known = value ?? absent;
  const find = (wanted: string) => options?.find(({ id }) => id === wanted);
  return find(String(known)) ?? (known ? undefined : find(NONE.id));
}

/** A team's value, as it is shown and sent: a list of choices in the order of the options. */
export function toTeamValue({ options = [], control }: Preference<unknown>, value: unknown): unknown {
  if (control !== 'several' || !Array.isArray(value)) return value;
  return options.map(({ id }) => id).filter((id) => value.includes(id));
}

export function isPreferenceValue(preference: Preference<unknown>, value: unknown): boolean {
  const { options, control } = preference;
  if (!options) return typeof value === 'boolean';
  const isOffered = (one: unknown) => options.some(({ id }) => optionValue(preference, id) === one);
  if (control !== 'several') return isOffered(value);
  return Array.isArray(value) && value.every(isOffered) && new Set(value).size === value.length;
}
