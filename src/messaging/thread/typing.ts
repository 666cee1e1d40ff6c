/*
 * Sends and shows typing signals over the conversation's broadcast channel. An incoming signal
 * puts its sender into a map of expiry timers, whose keys become the rendered list; an outgoing
 * one is held back while a recent one still stands, and a timer follows it with a stop signal. The
 * receiver's expiry is longer than the sender's idle time, so a stop normally comes before the
 * expiry.
 */
import { useEffect, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { broadcastToConversation, listenToChannel, teamChatChannelName } from '../data/channels.ts';
import type { ThreadStore } from './state/threadStore.ts';

const SIGNAL_PAUSE_MS = 700;
const IDLE_MS = 1600;
/** The signal that somebody has stopped may get lost. */
const EXPIRY_MS = 2500;

/** Who is typing, in the order of their latest signals. The name in a signal is for older pages: it could be any text. */
export function useTypingPeople({ conversationId, userId }: ThreadStore): { author_id: string }[] {
  const [people, setPeople] = useState<{ author_id: string }[]>([]);

  useEffect(() => {
    const typing = new Map<string, ReturnType<typeof setTimeout>>();
    const show = () => setPeople([...typing.keys()].map((author_id) => ({ author_id })));
    const stop = (id: string) => {
      clearTimeout(typing.get(id));
      typing.delete(id);
      show();
    };
    const leave = listenToChannel(teamChatChannelName(conversationId), {
      onBroadcast(event, { id, active }) {
        if (event !== 'typing' || typeof id !== 'string' || id === userId) return;
        // Removing the id first also moves it to the end of the map when it is set again, which
        // gives the order of latest signals, and clears the old timer, which would otherwise cut
        // the new signal short.
        stop(id);
        if (active === false) return;
        typing.set(
          id,
          setTimeout(() => stop(id), EXPIRY_MS),
        );
        show();
      },
    });
    return () => {
      leave();
      // Emptying the map also empties the list, so nobody from the previous conversation stays
      // shown.
      for (const id of typing.keys()) stop(id);
    };
  }, [conversationId, userId]);

  return people;
}

/** Gives the function that tells the others whether the user is typing. */
export function useTypingSignal({ conversationId, userId }: ThreadStore, name: string): (active: boolean) => void {
  const last = useRef<{ activeAt: number; idle?: ReturnType<typeof setTimeout> }>({ activeAt: 0 });
  useEffect(() => () => clearTimeout(last.current.idle), []);

  return function sendTypingState(active) {
    const { activeAt, idle } = last.current;
    // A zero `activeAt` means that no active signal stands, so a stop is sent once. Active at 0 ms
    // and again at 600 ms: the second is dropped and leaves the timer alone, so the stop goes out
    // at 1600 ms.
    const isKnown = active ? Date.now() - activeAt < SIGNAL_PAUSE_MS : activeAt === 0;
    if (isKnown) return;
    void broadcastToConversation(conversationId, 'typing', { id: userId, name, active });
    clearTimeout(idle);
    last.current = active
      ? { activeAt: Date.now(), idle: setTimeout(() => sendTypingState(false), IDLE_MS) }
      : { activeAt: 0 };
  };
}

/**
 * Needs at least one name. Two are both written out; of four, the first is named and the rest
 * become the number 3.
 */
export function typingText([first, ...others]: string[]): string {
  if (others.length === 0) return `${first} ${tx('печатает')}…`;
  const rest = others.length === 1 ? `${tx('и')} ${others[0]}` : `${tx('и ещё')} ${others.length}`;
  return `${first} ${rest} ${tx('печатают')}…`;
}
