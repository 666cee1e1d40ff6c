import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { isUuid } from '../../../core/records/ids.ts';
import type { CardRecord, RecordReader } from './cardRecords.ts';

/** The record behind a result card. A read that fails leaves the card as its text has it. */
export function useCardRecord<Row>(id: string | null, read: RecordReader<Row>, workspaceId?: string) {
  const { data, reload } = useLoader<CardRecord<Row>>({
    key: isUuid(id) ? `result-card-${id}` : null,
    worksOffline: true,
    // Of a row that the device has no copy of, what was read before holds.
    read: async (known) => ({ row: known?.row, ...(await read(String(id), workspaceId)) }),
  });
  useWindowEvents({ 'doroz-offline-queue': () => (data?.isQueued || isBrowserOffline()) && void reload() });
  return { ...data, reload };
}
