// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { postChat, postFeedback } from './chat.ts';
import { Conversation } from './conversation.ts';

vi.mock('./chat.ts');

const ids = { teamId: 't', meetingId: 'm' };
const answer = (id: string) => ({
  data: { chatId: 'c', response: { id, text: `Answer ${id}`, thoughts: [], suggestions: [], tokens: 0 } },
});
const texts = ({ state }: Conversation) => state.getState().history.map(({ text }) => text);

beforeEach(() => {
  vi.resetAllMocks();
  sessionStorage.clear();
});

test('sends the whole conversation, and lasts for the browser session', async () => {
  vi.mocked(postChat).mockResolvedValueOnce(answer('1')).mockResolvedValueOnce(answer('2'));
  await new Conversation(ids).send('One?');
  const later = new Conversation(ids);
  await later.send(' Two? ');
  const sent = vi.mocked(postChat).mock.calls.map(([{ signal, ...request }]) => request);
  expect(sent).toEqual([
    { ...ids, history: [], message: { role: 'user', text: 'One?' }, chatId: undefined },
    {
      ...ids,
      history: later.state.getState().history.slice(0, 2),
      message: { role: 'user', text: ' Two? ' },
      chatId: 'c',
    },
  ]);
  later.clear();
  expect(texts(new Conversation(ids))).toEqual([]);
  expect(new Conversation(ids).state.getState().chatId).toBe('c');
});

test('takes no answer to a question that was stopped or cleared', async () => {
  const chat = new Conversation(ids);
  const slow = Promise.withResolvers<ReturnType<typeof answer>>();
  vi.mocked(postChat).mockReturnValueOnce(slow.promise).mockResolvedValueOnce(answer('2'));
  const first = chat.send('One?');
  await chat.send('Meanwhile?');
  chat.stop();
  await chat.send('Two?');
  slow.resolve(answer('1'));
  await first;
  expect(texts(chat)).toEqual(['One?', 'Two?', 'Answer 2']);
  expect(chat.state.getState()).toMatchObject({ isPending: false, error: undefined });
});

test('keeps an unanswered question with the reason, and lets a lost rating be given again', async () => {
  const chat = new Conversation(ids);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(postChat).mockRejectedValueOnce(new Error('down')).mockResolvedValueOnce(answer('1'));
  await chat.send('One?');
  expect(chat.state.getState()).toMatchObject({ error: { message: 'down' }, prompt: 'One?' });
  await chat.send('One?');
  expect(texts(chat)).toEqual(['One?', 'Answer 1']);
  expect(vi.mocked(postChat).mock.lastCall?.[0].history).toEqual([]);
  expect(chat.state.getState().error).toBeUndefined();
  vi.mocked(postFeedback).mockRejectedValueOnce(new Error('down'));
  await expect(chat.rate('1', 'thumbsUp')).rejects.toThrow('down');
  expect(chat.state.getState().ratings).toEqual({});
});
