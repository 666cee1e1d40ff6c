import { createContext, useContext } from 'react';
import type { GuardedCard, GuardianConversation, GuardianMessage } from './guardianStorage.ts';

export type MessagesChange = (messages: GuardianMessage[]) => GuardianMessage[];

export interface GuardianContextValue {
  getConversation(entityType: string, entityId: string): GuardianConversation | undefined;
  /** Begins a task's conversation with a greeting; one that exists stays as it is. */
  openChat(card: GuardedCard): void;
  setMessages(entityType: string, entityId: string, change: MessagesChange): void;
  /** The tasks in whose conversation a proposal waits for the user. */
  pendingEntities: GuardedCard[];
  hasPendingActions: boolean;
}

export const GuardianContext = createContext<GuardianContextValue | null>(null);

export function useGuardian(): GuardianContextValue {
  const value = useContext(GuardianContext);
  if (!value) throw new Error('useGuardian must be used within GuardianProvider');
  return value;
}
