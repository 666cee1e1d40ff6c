import { useEffect, useRef, useState } from 'react';
import { supabase } from '../../core/backend/client.ts';
import { withTimeout } from '../../core/backend/withTimeout.ts';
import { describeError } from '../../core/errors/describeError.ts';
import { tx } from '../../core/i18n/translate.ts';
import { openEntity } from '../../core/navigation/openRequests.ts';
import type { CardKind } from '../../core/records/cardText.ts';
import { isUuid } from '../../core/records/ids.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { useToast } from '../toast/useToast.ts';
import { CARD_READ_MS, CARD_UNREACHABLE } from './readCard.ts';

/** Opens the task or movement behind a card in a message, in whichever of the user's workspaces it lies. */
export function useOpenRecord(kind: CardKind, id: string | null, workspaceId?: string | null) {
  const toast = useToast();
  const { setWorkspace, currentWorkspaceId } = useWorkspace();
  const [isOpening, setIsOpening] = useState(false);
  const attempt = useRef<object | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: an answer about another record must open nothing
  useEffect(
    () => () => {
      attempt.current = null;
      setIsOpening(false);
    },
    [kind, id, workspaceId],
  );

  async function open(): Promise<void> {
    if (attempt.current) return;
    const own = {};
    attempt.current = own;
    setIsOpening(true);
    const found = await findWorkspaceOf(kind, id, workspaceId).catch((failure: unknown) => ({ failure }));
    if (attempt.current !== own) return;
    attempt.current = null;
    setIsOpening(false);

    if (!found || !id) return toast.error(tx('Карточка не найдена'));
    if (typeof found !== 'string') return toast.error(tx('Не удалось открыть карточку'), describeError(found.failure));
    if (found !== currentWorkspaceId) setWorkspace(found);
    openEntity(kind, id, found);
  }

  return { open, isOpening };
}

/** Null for a record that is gone, archived, or of a kind that has no screen. */
async function findWorkspaceOf(kind: CardKind, id: string | null, within?: string | null): Promise<string | null> {
  if (!isUuid(id) || (kind !== 'task' && kind !== 'event')) return null;
  const wanted = { id, ...(within && { workspace_id: within }) };
  const query =
    kind === 'task'
      ? supabase.from('tasks').select('workspace_id').match(wanted).eq('is_archived', false).maybeSingle()
      : supabase.from('inventory_events').select('workspace_id').match(wanted).maybeSingle();
  const { data, error } = await withTimeout(query, CARD_READ_MS, CARD_UNREACHABLE);
  if (error) throw error;
  return data?.workspace_id ?? null;
}
