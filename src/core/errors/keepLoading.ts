import { isModuleLoadFailure } from './moduleLoadFailure.ts';

const PAUSE_MS = 1500;
const MOST_REFUSALS = 5;
const LONGEST_ANSWER_MS = 5000;

/**
 * Loads a file of the application, however long the network is away. `onRefused` hears when the server answers and the
 * file still doesn't come, as when a newer version has replaced it. The load goes on even then.
 */
export async function keepLoading<Module>(
  load: () => Promise<Module>,
  onRefused?: (failure: unknown) => void,
): Promise<Module> {
  for (let refusals = 0; ; ) {
    try {
      return await load();
    } catch (failure) {
      if (!isModuleLoadFailure(failure)) throw failure;
      if (await doesServerAnswer()) refusals += 1;
      if (refusals === MOST_REFUSALS) onRefused?.(failure);
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
  }
}

/** The browser knows whether the device is online, not whether the server can be reached. */
function doesServerAnswer(): Promise<boolean> {
  const request = { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(LONGEST_ANSWER_MS) } as const;
  return fetch('/', request).then(
    ({ status }) => status < 500,
    () => false,
  );
}
