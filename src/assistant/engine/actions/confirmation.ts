import type { ActionPayload, ProposedAction } from '../orchestrator/requestTypes.ts';
import { isAutoRunnableType } from './actionTypes.ts';
import { inventoryToolName, toolSpecForAction } from './toolName.ts';

const ALWAYS_ASKED = new Set([
  'ARCHIVE_TASKS_BATCH',
  'DELETE_INVENTORY_EVENT_DRAFT',
  'UPDATE_ASSETS_BATCH',
  'UPDATE_DOCUMENTS_BATCH',
]);
const ASKED_MOVEMENTS = new Set(['inventory.write_off', 'money.transfer']);

/** An edit of a document that only throws it away. */
export const goesToTrash = ({ archive, is_archived }: ActionPayload): boolean =>
  archive === true || is_archived === true;

/** Whether an action waits for the user before it runs. An order that several messages made up always does. */
export function needsConfirmation({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>): boolean {
  if (ALWAYS_ASKED.has(type) || payload?._to_confirm === true) return true;
  if (type === 'CREATE_INVENTORY_EVENT_DRAFT') return ASKED_MOVEMENTS.has(inventoryToolName(payload ?? {}));
  if (type === 'UPDATE_DOCUMENT_DRAFT') return goesToTrash(payload ?? {});
  return toolSpecForAction(type, payload)?.needsConfirm ?? false;
}

/** Whether an action runs at once with the reply; types that nobody knows wait for the user. */
export function runsWithoutConfirmation(type: string, payload: ActionPayload = {}): boolean {
  return type === 'QUERY_WORKSPACE' || (isAutoRunnableType(type) && !needsConfirmation({ type, payload }));
}
