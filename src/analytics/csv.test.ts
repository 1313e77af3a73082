import { expect, it } from 'vitest';
import { buildCsv, buildCsvFilename, buildLeaderboardCsvRows } from './csv.ts';
import { additionalCells, getComparator, type LeaderboardRow } from './leaderboard-rows.ts';

const row = (name: string, more: Partial<LeaderboardRow> = {}): LeaderboardRow => ({
  accountId: name,
  name,
  avgCallDuration: 7,
  totalCalls: 1500,
  totalConnects: 7,
  totalMinutes: 50,
  ...more,
});

it('sorts upper case before lower case, and leaves equal rows as they stand', () => {
  const rows = [row('Zulu', { totalCalls: 1 }), row('bravo'), row('Alpha')];
  const sorted = (...by: Parameters<typeof getComparator>) =>
    rows.toSorted(getComparator(...by)).map(({ name }) => name);
  expect(sorted('asc', 'name')).toEqual(['Alpha', 'Zulu', 'bravo']);
  expect(sorted('desc', 'name')).toEqual(['bravo', 'Zulu', 'Alpha']);
  expect(sorted('asc', 'totalCalls')).toEqual(['Zulu', 'bravo', 'Alpha']);
  expect(sorted('desc', 'totalCalls')).toEqual(['bravo', 'Alpha', 'Zulu']);
  expect(sorted('asc', 'phoneInbound')).toEqual(['Zulu', 'bravo', 'Alpha']);
});

it('writes a row for each member, which no spreadsheet runs as a formula', () => {
  const rows = [
    row('Ada "The Voice" King', { phoneOutbound: 3 }),
    row('=HYPERLINK("https://x.example")'),
    row('＠x'),
  ];
  expect(buildCsv(buildLeaderboardCsvRows(rows, [additionalCells[1]!]))).toBe(
    [
      '\uFEFF"memberName","averageConnectDuration","totalCalls","totalConnects","minutesSpentOnTolv","Phone Outbound"',
      '"Ada ""The Voice"" King","7","1500","7","50","3"',
      '"\'=HYPERLINK(""https://x.example"")","7","1500","7","50","0"',
      '"\'＠x","7","1500","7","50","0"',
    ].join('\n'),
  );
  expect(buildCsv([])).toBe('\uFEFF');
});

it('names files after the team without anything that leads elsewhere', () => {
  const names: [string | undefined, string][] = [
    ['Harbour Talent', 'Harbour-Talent-Total-Calls'],
    ['../Größe\\:\u0007 & Co.', 'Größe-Co-Total-Calls'],
    [undefined, 'unknown-org-Total-Calls'],
    ['', 'Total-Calls'],
  ];
  for (const [team, name] of names) expect(buildCsvFilename(team, 'Total Calls')).toBe(name);
});
