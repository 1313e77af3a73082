import { globSync, readFileSync } from 'node:fs';
import { toUnnamed } from '../notes/measure-notes.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { readMarkedFile } from '../sorting/marked.ts';
import { readOtherTalks } from '../sorting/other-talks.ts';
import { RECRUITER, readValueTalks, speechOfTalk } from '../values/marked-talks.ts';
import { TALKS } from './inputs.ts';

// Reads the talks after which texts are approved from where the repository has them.

interface Heard {
  title: string;
  lines: { speaker: string; text: string; start?: number; end?: number }[];
  /** Members of the team. */
  team: string[];
  /** Notes that the talk's file names. */
  notes?: { name: string; prompt: string }[];
}

const folderOf = (name: string) => new URL(`../../${name}/`, import.meta.url);

const SAMPLES = ['phone-screen', 'intake-call', 'voicemail'].map((title): Heard => {
  const file = new URL(`${title}.json`, folderOf('recordings/sample-talks'));
  return { title, lines: JSON.parse(readFileSync(file, 'utf8')), team: ['Olivia Hart', 'Marcus Bell'] };
});

/** Talks as a machine hears them that tells nobody's voice. */
const UNNAMED = globSync('*.txt', { cwd: folderOf('writing/sorting/unseen') })
  .toSorted()
  .flatMap((name): Heard[] => {
    const file = new URL(name, folderOf('writing/sorting/unseen'));
    const titles = readFileSync(file, 'utf8').match(/(?<=^= ).+/gm) ?? [];
    return readMarkedFile(file).map((talk, place) => ({
      title: titles[place]!,
      lines: toUnnamed(talk).speechData,
      team: [],
      notes: talk.categories,
    }));
  });

const HEARD: Heard[] = [
  ...SAMPLES,
  ...UNNAMED,
  ...readOtherTalks(folderOf('writing/sorting/unseen-others')),
  ...readValueTalks(folderOf('writing/values/unseen')).map((talk) => ({
    title: talk.title,
    lines: speechOfTalk(talk, 'names'),
    team: [RECRUITER],
  })),
];

/** Who is linked with a talk in which nobody is named. */
const [HOST, LINKED] = ['Olivia Hart', 'Robin Gray'];

/** A meeting with these lines, which is at noon everywhere. */
export function toMeeting(
  lines: Heard['lines'],
  { kind, country, team }: Pick<(typeof TALKS)[number], 'kind' | 'country' | 'team'>,
): TeamTexts {
  const [hostName = HOST] = team ?? [];
  const guest = lines.find(({ speaker }) => speaker && !team?.includes(speaker))?.speaker ?? LINKED;
  const isContact = kind === 'client';
  return {
    speechData: lines.map((line, place) => ({ start: place * 9000, end: place * 9000 + 8000, ...line })),
    meetingNotes: [],
    teamNames: team?.length ? team : [hostName],
    hostName,
    startTime: '2026-03-05T12:00:00',
    contactName: isContact ? `${guest} (Halden Group)` : guest,
    contactType: isContact ? 'contact' : 'candidate',
    guestName: guest,
    countries: [country],
    isContact,
    isGuestAbsent: kind === 'reference',
  };
}

export const readTalks = () =>
  TALKS.map((talk) => {
    const heard = HEARD.find(({ title }) => title === talk.title);
    if (!heard) throw new Error(`There is no talk “${talk.title}”`);
    const meeting = toMeeting(heard.lines, { ...talk, team: talk.team ?? heard.team });
    return { ...talk, meeting, notes: heard.notes };
  });
