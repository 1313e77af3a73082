import type { Meeting } from '../../src/meetings/meeting.ts';
import { hearVoice, whoAre } from '../hearing/known-voices.ts';
import { readVoiceSamples } from '../hearing/voice-samples.ts';
import type { Voice } from '../hearing/voices.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import type { HeardMembers } from '../meetings/name-speakers.ts';
import { accounts, memberships } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import type { Who } from '../writing/hear-recording.ts';

/** Members who may speak in a meeting: its owner, whoever has recorded it, and those who were invited. */
function findMembers(store: Store, { $id, teamId, accountId, emails }: Meeting) {
  const recorders = store.find(feedingSources, { meetingId: $id }).map((source) => source.accountId);
  const members = store
    .find(memberships, { teamId })
    .flatMap((one) => store.get(accounts, one.accountId) ?? []);
  return members.filter(
    ({ $id: memberId, email = '' }) =>
      memberId === accountId || recorders.includes(memberId) || emails.includes(email),
  );
}

/** Names of the members whose voices are known from their samples, by the voices of the talk. */
export async function knowVoices(service: Service, meeting: Meeting, voices: Voice[]): Promise<HeardMembers> {
  const names = new Map<Who, string>();
  if (voices.length < 2) return { known: names, absent: [] };
  const known: { name: string; voice: Voice }[] = [];
  for (const { $id, name } of findMembers(service.store, meeting)) {
    try {
      const samples = await readVoiceSamples(service, $id);
      const voice = samples.length > 0 ? await hearVoice(samples) : undefined;
      if (voice && name) known.push({ name, voice });
    } catch (error) {
      // The transcript is as good without a name.
      console.warn(`The voice of member ${$id} can't be heard:`, error);
    }
  }
  const places = whoAre(
    voices,
    known.map(({ voice }) => voice),
  );
  for (const [index, who] of places.entries()) if (who !== undefined) names.set(who, known[index]!.name);
  return { known: names, absent: [] };
}
