import type { Usage } from './wrong-set-up.ts';

// Some servers put the form of an answer before all else. Each other form would then have them read the whole talk anew, which
// they tell by how much they had kept of it. They do without.

interface Reading {
  talk?: string;
  form: string;
  time: number;
  /** Whether the server has ever kept a talk from one request to the next. */
  isKeeping: boolean;
  /** How often in a row it has read a talk anew when another form was asked for. */
  timesAnew: number;
}

/** What each server has read last. */
const readings = new Map<string, Reading>();

/** Time for which any server keeps what it has read, and the fewest tokens that one does. */
const [KEPT_MS, LEAST_KEPT] = [60_000, 4000];

/** From then on, it is no chance. */
const TIMES_ANEW = 2;

/** Whether a server puts the form first. After a break, when it has to read all anew anyway, it gets one again. */
export function isFormFirst(server: string): boolean {
  const { time = 0, timesAnew = 0 } = readings.get(server) ?? {};
  return timesAnew >= TIMES_ANEW && Date.now() - time < KEPT_MS;
}

/** Notes what a server has read for a request. */
export function watchReading(
  server: string,
  { talk, form }: { talk?: string; form?: object },
  usage?: Usage | null,
): void {
  const before = readings.get(server);
  const now = { talk, form: JSON.stringify(form ?? ''), time: Date.now() };
  let { isKeeping = false, timesAnew = 0 } = before ?? {};
  const sent = usage?.prompt_tokens ?? 0;
  const kept = usage?.prompt_tokens_details?.cached_tokens;
  const isSameTalk = talk !== undefined && talk === before?.talk && now.time - before.time < KEPT_MS;
  if (isSameTalk && kept !== undefined && sent > LEAST_KEPT) {
    const isKept = kept > sent / 2;
    if (now.form === before.form) isKeeping ||= isKept;
    else if (isKeeping) timesAnew = isKept ? 0 : timesAnew + 1;
  }
  readings.set(server, { ...now, isKeeping, timesAnew });
}
