import { emit } from '../events/windowEvents.ts';
import { navigate } from './views.ts';

/** Asks a card screen to open one card; it may not be mounted yet, or show another workspace. */
export interface EntityOpenRequest {
  id: string;
  workspaceId?: string;
  /** Open a task only for accepting or declining the assignment. */
  handshakeOnly?: boolean;
}

/**
 * Requests wait here until a screen takes them. The event is only the hint to look; a screen that mounts later looks by
 * itself. Of the two kinds of cards only the newest request waits.
 */
interface Pending {
  task: EntityOpenRequest | null;
  inventory: EntityOpenRequest | null;
  reportSection: string | null;
  documentSource: string | null;
}

const NOTHING: Pending = { task: null, inventory: null, reportSection: null, documentSource: null };
const pending: Pending = { ...NOTHING };

/** The frame has refused the section, and nothing may open by itself once it is allowed. */
export const forgetOpenRequests = (): void => void Object.assign(pending, NOTHING);

function take<Slot extends keyof typeof pending>(slot: Slot): (typeof pending)[Slot] {
  const request = pending[slot];
  pending[slot] = null as (typeof pending)[Slot];
  return request;
}

export function requestOpenTask(request: EntityOpenRequest): void {
  if (!request.id) return;
  Object.assign(pending, { task: request, inventory: null });
  emit('open-task', request);
}

function requestOpenInventory(request: EntityOpenRequest): void {
  if (!request.id) return;
  Object.assign(pending, { inventory: request, task: null });
  emit('open-inventory', request);
}

export const takePendingTaskOpen = () => take('task');
export const takePendingInventoryOpen = () => take('inventory');
export const peekPendingTaskOpen = () => pending.task;
export const peekPendingInventoryOpen = () => pending.inventory;

/** Opens a card from anywhere. One that is not saved yet has no card of its own: its list is shown. */
export function openEntity(kind: string, id: string, workspaceId?: string): void {
  if (kind === 'memory' || kind === 'problem') return;
  const isMovement = kind === 'event';
  const cardId = id.trim();
  const isSaved = cardId !== '' && !/^(local|tmp)-/.test(cardId);
  if (isSaved && isMovement) requestOpenInventory({ id: cardId, workspaceId });
  if (isSaved && !isMovement) requestOpenTask({ id: cardId, workspaceId });
  navigate({ view: isMovement ? 'resources' : 'tasks', workspaceId });
}

export function openTaskFromNotification(entityId?: string, workspaceId?: string, handshakeOnly = false): void {
  if (entityId) requestOpenTask({ id: entityId, workspaceId, handshakeOnly });
  navigate({ view: 'tasks', workspaceId });
}

/** Shows the reports tab at one of its sections, such as "warehouse-statement". */
export function openReportInAnalytics(section: string): void {
  pending.reportSection = section;
  navigate('analytics');
  // The frame has switched by the next turn.
  setTimeout(() => emit('doroz-reports-focus', section));
}

export const takePendingReportSection = () => take('reportSection');

/** Shows the document library with the document made from this source, such as `task:<id>`. */
export function openDocumentSource(source: string): void {
  pending.documentSource = source;
  navigate('documents');
  emit('open-document-source', source);
}

export const takePendingDocumentSource = () => take('documentSource');
