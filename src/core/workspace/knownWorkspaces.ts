import { deviceValues } from '../storage/storedValues.ts';
import type { Workspace } from './workspaceContext.ts';

const knownKey = (userId: string) => `doroz_workspaces:${userId}`;

/**
 * The spaces last seen on this device. Read without waiting, so that the first frame already speaks in the words of the
 * current one; the offline snapshot holds the list where this storage is full or forbidden.
 */
export function readKnownWorkspaces(userId: string): Workspace[] {
  const list = deviceValues.readJson(knownKey(userId));
  return Array.isArray(list) ? list : [];
}

export function keepKnownWorkspaces(userId: string, list: readonly Workspace[]): void {
  deviceValues.writeJson(knownKey(userId), list);
}
