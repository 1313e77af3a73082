import type { AnalyticsDay } from './analytics.ts';
import { getOthers } from './figures.ts';

export interface Line {
  dataKey: string;
  label: string;
  stroke: string;
  /** Number of the line's calls on one day. */
  countOf: (day: AnalyticsDay) => number;
}

/** Lines of the calls chart. */
export const LINES: Line[] = [
  { dataKey: 'total', label: 'Total', stroke: '#FF4747', countOf: (day) => day.totalMeetings },
  { dataKey: 'local', label: 'Local', stroke: '#C378ED', countOf: (day) => day.totalLocalMeetings },
  { dataKey: 'bot', label: 'Bot', stroke: '#7EFF33', countOf: (day) => day.totalBotMeetings },
  {
    dataKey: 'phone-inbound',
    label: 'Phone Inbound',
    stroke: '#0056D2',
    countOf: (day) => day.totalPhoneInboundMeetings,
  },
  {
    dataKey: 'phone-outbound',
    label: 'Phone Outbound',
    stroke: '#003F9E',
    countOf: (day) => day.totalPhoneOutboundMeetings,
  },
  { dataKey: 'upload', label: 'Upload', stroke: '#FFA07A', countOf: (day) => day.totalUploadMeetings },
  {
    dataKey: 'voicemail',
    label: 'Voicemail',
    stroke: '#FFD700',
    countOf: (day) => day.totalVoicemailMeetings,
  },
  { dataKey: 'others', label: 'Others', stroke: '#20B2AA', countOf: getOthers },
];

export const dataKeys = LINES.map(({ dataKey }) => dataKey);
