import { useCallback, useEffect, useRef } from 'react';
import { tabValues } from '../storage/storedValues.ts';

const MAX_AGE_MS = 7 * 86_400_000;
const VERSION = 1;

type DraftedCard = 'task' | 'document' | 'asset' | 'section' | 'comment';

/** `id` is "new" for a form that creates a card. */
export const cardDraftKey = (userId: string, workspaceId: string, kind: DraftedCard, id: string): string =>
  ['doroz-card-draft', userId, workspaceId, kind, id].join(':');

/** The unsaved input of a form that was left, if it is younger than a week. */
export function readCardDraft<Data>(key: string): Data | undefined {
  const draft = tabValues.readJson(key) as { version: number; time: number; data: Data } | undefined;
  return draft?.version === VERSION && Date.now() - draft.time < MAX_AGE_MS ? draft.data : undefined;
}

function writeDraft(key: string, data: unknown): void {
  tabValues.writeJson(key, { version: VERSION, time: Date.now(), data });
}

/**
 * Keeps what is typed into a form through reloads and failed saves, while `enabled` says that there is something
 * unsaved. The returned function drops the draft, also while the form still shows it.
 */
export function useCardDraft(key: string, data: unknown, enabled = true): () => void {
  const latest = useRef({ data, enabled });
  latest.current = { data, enabled };
  const discardedKey = useRef<string | null>(null);

  const save = useCallback((target: string) => {
    if (latest.current.enabled) {
      if (discardedKey.current !== target) writeDraft(target, latest.current.data);
      return;
    }
    tabValues.remove(target);
    // The form was emptied or saved; what is typed into it next is another draft.
    discardedKey.current = null;
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the input is a reason to save
  useEffect(() => save(key), [key, data, enabled, save]);
  useEffect(() => {
    const onHide = () => save(key);
    window.addEventListener('pagehide', onHide);
    return () => {
      window.removeEventListener('pagehide', onHide);
      save(key);
    };
  }, [key, save]);

  return useCallback(() => {
    discardedKey.current = key;
    tabValues.remove(key);
  }, [key]);
}
