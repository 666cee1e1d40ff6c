import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { isUuid } from '../../../core/records/ids.ts';
import type { CardRecord, RecordReader } from './cardRecords.ts';

/** The record behind a result card. A read that fails leaves the card as its text has it. */
export function useCardRecord<Row>(id: string | null, read: RecordReader<Row>) {
  const { data, reload } = useLoader<CardRecord<Row>>({
    key: isUuid(id) ? `result-card-${id}` : null,
    worksOffline: true,
    read: () => read(String(id)),
  });
  useWindowEvents({ 'doroz-offline-queue': () => data?.isQueued && void reload() });
  return { ...data, reload };
}
