import type { AnalyticsMember } from './analytics.ts';
import { getAvgCallDuration, toMinutes } from './figures.ts';

export interface LeaderboardRow {
  accountId: string;
  name: string;
  /** Minutes. */
  avgCallDuration: number;
  phoneInbound?: number;
  phoneOutbound?: number;
  totalCalls: number;
  totalConnects: number;
  totalMinutes: number;
}

export type ColumnId = Exclude<keyof LeaderboardRow, 'accountId'>;

export interface LeaderboardColumn {
  id: ColumnId;
  label: string;
  align: 'left';
}

const column = (id: ColumnId, label: string): LeaderboardColumn => ({ id, label, align: 'left' });

export const headCells = [
  column('name', 'Member Name'),
  column('avgCallDuration', 'Average Connect Duration'),
  column('totalCalls', 'Total Calls'),
  column('totalConnects', 'Total Connects'),
  column('totalMinutes', 'Minutes spent on Noterra'),
];

/** Columns that a viewer can add. */
export const additionalCells = [
  column('phoneInbound', 'Phone Inbound'),
  column('phoneOutbound', 'Phone Outbound'),
];

/** Position of the added columns among the others. */
const ADDED_AT = 3;

export const withAdditionalColumns = (additional: LeaderboardColumn[]): LeaderboardColumn[] =>
  headCells.toSpliced(ADDED_AT, 0, ...additional);

export const toLeaderboardRow = (member: AnalyticsMember): LeaderboardRow => {
  const { accountId, name, totalConnects, totalMeetings, totalSeconds } = member;
  const totalMinutes = toMinutes(totalSeconds);
  return {
    accountId,
    name,
    avgCallDuration: getAvgCallDuration(totalMinutes, totalConnects),
    phoneInbound: member.totalPhoneInboundMeetings,
    phoneOutbound: member.totalPhoneOutboundMeetings,
    totalCalls: totalMeetings,
    totalConnects,
    totalMinutes,
  };
};

export type SortOrder = 'asc' | 'desc';
type Comparator = (a: LeaderboardRow, b: LeaderboardRow) => number;

function descendingComparator(a: LeaderboardRow, b: LeaderboardRow, key: ColumnId): number {
  const [one, other] = [a[key], b[key]];
  if (one === undefined || other === undefined || one === other) return 0;
  return other < one ? -1 : 1;
}

export const getComparator =
  (order: SortOrder, key: ColumnId): Comparator =>
  (a, b) =>
    order === 'desc' ? descendingComparator(a, b, key) : descendingComparator(b, a, key);
