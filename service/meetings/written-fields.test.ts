/*
 * Checks the fields of one record when several meetings write to them and members and the tracking
 * system change them too. makeCandidate sets up the record, and its `hold` makes a meeting linked
 * to it, with functions that act as the meeting's page would. The first test takes random steps
 * and compares the record with a simple model after each; the others follow single cases by hand.
 * Throughout, what a meeting told has to leave the record with it and return with it.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { FieldOfRecord } from '../../src/fields/fields.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { recordValues } from '../integrations/record-fields.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeeting, meetingContents } from './meetings.ts';

const { store, ask, add } = serviceInMemory();
const { functions, fields, deleteMeeting, restoreMeeting } = endpoints.v1.teams.meetings;

/** Candidate of whom several meetings tell, with the calls by which these change. */
function makeCandidate(values = {}) {
  const owner = add('Contributor');
  const { teamId } = owner;
  const [tom, ada] = ['Tom Berg', 'Ada Byron'].map((name, index) => {
    const record = { teamId, number: `${index}`, system: 'bullhorn', type: 'candidate', name } as const;
    store.insert(trackingRecords, { ...record, emails: [], phoneNumbers: [] });
    return contactIdOf(record);
  }) as [string, string];
  // Only Tom starts with values; Ada has a record but no fields yet.
  const { $id: recordId } = store.insert(recordValues, { teamId, contactId: tom, values });
  const hold = (told: string) => {
    // Team and meeting, in the order in which the path functions take them.
    const ids = [
      teamId,
      makeMeeting(store, owner, { meeting: { status: 'completed', externalContactId: tom } }).$id,
    ] as const;
    const post = (path: string, body?: object) => ask(owner, 'POST', path, body);
    const read = async (): Promise<FieldOfRecord[]> =>
      (await ask(owner, 'GET', fields.getFieldSuggestions(...ids))).data;
    // `accept` and `type` read first and send the value they found as `basis`, next to the new
    // one.
    const save = (changed: FieldOfRecord[]) =>
      ask(owner, 'PUT', fields.updateMeetingFields(...ids), { fields: changed });
    const meeting = {
      /** Has the notes tell something else. */
      tell: (text: string) => {
        // Puts each line into a paragraph of its own: two lines give two paragraphs.
        const combinedNote = text.replace(/^.*$/gm, '<p>$&</p>');
        // Goes straight to the store, so the record isn't settled. It keeps the old text until
        // something is saved or settled.
        store.update(meetingContents, ids[1], { meetingNotes: [makeNote('Talk', { combinedNote })] });
      },
      // Fields without a suggestion are left out, so an empty object means that nothing is
      // proposed.
      proposed: async () =>
        Object.fromEntries(
          (await read()).flatMap(({ id, suggested }) => (suggested ? [[id, suggested]] : [])),
        ),
      /** Saves what the page proposes, as it comes. */
      accept: async () =>
        save(
          (await read()).flatMap(({ suggested, ...field }) =>
            suggested === undefined ? [] : [{ ...field, basis: field.value, value: suggested }],
          ),
        ),
      /** Types something else into a field on the meeting's page. */
      type: async (id: string, change: (value: string) => string) =>
        save(
          (await read()).flatMap((field) =>
            field.id === id
              ? [{ ...field, basis: field.value, value: change(String(field.value ?? '')) }]
              : [],
          ),
        ),
      setPrivate: (isPrivate: boolean) =>
        post(functions.privacySetupForMeetings(...ids), { private: isPrivate }),
      link: (contactId: string) => post(functions.linkContact(...ids), { contactId }),
      remove: () => ask(owner, 'DELETE', deleteMeeting(...ids)),
      restore: () => post(restoreMeeting(...ids)),
    };
    meeting.tell(told);
    return meeting;
  };
  return { tom, ada, hold, valuesNow: () => store.get(recordValues, recordId)!.values, recordId };
}

/**
 * The labels lead to the fields `comments` and `skills`; skills are separated by commas.
 */
const tells = (comments: string, skills: string) => `General Comments: ${comments}\nSkills: ${skills}`;

// Each number is the seed of another sequence of steps, and a failing one can be run again just as
// it was.
it.each(Array.from({ length: 10 }, (_, order) => order + 1))(
  'holds what counts, and nothing else, whatever happens to its meetings: order %i',
  async (order) => {
    const { tom, ada, hold, valuesNow, recordId } = makeCandidate({
      comments: 'Met in Boston',
      skills: ['accounting'],
    });
    // The model of what each meeting should add. The skills overlap on purpose: 'python' has to
    // stay when one of the first two meetings is taken out, as the other still tells it.
    const held = [
      { comments: ['Has a secret illness'], skills: ['sql', 'python'] },
      { comments: ['Plays chess'], skills: ['python'] },
      { comments: ['Lives in Austin'], skills: ['sql', 'spark'] },
    ].map(({ comments, skills }) => ({
      ...{ told: comments, skills, typed: [] as string[] },
      call: hold(tells(comments[0]!, skills.join(', '))),
      isElsewhere: false,
      bringBack: undefined as (() => Promise<unknown>) | undefined,
    }));
    type Held = (typeof held)[number];
    for (const { call } of held) await call.accept();
    // Lines that belong to the record itself and have to outlast whatever happens to the meetings.
    const inRecord = ['Met in Boston'];

    // Remembers how to undo the step. As long as `bringBack` is set, the meeting doesn't count.
    const takeOut = async (one: Held, out: Promise<unknown>, bringBack: () => Promise<unknown>) => {
      await out;
      one.bringBack = bringBack;
    };
    const steps: ((one: Held) => Promise<unknown>)[] = [
      (one) => takeOut(one, one.call.setPrivate(true), () => one.call.setPrivate(false)),
      (one) => takeOut(one, one.call.remove(), one.call.restore),
      (one) => {
        // Typed lines stay with a private or deleted meeting, but not with one that is linked to
        // somebody else, so the model has to tell these cases apart.
        one.isElsewhere = true;
        return takeOut(one, one.call.link(ada), () => one.call.link(tom));
      },
      // The notes are corrected, and what is proposed then is saved.
      (one) => {
        one.told = [`${one.told[0]} indeed`];
        // Switches between two sets, so that each correction both adds skills and takes some away.
        one.skills = one.skills.includes('java') ? ['sql'] : ['java', 'spark'];
        one.call.tell(tells(one.told[0]!, one.skills.join(', ')));
        return one.call.accept();
      },
      (one) => {
        // The number keeps a meeting's typed lines distinct, so a lost or doubled one shows.
        one.typed.push(`Typed ${one.typed.length} beside ${one.told[0]}`);
        return one.call.type('comments', (value) => `${value}\n${one.typed.at(-1)}`);
      },
      async () => {
        // Written to the values directly, as a change that no meeting knows of, and placed above
        // the other lines.
        inRecord.push(`Typed ${inRecord.length} in the tracking system`);
        const comments = `${inRecord.at(-1)}\n${valuesNow().comments}`;
        store.update(recordValues, recordId, { values: { ...valuesNow(), comments } });
      },
    ];
    // With order 1 the first draw is 48271, which leaves 1 when divided by three and picks the
    // second meeting. The next is 182605794, which leaves 0 when divided by six: that meeting
    // becomes private. The products stay far below the largest exact integer.
    let random = order;
    const pick = <One>(list: One[]): One => {
      random = (random * 48_271) % 2_147_483_647;
      return list[random % list.length]!;
    };
    for (let count = 0; count < 15; count++) {
      const one = pick(held);
      // A meeting that is out can only come back. The other steps are thus taken by meetings that
      // count.
      if (one.bringBack) {
        await one.bringBack();
        Object.assign(one, { bringBack: undefined, isElsewhere: false });
      } else await pick(steps)(one);
      const counting = held.filter(({ bringBack }) => !bringBack);
      const typed = held.filter(({ isElsewhere }) => !isElsewhere).flatMap((each) => each.typed);
      const { comments, skills } = valuesNow();
      // Sorted on both sides, as the order of lines isn't the point here. Missing, left over or
      // doubled lines still fail.
      expect(String(comments).split('\n').toSorted()).toEqual(
        [...inRecord, ...typed, ...counting.flatMap(({ told }) => told)].toSorted(),
      );
      // A skill told by two meetings is expected once.
      expect((skills as string[]).toSorted()).toEqual(
        [...new Set(['accounting', ...counting.flatMap((each) => each.skills)])].toSorted(),
      );
    }
  },
);

it('proposes what a meeting tells now instead of what it told before, beside what others tell', async () => {
  const { hold, valuesNow } = makeCandidate({ comments: 'Call her after two' });
  const [first, second] = [hold('General Comments: Lives in Austin'), hold('General Comments: Plays chess')];
  await first.accept();
  await second.accept();
  first.tell('General Comments: Lives in Boston');
  // The first meeting's old line goes and its new one is added at the end; the line from the
  // second stays.
  const corrected = 'Call her after two\nPlays chess\nLives in Boston';
  expect(await first.proposed()).toEqual({ comments: corrected });
  await first.accept();
  expect(await first.proposed()).toEqual({});
  // A line with what the record holds stands for it, as long as the meeting counts.
  second.tell('General Comments: Call her after two, plays golf');
  // The new line contains 'Call her after two', so it takes the place of that line and of 'Plays
  // chess'.
  expect(await second.proposed()).toEqual({ comments: 'Lives in Boston\nCall her after two, plays golf' });
  await second.accept();
  await second.setPrivate(true);
  // With the second meeting out of the count, the record's own line is back in its first wording.
  expect(valuesNow()).toEqual({ comments: 'Call her after two\nLives in Boston' });
});

// Each case has what the record holds at first, what a member makes of it, and what is left once
// the meeting is private. In the second, the member removed 'Lives in Austin', so it doesn't
// return, and null remains. In the third, 'Plays chess badly' passes for what the meeting told and
// goes with it.
it.each([
  ['Plays chess and golf', 'Plays chess and golf\nHas a dog', 'Plays chess and golf\nHas a dog'],
  ['Lives in Austin', 'Plays chess', null],
  ['Lives in Austin', 'Lives in Austin\nPlays chess badly', 'Lives in Austin'],
])(
  'keeps what members typed or took out beside what a meeting told, and not how they worded that: %j, then %j',
  async (comments, typed, left) => {
    const { hold, valuesNow } = makeCandidate({ comments });
    const meeting = hold('General Comments: Plays chess');
    // Replaces the whole value, without accepting the proposal first.
    await meeting.type('comments', () => typed);
    await meeting.setPrivate(true);
    expect(valuesNow()).toEqual({ comments: left });
    await meeting.setPrivate(false);
    // The member's wording returns, not the one from the meeting's notes.
    expect(valuesNow()).toEqual({ comments: typed });
  },
);
