/*
 * Checks which values fillPersonFields takes from a meeting into its person's fields, with a
 * language model, without one, and as meetings are hidden, deleted and restored. Each test makes a
 * team member, saves the team's fields, makes a person and then holds meetings whose notes tell
 * something. Results are read through withHeardValues or the service's own endpoint, since heard
 * values are kept apart from entered ones and joined only on reading. The first test sets a model
 * in the shared settings and the second takes it away again, so their order matters.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { makeNote } from '../../tests/make-note.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { saveFields } from '../people/person-fields.ts';
import { changePerson, enterValues, makePerson, persons, withHeardValues } from '../people/persons.ts';
import { SUGGESTED_FIELDS } from '../people/suggested-fields.ts';
import { fillPersonFields } from './fill-person-fields.ts';

const { service, store, ask, add } = serviceInMemory();

it('keeps what a meeting tells of its one person, but nothing in place of what a member has entered', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  // A locked field is never asked for, whereas a hidden one is still filled: years-of-experience
  // is missing from the result below, and current-employer is there.
  const flags = { 'years-of-experience': { lock: true }, 'current-employer': { hidden: true } };
  const fields = SUGGESTED_FIELDS.map((field) => ({ ...field, ...flags[field.key as keyof typeof flags] }));
  saveFields(store, teamId, fields);
  const typed = `With Halden, wants ninety thousand euros. Would move for it, from 1 February. Speaks German, and knows SQL.
    Call +49 30 901820 after six.`;
  const shown = (value: unknown, words: string | null) => ({ words_that_show_it: words, value });
  // Answers of the model, each with the words meant to prove it. Some must fail: English isn't in
  // its quote, "a while" is not kept as a notice period, and a resume is a file, which isn't asked
  // for. The quote "would move for it" differs from the note in its capital only, and still
  // counts.
  const said = {
    'current-employer': shown('Halden', 'With Halden'),
    'expected-salary': shown({ amount: 90_000, currency: 'EUR' }, 'wants ninety thousand euros'),
    'years-of-experience': shown(7, 'With Halden'),
    'willing-to-relocate': shown(true, 'would move for it'),
    'available-from': shown('2027-02-01', 'from 1 February'),
    'notice-period': shown('a while', 'from 1 February'),
    languages: shown(['German', 'English'], 'Speaks German'),
    skills: shown('Python SQL', 'knows SQL'),
    'private-number': shown('+4930901820', 'Call +49 30 901820'),
    resume: shown('resume.pdf', 'With Halden'),
    // Nobody looks at these, which the meeting doesn't tell.
    'assistant-number': shown('+16175550100', 'Call +49 30 901820'),
    'work-permit': shown('Citizen', 'I was born here'),
    'desired-position': shown('car', 'a'),
  };
  // Typed with both parameters so that the material, the second one, can be read from the recorded
  // calls.
  const write = vi.fn((_task: string, _material: string) => JSON.stringify(said));
  const models = await startModels({ hear: () => undefined, write });
  Object.assign(service.settings, models.settings);
  // Skills are entered from the start, so the model's "Python SQL" must not replace Excel.
  const person = makePerson(store, teamId, { values: { skills: '["Excel"]' } });
  // Makes a new meeting at each call, so what is heard later is added under another meeting's id
  // instead of replacing the earlier values.
  const hold = (...personIds: string[]) =>
    fillPersonFields(
      service,
      makeMeeting(store, anna, {
        meeting: { personIds },
        contents: { meetingNotes: [makeNote('Talk', { combinedNote: `<p>${typed}</p>` })] },
      }),
    );
  // Reads the person afresh, as the stored record changes between the checks.
  const values = () => withHeardValues(store, store.get(persons, person.$id)!).values;

  // With two persons the function returns before it reads any text, so the model isn't asked.
  await hold(person.$id, 'somebody-else');
  // Nobody knows whether the person spoke.
  const speechData = [{ speaker: 'Speaker 2', text: 'I earn ninety thousand.', start: 0, end: 5000 }];
  const meeting = makeMeeting(store, anna, {
    meeting: { personIds: [person.$id] },
    contents: { speechData },
  });
  await fillPersonFields(service, meeting);
  expect(write).not.toHaveBeenCalled();
  await hold(person.$id);
  // Values in their stored form: 90,000 with EUR becomes "EUR 90000", and the day 2027-02-01
  // becomes noon in UTC.
  const told = {
    'current-employer': 'Halden',
    'expected-salary': 'EUR 90000',
    'willing-to-relocate': 'true',
    'available-from': '2027-02-01T12:00:00.000Z',
    languages: '["German"]',
    'private-number': '+4930901820',
    skills: '["Excel"]',
  };
  expect(values()).toEqual(told);
  expect(write.mock.calls[0]?.[1]).not.toContain('years-of-experience');

  // Entered by a member, so the next meeting's Halden is filtered out, although an earlier meeting
  // had told it.
  changePerson(store, person.$id, (now) => enterValues(now, { 'current-employer': 'Meridian' }));
  write.mockReturnValue(JSON.stringify(said));
  await hold(person.$id);
  const salary = { key: 'expected-salary', value: 'EUR 95000' };
  // The same rule through the endpoint: 95000 was entered by hand, so the third meeting's 90000
  // doesn't come back.
  await ask(anna, 'PATCH', endpoints.v1.teams.updatePersonField(teamId, person.$id), { fields: [salary] });
  await hold(person.$id);
  models.stop();
  expect(values()).toEqual({ ...told, 'current-employer': 'Meridian', 'expected-salary': 'EUR 95000' });
});

it('keeps without a model what notes name beyond doubt, and nothing else', async () => {
  service.settings.languageModel = undefined;
  const anna = add('Contributor');
  const { teamId } = anna;
  saveFields(store, teamId, SUGGESTED_FIELDS);
  const person = makePerson(store, teamId, {});
  // Lines of a label and a value, as plain rules can read them. "€90k" gives EUR 90000, and "1
  // March 2027" gives 2027-03-01. The range "7 to 8", the quoted notice period and the two work
  // permits that contradict each other give nothing.
  const typed = [
    'Desired position: Staff Backend Engineer.',
    'Expected salary: €90k',
    'Years of experience: 7 to 8',
    'Willing to relocate: yes, with her family',
    'Available from: 1 March 2027',
    'Notice period: “A month.”',
    'Languages: English and German',
    'Skills: Python, SQL',
    'Private number: +49 30 901820',
    'Work permit: citizen',
    'Work permit: visa holder',
  ];
  // The second note carries its label in the title, and its whole text is the value.
  const notes = [
    makeNote('Talk', { combinedNote: typed.map((line) => `<p>${line}</p>`).join('') }),
    makeNote('Current Employer', { combinedNote: '<p>Halden</p>' }),
  ];
  const meeting = { personIds: [person.$id] };
  await fillPersonFields(service, makeMeeting(store, anna, { meeting, contents: { meetingNotes: notes } }));
  expect(withHeardValues(store, store.get(persons, person.$id)!).values).toEqual({
    'desired-position': 'Staff Backend Engineer',
    'expected-salary': 'EUR 90000',
    'willing-to-relocate': 'true',
    'available-from': '2027-03-01T12:00:00.000Z',
    languages: '["English","German"]',
    skills: '["Python","SQL"]',
    'private-number': '+4930901820',
    'current-employer': 'Halden',
  });
});

it('shows what a meeting told of a person while the team may see the meeting', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  saveFields(store, teamId, SUGGESTED_FIELDS);
  const emails = [{ value: 'ada@example.com', type: 'work' }];
  const person = makePerson(store, teamId, { emails });
  // Gives the ids in the order the endpoints take them, so that they can be spread into the calls
  // below.
  const hold = async (employer: string, position: string, language: string) => {
    const typed = `<p>Current employer: ${employer}</p><p>Desired position: ${position}</p><p>Languages: ${language}</p>`;
    const meeting = makeMeeting(store, anna, {
      meeting: { status: 'completed', personIds: [person.$id], emails: ['ada@example.com'] },
      contents: { meetingNotes: [makeNote('Talk', { combinedNote: typed })] },
    });
    await fillPersonFields(service, meeting);
    return [teamId, meeting.$id] as const;
  };
  const { meetings: calls, getPersonById, updatePersonField } = endpoints.v1.teams;
  const shown = async () => {
    const { data } = await ask(anna, 'GET', getPersonById(teamId, person.$id));
    const read = (key: string) => data.fields.find((field: { key: string }) => field.key === key).value;
    return [read('current-employer'), read('desired-position')];
  };
  const first = await hold('Halden', 'Trainer', 'German');
  const second = await hold('Nimbus', 'Team lead', 'English');
  // Both meetings told a value, and that of the later one is shown.
  expect(await shown()).toEqual(['Nimbus', 'Team lead']);
  // Lists grow.
  expect(withHeardValues(store, store.get(persons, person.$id)!).values.languages).toBe(
    '["German","English"]',
  );

  // Hiding the second meeting brings the first one's values back, since each heard value keeps its
  // meeting's id and the older ones were not overwritten.
  const setPrivate = (isPrivate: boolean) =>
    ask(anna, 'POST', calls.functions.privacySetupForMeetings(...second), { private: isPrivate });
  await setPrivate(true);
  expect(await shown()).toEqual(['Halden', 'Trainer']);
  await setPrivate(false);
  expect(await shown()).toEqual(['Nimbus', 'Team lead']);

  // Somebody confirms one of them.
  const fields = [{ key: 'desired-position', value: 'Team lead' }];
  // Entering the value that was only heard makes it the person's own, so it outlasts both
  // meetings. The employer, never confirmed, turns empty once they are deleted.
  await ask(anna, 'PATCH', updatePersonField(teamId, person.$id), { fields });
  for (const ids of [first, second]) await ask(anna, 'DELETE', calls.deleteMeeting(...ids));
  expect(await shown()).toEqual(['', 'Team lead']);
  // Restoring the first meeting brings back Halden, but its Trainer stays behind the confirmed
  // Team lead.
  await ask(anna, 'POST', calls.restoreMeeting(...first));
  expect(await shown()).toEqual(['Halden', 'Team lead']);
});
