import { createContext, useContext } from 'react';
import type { Conversation } from './state/conversations.ts';

/** What every bubble of a thread needs. Must be stable, or all of them are rendered again. */
export interface ThreadContextValue extends Conversation {
  /** The workspace in which the records of cards are looked for. */
  workspaceId: string | null;
  /** The other members; 1 in a direct chat. */
  peerCount: number;
  canWrite: boolean;
  canEdit: boolean;
  onAuthorTap?: (authorId: string, name: string, avatarUrl: string | null) => void;
  toggleSelected: (messageId: string) => void;
  toggleReactionsPanel: () => void;
  scrollToMessage: (messageId: string) => void;
}

export const ThreadContext = createContext<ThreadContextValue | null>(null);

export function useThread(): ThreadContextValue {
  const value = useContext(ThreadContext);
  if (!value) throw new Error('useThread must be used within EncryptedChatThread');
  return value;
}
