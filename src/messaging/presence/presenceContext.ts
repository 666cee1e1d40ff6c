import { createContext, useContext, useEffect } from 'react';
import { NOBODY, type PresenceInfo } from './presenceStatus.ts';

export interface PresenceContextValue {
  /** The user's own setting. */
  hideOnline: boolean;
  /** Takes the change back and fails when it can't be stored. */
  setHideOnline(hidden: boolean): Promise<void>;
  /** Reads who of these people hides, and when the others were last seen. Stable. */
  ensurePresence(userIds: readonly (string | null | undefined)[]): void;
  infoFor(userId: string | null | undefined): PresenceInfo;
}

export const PresenceContext = createContext<PresenceContextValue | null>(null);

export function usePresence(): PresenceContextValue {
  const value = useContext(PresenceContext);
  if (!value) throw new Error('usePresence must be used within PresenceProvider');
  return value;
}

const EVERYBODY_AWAY: PresenceContextValue = {
  hideOnline: false,
  setHideOnline: async () => {},
  ensurePresence: () => {},
  infoFor: () => NOBODY,
};

export function useOptionalPresence(): PresenceContextValue {
  return useContext(PresenceContext) ?? EVERYBODY_AWAY;
}

/** `infoFor`, with the presence of these people read whenever they are other ones. */
export function usePresenceOf(userIds: readonly string[]): PresenceContextValue['infoFor'] {
  const { ensurePresence, infoFor } = useOptionalPresence();
  const watched = [...userIds].sort().join();
  useEffect(() => ensurePresence(watched.split(',')), [ensurePresence, watched]);
  return infoFor;
}
