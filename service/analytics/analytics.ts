import type { SourceTotals, TeamAnalytics } from '../../src/analytics/analytics.ts';
import { ANALYTICS_SOURCES } from '../../src/analytics/analytics-sources.ts';
import { FILTERS, readTime } from '../meetings/meeting-list.ts';
import { meetingList } from '../meetings/meetings.ts';
import { namedMembers } from '../members/named-members.ts';
import { inPortions } from '../server/let-others-work.ts';
import { replyLong } from '../server/read-long-lists.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, TeamContext } from '../server/routing.ts';
import { type Condition, isOneOf, type Store } from '../server/store.ts';
import { type Day, daysBetween } from './days.ts';

const hasTag = (tag: string) => `instr(tags, '"${tag}"') > 0`;

/** SQL for the one source that a meeting counts for. */
const SOURCE = `CASE ${ANALYTICS_SOURCES.filter(({ tags }) => tags.length > 0)
  .sort((a, b) => a.rank - b.rank)
  .map(({ value, tags }) => `WHEN ${tags.map(hasTag).join(' OR ')} THEN '${value}'`)
  .join(' ')} END`;

/** A source together with its parts. */
const withParts = (source: string) => [
  source,
  ...ANALYTICS_SOURCES.filter(({ partOf }) => partOf === source).map(({ value }) => value),
];

const countOf = (source: string) =>
  `coalesce(sum(source IN (${withParts(source).map((name) => `'${name}'`)})), 0)`;

/** Sums that are made for each day and each member alike. */
const SUMS = {
  totalMeetings: 'count(*)',
  totalConnects: 'sum(duration > 60)',
  totalSeconds: 'sum(duration)',
  ...(Object.fromEntries(
    ANALYTICS_SOURCES.flatMap(({ value, total }) => (total ? [[total, countOf(value)]] : [])),
  ) as Record<keyof SourceTotals, string>),
};

type Sums = Record<keyof typeof SUMS, number>;

const SUM_NAMES = Object.keys(SUMS) as (keyof Sums)[];
const NO_CALLS = Object.fromEntries(SUM_NAMES.map((name) => [name, 0])) as Sums;

/** Condition for a call: in analytics, each meeting that was held is one. */
const IS_HELD: Condition = [`deletionId IS NULL AND status NOT IN ('created', 'started', 'cancelled')`];

/** Sums of the calls in these days, by the day's index and by the member's account id. */
function addUpDays(store: Store, days: Day[], conditions: Condition[]) {
  const sums = Object.entries(SUMS).map(([name, sum]) => `${sum} AS ${name}`);
  return store.query<Sums & { key: number | string }>(
    `WITH calls AS MATERIALIZED (
      SELECT day.key AS day, accountId, duration, ${SOURCE} AS source
      FROM json_each(?) AS day CROSS JOIN ${meetingList.table}
      WHERE startTime >= day.value ->> 'start' AND startTime < day.value ->> 'end'
        ${conditions.map(([text]) => `AND (${text})`).join(' ')}
    )
    SELECT day AS key, ${sums} FROM calls GROUP BY day
    UNION ALL SELECT accountId, ${sums} FROM calls GROUP BY accountId`,
    JSON.stringify(days),
    ...conditions.flatMap(([, ...values]) => values),
  );
}

/** Days whose calls are added up at once. */
const DAYS_AT_ONCE = 30;

async function addUp(store: Store, days: Day[], conditions: Condition[]) {
  const all = new Map<number | string, Sums>();
  await inPortions(days, DAYS_AT_ONCE, (some, first) => {
    for (const { key: keyOfPart, ...sums } of addUpDays(store, some, conditions)) {
      const key = typeof keyOfPart === 'number' ? first + keyOfPart : keyOfPart;
      const before = all.get(key) ?? NO_CALLS;
      for (const name of SUM_NAMES) sums[name] += before[name];
      all.set(key, sums);
    }
  });
  return all;
}

/** The chosen members of the team, or all of them. */
function findMembers({ store, caller, params: { teamId }, query }: TeamContext & Asks<'accountId'>) {
  const seesAll = caller.may(teamId, 'analytics.view_all');
  const asked = seesAll ? query.getAll('accountId') : [caller.account.$id];
  return namedMembers(store, teamId, ...(asked.length > 0 ? [FILTERS.accountId(asked)] : []));
}

/**
 * Start of the earliest window. An earlier date stands for "All Time", which begins with the team's first
 * call.
 */
const ALL_TIME_BEFORE = '1970-01-02';
const LONGEST_WINDOW_MS = 30 * 366 * 86_400_000;

function readDays({
  store,
  params: { teamId },
  query,
}: TeamContext & Asks<'fromDate' | 'toDate' | 'timezone'>): Day[] {
  let from = readTime(query.get('fromDate') ?? '1970-01-01');
  const to = readTime(query.get('toDate') ?? new Date().toISOString());
  if (from < ALL_TIME_BEFORE) {
    const ofTeam: Condition = ['teamId = ?', teamId];
    const [first] = store.findPage(meetingList, [ofTeam, IS_HELD], { orderBy: 'startTime', limit: 1 });
    from = first?.startTime ?? to;
  }
  const [start, end] = [new Date(from), new Date(to)];
  if (end.getTime() - start.getTime() > LONGEST_WINDOW_MS) {
    throw new Refusal(400, 'validation_error', 'The dates are too far apart');
  }
  return daysBetween(start, end, query.get('timezone') ?? 'UTC');
}

type AnalyticsContext = TeamContext &
  Asks<'accountId' | 'fromDate' | 'toDate' | 'timezone' | 'meetingTypeId' | 'source'>;

/**
 * Analytics of a team's calls by day and by member. Nothing else of a meeting leaves here, as some are
 * private.
 */
export const readAnalytics = (context: AnalyticsContext) => replyLong(() => analyse(context));

async function analyse(context: AnalyticsContext): Promise<TeamAnalytics> {
  const { store, params, query } = context;
  const members = await findMembers(context);
  const days = readDays(context);
  const types = query.getAll('meetingTypeId');
  const sources = query.getAll('source').flatMap(withParts);
  const sums = await addUp(store, days, [
    ['teamId = ?', params.teamId],
    IS_HELD,
    FILTERS.accountId(members.map(({ accountId }) => accountId)),
    ...(types.length > 0 ? [FILTERS.meetingTypeId(types)] : []),
    ...(sources.length > 0 ? [[isOneOf(SOURCE), JSON.stringify(sources)] satisfies Condition] : []),
  ]);
  const memberData = members.map(({ accountId, name }) => ({
    accountId,
    name,
    ...(sums.get(accountId) ?? NO_CALLS),
  }));
  const totalOf = (name: keyof Sums) => memberData.reduce((total, member) => total + member[name], 0);
  return {
    totalConnects: totalOf('totalConnects'),
    totalMeetings: totalOf('totalMeetings'),
    totalSeconds: totalOf('totalSeconds'),
    graphData: days.map(({ date }, index) => {
      const { totalConnects: _, totalSeconds, ...counts } = sums.get(index) ?? NO_CALLS;
      return { date, ...counts, totalTimeOnMeetings: totalSeconds };
    }),
    memberData,
  };
}
