import { create } from 'zustand';
import { getStoredEnvironmentKey, storeEnvironmentPreference } from './environments.ts';
import type { Team } from './records.ts';

export type CallStatus = 'connecting' | 'ringing' | 'in-progress' | 'ended';

/** The state of the one Twilio call and of the Twilio devices. */
export interface TwilioCallState {
  deviceStatus: 'registered' | 'error' | null;
  callStatus: Exclude<CallStatus, 'connecting'> | null;
  from: string | null;
  to: string | null;
  callSid: string | null;
  error: unknown;
  direction: 'INCOMING' | 'OUTGOING' | null;
  teamId?: string;
  meetingId?: string;
  /** The meeting of an accepted incoming call is being looked up. */
  loadingMeeting: boolean;
  recording: boolean;
  callerName?: string;
  /** The identifier under which the service records the call. */
  originalCallSid?: string;
  muted: boolean;
  /** Milliseconds since 1970. */
  callStartTime: number | null;
}

/** The state of the Telnyx client and of its one call, which is always outgoing. */
export interface TelnyxCallState {
  clientStatus: 'idle' | 'ready' | 'error';
  callStatus: CallStatus | null;
  from: string | null;
  to: string | null;
  callId: string | null;
  callControlId: string | null;
  error: string | null;
  teamId?: string;
  meetingId?: string;
  direction: 'OUTGOING' | null;
  callerName?: string;
  muted: boolean;
  recording: boolean;
  callStartTime: number | null;
}

export interface DesktopPreferences {
  /** The next live meeting page starts recording by itself. */
  autoStartRecording: boolean;
}

export interface GlobalState {
  team: { selectedTeam: Team | null };
  twilio: TwilioCallState;
  telnyx: TelnyxCallState;
  desktopPreferences: DesktopPreferences;
  environment: { selectedEnvironment: string };
}

const INITIAL_TWILIO: TwilioCallState = {
  deviceStatus: null,
  callStatus: null,
  from: null,
  to: null,
  callSid: null,
  error: null,
  direction: null,
  loadingMeeting: false,
  recording: true,
  muted: false,
  callStartTime: null,
};

const INITIAL_TELNYX: TelnyxCallState = {
  clientStatus: 'idle',
  callStatus: null,
  from: null,
  to: null,
  callId: null,
  callControlId: null,
  error: null,
  direction: null,
  muted: false,
  recording: false,
  callStartTime: null,
};

function sessionState() {
  return {
    team: { selectedTeam: null },
    twilio: INITIAL_TWILIO,
    telnyx: INITIAL_TELNYX,
    desktopPreferences: { autoStartRecording: false },
  };
}

export type Action = (state: GlobalState) => Partial<GlobalState>;

const useStore = create<GlobalState>()(() => ({
  ...sessionState(),
  environment: { selectedEnvironment: getStoredEnvironmentKey() },
}));

/** State that outlives any one screen. It changes only through the actions below. */
export const store = {
  getState: useStore.getState,
  subscribe: useStore.subscribe,
  dispatch: (action: Action): void => useStore.setState(action),
};

export const useAppSelector = <Selected>(select: (state: GlobalState) => Selected): Selected =>
  useStore(select);
export const useAppDispatch = () => store.dispatch;

type Slice = keyof GlobalState;

function change<Name extends Slice>(slice: Name, fields: Partial<GlobalState[Name]>): Action {
  return (state) => ({ [slice]: { ...state[slice], ...fields } }) as Partial<GlobalState>;
}

/** Leaves nothing of the signed-out session. */
export const logout = (): Action => () => sessionState();

export const teamActions = {
  setSelectedTeam: (selectedTeam: Team | null) => change('team', { selectedTeam }),
  reset: () => change('team', { selectedTeam: null }),
};

export interface TwilioCall {
  from: string;
  to?: string;
  callSid: string;
  direction: 'INCOMING' | 'OUTGOING';
  teamId?: string;
  meetingId?: string;
  recordFromStart: boolean;
  myNumber?: string;
  callerName?: string;
  originalCallSid?: string;
}

export const twilioActions = {
  onDeviceRegistered: () => change('twilio', { deviceStatus: 'registered' }),
  onDeviceError: (error: Error) => change('twilio', { error: error.message, deviceStatus: 'error' }),
  onDeviceCall: ({ myNumber, to, recordFromStart, ...call }: TwilioCall) =>
    change('twilio', {
      from: call.from,
      to: myNumber ?? to ?? null,
      callSid: call.callSid,
      direction: call.direction,
      teamId: call.teamId,
      meetingId: call.meetingId,
      callerName: call.callerName,
      originalCallSid: call.originalCallSid,
      recording: recordFromStart,
    }),
  setCallMeetingId: (meetingId: string) => change('twilio', { meetingId }),
  setLoadingMeeting: (loadingMeeting: boolean) => change('twilio', { loadingMeeting }),
  setDeviceStatus: (deviceStatus: TwilioCallState['deviceStatus']) => change('twilio', { deviceStatus }),
  setCallStatus: (callStatus: TwilioCallState['callStatus']) => change('twilio', { callStatus }),
  setError: (error: unknown) => change('twilio', { error }),
  clearCall: (): Action => () => ({ twilio: INITIAL_TWILIO }),
  setRecording: (recording: boolean) => change('twilio', { recording }),
  setMute: (muted: boolean) => change('twilio', { muted }),
  setCallStartTime: (callStartTime: number | null) => change('twilio', { callStartTime }),
};

export interface TelnyxCall {
  from: string;
  to: string;
  callId: string;
  callControlId?: string;
  teamId?: string;
  meetingId?: string;
  direction: 'OUTGOING';
  recordFromStart: boolean;
  callerName?: string;
}

export const telnyxActions = {
  onClientReady: () => change('telnyx', { clientStatus: 'ready', error: null }),
  onClientError: (error: string) => change('telnyx', { clientStatus: 'error', error }),
  onCallStart: ({ recordFromStart, callControlId, ...call }: TelnyxCall) =>
    change('telnyx', { ...call, callControlId: callControlId ?? null, recording: recordFromStart }),
  setCallControlId: (callControlId: string) => change('telnyx', { callControlId }),
  setCallStatus: (callStatus: CallStatus | null) => change('telnyx', { callStatus }),
  setCallStartTime: (callStartTime: number | null) => change('telnyx', { callStartTime }),
  setMute: (muted: boolean) => change('telnyx', { muted }),
  setRecording: (recording: boolean) => change('telnyx', { recording }),
  clearCall:
    (): Action =>
    ({ telnyx: { clientStatus, error } }) => ({ telnyx: { ...INITIAL_TELNYX, clientStatus, error } }),
};

export const desktopPreferencesActions = {
  setAutoStartRecording: (autoStartRecording: boolean) =>
    change('desktopPreferences', { autoStartRecording }),
  clearDesktopPreferences: () => change('desktopPreferences', { autoStartRecording: false }),
};

export const environmentActions = {
  /** Counts from the next start on, since the client reads its address only once. */
  setSelectedEnvironment: (selectedEnvironment: string): Action => {
    storeEnvironmentPreference(selectedEnvironment);
    return change('environment', { selectedEnvironment });
  },
};
