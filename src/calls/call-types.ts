/*
 * Turns entries of the phone call log into rows seen from the member's side, names a row's kind
 * and filters rows by type and text. createData comes first, as the rest works on its rows. Label
 * and filter share the same tests of tags, direction and status but apply them differently: kindOf
 * stops at the first rule that fits, while a row can pass several filters.
 */
import type { PhoneCallLog } from '../telephony/phone-call-logs.ts';
import type { IconName } from '../ui/app-icon.tsx';
import { containsNumber, containsText } from '../ui/text.ts';

/** Row of the call log. Number, person and name are the other party's, whoever called. */
export interface CallRow {
  id: string;
  teamId: string;
  phoneNumber: string;
  personId?: string | null;
  /** Absent until the person is known. */
  name?: string;
  callTime: string;
  /** Seconds. */
  duration: number | null;
  direction: PhoneCallLog['callDirection'];
  meetingId: string | null;
  callStatus: string;
  tags: string[];
}

/**
 * The other party is the sender of an inbound call and the receiver of any other. An inbound call
 * from +16175550100 to +12025550177 gives a row with +16175550100. A missing number becomes '', so
 * code that reads the row needs no check for null.
 */
export function createData(call: PhoneCallLog, names: ReadonlyMap<string, string> = new Map()): CallRow {
  const isInbound = call.callDirection === 'inbound';
  const personId = isInbound ? call.fromPersonId : call.toPersonId;
  return {
    id: call.callSid,
    teamId: call.teamId,
    phoneNumber: (isInbound ? call.fromNumber : call.toNumber) ?? '',
    personId,
    name: names.get(personId ?? ''),
    callTime: call.callTimestamp,
    duration: call.callDuration,
    direction: call.callDirection,
    meetingId: call.meetingId,
    callStatus: call.callStatus,
    tags: call.tags,
  };
}

const isVoicemail = ({ tags }: CallRow) => tags.includes('voicemail');
const isForwarded = ({ tags }: CallRow) => tags.includes('forwarded');
/**
 * Takes the direction first and returns the test for a row, so that the result can stand in KINDS
 * as a rule.
 */
const isCompleted =
  (wanted: CallRow['direction']) =>
  ({ direction, callStatus }: CallRow) =>
    direction === wanted && callStatus === 'completed';

/** Choices of the type filter, each with the rule by which it keeps a call. */
export const CALL_TYPE_OPTIONS = [
  { label: 'All Calls', value: 'all', keeps: () => true },
  {
    label: 'Inbound',
    value: 'inbound',
    // A completed call with a voicemail is left to that type, while a forwarded one stays here and
    // is listed under Forwarded as well.
    keeps: (call: CallRow) => isCompleted('inbound')(call) && !isVoicemail(call),
  },
  {
    label: 'Outbound',
    value: 'outbound',
    keeps: (call: CallRow) => isCompleted('outbound')(call) && !isVoicemail(call),
  },
  { label: 'Voicemail', value: 'voicemail', keeps: isVoicemail },
  {
    label: 'Missed',
    value: 'missed',
    // The conditions hold together, and null differs from 0 here: a call with a duration of 0
    // isn't listed as missed.
    keeps: ({ direction, meetingId, callStatus, duration }: CallRow) =>
      direction === 'inbound' && !meetingId && callStatus === 'unknown' && duration === null,
  },
  { label: 'Forwarded', value: 'forwarded', keeps: isForwarded },
];

interface CallKind {
  label: string;
  icon: IconName;
  color: string;
  background: string;
}

const MISSED: CallKind = {
  label: 'Missed Call',
  icon: 'material-symbols:call-missed',
  color: 'error.main',
  background: 'error.light',
};

/** Labels and icons of the kinds of calls; the first rule that fits counts. */
const KINDS: [(call: CallRow) => boolean, CallKind][] = [
  [
    isVoicemail,
    {
      label: 'Voicemail',
      icon: 'material-symbols:voicemail',
      color: 'secondary.dark',
      background: 'secondary.light',
    },
  ],
  [
    isForwarded,
    {
      label: 'Forwarded',
      icon: 'material-symbols:phone-forwarded-outline',
      color: 'warning.dark',
      background: 'warning.light',
    },
  ],
  [
    isCompleted('inbound'),
    {
      label: 'Inbound',
      icon: 'material-symbols:call-received',
      color: 'info.main',
      background: 'info.light',
    },
  ],
  [
    isCompleted('outbound'),
    {
      label: 'Outbound',
      icon: 'material-symbols:call-made',
      color: 'success.dark',
      background: 'success.light',
    },
  ],
];

/**
 * A forwarded voicemail is labelled Voicemail, as that rule stands first. Whatever fits no rule is
 * labelled missed, even an outbound call, which the Missed filter leaves out.
 */
export const kindOf = (call: CallRow): CallKind => KINDS.find(([fits]) => fits(call))?.[1] ?? MISSED;

/** Calls of a type whose number or name contains the text. */
export function filterCalls(calls: readonly CallRow[], type: string, text: string): CallRow[] {
  // An unknown type finds no rule, and then no call is kept.
  const keeps = CALL_TYPE_OPTIONS.find(({ value }) => value === type)?.keeps;
  const wanted = text.trim();
  return calls.filter(
    (call) =>
      keeps?.(call) &&
      (containsNumber(call.phoneNumber, wanted) ||
        [call.phoneNumber, call.name ?? ''].some((part) => containsText(part, wanted))),
  );
}
