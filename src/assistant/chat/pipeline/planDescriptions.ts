/*
 * Compares the stock with the batch updates in a reply and queues a job for the items that would
 * still lack a description.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { loadAssistantWarehouse } from '../../../core/warehouse/assistantWarehouse.ts';
import type { ProposedAction } from '../../engine/orchestrator/requestTypes.ts';
import { assetsWithoutDescription, isDescribeAllRequest } from '../jobs/describeItems.ts';
import { JOB_STEP_SIZE } from '../jobs/jobStepSize.ts';
import { queueDescribeJob } from '../jobs/jobStore.ts';
import type { Turn } from './turn.ts';

/** Makes a job of the items that a request to describe them all leaves after the reply's actions. Gives the plan's line. */
export async function planDescriptions(
  { session, text, workspaceId }: Turn,
  actions: readonly ProposedAction[],
): Promise<string> {
  if (!isDescribeAllRequest(text) || !session.gate.canEdit) return '';
  // Items come from a model's payload, so a missing list or a null item is tolerated. One with an
  // empty description isn't counted and stays for the job. With ten items undescribed and three of
  // them described here, seven are queued.
  const described = new Set(
    actions
      .flatMap(
        ({ type, payload }) => (type === 'UPDATE_ASSETS_BATCH' && Array.isArray(payload.items) && payload.items) || [],
      )
      .filter((item) => item?.description)
      .map(({ id }) => id),
  );
  // A failure is shown in the session and gives an empty plan instead of rejecting, so the caller
  // can still save the reply.
  try {
    const { assets } = await loadAssistantWarehouse(workspaceId);
    const items = assetsWithoutDescription(assets).filter(({ id }) => !described.has(id));
    if (items.length === 0) return '';
    queueDescribeJob({ workspaceId, userId: session.userId, originText: text, items });
    return `План: ${items.length} без описания. Пакетами по ${JOB_STEP_SIZE}.`;
  } catch (failure) {
    session.setError(describeError(failure));
    return '';
  }
}
