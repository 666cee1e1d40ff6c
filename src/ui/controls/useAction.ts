import { useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { useToast } from '../toast/useToast.ts';
import { useReentryLock } from './useReentryLock.ts';

export interface Action {
  isBusy: boolean;
  /** The `key` of the work that runs, such as the id of its row. */
  busyKey: string | null;
  /**
   * Does the work, unless one runs already. A failure is told in a toast under the translated title, or handed to the
   * function given in its place. Gives what the work gave; undefined when it failed or was not begun.
   */
  run: <Result>(
    onFailure: string | ((failure: unknown) => void),
    work: () => Promise<Result>,
    key?: string,
  ) => Promise<Result | undefined>;
}

/** What a button does: one thing at a time, shown as busy, with its failure told. */
export function useAction(): Action {
  const toast = useToast();
  const lock = useReentryLock();
  const [busyKey, setBusyKey] = useState<string | null>(null);

  const run: Action['run'] = async (onFailure, work, key = '') => {
    if (!lock.tryLock()) return;
    setBusyKey(key);
    try {
      return await work();
    } catch (failure) {
      if (typeof onFailure === 'string') toast.error(onFailure, describeError(failure));
      else onFailure(failure);
    } finally {
      setBusyKey(null);
      lock.unlock();
    }
  };
  return { isBusy: busyKey !== null, busyKey, run };
}
