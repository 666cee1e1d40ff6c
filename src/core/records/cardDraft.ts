import { useCallback, useEffect, useRef } from 'react';
import { deviceValues } from '../storage/storedValues.ts';

const MAX_AGE_MS = 7 * 86_400_000;
const VERSION = 1;
const PREFIX = 'doroz-card-draft';

type DraftedCard = 'task' | 'document' | 'asset' | 'section' | 'comment';

/** `id` is "new" for a form that creates a card. */
export const cardDraftKey = (userId: string, workspaceId: string, kind: DraftedCard, id: string): string =>
  [PREFIX, userId, workspaceId, kind, id].join(':');

/** The unsaved input of a form that was left, if it is younger than a week. Phones end a page at any moment. */
export function readCardDraft<Data>(key: string): Data | undefined {
  // Cards that nobody opens again would fill the device with theirs.
  for (const kept of deviceValues.keys()) if (kept.startsWith(PREFIX)) readOrDrop(kept);
  return readOrDrop(key) as Data | undefined;
}

function readOrDrop(key: string): unknown {
  const draft = deviceValues.readJson(key) as { version: number; time: number; data: unknown } | undefined;
  if (draft?.version === VERSION && Date.now() - draft.time < MAX_AGE_MS) return draft.data;
  deviceValues.remove(key);
}

function writeDraft(key: string, data: unknown): void {
  deviceValues.writeJson(key, { version: VERSION, time: Date.now(), data });
}

/**
 * Keeps what is typed into a form through reloads and failed saves, while `enabled` says that there is something
 * unsaved. The returned function drops the draft, also while the form still shows it.
 */
export function useCardDraft(key: string, data: unknown, enabled = true): () => void {
  const latest = useRef({ data, enabled });
  latest.current = { data, enabled };
  const discardedKey = useRef<string | null>(null);
  const writtenKey = useRef<string | null>(null);

  const save = useCallback((target: string) => {
    if (latest.current.enabled) {
      if (discardedKey.current === target) return;
      writeDraft(target, latest.current.data);
      writtenKey.current = target;
      return;
    }
    // Another tab may be writing in the same form.
    if (writtenKey.current === target) deviceValues.remove(target);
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
    deviceValues.remove(key);
  }, [key]);
}
