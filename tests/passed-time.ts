import { mkdirSync, watch, writeFileSync } from 'node:fs';
import path from 'node:path';
import { forgetHeld, holdMeeting } from '../service/meetings/held-meetings.ts';
import { readSettings } from '../service/server/settings.ts';

const findFolder = () => path.join(readSettings().dataFolder, 'passed-time');

/** Has the service find that nobody was heard of in a meeting for minutes, as if they had passed for that meeting alone. */
export const letMinutesPass = (meetingId: string) => writeFileSync(path.join(findFolder(), meetingId), '');

/** Lets flows do so, which run beside the service. What follows from it is the service's own. */
export function followPassedTime(): void {
  mkdirSync(findFolder(), { recursive: true });
  watch(findFolder(), (_, meetingId) => {
    if (!meetingId) return;
    forgetHeld(meetingId);
    holdMeeting(meetingId);
  });
}
