import { emit } from '../events/windowEvents.ts';
import { deleteSnapshotsAbout, getSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { deviceValues, tabValues } from '../storage/storedValues.ts';

/** Where the device remembers which conversation is the chat of a space. */
export const teamConversationKey = (userId: string, workspaceId: string): string =>
  snapshotKey(['team-conv', userId, workspaceId]);

/** The person's own spaces and memberships, as the profile lists them. */
export const cabinetKey = (userId: string): string => `profile-live-${userId}`;

/**
 * Removes what the device holds of spaces that the person can't enter any more. Everything kept for a space has its id
 * in its key, but for the messages of its chat and the list in the profile. Unsent changes stay: they are the person's own words.
 */
export async function forgetSpaces(userId: string, workspaceIds: readonly string[]): Promise<void> {
  if (workspaceIds.length === 0) return;
  const ids = [...workspaceIds, cabinetKey(userId)];
  for (const workspaceId of workspaceIds) {
    const conversationId = (await getSnapshot<string>(teamConversationKey(userId, workspaceId)))?.data;
    if (!conversationId) continue;
    ids.push(conversationId);
    emit('doroz-chat-left', { conversationId });
  }
  for (const values of [deviceValues, tabValues]) {
    for (const key of values.keys()) if (ids.some((id) => key.includes(id))) values.remove(key);
  }
  await deleteSnapshotsAbout(ids);
}
