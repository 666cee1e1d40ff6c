import { useCallback, useEffect, useRef } from 'react';

const MAX_AGE_MS = 7 * 86_400_000;
const VERSION = 1;

export type CardKind = 'task' | 'document' | 'asset' | 'section' | 'comment';

/** `id` is "new" for a form that creates a card. */
export const cardDraftKey = (userId: string, workspaceId: string, kind: CardKind, id: string): string =>
  ['doroz-card-draft', userId, workspaceId, kind, id].join(':');

/** The unsaved input of a form that was left, if it is younger than a week. */
export function readCardDraft<Data>(key: string): Data | undefined {
  try {
    const draft = JSON.parse(sessionStorage.getItem(key) ?? 'null');
    return draft?.version === VERSION && Date.now() - draft.time < MAX_AGE_MS ? draft.data : undefined;
  } catch {
    return undefined;
  }
}

function writeDraft(key: string, data: unknown): void {
  try {
    sessionStorage.setItem(key, JSON.stringify({ version: VERSION, time: Date.now(), data }));
  } catch {
    // Without storage the input lives as long as the form.
  }
}

function removeDraft(key: string): void {
  try {
    sessionStorage.removeItem(key);
  } catch {
    // Nothing was stored either.
  }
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
    removeDraft(target);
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
    removeDraft(key);
  }, [key]);
}
