import { useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { useToast } from '../toast/useToast.ts';

export interface Action {
  isBusy: boolean;
  /** The `key` of each work that runs, such as the id of its row. */
  busyKeys: ReadonlySet<string>;
  /**
   * Does the work, unless one of the same `key` runs already. A failure is told in a toast under the translated title, or
   * handed to the function given in its place. Gives what the work gave; undefined when it failed or was not begun.
   */
  run: <Result>(
    onFailure: string | ((failure: unknown) => void),
    work: () => Promise<Result>,
    key?: string,
  ) => Promise<Result | undefined>;
}

/** What a button does: one thing at a time, for each row of a list, shown as busy, with its failure told. */
export function useAction(): Action {
  const toast = useToast();
  // A second tap may come before the next render.
  const [running] = useState(() => new Set<string>());
  const [busyKeys, setBusyKeys] = useState<ReadonlySet<string>>(running);

  const run: Action['run'] = async (onFailure, work, key = '') => {
    if (running.has(key)) return;
    running.add(key);
    setBusyKeys(new Set(running));
    try {
      return await work();
    } catch (failure) {
      if (typeof onFailure === 'string') toast.error(onFailure, describeError(failure));
      else onFailure(failure);
    } finally {
      running.delete(key);
      setBusyKeys(new Set(running));
    }
  };
  return { isBusy: busyKeys.size > 0, busyKeys, run };
}
