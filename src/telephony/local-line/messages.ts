/** Close code for a window whose credentials aren't good any more. */
export const REFUSED = 4401;
/** Close code for a window whose member has too many lines. It tries again until there is a place. */
export const FULL = 1013;

/** Messages from a window to the exchange, the local service's stand-in for the calling networks. */
export type FromPhone =
  | {
      type: 'register';
      /** Id of the window; it stays the same after a lost connection. */
      phoneId: string;
      /** A device token, or "login:password". */
      credentials: string;
    }
  | {
      type: 'call';
      callSid: string;
      from: string;
      to: string;
      teamId: string;
      meetingId: string;
      isRecorded: boolean;
    }
  /** Piece of the call's recording, in base64, and its place there in bytes; the last one has no sound. */
  | { type: 'sound'; callSid: string; start: number; sound?: string }
  /** "ignore" ends the ringing only in this window. */
  | { type: 'answer' | 'ignore' | 'hang-up'; callSid: string };

/** Messages from the exchange to a window. */
export type ToPhone =
  | {
      type: 'registered';
      /** End of the credentials, in milliseconds since 1970; absent when they never end. */
      expiresAt?: number;
      /** The window's ongoing calls, since some may have ended or been answered while it was disconnected. */
      calls: { callSid: string; isAnswered: boolean }[];
    }
  | { type: 'incoming'; callSid: string; from: string; to: string; parameters: Record<string, string> }
  /** `announcement` is the path of a sound that tells the other side of the recording. */
  | { type: 'recording'; callSid: string; isRecorded: boolean; announcement?: string }
  /** The piece that begins at `start` can't be lost any more. */
  | { type: 'kept'; callSid: string; start: number }
  | { type: 'ringing' | 'answered'; callSid: string }
  /** `endedBy` is the name of a colleague who has ended the call. */
  | { type: 'ended'; callSid: string; endedBy?: string };

/** Message to a window's phone. What was kept is the line's own matter. */
export type ToDevice = Exclude<ToPhone, { type: 'kept' }>;

/** Message about one call of the window. */
export type ToCall = Exclude<ToDevice, { type: 'registered' | 'incoming' }>;
