import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { rowKeyOf } from '../../../core/offline/queueOrder.ts';
import { readLiveMutations } from '../../../core/offline/queueStore.ts';
import { refusalOf } from '../../../core/offline/refusals.ts';
import { isUuid } from '../../../core/records/ids.ts';

export interface CardRecord<Row> {
  /** Null when the backend has no such row; undefined while that is not known. */
  row?: Row | null;
  /** It waits in the offline queue. */
  isQueued?: boolean;
  /** What the server has against it. */
  refusal?: string;
}

/** The record behind a result card. A read that fails leaves the card as its text has it. */
export function useCardRecord<Row>(id: string | null, read: (id: string) => Promise<Row | null>) {
  const { data, reload } = useLoader<CardRecord<Row>>({
    key: isUuid(id) ? `result-card-${id}` : null,
    worksOffline: true,
    async read() {
      const waiting = await readLiveMutations();
      const queued = waiting.find((entry) => entry.op === 'insert' && rowKeyOf(entry) === id);
      if (queued) return { isQueued: true, refusal: refusalOf(queued) };
      return isBrowserOffline() ? {} : { row: await read(String(id)) };
    },
  });
  useWindowEvents({ 'doroz-offline-queue': () => data?.isQueued && void reload() });
  return { ...data, reload };
}
