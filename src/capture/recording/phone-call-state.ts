/** While this holds, the call goes through Telnyx; otherwise Twilio's state counts. */
export function isTelnyxCallActive(callStatus: string | null): boolean {
  return callStatus === 'connecting' || callStatus === 'ringing' || callStatus === 'in-progress';
}
