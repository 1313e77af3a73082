import { createStore } from 'zustand/vanilla';
import { atLogout } from '../core/logout.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { Logger } from '../ui/logger.ts';
import { getSessionStorage, setSessionStorage } from '../ui/session-storage.ts';
import { needPage } from '../ui/typed-text/page-guard.ts';
import { type ChatMessage, type Feedback, postChat, postFeedback, type UserMessage } from './chat.ts';

interface ConversationState {
  history: ChatMessage[];
  /** Id that the service gives with its first answer. */
  chatId?: string;
  /** Text that is being typed. */
  prompt: string;
  isPending: boolean;
  /** Reason why the last question got no answer. */
  error?: Error;
  /** Ratings by the answers' ids. */
  ratings: Record<string, Feedback>;
}

type Reply = Awaited<ReturnType<typeof postChat>>['data']['response'];

const toMessage = ({ text = '', suggestions = [], tokens = 0, ...reply }: Reply): ChatMessage => ({
  ...reply,
  role: 'model',
  text,
  suggestions,
  tokens,
});

/**
 * Conversation about one meeting. It goes on while its member looks at other screens, and lasts for the browser
 * session.
 */
export class Conversation {
  readonly #ids: MeetingIds;
  readonly state;
  #request?: AbortController;

  constructor(ids: MeetingIds) {
    this.#ids = ids;
    this.state = createStore<ConversationState>(() => ({
      history: getSessionStorage<ChatMessage[]>(`chatHistory-${ids.meetingId}`, []),
      chatId: getSessionStorage<string | undefined>(`chatId-${ids.meetingId}`, undefined),
      prompt: '',
      isPending: false,
      ratings: {},
    }));
  }

  #keep(changes: Pick<Partial<ConversationState>, 'history' | 'chatId'>): void {
    this.state.setState(changes);
    const { history, chatId } = this.state.getState();
    setSessionStorage(`chatHistory-${this.#ids.meetingId}`, history);
    setSessionStorage(`chatId-${this.#ids.meetingId}`, chatId);
  }

  setPrompt = (prompt: string): void => this.state.setState({ prompt });

  /** Sends a question, unless an answer is still to come. */
  send = async (text: string): Promise<void> => {
    const { history: asked, chatId, isPending } = this.state.getState();
    if (isPending || !text.trim()) return;
    const last = asked.at(-1);
    // A question that got no answer is asked again, and stands once.
    const isAgain = last?.role === 'user' && last.text.trim() === text.trim();
    const history = isAgain ? asked.slice(0, -1) : asked;
    const message: UserMessage = { role: 'user', text };
    const request = new AbortController();
    this.#request = request;
    this.#keep({ history: [...history, message] });
    this.state.setState({ isPending: true, error: undefined });
    const release = needPage();
    try {
      const { data } = await postChat({ ...this.#ids, history, message, chatId, signal: request.signal });
      if (request.signal.aborted) return;
      const { history: before } = this.state.getState();
      const { response } = data;
      this.#keep({
        chatId: chatId ?? data.chatId,
        history: response ? [...before, toMessage(response)] : before,
      });
    } catch (error) {
      Logger.error('Chat error', error);
      // The question goes back into the input, to be sent again with one press.
      if (!request.signal.aborted) {
        this.state.setState(({ prompt }) => ({ error: error as Error, prompt: prompt || text }));
      }
    } finally {
      release();
      if (this.#request === request) this.state.setState({ isPending: false });
    }
  };

  /** Leaves the last question without an answer. */
  stop = (): void => {
    this.#request?.abort();
    this.#request = undefined;
    this.state.setState({ isPending: false });
  };

  /** Deletes the conversation, and stops an answer that is still to come. */
  clear = (): void => {
    this.stop();
    this.state.setState({ error: undefined });
    this.#keep({ history: [] });
  };

  /** Rates an answer. Throws when the rating did not arrive, which then can be given again. */
  rate = async (responseId: string, feedback: Feedback): Promise<void> => {
    const { chatId, ratings } = this.state.getState();
    if (!chatId || ratings[responseId]) return;
    this.state.setState({ ratings: { ...ratings, [responseId]: feedback } });
    try {
      await postFeedback({ ...this.#ids, chatId, responseId, feedback });
    } catch (error) {
      this.state.setState(({ ratings: { [responseId]: _lost, ...others } }) => ({ ratings: others }));
      throw error;
    }
  };
}

const conversations = new Map<string, Conversation>();

/** The one conversation about a meeting, for all screens that show it. */
export function conversationAbout(ids: MeetingIds): Conversation {
  const known = conversations.get(ids.meetingId) ?? new Conversation(ids);
  conversations.set(ids.meetingId, known);
  return known;
}

atLogout(() => {
  for (const conversation of conversations.values()) conversation.stop();
  conversations.clear();
});
