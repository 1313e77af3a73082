/*
 * Checks what ends up in letters, profiles and reports when a template is filled from a talk. Most
 * tests go through `fill`, which turns a short script into timed lines with speakers, adds fixed
 * facts about Eva as host and Ada Byron as guest, and compares plain text. `write` goes one step
 * further back and has the template written from a prompt first. A bracket still standing in the
 * result means that nothing fitting was found for it, which many tests expect on purpose.
 */
import { expect, test } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { plainText } from '../../texts/html.ts';
import { findPromises } from '../reading/find-promises.ts';
import type { DocumentFacts } from './fill-from-words.ts';
import { fillTemplate } from './fill-template.ts';
import { writeTemplate } from './write-template.ts';

/** No model is set. */
const RULES = { settings: {} };

/**
 * Scripts with one turn per line, as "Speaker: words". Several tests rely on exact phrases in
 * them, such as the move to Poland, the forklift licence or the three months, so a change of
 * wording here can break tests further down.
 */
const TALKS = {
  candidate: `Eva: How was your weekend?
Ada: Lovely, thanks, we were at the lake.
Eva: What do you do at the moment?
Ada: I'm a payroll manager at Dunmore Textiles, I've been there for six years.
Eva: What did you do before that?
Ada: I was at a tax adviser's office for four years.
Eva: Why are you looking around now?
Ada: They're moving payroll to Poland, which is still a secret. I'd like to lead a team of my own.
Eva: What would you want to earn?
Ada: I'd want about seventy thousand euros.
Eva: And what's your notice period?
Ada: It's three months.
Eva: I'll send your profile to the client today.`,
  contact: `Eva: So tell me about the position.
Ada: We need a warehouse shift leader. They run the late shift, with about twenty five pickers.
Eva: What must they bring?
Ada: They need a forklift licence and at least three years of leading people.
Eva: And the salary?
Ada: We pay between thirty eight and forty two thousand pounds.
Eva: What does your process look like?
Ada: First a call with me, then half a day on site with the team.
Eva: Great. I'll send you the first profiles by Friday.`,
};

/**
 * Fills a template from a script and gives its text without markup. `more` is spread last, so a
 * test can replace any of the fixed facts, even the lines themselves.
 */
const fill = async (
  talk: string,
  template: string,
  contactType: keyof typeof TALKS = 'candidate',
  more: Partial<DocumentFacts> = {},
) => {
  // Lines start 9000 apart and last 8000, so they never overlap: the third runs from 18000 to
  // 26000.
  const speechData = talk.split('\n').map((line, index) => {
    // What follows a second ": " in a line is dropped, so words in a script must not contain one.
    // A line that starts with ": " has an empty speaker.
    const [speaker = '', text = ''] = line.split(': ');
    // Scripts say "Ada" for short, while the lines carry the full name that `guestName` has.
    const name = speaker === 'Ada' ? 'Ada Byron' : speaker;
    return { speaker: name, text, start: index * 9000, end: index * 9000 + 8000 };
  });
  const html = await fillTemplate(RULES, template, {
    speechData,
    meetingNotes: [],
    teamNames: ['Eva'],
    hostName: 'Eva',
    startTime: '2026-03-05T12:00:00Z',
    contactName: 'Ada Byron (Dunmore Textiles)',
    guestName: 'Ada Byron',
    contactType,
    ...more,
  });
  return plainText(html);
};

/**
 * The side picks both the talk and the type of contact, so the two can't disagree.
 */
const write = async (side: keyof typeof TALKS, prompt: string) =>
  fill(TALKS[side], (await writeTemplate(RULES, prompt))!, side);

// The `s` flag lets `.+` run across line breaks, so a pattern also checks the order of the parts.
// Amounts are expected in figures: "about seventy thousand euros" becomes "€70,000".
test.each([
  ['candidate', 'Thank you email', /about your current work.+send your profile/s],
  ['candidate', 'Follow-up letter about salary', /Salary: €70,000\n/],
  [
    'candidate',
    'Profile covering reasons for a change',
    /^Ada Byron\n.*“I'm a payroll.+change: “I'd like to lead.+€70,000\n.+Three months$/s,
  ],
  [
    'contact',
    'Recap email about requirements and process',
    /Requirements: .*“They need.+Process: .+“First a call/s,
  ],
  ['contact', 'Follow-up letter about their hiring needs', /Hiring needs: “.+shift leader/],
  ['contact', 'Thank you email', /the position, the requirements.+first profiles by Friday/s],
] as const)('after a talk with a %s, “%s” is no form anymore', async (side, prompt, text) => {
  const written = await write(side, prompt);
  // One bracket left anywhere fails the case, even if the pattern below matches.
  expect(written).not.toMatch(/\[/);
  expect(written).toMatch(text);
});

test('a letter promises what its writer did, in sentences that need no other', async () => {
  const more = `Ada: Could I see the case study first?
Eva: Sure. I’ll send it to you on Monday.
Tom: And I’ll send you the slides.
Eva: Great, I’ll call you on Friday.`;
  // Tom belongs to the team here, so his slides are missing from the letter because he isn't its
  // writer, and not because he is a stranger.
  const teamNames = ['Eva', 'Tom'];
  expect(
    await fill(`${TALKS.candidate}\n${more}`, '<p>Dear [First name], [Next steps]</p>', 'candidate', {
      teamNames,
    }),
  ).toBe("Dear Ada, I'll send your profile to the client today. I’ll call you on Friday.");
});

test.each([
  ['I’ll talk to both of them tomorrow.', '[Next steps]'],
  ['I’ll ask Tom tomorrow, and he’ll ring you.', 'I’ll ask Tom tomorrow, and he’ll ring you.'],
  ['So what I’ll do is I’ll send you the contract.', 'I’ll send you the contract.'],
  ['If approved, I’ll send you the contract.', 'If approved, I’ll send you the contract.'],
  ['I’m gonna call the manager tomorrow.', 'I’m gonna call the manager tomorrow.'],
])('a letter promises no more than “%s” does', async (said, written) =>
  expect(await fill(`Ada: What happens now?\nEva: ${said}`, '<p>Hi [First name], [Next steps]</p>')).toBe(
    `Hi Ada, ${written}`,
  ),
);

// The client's "between thirty eight and forty two thousand pounds" must not pass for a
// candidate's wish. Dunmore Textiles stands beside Ada's name in `contactName`, so it can't fill
// "[my company]" either.
test('what a client pays is no candidate’s wish, nor is their company the writer’s', async () => {
  const introduction =
    '<p>Hi [First name],</p><p>Salary expectation: [Salary expectation of the candidate]</p>';
  expect(await fill(TALKS.contact, `${introduction}<p>[My name], [my company]</p>`, 'contact')).toBe(
    'Hi Ada,\nSalary expectation: [Salary expectation of the candidate]\nEva, [my company]',
  );
  // A mention of the candidate alone doesn't keep a bracket open: requirements are something that
  // a client does tell.
  expect(await fill(TALKS.contact, '<p>[Requirements for the candidate]</p>', 'contact')).toContain(
    'forklift',
  );
});

// The secret about Poland and the wish for a team are in the same answer, so the wish has to be
// taken out of it sentence by sentence.
test('a profile tells what somebody wants, and what drives them away only where it asks for that', async () => {
  expect(await fill(TALKS.candidate, '<p>[Their motivation]</p>')).toBe(
    "“I'd like to lead a team of my own.”",
  );
  // Words the same wish differently, which must be found as well.
  const written = TALKS.candidate.replace("I'd like to lead", 'I am looking for');
  expect(await fill(written, '<p>[Their motivation]</p>')).toBe('“I am looking for a team of my own.”');
  expect(await fill(TALKS.candidate, '<p>[Their reason for leaving]</p>')).toContain('Poland');
});

// "First a call with me, then half a day on site" has no verb, so it is quoted together with the
// question that explains it.
test('a briefing has what a client lists, though it is no whole sentence', async () =>
  expect(await fill(TALKS.contact, '<h3>How it goes on</h3><p>[Process]</p>', 'contact')).toBe(
    'How it goes on\n“What does your process look like?” “First a call with me, then half a day on site with the team.”',
  ));

// "Five." means nothing alone, and neither does "Three years at Barlow." without "before that".
test('a profile quotes with its question what is only understood with that', async () => {
  const talk = `Eva: How many people do you lead?
Ada: Five.
Eva: And before that?
Ada: Three years at Barlow. I was a payroll clerk at a school, too.`;
  expect(await fill(talk, '<p>[Experience]</p>')).toBe(
    '“How many people do you lead?” “Five.” “And before that?” “Three years at Barlow. I was a payroll clerk at a school, too.”',
  );
});

// The remark about Excel takes the sentence about SAP with it, since both are in one answer. The
// next answer about skills is quoted instead.
test('a profile has whole answers, and none that tells a weakness', async () => {
  const talk = `Eva: What are you proud of?
Ada: When I started we threw away nine percent of the milk. That was a lot of money. Now we're at three and a half.
Eva: Which tools do you use?
Ada: I do the planning in SAP every day. I'm slow with Excel, I never learned it.
Eva: What else can you do?
Ada: I speak French and Polish.`;
  expect(await fill(talk, '<p>[Achievements]</p><p>[Skills]</p>')).toBe(
    "“What are you proud of?” “When I started we threw away nine percent of the milk. That was a lot of money. Now we're at three and a half.”\n“What else can you do?” “I speak French and Polish.”",
  );
});

test('a profile has room for the answer of somebody who talks for a minute', async () => {
  const answer = `I'm a ward manager at a hospital in Leeds. I look after thirty beds and forty nurses. Every morning I go through the plan for
the day with the doctors. Then I visit each patient and talk to the families. In the afternoon I write the plan for the next week. I also
train the new nurses, and I've written a book for them. Last year we had a hard winter, and half of my team was ill. I called the other wards,
and we shared our people for six weeks. The patients had the same care as before. After that the hospital asked me to do the same for the
whole building. I now plan the shifts of four hundred nurses there, with two colleagues who were trained by me.`;
  // The breaks inside the answer become spaces, because `fill` would take each further line for a
  // turn with no words in it.
  const talk = `Eva: What do you do at the moment?\nAda: ${answer.replaceAll('\n', ' ')}`;
  expect(await fill(talk, '<p>[Three sentences on their experience]</p>')).toContain(
    'I look after thirty beds',
  );
});

// A third voice that tells of its own work leaves the bracket open, even where Ada has answered
// too. One that merely asks does no harm, and Ada's answer is used.
test.each([
  [
    'Ada: Hi, I’m fine.\nEva: What is your experience?\nSpeaker 3: I led a bakery for twelve years.',
    '[Experience]',
  ],
  [
    'Eva: What is your experience?\nAda: I led payroll at Dunmore Textiles for six years.\nSpeaker 3: I led a bakery in Leeds for twelve years.',
    '[Experience]',
  ],
  [
    'Speaker 3: What is your experience?\nAda: I led payroll at Dunmore Textiles for six years.',
    '“I led payroll at Dunmore Textiles for six years.”',
  ],
])('a profile has nothing that somebody else told beside whom it is about: %s', async (talk, written) =>
  expect(await fill(talk, '<p>Experience: [Experience]</p>')).toBe(`Experience: ${written}`),
);

test('a bracket that leaves something out is filled where the answer surely tells nothing of it', async () => {
  const talk = `Eva: What do you do at the moment?
Ada: I've been a payroll manager at Dunmore Textiles for six years.`;
  // Puts the pay into the same sentence as the job, so that the one can't be quoted without the
  // other.
  const withPay = talk.replace('for six years', 'for six years, for sixty thousand euros');
  expect(await fill(talk, '<p>[Experience, without salary]</p>')).toContain('payroll manager');
  expect(await fill(withPay, '<p>[Experience, without salary]</p>')).toBe('[Experience, without salary]');
  expect(await fill(talk, '<p>[Experience, without names]</p>')).toBe('[Experience, without names]');
});

// Pay from the earlier job must be missing too, while the sentence right before it, about the four
// years, is kept.
test('a profile tells what somebody earns today nowhere', async () => {
  const talk = `Eva: What do you do at the moment?
Ada: I'm a payroll manager at Dunmore Textiles, on sixty two thousand pounds.
Eva: And before that?
Ada: I was at a tax adviser's office for four years. I was on forty one thousand there. I looked after the restaurants.`;
  const profile = await fill(talk, '<p>[Experience]</p>');
  expect(profile).toContain("tax adviser's office for four years");
  expect(profile).not.toMatch(/sixty|forty/);
});

// The lazy `.+?` ends at the nearest "]", so brackets in one line count separately. The list has
// to be complete and in this order.
test('what nobody said stays open', async () =>
  expect((await write('candidate', 'Offer letter')).match(/\[.+?\]/g)).toEqual([
    '[Name of the position]',
    '[Agreed salary]',
    '[Start date]',
    '[Date of the decision]',
  ]));

test('what a guest promised is not the team’s', async () => {
  const speechData = [
    { speaker: 'Ada', text: "Great. I'll send you the job description today.", start: 0, end: 900 },
    { speaker: 'Eva', text: "And I'll send Dr. Moss some profiles by Friday.", start: 900, end: 1900 },
  ];
  // Gives the same two sentences other speakers, so that a difference in the result comes from the
  // names alone.
  const promises = (speakers: string[]) => {
    const lines = speechData.map((line, index) => ({ ...line, speaker: speakers[index]! }));
    return findPromises(RULES, { speechData: lines, meetingNotes: [], teamNames: ['Eva'] });
  };
  // The team's promise comes first, though it was said second. A guest without a name is called
  // "your guest".
  expect(await promises(['Speaker 2', 'Eva'])).toEqual([
    "Eva: And I'll send Dr. Moss some profiles by Friday.",
    "To expect from your guest: I'll send you the job description today.",
  ]);
  // Here Ada is the one known by name, which leaves "Speaker 1" for the team.
  expect(await promises(['Ada', 'Speaker 1'])).toEqual([
    "Speaker 1: And I'll send Dr. Moss some profiles by Friday.",
    "To expect from Ada: I'll send you the job description today.",
  ]);
  // With no speaker at all, both promises are still listed. Whose they are is not checked.
  expect(await promises(['', ''])).toHaveLength(2);
});

// "Hiya" has to count as a greeting for the summary to say "We spoke about". In the second letter
// Ada is the client, so her first name is filled in, but a summary of the candidate is not.
test('a letter speaks to its reader, whatever it greets with, and sums up nobody whom the talk wasn’t with', async () => {
  const summary = '<p>[Summary of the conversation]</p>';
  expect(await fill(TALKS.candidate, `<p>Hiya [First name],</p>${summary}`)).toContain('We spoke about');
  const other = '<p>Dear [First name of the client],</p><p>[Summary of the candidate]</p>';
  expect(await fill(TALKS.contact, other, 'contact')).toBe('Dear Ada,\n[Summary of the candidate]');
});

// Ada says "in June" and the template has "in" already, which must not be doubled.
test('a time goes on with the words before it', async () =>
  expect(
    await fill('Eva: When could you start?\nAda: I could start in June.', '<p>Start in [Start date].</p>'),
  ).toBe('Start in June.'));

// "Drew" starts like a title but is a name. "Dr Osei" has no first name to use, so the title stays
// with the last name.
test('a letter calls nobody by their title alone', async () => {
  const of = (guestName: string) =>
    fill(TALKS.candidate, '<p>Dear [First name],</p>', 'candidate', { guestName });
  expect(await of('Dr. Ann van Osei')).toBe('Dear Ann,');
  expect(await of('Drew Moss')).toBe('Dear Drew,');
  expect(await of('Dr Osei')).toBe('Dear Dr Osei,');
});

// Both voices promise something, and neither can be told to be Eva. The greeting is still filled,
// since it comes from `guestName`.
test('where nobody’s name stands at the lines, a letter promises nothing', async () => {
  const talk = `Speaker 1: What do you do at the moment?
Speaker 2: I'm a payroll manager, and I'm looking for something closer to home.
Speaker 2: I'll send you the certificates tonight.
Speaker 1: Thanks. I'll send your profile to the client tomorrow.`;
  expect(await fill(talk, '<p>Dear [First name], [Next steps]</p>')).toBe('Dear Ada, [Next steps]');
});

test('a talk with a reference fills a reference report, and no profile; an offer takes no job from the record', async () => {
  // The reference's lines have an empty speaker. The words are about Ada, but not by her.
  const talk = `Eva: How long did you work with Ada?
: She ran our payroll for six years, and I was her manager.
Eva: And how did she work?
: She was never late with a single payment, and everybody went to her with questions.`;
  const absent = { isGuestAbsent: true };
  const report = '<h2>Reference report</h2><p>[Strengths]</p>';
  expect(await fill(talk, report, 'candidate', absent)).toContain('never late');
  // The same talk and the same bracket without the heading of a report: it stays open.
  expect(await fill(talk, '<p>[Strengths]</p>', 'candidate', absent)).toMatch(/\[Strengths\]$/);
  // The saved title is the job on Ada's record, which is not the one she is offered.
  const saved = { 'Job title': 'Payroll manager' };
  expect(
    await fill(talk, '<p>Dear [First name], we offer you: [Job title]</p>', 'candidate', { saved }),
  ).toMatch(/\[Job title\]$/);
});

// Each source names another period: six weeks typed, three months said, two months saved. Taking
// away the notes and then the lines shows which comes next. The saved key is written "Notice
// Period", with a capital that the bracket doesn't have.
test('a document has what was typed before what was said, and both before what was saved', async () => {
  const saved = { 'Notice Period': 'Two months' };
  const meetingNotes = [makeNote('Salary and Notice', { combinedNote: '<p>Notice is six weeks</p>' })];
  const fillNotice = (facts: Partial<DocumentFacts>) =>
    fill(TALKS.candidate, '<p>[Notice period]</p>', 'candidate', { saved, ...facts });
  expect(await fillNotice({ meetingNotes })).toBe('Six weeks');
  expect(await fillNotice({})).toBe('Three months');
  expect(await fillNotice({ speechData: null })).toBe('Two months');
});

// The saved number is Ada's, so it may fill "[Phone number]" but never the writer's "[My phone
// number]".
test('a letter gives nobody their own number as its writer’s', async () => {
  const template = '<p>Dear [First name], call me on [My phone number], not on [Phone number].</p>';
  expect(
    await fill(TALKS.candidate, template, 'candidate', { saved: { 'Phone number': '0113 496 0000' } }),
  ).toBe('Dear Ada, call me on [My phone number], not on 0113 496 0000.');
});
