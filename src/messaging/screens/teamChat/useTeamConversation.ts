import { type Loaded, useLoader } from '../../../core/live/useLoader.ts';
import { teamConversationKey } from '../../../core/workspace/forgetSpaces.ts';
import { ensureTeamGroupConversation } from '../../data/conversations.ts';

/** The id of a space's chat. The device remembers it, so that the chat opens at once, and offline. */
export function useTeamConversation(userId: string, workspaceId: string, active: boolean): Loaded<string> {
  return useLoader({
    key: teamConversationKey(userId, workspaceId),
    read: () => ensureTeamGroupConversation(workspaceId),
    copy: true,
    active,
  });
}
