import { deviceValues } from '../storage/storedValues.ts';
import type { Workspace } from './workspaceContext.ts';

const selectionKey = (userId: string) => `doroz_workspace_id:${userId}`;
/** Selections of earlier versions, from before a device had several users. */
const LEGACY_KEYS = ['doroz_workspace_id', 'vezeviri_workspace_id'];

export function readSelection(userId: string): string | null {
  return deviceValues.read(selectionKey(userId));
}

export function rememberedWorkspaceId(userId: string): string | null {
  return [selectionKey(userId), ...LEGACY_KEYS].map(deviceValues.read).find(Boolean) ?? null;
}

export function saveSelection(userId: string, workspaceId: string): void {
  if (!deviceValues.write(selectionKey(userId), workspaceId)) return;
  for (const key of LEGACY_KEYS) deviceValues.remove(key);
}

/** The first of the wanted spaces that the list holds, else the personal one, else any. */
export function chooseWorkspace(list: readonly Workspace[], wanted: (string | null)[]): string | null {
  const known = wanted.find((id) => list.some((workspace) => workspace.id === id));
  return known ?? (list.find((workspace) => workspace.type === 'personal') ?? list[0])?.id ?? null;
}
