import type { Meeting } from '../../src/meetings/meeting.ts';
import { compareVoices, type Sample } from '../hearing/known-voices.ts';
import type { Talk } from '../hearing/settle-speakers.ts';
import { isVoiceHeard, readVoice } from '../hearing/voice-samples.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import type { HeardMembers } from '../meetings/name-speakers.ts';
import { membersOf } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';

/** Members of the meeting's team. Its owner, whoever has recorded it, and those who were invited are expected to speak. */
function findMembers(store: Store, { $id, teamId, accountId, emails }: Meeting) {
  const recorders = store.find(feedingSources, { meetingId: $id }).map((source) => source.accountId);
  return membersOf(store, teamId).map(({ $id: memberId, name, email }) => ({
    $id: memberId,
    name,
    isExpected: memberId === accountId || recorders.includes(memberId) || emails.includes(email),
  }));
}

/** Other members whose samples are heard for one meeting, at most. In a large team, the rest has its turn with the next ones. */
const MOST_HEARD = 5;

/** Tells by the members' voice samples who speaks in a talk, and who doesn't. */
export async function knowVoices(
  service: Service,
  meeting: Meeting,
  voices: Talk['voices'],
): Promise<HeardMembers> {
  const samples: Sample[] = [];
  if (voices.size === 0) return { known: new Map(), absent: [] };
  let heard = 0;
  for (const { $id, name, isExpected } of findMembers(service.store, meeting)) {
    if (!isExpected && !isVoiceHeard(service, $id) && ++heard > MOST_HEARD) continue;
    try {
      const voice = await readVoice(service, $id);
      if (voice && name) samples.push({ name, voice, isExpected });
    } catch (error) {
      // The transcript is as good without a name.
      console.warn(`The voice of member ${$id} can't be heard:`, error);
    }
  }
  return compareVoices(voices, samples);
}
