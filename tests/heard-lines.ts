import type { HeardLine, Who } from '../service/transcripts/hear-recording.ts';

/** Lines of a talk, one second each, for tests. */
export const heard = (...said: [who: Who | undefined, text: string][]): HeardLine[] =>
  said.map(([who, text], index) => ({
    speaker: '',
    who,
    text,
    start: index * 1000,
    end: index * 1000 + 900,
  }));

/** What a recruiter and a candidate say, by whose manner they are known. */
export const RECRUITER = `Thanks for finding the time. Could you tell me what you do at the moment? And how big is your team? What would
  make you leave? How long is your notice, and what are you hoping to earn? Good. I'll send you the description tonight.`;
export const CANDIDATE = `I'm a team leader at a bank, I've been there for six years and I look after eleven people. I'd like a shorter
  commute, mine is an hour each way. I'm on fifty thousand, and my notice is three months. That sounds good to me.`;
