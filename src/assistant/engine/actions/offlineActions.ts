import type { ProposedAction } from '../orchestrator/requestTypes.ts';

const QUEUED = new Set([
  'CREATE_TASK_DRAFT',
  'CREATE_ASSET_DRAFT',
  'CREATE_ASSET_SECTION_DRAFT',
  'CREATE_INVENTORY_EVENT_DRAFT',
  'UPDATE_ASSET_DRAFT',
  'UPDATE_ASSETS_BATCH',
  'UPDATE_INVENTORY_EVENT_DRAFT',
  'OPEN_APP_VIEW',
]);

/** Whether an action can be carried out without a network, at once or through the offline queue. */
export function worksOffline({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>): boolean {
  if (type === 'UPDATE_PROFILE_DRAFT') return Object.keys(payload).every((key) => key === 'language');
  if (type === 'UPDATE_TASK_DRAFT') {
    // Assignees, the stored description and the proof for a finished task are read from the server.
    const needsServer = 'assignee_name' in payload || 'description' in payload || payload.status === 'done';
    return Boolean(payload.id) && !needsServer;
  }
  return QUEUED.has(type);
}
