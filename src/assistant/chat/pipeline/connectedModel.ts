import { readSettings } from '../../../core/backend/settings.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';

const STORAGE_KEY = 'doroz:assistant-model';

/** Each answer of the service says whether a language model is behind it. */
export function noteConnectedModel({ headers }: Response): void {
  const told = headers.get('x-language-model');
  if (told) deviceValues.write(STORAGE_KEY, told);
}

/** What the service said last, and before its first word the page. */
export function hasConnectedModel(): boolean {
  const told = deviceValues.read(STORAGE_KEY);
  return told ? told === 'connected' : readSettings().hasLanguageModel;
}

export const reachesModel = (): boolean => hasConnectedModel() && !isBrowserOffline();
