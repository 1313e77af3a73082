import type { Service } from './routing.ts';

/** The one file of a meeting that players, transcripts and snippets work with. */
export interface FinishedRecording {
  /** Its name in `service.files`. ".mp4" is in it only when it shows a picture: so the player tells video. */
  name: string;
  contentType: string;
  /** Seconds. */
  duration: number;
}

/** Where the interface puts a meeting's sound: appended while it is recorded, or stored as one file. */
export function recordingName(meetingId: string, source: 'local' | 'upload'): string {
  return `recordings/${meetingId}/${source}`;
}

/**
 * Makes the finished file of a meeting from what was recorded or uploaded. Undefined when nothing was.
 * It can be called again: the parts it is made from are kept.
 */
export async function finishRecording(
  { files }: Service,
  meetingId: string,
): Promise<FinishedRecording | undefined> {
  for (const source of ['upload', 'local'] as const) {
    const name = recordingName(meetingId, source);
    if (await files.exists(name)) return { name, contentType: 'audio/webm', duration: 0 };
  }
  return undefined;
}
