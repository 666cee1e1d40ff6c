import { isBrowserOffline } from '../offline/connectivity.ts';

/** The device had no network to begin with. */
export const NOTHING_SENT = 'Failed to fetch while offline';

const NETWORK_WORDS = [
  'failed to fetch',
  'fetch failed',
  'networkerror',
  'network request failed',
  'load failed',
  // A request given up after its time limit: the server may have handled it.
  'aborterror',
  'timeouterror',
];

/** Whether a request failed on its way, so that nobody knows what the server made of it. */
export function isNetworkFailure(error: unknown): boolean {
  if (isBrowserOffline()) return true;
  const message = (error as { message?: unknown } | null)?.message;
  const text = String(message ?? error ?? '').toLowerCase();
  return NETWORK_WORDS.some((words) => text.includes(words));
}
