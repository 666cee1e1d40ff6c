import { useRef } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { countPendingMutations } from '../../core/offline/queueStore.ts';
import { describeRefusedEdit } from '../../core/offline/refusedEdit.ts';
import { useToast } from '../../ui/toast/useToast.ts';

const TOAST_PAUSE_MS = 1200;
const TIME_TO_READ_MS = 8000;
const TIME_TO_COPY_MS = 20_000;
const TIME_TO_SEND_MS = 2000;

/** The number of the space's writes that wait for the network. Tells the user of each new one and of conflicts. */
export function useQueuedDrafts(workspaceId: string | null): number {
  const toast = useToast();
  const { data: drafts = 0, reload: recount } = useLoader<number>({
    key: workspaceId,
    read: (known) => countDrafts(String(workspaceId), known),
    worksOffline: true,
  });
  const lastToast = useRef(0);
  const refused = useRef<{ lines: string[]; until: number }[]>([]);

  useWindowEvents({
    'doroz-offline-queue'(change) {
      if (change.draft && Date.now() - lastToast.current > TOAST_PAUSE_MS) {
        lastToast.current = Date.now();
        toast.infoUnlessTold(tx('Нет сети'), tx('в черновик'));
      }
      void recount();
    },
    'doroz-sync-conflict'(conflict) {
      const message = tx(conflict.message || 'Конфликт синхронизации');
      const text = describeRefusedEdit(conflict);
      const now = Date.now();
      // A notice replaces the one before it, so it repeats what that one told of other writes.
      refused.current = refused.current
        .filter(({ until }) => until > now)
        .concat({ lines: [message, text].filter(Boolean), until: now + (text ? TIME_TO_COPY_MS : TIME_TO_READ_MS) });
      const told = new Set(refused.current.flatMap(({ lines }) => lines));
      const until = Math.max(...refused.current.map((refusal) => refusal.until));
      toast.warning(tx('Синхронизация'), [...told].join('\n'), until - now);
    },
  });

  return drafts;
}

/** What the network takes at once was never a draft: the strip would only push the page down and up again. */
async function countDrafts(workspaceId: string, known = 0): Promise<number> {
  const waiting = await countPendingMutations(workspaceId);
  if (waiting === 0 || known > 0 || isBrowserOffline()) return waiting;
  await new Promise((resolve) => setTimeout(resolve, TIME_TO_SEND_MS));
  return countPendingMutations(workspaceId);
}
