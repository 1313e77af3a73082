import { strToU8, zipSync } from 'fflate';
import Papa from 'papaparse';
import { downloadBlob } from '../ui/downloads.ts';
import type { AnalyticsDay } from './analytics.ts';
import { toMinutes } from './figures.ts';
import type { LeaderboardColumn, LeaderboardRow } from './leaderboard-rows.ts';
import { LINES } from './lines.ts';

export type CsvRow = Record<string, string | number>;

/** First characters that make a spreadsheet read a cell as a formula, in normal and in full width. */
const FORMULA = /^[=+\-@\t\r\n＝＋－＠]/;

/**
 * Text of a CSV file, with the first row's keys as headings. The byte order mark at its start tells that it is UTF-8.
 */
export const buildCsv = (rows: CsvRow[]): string =>
  `\uFEFF${Papa.unparse(rows, { quotes: true, newline: '\n', escapeFormulae: FORMULA })}`;

const NOT_FOR_FILE_NAMES = /[^\p{L}\p{M}\p{N}]+/gu;

/** File name without its extension, such as "Harbour-Talent-Total-Calls". */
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

/**
 * Rows of the leaderboard's file. The standard columns' headings must not change: people's spreadsheets rely on them.
 */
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

/** Saves several CSV files as one ZIP archive. The keys of `files` are the ends of their names. */
export function downloadArchive(stem: string, files: Record<string, CsvRow[]>): void {
  const entries = Object.entries(files).map(([name, rows]) => [
    `${stem}-${name}.csv`,
    strToU8(buildCsv(rows)),
  ]);
  const archive = zipSync(Object.fromEntries(entries), { level: 0 });
  downloadBlob(new Blob([archive], { type: 'application/zip' }), `${stem}-all.zip`);
}
