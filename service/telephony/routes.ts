/*
 * Ties each telephony request to a handler and to the check that decides who may ask. The handlers
 * that switch a call's recording or detach a meeting's source are written here, since they join
 * the meeting of the request with its ongoing call. Both ask the exchange for that call by the
 * meeting's id, and a meeting may have none. The right to switch a recording depends on whose call
 * it is, so part of that check happens in the handler, not in the table.
 */
import { boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { anInterruption, presserOf, refuseUntold } from '../meetings/interruptions.ts';
import { type MeetingContext, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { disconnectSource } from '../recordings/sources.ts';
import { Refusal } from '../server/refusal.ts';
import {
  anyone,
  del,
  get,
  may,
  member,
  ownMembership,
  ownSettings,
  post,
  put,
  type Sends,
  self,
} from '../server/routing.ts';
import { deleteCallerId, listCallerIds } from './caller-ids.ts';
import { connectConferenceCall, createConferenceCall } from './conference-calls.ts';
import { sendContactCard } from './contact-card.ts';
import { issueInboundToken, issueOutboundToken, readSipCredentials } from './device-tokens.ts';
import { exchangeOf } from './exchange.ts';
import { listPhoneCalls } from './phone-calls.ts';
import { playConsent, playSound } from './recording-consent.ts';
import { callWithCode, registerCallerId, submitCode } from './verification-calls.ts';
import {
  deleteGreeting,
  greetingUploadAddress,
  readGreeting,
  readGreetingAudio,
  setGreeting,
} from './voicemail-greetings.ts';

const teamPaths = paths.v1.teams;
const { dialer, telnyx } = teamPaths;
const { functions, sources } = teamPaths.meetings;
const greetingPaths = teamPaths.members.preferences;

const mayChangeSettings = may('settings:member.edit');

const aSwitch = object({ callSid: string(), recording: boolean().required() });

type SwitchContext = MeetingContext & Sends<typeof aSwitch>;

/**
 * Tells by its result whether the call was found instead of throwing, because its two routes
 * answer differently: one with the status 'failed', the other with a 404.
 */
async function setRecording(context: SwitchContext) {
  const { callSid, recording } = await context.body(aSwitch);
  const exchange = exchangeOf(context);
  // Without an ongoing call, undefined differs from the caller's account id, so the right to edit
  // is asked for then as well.
  const call = exchange.findCall(context.meeting.$id);
  // Members who may edit no meetings are called, too, and decide on the recording of their own calls.
  if (call?.record.accountId !== context.caller.account.$id) mayEdit(context);
  // An id that was sent has to match, so that a request meant for an earlier call doesn't switch
  // the present one. Without an id, the meeting's ongoing call is taken.
  const isFound = call !== undefined && (!callSid || callSid === call.record.$id);
  if (isFound) exchange.switchRecording(call, recording);
  return isFound;
}

async function setTelnyxRecording(context: SwitchContext): Promise<void> {
  if (!(await setRecording(context))) throw new Refusal(404, 'call_not_found');
}

/** Detaches the meeting's source; a call is hung up. Answers once the next source can follow. */
async function releaseSource(context: MeetingContext & Sends<typeof anInterruption>): Promise<void> {
  const { interrupts } = await context.body(anInterruption);
  const { store, meeting } = context;
  // Stands before the hang-up, so that a refusal leaves the call and the source as they were.
  refuseUntold(context, meeting, interrupts, ({ type }) => type !== 'local');
  const exchange = exchangeOf(context);
  const call = exchange.findCall(meeting.$id);
  const endedBy = presserOf(context);
  // The name goes along only when somebody else ends the call: if B ends A's call, B's name is
  // passed, and if A does, undefined.
  if (call) exchange.hangUp(call, endedBy.accountId === call.record.accountId ? undefined : endedBy.name);
  disconnectSource(context);
  store.update(feedingSources, meeting.activeSource?.sourceId ?? '', { endedBy });
  await exchange.waitForSound(meeting.$id);
}

/**
 * The route of setRecordingState asks for no more than mayView, since setRecording itself demands
 * mayEdit unless the call is the caller's own. With mayEdit here, members could no longer switch
 * their own calls without it.
 */
export const telephonyRoutes = [
  get(paths.v1.accounts.getDeviceJwt, self, issueInboundToken),
  get(paths.v1.accounts.telnyxSipCredentials, self, readSipCredentials),
  get(dialer.getDeviceJwt, may('meetings.edit'), issueOutboundToken),

  get(dialer.getCallerId, member, listCallerIds),
  post(teamPaths.registerCallerId, mayChangeSettings, registerCallerId),
  del(dialer.deleteCallerId, mayChangeSettings, deleteCallerId),
  post(telnyx.verifyCallerId, mayChangeSettings, callWithCode),
  post(telnyx.submitVerificationCode, mayChangeSettings, submitCode),
  del(telnyx.deleteVerifiedCallerId, mayChangeSettings, deleteCallerId),
  post(teamPaths.functions.sendContactCard, mayChangeSettings, sendContactCard),

  get(teamPaths.getPhoneCallLog, ownMembership, listPhoneCalls),
  post(teamPaths.meetings.functions.createConferenceCall, may('meetings.edit'), createConferenceCall),
  post(functions.setRecordingState, mayView, async (context: SwitchContext) => ({
    status: (await setRecording(context)) ? 'success' : 'failed',
  })),
  post(functions.setTelnyxCallRecording, mayEdit, setTelnyxRecording),
  post(sources.connectConferenceCall, mayEdit, connectConferenceCall),
  del(sources.getActiveSource, mayEdit, releaseSource),

  get(greetingPaths.getVoicemailGreeting, ownMembership, readGreeting),
  get(greetingPaths.getVoicemailGreetingAudioUrl, ownMembership, readGreetingAudio),
  get(greetingPaths.getVoicemailGreetingUploadUrl, ownSettings, greetingUploadAddress),
  put(greetingPaths.setVoicemailGreeting, ownSettings, setGreeting),
  del(greetingPaths.deleteVoicemailGreeting, ownSettings, deleteGreeting),

  get('/line/voice', anyone, () => playSound('voice')),
  get('/recording-consents/{file}', anyone, playConsent),
];
