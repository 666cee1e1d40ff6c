import { distinctIds } from '../records/ids.ts';
import { isBrowserOffline } from './connectivity.ts';

export const ONLINE_ONLY_MESSAGE = 'Нет сети — это только онлайн.';
export const OFFLINE_DRAFT_MESSAGE = 'Нет сети — в черновик.';

/** What may be written offline although others change it too: the queue knows how to replay these safely. */
const QUEUEABLE_TABLES = ['assets', 'asset_sections', 'inventory_events', 'tasks', 'documents'];

let teamWorkspaceIds = new Set<string>();

/** The workspace provider calls it whenever the list of spaces changes. */
export function setTeamWorkspaceIds(ids: readonly (string | null | undefined)[]): void {
  teamWorkspaceIds = new Set(distinctIds(ids));
}

const isTeamWorkspace = (workspaceId: string): boolean => teamWorkspaceIds.has(workspaceId);

export const isOfflineInTeamWorkspace = (workspaceId: string | null | undefined): boolean =>
  Boolean(workspaceId) && isBrowserOffline() && isTeamWorkspace(String(workspaceId));

/** Refuses a write that has to wait for the network. */
export function assertOnlineForTeamWrite(workspaceId: string | null | undefined, table?: string): void {
  if (isOfflineInTeamWorkspace(workspaceId) && !(table && QUEUEABLE_TABLES.includes(table))) {
    throw new Error(ONLINE_ONLY_MESSAGE);
  }
}
