import { useEffect, useEffectEvent, useRef } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import {
  type EntityOpenRequest,
  peekPendingInventoryOpen,
  peekPendingTaskOpen,
  takePendingInventoryOpen,
  takePendingTaskOpen,
} from '../../core/navigation/openRequests.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { useToast } from '../toast/useToast.ts';
import { type OpenedCardKind, type OpenedCards, readCard } from './readCard.ts';

const SLOTS = {
  task: { event: 'open-task', peek: peekPendingTaskOpen, take: takePendingTaskOpen },
  inventory: { event: 'open-inventory', peek: peekPendingInventoryOpen, take: takePendingInventoryOpen },
} as const;

/**
 * Opens the cards that links, notices and the search ask for, while the tab that shows them is active. A request for
 * another workspace first switches to it and waits there.
 */
export function useOpenCardRequest<Kind extends OpenedCardKind>(
  kind: Kind,
  active: boolean,
  localRows: readonly OpenedCards[Kind][],
  onOpen: (row: OpenedCards[Kind], request: EntityOpenRequest) => void,
): void {
  const toast = useToast();
  const { workspaces, currentWorkspace, loading, setWorkspace } = useWorkspace();
  const workspaceId = currentWorkspace?.id;
  /** Being read now, or when the tab was left. */
  const reading = useRef<{ request: EntityOpenRequest; workspaceId: string } | null>(null);

  const reportMissing = () => toast.error(tx('Карточка не найдена'));

  /** Takes what waits in the slot; nothing when it belongs to another workspace. */
  const takeRequest = useEffectEvent((current: string): EntityOpenRequest | null => {
    const request = SLOTS[kind].peek();
    if (!request?.id) return null;
    reading.current = null;
    if (!request.workspaceId || request.workspaceId === current) return SLOTS[kind].take();
    if (workspaces.some((known) => known.id === request.workspaceId)) {
      setWorkspace(request.workspaceId);
    } else if (!loading) {
      SLOTS[kind].take();
      reportMissing();
    }
    return null;
  });

  const open = useEffectEvent(async (request: EntityOpenRequest, current: string, isNewest: () => boolean) => {
    reading.current = { request, workspaceId: current };
    try {
      const row = await readCard(kind, request.id, current, localRows);
      if (!isNewest()) return;
      if (row) onOpen(row, request);
      else reportMissing();
    } catch (failure) {
      if (isNewest()) toast.error(tx('Не удалось открыть карточку'), describeError(failure));
    }
    if (isNewest()) reading.current = null;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a request for a workspace that was still loading is looked at again
  useEffect(() => {
    if (!active || !workspaceId) return;
    let generation = 0;
    const serve = (unfinished?: EntityOpenRequest) => {
      const request = takeRequest(workspaceId) ?? unfinished;
      if (!request) return;
      const mine = ++generation;
      void open(request, workspaceId, () => mine === generation);
    };

    if (reading.current?.workspaceId !== workspaceId) reading.current = null;
    serve(reading.current?.request);
    const stopHearing = onWindowEvent(SLOTS[kind].event, () => serve());
    return () => {
      generation += 1;
      stopHearing();
    };
  }, [kind, active, workspaceId, loading]);
}
