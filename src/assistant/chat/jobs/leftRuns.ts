import { withTabLock } from '../../../core/offline/tabLock.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import { type BatchOrder, queueBatchJob } from './jobStore.ts';

/**
 * Actions that the device has added to a reply, such as the lines of a list, are stored nowhere until their turn comes.
 * They are noted here while they wait, so that the next page goes on with them if this one dies.
 */
const keyPrefix = (userId: string): string => `doroz.run.v1.${userId}.`;

/** The work tells `noteRest` what still waits, whenever that changes. A run that fails leaves its rest as well. */
export function whileRunning(
  userId: string,
  messageId: string,
  work: (noteRest: (rest: BatchOrder) => void) => Promise<void>,
): Promise<void> {
  const key = keyPrefix(userId) + messageId;
  return withTabLock(key, () =>
    work((rest) => (rest.chunks.length > 0 ? deviceValues.writeJson(key, rest) : deviceValues.remove(key))),
  );
}

/** Turns what runs have left into jobs. A tab that still runs holds its lock, and leaves nothing to read. */
export async function queueLeftRuns(userId: string): Promise<void> {
  for (const key of deviceValues.keys().filter((key) => key.startsWith(keyPrefix(userId)))) {
    await withTabLock(key, async () => {
      const rest = deviceValues.readJson(key) as BatchOrder | undefined;
      if (rest) queueBatchJob(rest);
      deviceValues.remove(key);
    });
  }
}
