import type { AssigneeCandidate } from '../../core/tasks/assignees/assigneeMatching.ts';
import type { TeamBriefing } from '../../core/tasks/briefing.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import type { ToastApi } from '../../ui/toast/useToast.ts';
import type { ActionGateContext } from '../engine/actions/gate.ts';
import type { ProposedAction } from '../engine/orchestrator/requestTypes.ts';
import { type ChatStateStore, createChatState } from './chatState.ts';
import type { DeliveredFile, ReportSheetState } from './pipeline/reportSheetState.ts';
import { type AssistantThread, threadOf } from './thread/assistantThread.ts';

/** Who is talking and where. The screen keeps these current, so read them again after every wait. */
export interface ChatSurroundings {
  userId: string;
  authorName: string;
  /** The current workspace: actions, reports and lookups work in it. */
  workspace: Workspace | null;
  /** The thread lives here, whichever workspace is current. */
  personalWorkspaceId: string | null;
  workspaces: readonly Workspace[];
  gate: ActionGateContext;
  assigneeCandidates: readonly AssigneeCandidate[];
  briefing: TeamBriefing | null;
  toast: ToastApi;
  /** Whether the user looks at the chat, and not at another view. */
  isShown: boolean;
  reloadProfile(): Promise<void>;
}

/** What the conversation remembers for as long as its screen lives. */
interface ChatMemory {
  sheet: ReportSheetState | null;
  deliveredFile: DeliveredFile | null;
  lastImageQuery: string;
  /** What «повтори» runs again. */
  lastRetryActions: ProposedAction[];
  lastSend: { text: string; at: number } | null;
  /** The row of a message whose send failed; the next try takes it over. */
  failedMessageId: string | null;
  isSending: boolean;
  expectsReply: boolean;
}

/** All that the send pipeline, the executors and the job runner know of the screen: one object for its whole life. */
export interface ChatSession extends ChatSurroundings, ChatStateStore {
  readonly thread: AssistantThread;
  readonly memory: ChatMemory;
}

export function createChatSession(surroundings: ChatSurroundings): ChatSession {
  return {
    ...surroundings,
    ...createChatState(),
    get thread() {
      return threadOf(this.userId, this.personalWorkspaceId);
    },
    memory: {
      sheet: null,
      deliveredFile: null,
      lastImageQuery: '',
      lastRetryActions: [],
      lastSend: null,
      failedMessageId: null,
      isSending: false,
      expectsReply: false,
    },
  };
}

/** The mode of replies and notes that are made on the device. */
export const replyMode = ({ workspace }: Pick<ChatSurroundings, 'workspace'>): string =>
  workspace?.type === 'team' ? 'team_assistant' : 'personal_assistant';

/** The workspace that a request works in: the current one, else the personal one. */
export const targetWorkspaceId = (session: ChatSurroundings): string =>
  session.gate.workspaceId ?? session.personalWorkspaceId ?? '';
