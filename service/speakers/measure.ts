import { readFileSync } from 'node:fs';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { nameVoices } from './name-voices.ts';

// Shows who is named in written talks of which is known who speaks, wrong names first:
// `npx node service/speakers/measure.ts FILE`. `../hearing/measure-speakers.ts` does the same for recordings.
//
//     = talk with the candidate Amara Osei, the colleague Tom Reed
//     R: Hi Tom, your microphone's off, isn't it?
//     G: Hello, thanks for inviting me.
//
// `=` begins a talk, a call, or a message on the voicemail, with the people of whom is known that they may be there. Each line
// is said by the recruiter (`R`), the linked person (`G`), a colleague (`C`), or somebody else (`X`).

const RECRUITER = 'Olivia Hart';
const COLLEAGUES = ['Tom Reed', 'Priya Shah', 'Marcus Bell', 'Jenny Cole'];

interface NamedTalk {
  title: string;
  /** Name that each voice was given, if any. */
  names: [by: string, name?: string][];
  /** Names that stand at words of other people. */
  wrong: string[];
  /** Whether everybody has a name. */
  isKnown: boolean;
}

function measure(talk: string): NamedTalk {
  const [title = '', ...rows] = talk.trim().split('\n');
  const named = (who: string): string[] => title.match(new RegExp(`(?<=the (?:${who}) )[^,]+`, 'g')) ?? [];
  const said = rows.map((row) => ({ by: row[0]!, text: row.slice(3) }));
  const voices = [...new Set(said.map(({ by }) => by))];
  const isCall = !title.startsWith('talk');
  const sideOf = (by: string) => (by === 'R' ? ('member' as const) : ('guest' as const));
  const whoOf = (by: string): Who => (isCall ? sideOf(by) : voices.indexOf(by) + 1);
  const lines = said.map(
    ({ by, text }, place): HeardLine => ({ who: whoOf(by), text, speaker: '', start: place, end: place }),
  );
  const [guest = '', invited] = [named('candidate|contact').at(0), named('colleague')];
  const { names } = nameVoices(lines, {
    member: RECRUITER,
    guest: { name: guest, isCandidate: title.includes('candidate') },
    invited,
    otherGuests: named('guest'),
    colleagues: COLLEAGUES.filter((name) => !invited.includes(name)),
  });
  const people: Record<string, string | undefined> = { R: RECRUITER, G: guest, C: invited[0] };
  const given = voices.flatMap((by) => names.get(whoOf(by)) ?? []);
  return {
    title: `${title}: ${rows[0]}`,
    names: voices.map((by) => [by, names.get(whoOf(by))]),
    wrong: voices.flatMap((by) => {
      const name = names.get(whoOf(by));
      return name && name !== people[by] ? [name] : [];
    }),
    isKnown: given.length === voices.length,
  };
}

export const measureTalks = (file: URL | string): NamedTalk[] =>
  readFileSync(file, 'utf8').split(/^= /m).slice(1).map(measure);

if (import.meta.main) {
  const talks = measureTalks(process.argv[2] ?? '');
  const wrong = talks.filter((talk) => talk.wrong.length > 0);
  for (const { title, wrong: names } of wrong) console.log(`Wrongly ${names.join(' and ')} in ${title}`);
  const open = talks.filter((talk) => !talk.isKnown);
  for (const { title } of open) console.log(`Not everybody is known in ${title}`);
  console.log(
    `${talks.length} talks, ${wrong.length} with a wrong name, ${open.length} with somebody unknown`,
  );
}
