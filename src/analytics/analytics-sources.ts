import type { SourceTag } from '../meetings/source-tags.ts';
import type { SourceTotals } from './analytics.ts';

interface AnalyticsSource {
  value: string;
  label: string;
  /** A meeting with one of these tags came from this source. */
  tags: SourceTag[];
  /** Rank among the sources of one meeting, which counts for the lowest. A bot is last, as it may never have come. */
  rank: number;
  /** Value of the source that includes this one. */
  partOf?: string;
  /** Name of the source's total. Without one, its calls are among the others. */
  total?: keyof SourceTotals;
  /** Colour of its line in the calls chart. */
  stroke?: string;
  /** Voicemails can't be filtered. */
  isFilter?: false;
}

/** Sources of meetings in analytics, in the order of its filter and its chart. */
export const ANALYTICS_SOURCES: AnalyticsSource[] = [
  {
    value: 'local',
    label: 'Local',
    tags: ['local'],
    rank: 3,
    total: 'totalLocalMeetings',
    stroke: '#C378ED',
  },
  {
    value: 'bot',
    label: 'Bot',
    tags: ['autoJoin', 'autoJoinManuallySet'],
    rank: 4,
    total: 'totalBotMeetings',
    stroke: '#7EFF33',
  },
  { value: 'phone', label: 'Phone', tags: [], rank: 2, total: 'totalPhoneMeetings' },
  {
    value: 'inbound_phone',
    label: 'Phone Inbound',
    tags: ['inbound_phone'],
    rank: 2,
    partOf: 'phone',
    total: 'totalPhoneInboundMeetings',
    stroke: '#0056D2',
  },
  {
    value: 'outbound_phone',
    label: 'Phone Outbound',
    tags: ['outbound_phone'],
    rank: 2,
    partOf: 'phone',
    total: 'totalPhoneOutboundMeetings',
    stroke: '#003F9E',
  },
  { value: 'conference', label: 'Conference', tags: ['conference'], rank: 2 },
  {
    value: 'upload',
    label: 'Upload',
    tags: ['upload'],
    rank: 2,
    total: 'totalUploadMeetings',
    stroke: '#FFA07A',
  },
  {
    value: 'voicemail',
    label: 'Voicemail',
    tags: ['voicemail'],
    rank: 1,
    total: 'totalVoicemailMeetings',
    stroke: '#FFD700',
    isFilter: false,
  },
];
