import { createListeners } from '../../core/events/createListeners.ts';
import type { RequestAttachment } from '../engine/orchestrator/requestTypes.ts';

/** What a chat with the assistant shows beside its messages. */
export interface ChatState {
  input: string;
  attachments: RequestAttachment[];
  /** A reply is being prepared. */
  busy: boolean;
  /** A voice note is on its way. */
  uploading: boolean;
  error: string | null;
}

export interface ChatStateStore {
  getState(): ChatState;
  setState(change: Partial<ChatState>): void;
  setError(text: string | null): void;
  subscribe(listener: () => void): () => void;
}

export function createChatState(): ChatStateStore {
  const listeners = createListeners();
  let state: ChatState = { input: '', attachments: [], busy: false, uploading: false, error: null };
  const setState = (change: Partial<ChatState>) => {
    state = { ...state, ...change };
    listeners.tell();
  };
  return {
    getState: () => state,
    setState,
    setError: (error) => setState({ error }),
    subscribe: listeners.subscribe,
  };
}

/** Puts what could not be sent back into the composer, in front of whatever was typed meanwhile. */
export function restoreComposer(chat: ChatStateStore, text: string, files: readonly RequestAttachment[]): void {
  const { input, attachments } = chat.getState();
  chat.setState({ input: [text, input].filter(Boolean).join('\n'), attachments: [...files, ...attachments] });
}
