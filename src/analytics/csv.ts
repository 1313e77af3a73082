import { strToU8, zipSync } from 'fflate';
import Papa from 'papaparse';
import { downloadBlob } from '../ui/downloads.ts';
import type { AnalyticsDay } from './analytics.ts';
import { toMinutes } from './figures.ts';
import type { LeaderboardColumn, LeaderboardRow } from './leaderboard-rows.ts';
import { LINES } from './lines.ts';

export type CsvRow = Record<string, string | number>;

/** The beginnings that a spreadsheet takes for those of a formula, in either width. */
const FORMULA = /^[=+\-@\t\r\n＝＋－＠]/;

/** The text of a CSV file; the first row's keys are its headings. The mark at its start tells that it is UTF-8. */
export const buildCsv = (rows: CsvRow[]): string =>
  `\uFEFF${Papa.unparse(rows, { quotes: true, newline: '\n', escapeFormulae: FORMULA })}`;

const NOT_FOR_FILE_NAMES = /[^\p{L}\p{M}\p{N}]+/gu;

/** "Harbour-Talent-Total-Calls", to which the kind of file is added. */
export const buildCsvFilename = (teamName: string | undefined, label: string): string =>
  [teamName ?? 'unknown-org', label]
    .map((part) => part.replace(NOT_FOR_FILE_NAMES, ' ').trim().replaceAll(' ', '-'))
    .filter((part) => part !== '')
    .join('-');

export const buildCallsCsvRows = (days: AnalyticsDay[]): CsvRow[] =>
  days.map((day) => ({
    date: day.date,
    ...Object.fromEntries(LINES.map(({ label, countOf }) => [label, countOf(day)])),
  }));

export const buildTimeCsvRows = (days: AnalyticsDay[]): CsvRow[] =>
  days.map(({ date, totalTimeOnMeetings }) => ({ date, totalMinutes: toMinutes(totalTimeOnMeetings) }));

/** The headings of the standard columns are fixed: people's spreadsheets find them by these. */
export const buildLeaderboardCsvRows = (
  rows: LeaderboardRow[],
  additionalColumns: LeaderboardColumn[],
): CsvRow[] =>
  rows.map((row) => ({
    memberName: row.name,
    averageConnectDuration: row.avgCallDuration,
    totalCalls: row.totalCalls,
    totalConnects: row.totalConnects,
    minutesSpentOnTolv: row.totalMinutes,
    ...Object.fromEntries(additionalColumns.map(({ id, label }) => [label, row[id] ?? 0])),
  }));

export function downloadCsv(rows: CsvRow[], filename: string): void {
  downloadBlob(new Blob([buildCsv(rows)], { type: 'text/csv' }), filename);
}

/** Saves several CSV files as one archive; each name is the end of its file's. */
export function downloadArchive(stem: string, files: Record<string, CsvRow[]>): void {
  const entries = Object.entries(files).map(([name, rows]) => [
    `${stem}-${name}.csv`,
    strToU8(buildCsv(rows)),
  ]);
  const archive = zipSync(Object.fromEntries(entries), { level: 0 });
  downloadBlob(new Blob([archive], { type: 'application/zip' }), `${stem}-all.zip`);
}
