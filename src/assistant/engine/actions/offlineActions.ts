import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { specOf } from './table/actions.ts';

/** Whether an action can be carried out without a network, at once or through the offline queue. */
export function worksOffline({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>): boolean {
  const offline = specOf(type)?.offline ?? false;
  return typeof offline === 'function' ? offline(payload) : offline;
}
