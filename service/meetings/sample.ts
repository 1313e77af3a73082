/*
 * Fills a store with invented meetings whose times depend on the moment it runs, so that the same
 * tables give past, present and coming ones. makeSampleMeetings turns the tables into plans for
 * the owner and the colleagues, and SampleMeetings.add makes a stored meeting of each plan, with
 * title, people, notes and links, and settles its records last. One SampleMeetings serves the
 * whole run, because it counts the guests across meetings. Index arithmetic picks kinds, hours and
 * people, so nothing is left to chance.
 */
import { addBusinessDays } from 'date-fns/addBusinessDays';
import { addMinutes } from 'date-fns/addMinutes';
import { format } from 'date-fns/format';
import { startOfDay } from 'date-fns/startOfDay';
import { subBusinessDays } from 'date-fns/subBusinessDays';
import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import type { NewRecords } from '../integrations/fill-tracking-system.ts';
import { contactIdOf } from '../integrations/tracking-system.ts';
import { contentsOfType } from '../meeting-types/contents-of-type.ts';
import { SAMPLE_GUESTS } from '../people/sample.ts';
import { savePreferences } from '../preferences/preferences.ts';
import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { makeMeeting } from './meetings.ts';
import { noteLinksOf } from './note-links.ts';
import { settleRecords } from './settle-records.ts';

/**
 * A 'general' meeting has no meeting type, which is why Surroundings leaves it out of `types`.
 */
type Kind = 'interview' | 'intake' | 'reference' | 'general';

interface Plan {
  kind: Kind;
  /** Local time of day. */
  at: string;
  /**
   * Gives the end time, which in turn decides whether the meeting is over.
   */
  minutes: number;
  /** Index among the tracking system's people; -1 for nobody. */
  person: number;
  /**
   * Laid over the fields that `add` works out, so these win. `add` also reads the tags and the
   * meeting URL from here.
   */
  more?: Partial<Meeting>;
}

/** Video meeting that a bot can join. */
export const VIDEO = { meetingUrl: 'https://meet.google.com/abc-defg-hij' };
/**
 * With this tag, a completed meeting that has a type is shown as one whose type was predicted.
 */
const CALENDAR = { ...VIDEO, tags: ['google_calendar'] };
const BOT = { ...VIDEO, tags: ['google_calendar', 'autoJoin'] };

/** Meetings of today. Those that are over when the sample is made are completed. */
const TODAY: Plan[] = [
  { kind: 'general', at: '09:00', minutes: 15, person: -1, more: CALENDAR },
  { kind: 'interview', at: '09:30', minutes: 45, person: 1, more: BOT },
  { kind: 'intake', at: '11:00', minutes: 30, person: 2, more: BOT },
  { kind: 'interview', at: '13:00', minutes: 45, person: 4, more: CALENDAR },
  { kind: 'reference', at: '14:15', minutes: 20, person: 3, more: { tags: ['outbound_phone', 'phone'] } },
  { kind: 'interview', at: '15:00', minutes: 45, person: 7, more: BOT },
  { kind: 'intake', at: '16:30', minutes: 30, person: 4, more: { ...VIDEO, tags: ['microsoft_outlook'] } },
];

/**
 * Seven sources against six kinds: as these numbers share no divisor, a pair of kind and source
 * comes back only after 42 indexes.
 */
const SOURCES: Partial<Meeting>[] = [
  { tags: ['local', 'audio'] },
  BOT,
  { tags: ['outbound_phone', 'phone'] },
  { ...VIDEO, tags: ['microsoft_outlook'] },
  { tags: ['inbound_phone', 'phone'] },
  { ...VIDEO, tags: ['autoJoinManuallySet'] },
  { tags: ['upload', 'audio'] },
];
/**
 * Interviews stand here three times, so half of the planned meetings are interviews.
 */
const KINDS: Kind[] = ['interview', 'interview', 'intake', 'interview', 'reference', 'general'];
/**
 * planOf goes through these in steps of three: indexes 0, 1, 2 and 3 give 09:30, 13:30, 16:30 and
 * 11:45. Seven isn't divisible by three, so each hour gets its turn.
 */
const HOURS = ['09:30', '10:30', '11:45', '13:30', '14:30', '15:45', '16:30'];

/** Plan for a meeting on another day. The index spreads them evenly over times, kinds and sources. */
const planOf = (index: number): Plan => ({
  kind: KINDS[index % KINDS.length]!,
  at: HOURS[(index * 3) % HOURS.length]!,
  minutes: [30, 45, 20, 60, 25][index % 5]!,
  person: index,
  more: SOURCES[index % SOURCES.length],
});

/** States other than "completed" for some of the past meetings, by index. */
const ODD_STATES = new Map<number, Partial<Meeting>>([
  [0, { status: 'pending' }],
  [3, { status: 'failed', duration: 0 }],
  [9, { status: 'failed', duration: 0 }],
  [14, { private: true }],
  [17, { status: 'cancelled', duration: 0 }],
]);

/** Colleagues' meetings that are under way when the sample is made. */
const RUNNING: Partial<Meeting>[] = [
  { activeSource: { sourceId: 's1', type: 'bot', options: { status: 'recording' } } },
  { activeSource: { sourceId: 's2', type: 'bot', options: { status: 'waitingRoom' } } },
  { activeSource: { sourceId: 's3', type: 'phone' } },
];

/**
 * Keyed by the name of a note. `written` falls back to a general sentence for names that are not
 * here.
 */
const NOTES: Record<string, string> = {
  Experience:
    '<ul><li><p>Nine years in the field, the last four leading a team of five</p></li><li><p>Built the current setup from scratch and trained the people who run it</p></li></ul>',
  Motivation:
    '<ul><li><p>Wants more say in what is built next</p></li><li><p>Two days a week from home are a must</p></li></ul>',
  'Salary and Notice':
    '<ul><li><p>Expects 150,000 to 165,000</p></li><li><p>Could start in eight weeks</p></li></ul>',
  Requirements:
    '<ul><li><p>Has led a team before</p></li><li><p>Speaks with clients without a script</p></li></ul>',
  Process:
    '<ul><li><p>Two interviews, then a day on site</p></li><li><p>Three profiles by Friday</p></li></ul>',
  Strengths: '<ul><li><p>Calm under pressure</p></li><li><p>Says early when a date is at risk</p></li></ul>',
};

/** Records of the sample team that its meetings refer to. */
interface Surroundings {
  /**
   * Taken by position: makeSampleMeetings uses the first three as owners of meetings.
   */
  colleagues: Member[];
  types: Record<Exclude<Kind, 'general'>, MeetingType>;
  /**
   * Intakes draw their person from the contacts, the other kinds from the candidates.
   */
  records: NewRecords;
}

class SampleMeetings {
  #store: Store;
  #surroundings: Surroundings;
  /**
   * Counts the guests given out so far. It goes up just for planned video meetings with a person,
   * so the guests take turns there.
   */
  #guests = 0;

  constructor(store: Store, surroundings: Surroundings) {
    this.#store = store;
    this.#surroundings = surroundings;
  }

  /**
   * Works out everything from the plan and stores it. `more` is for what differs from a usual
   * meeting of that plan, such as a failure, and has the last word.
   */
  add(owner: Member, day: Date, plan: Plan, more: Partial<Meeting> = {}): void {
    // '09:30' becomes 9 and 30, that is 570 minutes after the start of the day.
    const [hours = 0, minutes = 0] = plan.at.split(':').map(Number);
    const start = addMinutes(startOfDay(day), hours * 60 + minutes);
    const end = addMinutes(start, plan.minutes);
    // Goes by the end, so a meeting that has begun but not ended isn't over yet.
    const isOver = end.getTime() < Date.now();
    const { colleagues, types, records } = this.#surroundings;
    const people = plan.kind === 'intake' ? records.contact : records.candidate;
    // The index wraps around: person 7 among five people is the one at index 2. Where the list is
    // empty the remainder is NaN, which finds nobody, and the meeting goes on without a person.
    const person = plan.person < 0 ? undefined : people[plan.person % people.length];
    // Drops an addition in brackets, so 'Ann Lee (Sales)' would become 'Ann Lee'.
    const name = person?.name.replace(/ \(.*/, '');
    // Guest from the client, in planned video meetings.
    const guest = person && plan.more?.meetingUrl && SAMPLE_GUESTS[this.#guests++ % SAMPLE_GUESTS.length];
    const type = plan.kind === 'general' ? undefined : types[plan.kind];
    // A given status wins over the clock. The private one in ODD_STATES gives none, so it is
    // completed like its neighbours.
    const status = more.status ?? (isOver ? 'completed' : 'created');
    // Nobody chose a type for meetings from a calendar. It is found once something was said.
    const isPredicted = type && status === 'completed' && plan.more?.tags?.includes('google_calendar');
    const contents = contentsOfType(this.#store, type?.$id ?? null);
    // The order of the spreads matters: computed values, then the plan's, then those of a
    // predicted type, then `more`. A past meeting of 45 minutes gets a duration of 45 * 60 - 47 =
    // 2653, but a failed one ends up with the 0 from ODD_STATES. The tags of a prediction have to
    // follow the plan's, or these would replace them.
    const { $id } = makeMeeting(this.#store, owner, {
      meeting: {
        description: name ? `${type?.name ?? 'Call'}: ${name}` : 'Morning Stand-up',
        isDescriptionGenerated: plan.more?.tags?.includes('local') ?? false,
        meetingTypeId: type?.$id ?? null,
        externalContactId: person && plan.kind !== 'general' ? contactIdOf(person) : null,
        participants: [
          owner.name,
          ...(name ? [name] : colleagues.slice(0, 3).map((colleague) => colleague.name)),
          ...(guest ? [guest.name] : []),
        ],
        emails: guest ? [guest.email] : [],
        startTime: start.toISOString(),
        ...(isOver && { $createdAt: start.toISOString() }),
        endTime: end.toISOString(),
        duration: isOver ? plan.minutes * 60 - 47 : 0,
        status,
        ...plan.more,
        ...(isPredicted && {
          tags: [...(plan.more?.tags ?? []), 'meeting_type_auto'],
          embeddingPredictedMeetingTypeId: type.$id,
          embeddingPredictedConfidence: 87.5,
        }),
        ...more,
      },
      contents: {
        ...contents,
        meetingNotes: status === 'completed' ? written(contents.meetingNotes, name) : contents.meetingNotes,
        noteLinks:
          person && type ? noteLinksOf(this.#store, { teamId: owner.teamId, meetingTypeId: type.$id }) : [],
      },
    });
    // Looks the meeting up by its id, so it has to be stored by now.
    settleRecords(this.#store, $id);
  }
}

/**
 * Returns copies with a text for each note, or an empty one where only people write the note. The
 * default name serves meetings without a person.
 */
function written(notes: MeetingNote[], name = 'the team'): MeetingNote[] {
  return notes.map((note) => ({
    ...note,
    combinedNote: note.manualOnly
      ? ''
      : (NOTES[note.name] ??
        `<p>A good conversation with ${name}. Both sides want to go on; next steps are agreed.</p>`),
  }));
}

/** Makes some sixty meetings around today, most of them the owner's own. */
export function makeSampleMeetings(store: Store, owner: Member, surroundings: Surroundings): void {
  // Needs at least three colleagues; the cast only satisfies the compiler.
  const [marcus, priya, tom] = surroundings.colleagues as [Member, Member, Member];
  const now = new Date();
  // Goes with the predicted types that `add` gives to completed meetings from the Google calendar.
  savePreferences(store, owner.teamId, { isMeetingTypeAutoAssignPredictionEnabled: 'true' });
  const sample = new SampleMeetings(store, surroundings);
  for (const plan of TODAY) sample.add(owner, now, plan);
  // The shift gives 0, 0 and 1: two meetings on the next business day and one on the day after.
  for (let index = 0; index < 3; index++) {
    sample.add(owner, addBusinessDays(now, 1 + (index >> 1)), planOf(index + 5));
  }
  // One meeting per business day, going back from the last one before today. Index 3 is thus four
  // business days ago, and failed. Index 1 is the meeting that two colleagues get once more below.
  for (let index = 0; index < 27; index++) {
    sample.add(owner, subBusinessDays(now, 1 + index), planOf(index), ODD_STATES.get(index));
  }
  // Two meetings per business day, over eleven days, with the three colleagues taking turns. The
  // plans are shifted by two, so that none equals the owner's of the same day; the odd states go
  // by the unshifted index.
  for (let index = 0; index < 22; index++) {
    const colleague = [marcus, priya, tom][index % 3]!;
    sample.add(colleague, subBusinessDays(now, 1 + (index >> 1)), planOf(index + 2), ODD_STATES.get(index));
  }
  // Two colleagues had a note-taker in the owner's meeting too.
  for (const colleague of [marcus, priya]) sample.add(colleague, subBusinessDays(now, 2), planOf(1));
  // They began 5, 10 and 15 minutes ago and are planned for 30, 45 and 20 minutes, so all three
  // are still going on.
  RUNNING.forEach((running, index) => {
    const start = addMinutes(now, -5 * (index + 1));
    const plan = { ...planOf(index), at: format(start, 'HH:mm') };
    // The day is taken from `start` and not from `now`: shortly after midnight, a running meeting
    // began the day before.
    sample.add([priya, tom, marcus][index]!, start, plan, { ...running, status: 'created' });
  });
}
