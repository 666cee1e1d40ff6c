import { deviceValues } from '../../../core/storage/storedValues.ts';

const STORAGE_KEY = 'doroz:assistant-model';

/** Each answer of the service says whether a language model is behind it. */
export function noteConnectedModel({ headers }: Response): void {
  const told = headers.get('x-language-model');
  if (told) deviceValues.write(STORAGE_KEY, told);
}

/** What the service said last. Before its first word the device answers as if there were none. */
export const hasConnectedModel = (): boolean => deviceValues.read(STORAGE_KEY) === 'connected';
