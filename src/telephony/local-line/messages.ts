/** What a window tells the exchange of the local service, which stands in for the calling networks. */
export type FromPhone =
  | {
      type: 'register';
      /** Made by the window; the same again after a lost connection. */
      phoneId: string;
      /** A device token, or a login with its password. */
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
  /** "ignore" ends the ringing in this window alone. */
  | { type: 'answer' | 'ignore' | 'hang-up'; callSid: string };

/** What the exchange tells a window. */
export type ToPhone =
  | {
      type: 'registered';
      /** When the credentials end, in milliseconds since 1970; some never do. */
      expiresAt?: number;
      /** The window's calls that still go on, and whether somebody has answered. */
      calls: { callSid: string; isAnswered: boolean }[];
    }
  | { type: 'incoming'; callSid: string; from: string; to: string; parameters: Record<string, string> }
  | { type: 'ringing' | 'answered' | 'ended'; callSid: string };
