/*
 * Checks findAnswer by its Markdown alone: what it quotes, denies, sums up or refuses. Most tests
 * ask about one small invented meeting, and those that need another talk, documents or a single
 * note spread it and replace that part. Many compare the answers to two wordings, so that neither
 * may add anything of its own. The test by subjects runs on the talks of readUnseen instead and
 * measures in how many of them the answer is found.
 */
import { expect, test } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { notice, STILL_LISTENING } from '../../transcripts/notices.ts';
import { readUnseen, toUnnamed } from '../notes/measure-notes.ts';
import { UNSORTED } from '../reading/empty-notes.ts';
import { type Label, subjectAt } from '../sorting/subjects.ts';
import { findAnswer } from './find-answer.ts';

/**
 * Lines start 65 seconds apart, so the third stands at 130 seconds, shown as 02:10, and the fourth
 * at 03:15. The stars, the bar and the "<" are there to be escaped. Dan's quoted sentence in the
 * second note is left out of the answers as long as there is speech.
 */
const MEETING = {
  meetingNotes: [
    makeNote('Salary *and* Notice', { combinedNote: '<ul><li><p>Four weeks</p></li></ul>' }),
    makeNote('Team', { combinedNote: '<p>Leads <b>a | b</b></p><p>Dan: “I lead nine people.”</p>' }),
  ],
  teamNames: ['Eva Winter'],
  speechData: [
    ['Eva Winter', 'Hi Dan, what do you do today?'],
    ['Dan', 'I run a bakery. I lead nine people.'],
    ['Eva Winter', 'When could you start?'],
    ['Dan', 'In May <3'],
    ['Eva Winter', 'Does the commute bother you?'],
    ['Dan', 'I have a car, so no.'],
  ].map(([speaker = '', text = ''], index) => ({ speaker, text, start: index * 65_000, end: 0 })),
};
/**
 * Earlier texts are given as the user's, since findAnswer takes no other role from the history.
 */
const ask = (question: string, ...before: string[]) =>
  findAnswer(MEETING, { question, history: before.map((text) => ({ role: 'user', text })) });

test('quotes what comes nearest to a question, notes first, and says where it stands', () => {
  expect(ask('Did he say when he can start?')).toBe(
    [
      'What comes nearest to your question:',
      '**Salary \\*and\\* Notice**\n\n- Four weeks',
      '| Time | Speaker | Said |\n| --- | --- | --- |\n| 02:10 | Eva Winter | When could you start? |\n| 03:15 | Dan | In May \\<3 |',
    ].join('\n\n'),
  );
  // Names say little, unless they are all that is asked for.
  expect(ask('What about Dan?')).toContain('Hi Dan');
  // What a note quotes stands in the transcript, with its time.
  expect(ask('How many people does he lead?')).toMatch(
    /Leads a \\\| b\n\n\| Time.+\| 01:05 \| Dan \|.+nine/s,
  );
});

test('goes on with the question before, and names what nobody has mentioned', () => {
  expect(ask('And?', 'Does he have a car?')).toBe(ask('Does he have a car?'));
  expect(ask('Bananas?')).toMatch(/^Noterra found nothing on “Bananas” in .+ By itself/);
  // "June" is a capitalised word that nobody used, but the question also asks about starting, so
  // the denial comes first and the nearest lines still follow.
  expect(ask('Could he start in June?')).toMatch(/^Noterra found nothing on “June”.+In May/s);
  // Words of those who ask are nothing that anybody could have mentioned.
  for (const asks of ['Remind me', 'Describe', 'Recap', 'Quote', 'Help me understand'])
    expect(ask(`${asks} the commute`)).toBe(ask('commute?'));
  // What was said of his work is no answer.
  expect(ask('Does he speak German?')).toMatch(/^Noterra found nothing on “German”(?!.*bakery)/s);
  // A lower-case word isn't taken for a name, so other passages may still be quoted, and only the
  // opening is checked.
  expect(ask('What did he say about references?')).toMatch(/^Noterra found nothing on “references”/);
  // The notice has to be the last line, as findAnswer looks only there to tell whether the
  // recording is still being heard.
  const speechData = [...MEETING.speechData, notice(STILL_LISTENING, 9, 99)];
  const hearing = { ...MEETING, speechData };
  expect(findAnswer(hearing, { question: 'Bananas?', history: [] })).toMatch(/still listening.+more\.$/);
});

test('each thing that is asked for has its own lines', () => {
  const speechData = [
    { speaker: 'Eva Winter', text: 'I’ll send you three CVs by Wednesday.', start: 0, end: 9 },
  ];
  const aboutDocuments = { question: 'How many CVs does he expect?', history: [] };
  expect(findAnswer({ ...MEETING, speechData }, aboutDocuments)).toContain('three CVs');
  // Split at commas, "and" and "or", this gives four parts, each looked up alone. The denial for
  // "bananas" leads, and the lines found for the others share one table in the order of the talk,
  // not of the question.
  expect(ask('How big is his team, when can he start, and does he have a car or bananas?')).toMatch(
    /^Noterra found nothing on “bananas” .+nine people.+In May.+I have a car/s,
  );
  for (const subject of ['start date', 'commute'])
    expect(ask(`Did we talk about the ${subject}?`)).toBe(ask(`${subject}?`));
  expect(ask('How long is the commute?')).toBe(ask('commute?'));
});

test('finds an answer in lines that have only some of a question’s words, or none', () => {
  const speechData = [
    ['Eva Winter', 'Who works with you on a Saturday?'],
    ['Dan', 'Ilse and Tom.'],
    ['Eva Winter', 'And what do they pay you?'],
    ['Dan', 'A hundred and twenty pounds a day.'],
    ['Eva Winter', 'Is it a big place?'],
    ['Dan', 'Nine people come to me.'],
  ].map(([speaker = '', text = ''], index) => ({ speaker, text, start: index * 9000, end: 0 }));
  const answer = (question: string) =>
    findAnswer({ ...MEETING, meetingNotes: [], speechData }, { question, history: [] });
  expect(answer('How much does he get for a Saturday?')).toContain('hundred and twenty');
  expect(answer('How many people report to him?')).toContain('Nine people');
});

test('shows of somebody’s skills only the one that a question names, once anybody has mentioned it', () => {
  const speechData = [
    ['Eva Winter', 'Which tools do you use?'],
    ['Dan', 'Excel and SAP, for three banks.'],
    ['Eva Winter', 'Any languages besides English?'],
    ['Dan', 'French, I lived in Lyon for two years.'],
    ['Eva Winter', 'And do you code?'],
    ['Dan', 'Python, I built a model for the banks.'],
  ].map(([speaker = '', text = ''], index) => ({ speaker, text, start: index * 9000, end: 0 }));
  const answer = (question: string) =>
    findAnswer({ ...MEETING, meetingNotes: [], speechData }, { question, history: [] });
  // "French" narrows the passages to those that have the word, so the exchanges on Excel and
  // Python drop out though they are about skills, too.
  expect(answer('Does he speak French?')).toMatch(/languages.+Lyon/s);
  expect(answer('Does he speak French?')).not.toMatch(/Excel|Python/);
  // Who asks for nothing by its name asks for all.
  expect(answer('Tell me about him')).toBe(answer('Summarize the call'));
  expect(answer('What is this meeting about?')).toBe(answer('Summarize the call'));
  // A client's open "job" is another subject than a candidate's.
  expect(answer("What's his job?")).toContain('three banks');
});

test('a document’s headings tell what stands below them, and its file’s name doesn’t', () => {
  const line = (text: string, isHeading = false) => ({ text, isHeading, isItem: false });
  // Neither "Sourdough, rye" nor "Leeds, 2014" shares a word with its question, so the heading
  // above has to bring in the subject. A file's name counts only by its words, never as a subject.
  const attached = [
    { name: 'Lead Data Engineer.txt', lines: [line('Tidewater Energy'), line('Two days in the office')] },
    {
      name: 'Resume.pdf',
      lines: [
        line('Dan Cole'),
        line('SKILLS', true),
        line('Sourdough, rye'),
        line('EDUCATION', true),
        line('Leeds, 2014'),
      ],
    },
  ];
  const answer = (question: string) => findAnswer({ ...MEETING, attached }, { question, history: [] });
  expect(answer('Which skills does he have?')).toContain('Sourdough');
  expect(answer('Which skills does he have?')).not.toContain('Tidewater');
  expect(answer('What is his education?')).toContain('Leeds');
});

test.each([
  ['Did we talk about the salary?', 'Salary'],
  ['What fee did we agree on?', 'Our terms'],
  ['What was said about the location?', 'Place of work'],
  ['What are his strengths?', 'Strengths'],
  ['Why does she want to leave?', 'Motivation'],
] satisfies [string, Label][])(
  'finds what talks tell of a subject, and little where they don’t: %s',
  (question, label) => {
    const subject = subjectAt(label);
    // Without notes, an answer can't draw on what somebody wrote down about the talk.
    const answers = readUnseen().map((talk) => ({
      told: talk.sentences.filter((sentence) => sentence.subject === subject && sentence.worth > 1),
      answer: findAnswer({ ...toUnnamed(talk), meetingNotes: [] }, { question, history: [] }),
    }));
    const [telling, others] = [
      answers.filter(({ told }) => told.length > 0),
      answers.filter(({ told }) => told.length === 0),
    ];
    // One told sentence is enough, known by its last 20 characters, as a line of the table can
    // hold more than that sentence.
    const isFound = ({ told, answer }: (typeof answers)[number]) =>
      told.some(({ text }) => answer.includes(text.slice(-20)));
    // Of 20 telling talks, 18 have to be found, since 17 make exactly 0.85. Either group being
    // empty fails the test as well, because 0 / 0 is NaN.
    expect(telling.filter(isFound).length / telling.length).toBeGreaterThan(0.85);
    // The rule below a table's titles shows that speech was quoted at all, whatever it says.
    expect(others.filter(({ answer }) => answer.includes('| --- |')).length / others.length).toBeLessThan(
      0.4,
    );
  },
);

test('sums a meeting up, and refuses what quotes can’t give', () => {
  // "Rate" asks for a text only at the start of a question, where it is a verb.
  expect(ask('What hourly rate did they agree on?')).not.toMatch(/can’t write/);
  expect(ask('Summarize this meeting', 'Does he have a car?')).toMatch(/^\*\*Salary.+Four weeks.+Leads a/s);
  // "Write" would be refused, but a wish for a summary goes first. "Interview" is taken out before
  // looking for things that the question names.
  for (const wish of ['Can you write me a summary?', 'Recap of the interview'])
    expect(ask(wish)).toBe(ask('Summarize this meeting'));
  expect(ask('A quick overview in 1 bullet')).toBe(ask('Summarize it in one bullet'));
  expect(ask('Summarize it in one bullet').match(/^- /gm)).toHaveLength(1);
  // What Noterra says of a note is no part of the meeting.
  const note = makeNote('Feedback', { combinedNote: `${UNSORTED}<ul><li><p>Went well</p></li></ul>` });
  const summary = findAnswer(
    { ...MEETING, meetingNotes: [note] },
    { question: 'Summarize this meeting', history: [] },
  );
  expect(summary).toBe('**Feedback**\n\n- Went well');
  // With nothing to sum up, the question falls through to the quotes, which find nothing either.
  // No word is left to name, so the denial goes straight on to "in the notes".
  const empty = { ...MEETING, meetingNotes: [], speechData: [] };
  expect(findAnswer(empty, { question: 'Summarize this meeting', history: [] })).toMatch(
    /^Noterra found nothing in the notes/,
  );
  // The first two are refused for their verb. The others have none of those verbs at the start, so
  // readRequest has to tell that quotes can't meet them; it is asked because none ends with a
  // question mark.
  for (const wish of [
    'Write an email to Dan',
    'Please translate it',
    'Summarize the call in German',
    'Summarize it without the salary',
    'Leave out the salary',
  ])
    expect(ask(wish)).toMatch(/^Noterra can’t write this by itself.+A language model can/);
});
