/*
 * Keeps only ids and derives the selected messages from the current list, so they come in the
 * list's order, not in that of selecting. An id whose message is gone or no longer open to actions
 * stays in the state but has no effect on the result.
 */
import { useCallback, useMemo, useState } from 'react';
import { hapticSelection } from '../../ui/motion/haptics.ts';
import type { ChatMessage } from '../data/messageTypes.ts';
import { isOpenToActions } from './messageKinds.ts';

export type Selection = ReturnType<typeof useSelection>;

const NOTHING: ChatMessage[] = [];

/** The selected messages. One that is deleted meanwhile leaves the selection. */
export function useSelection(messages: readonly ChatMessage[]) {
  const [ids, setIds] = useState<string[]>([]);
  const [isPanelOpen, setIsPanelOpen] = useState(false);
  const selected = useMemo(
    () =>
      ids.length > 0 ? messages.filter((message) => ids.includes(message.id) && isOpenToActions(message)) : NOTHING,
    [messages, ids],
  );
  // Set during rendering, so React renders again before children see an open panel without its
  // single message. The condition is false in that next pass, which ends the loop.
  if (isPanelOpen && selected.length !== 1) setIsPanelOpen(false);

  return {
    selected,
    /** The full emoji panel, for a reaction to the one selected message. */
    isPanelOpen,
    togglePanel: useCallback(() => setIsPanelOpen((isOpen) => !isOpen), []),
    closePanel: () => setIsPanelOpen(false),
    toggle: useCallback((id: string) => {
      hapticSelection();
      setIds((now) => (now.includes(id) ? now.filter((other) => other !== id) : [...now, id]));
    }, []),
    clear: () => setIds([]),
  };
}
