import type { OrchestratorResponse, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { SignedInCaller } from '../_shared/backend.ts';
import type { WorkspaceAccess } from '../_shared/workspaceAccess.ts';
import type { AssistantRequest } from './readRequest.ts';
import { storable } from './storable.ts';

/** A request with whoever sent it and the space that it is about. */
export interface Conversation {
  caller: SignedInCaller;
  asked: AssistantRequest;
  access: WorkspaceAccess;
}

export interface Reply {
  text: string;
  actions: ProposedAction[];
  /** What had no room in it, to be stored with it. */
  waiting?: ProposedAction[];
  /** How many actions wait for «дальше» behind it. */
  waits?: number;
}

export const say = (text: string): Reply => ({ text, actions: [] });

/** The reply as the client reads it. */
export function responseOf(
  { text, actions, waiting = [], waits = 0 }: Reply,
  isTeam: boolean,
  correlationId: string,
): OrchestratorResponse {
  const response: OrchestratorResponse = {
    user_message: text,
    proposed_actions: actions,
    mode: isTeam ? 'team_assistant' : 'personal_assistant',
    correlation_id: correlationId,
    ...(waits > 0 && { waits }),
    ...(waiting.length > 0 && { waiting_actions: waiting }),
  };
  return JSON.parse(JSON.stringify(response), storable);
}
