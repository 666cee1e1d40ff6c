/*
 * Applies one action to a list of items and tallies what became of them. Unless every item fails,
 * the caller gets a BatchResult with the counts and error texts, and partlyDoneText turns the
 * counts into a sentence.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { ActionPayload, ActionRecord } from '../../engine/orchestrator/requestTypes.ts';
import { failureText } from './carrierMessage.ts';

export const objectsOf = (list: unknown): ActionPayload[] =>
  Array.isArray(list) ? list.filter((item) => item !== null && typeof item === 'object') : [];

export interface BatchResult extends ActionRecord {
  succeeded: number;
  failed: number;
  errors: string[];
  offline: boolean;
}

/** Items run one after another, and one that fails stops no other. The batch fails only when all of them did. */
export async function runBatch(
  items: readonly ActionPayload[],
  runItem: (item: ActionPayload) => Promise<{ offline: boolean }>,
): Promise<BatchResult> {
  const failures: unknown[] = [];
  let offline = false;
  for (const item of items) {
    try {
      // One offline item marks the whole batch, and later online ones do not clear the mark.
      if ((await runItem(item)).offline) offline = true;
    } catch (failure) {
      failures.push(failure);
    }
  }
  // Three failures out of three rethrow the first; two out of three return succeeded 1, failed 2.
  if (failures.length === items.length) throw failures[0];
  return {
    succeeded: items.length - failures.length,
    failed: failures.length,
    errors: failures.map(failureText),
    offline,
  };
}

export const partlyDoneText = ({ succeeded, failed }: Pick<BatchResult, 'succeeded' | 'failed'>): string =>
  tx('Готово {succeeded}, с ошибками {failed}', { succeeded, failed });
