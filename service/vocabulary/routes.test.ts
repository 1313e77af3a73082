import { expect, it, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { mendSpellings } from './mend-spellings.ts';
import { saveSpellings } from './vocabulary.ts';

const { store, ask, add } = serviceInMemory();
const { setVocabularyList, setCustomSpellings } = endpoints.v1.teams;

it('replaces whole lists, and keeps the old one when the new one has another shape', async () => {
  const owner = add('Owner');
  const viewer = add('Viewer', owner.teamId);
  const words = setVocabularyList(owner.teamId);
  const spellings = setCustomSpellings(owner.teamId);
  const entries = [{ term: 'Tidewater', weight: 2 }];
  const customSpellings = [{ to: 'Noterra', from: ['Notera', '诺特拉', 'ノテラ'] }];
  expect((await ask(owner, 'PUT', words, entries)).status).toBe(204);
  expect((await ask(owner, 'PUT', spellings, { customSpellings })).status).toBe(204);

  let nested: unknown[] = [];
  for (let level = 0; level < 200; level += 1) nested = [nested];
  const tooDeep = [{ term: 'Tidewater', nested }];
  const tooLong = [{ term: 'a'.repeat(5_000_000) }];
  for (const wrong of [
    { entries },
    [{ term: ' ' }],
    [{ term: 7 }],
    ['Tidewater'],
    [null],
    tooDeep,
    tooLong,
  ]) {
    expect((await ask(owner, 'PUT', words, wrong)).status).toBe(400);
  }
  for (const wrong of [customSpellings, {}, { customSpellings: [{ to: 'A', from: 'B' }] }]) {
    expect((await ask(owner, 'PUT', spellings, wrong)).status).toBe(400);
  }
  expect((await ask(viewer, 'PUT', words, [])).status).toBe(403);
  expect((await ask(viewer, 'GET', words)).data).toEqual(entries);
  expect((await ask(viewer, 'GET', spellings)).data).toEqual(customSpellings);
});

test.each([
  ['in any letter case', 'NOTERA and notera', 'Noterra and Noterra'],
  ['only whole words', 'Noteras, notera.', 'Noteras, Noterra.'],
  ['whole words in Hindi too', 'किताब, क', 'किताब, K'],
  ['words without blanks around them', '我们用诺特拉，ノテラを使う', '我们用Noterra，Noterraを使う'],
  [
    'phrases over a line break, the longer one first',
    'tide\nwater rose, tide fell',
    'Tidewater rose, Tied fell',
  ],
  ['signs that mean something elsewhere', 'I write See++ (daily)', 'I write C++ (daily)'],
  ['nothing twice', 'tide to', 'Tied to'],
])('mends spellings: %s', (_, said, mended) => {
  const owner = add('Owner');
  saveSpellings(store, owner.teamId, [
    { to: 'Noterra', from: ['Notera', '诺特拉', 'ノテラ'] },
    { to: 'Tied', from: ['tide'] },
    { to: 'Tidewater', from: ['tide water'] },
    { to: 'C++', from: ['see++'] },
    { to: 'K', from: ['क'] },
    { to: 'Never', from: ['tied to'] },
  ]);
  const { $id } = makeMeeting(store, owner);
  const line = { speaker: 'Anna', start: 0, end: 900 };
  expect(mendSpellings(store, $id, [{ ...line, text: said }])).toEqual([{ ...line, text: mended }]);
});

test('mends no notices', () => {
  const owner = add('Owner');
  saveSpellings(store, owner.teamId, [{ to: 'Noterra', from: ['Notary'] }]);
  const { $id } = makeMeeting(store, owner);
  const line = { speaker: '', text: 'With notary.', start: 0, end: 900 };
  const notice = { ...line, isNotice: true };
  expect(mendSpellings(store, $id, [line, notice])).toEqual([{ ...line, text: 'With Noterra.' }, notice]);
});

test('mends a transcript with as many spellings as somebody likes to send', () => {
  const owner = add('Owner');
  const many = Array.from({ length: 40_000 }, (_, number) => ({
    to: `Term${number}`,
    from: [`term ${number}`],
  }));
  saveSpellings(store, owner.teamId, many);
  const { $id } = makeMeeting(store, owner);
  const line = { speaker: 'Anna', text: 'From term 39999 on', start: 0, end: 900 };
  expect(mendSpellings(store, $id, [line])[0]?.text).toBe('From Term39999 on');
});
