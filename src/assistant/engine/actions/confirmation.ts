import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { isAutoRunnableType } from './actionTypes.ts';
import { specOf } from './table/actions.ts';
import { toolSpecForAction } from './toolName.ts';

/** Whether an action waits for the user before it runs. An order that several messages made up always does. */
export function needsConfirmation({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>): boolean {
  if (payload?._to_confirm === true || specOf(type)?.asks?.(payload ?? {})) return true;
  return toolSpecForAction(type, payload)?.needsConfirm ?? false;
}

/** Whether an action runs at once with the reply; types that nobody knows wait for the user. */
export function runsWithoutConfirmation(type: string, payload: ActionPayload = {}): boolean {
  return type === 'QUERY_WORKSPACE' || (isAutoRunnableType(type) && !needsConfirmation({ type, payload }));
}

/** The same action as a card that the user decides on before anything is stored. */
export const toConfirm = (action: ProposedAction): ProposedAction => ({
  ...action,
  payload: { ...action.payload, _to_confirm: true },
  requires_human_confirmation: true,
});
