/*
 * Carries one turn through the assistant's service. The turn becomes a request, the reply's
 * proposed actions are reworked on the device, and the result is handed on to be stored and run.
 * Attachments are prepared first, because the texts of files become part of the message. The
 * workspace is compared again after the wait, since the user may have switched meanwhile. Earlier
 * messages go through historyEntry, which writes the outcome of their actions into their text, and
 * are then compacted together.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { cleanAttachments } from '../../../core/tasks/cardThread.ts';
import { hasAdultContent } from '../../../core/text/adultContent.ts';
import { withDeviceActions } from '../../engine/actions/deviceActions.ts';
import { checkActionAllowed } from '../../engine/actions/gate.ts';
import { compactHistory } from '../../engine/orchestrator/compactHistory.ts';
import type { HistoryEntry, OrchestratorRequest, RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';
import { WITHOUT_MODEL } from '../../engine/orchestrator/withoutModel.ts';
import { targetWorkspaceId } from '../chatSession.ts';
import type { ThreadMessage } from '../thread/assistantThread.ts';
import { postAssistantNote } from '../thread/messageEdits.ts';
import { describeSendFailure } from './describeSendFailure.ts';
import { fileTextBlocks, prepareForModel } from './modelAttachments.ts';
import { askWhileConnected } from './orchestratorClient.ts';
import { planDescriptions } from './planDescriptions.ts';
import { saveReplyAndRunActions } from './saveReplyAndRun.ts';
import { askedPicture, type Turn } from './turn.ts';

/**
 * Characters of JSON for one message, not for the whole history: three messages with long results
 * can bring 18,000 before compactHistory gets them.
 */
const ACTION_RESULTS_HISTORY_MAX = 6000;

/**
 * Asks the assistant's service and acts on its reply. Rejects while no reply has come. Without a connection the chat is
 * free again at once, and the reply comes into the thread later.
 */
export async function askOrchestrator(turn: Turn): Promise<void> {
  const { session, text, workspaceId } = turn;
  // The defaults stand in for a missing workspace and for undefined fields. A null field would
  // pass through as null.
  const { type = 'personal', ai_private = false } = session.workspace ?? {};
  const attachments = await prepareForModel(turn.attachments);
  // The shown text and the sent one can differ, so both are searched. A hit in either one turns
  // action_mode to 'discuss' and is also passed to withDeviceActions.
  const isAdultTopic = hasAdultContent(`${turn.displayText}\n${text}`);
  // original_message is the turn's text as it stands, while message is assembled from the shown
  // text, a note on the delivered file and the file texts. For imports_lists the gate is asked
  // about an empty draft, and null means that it has no objection.
  const request: OrchestratorRequest = {
    request_id: newUuid(),
    user_message_id: turn.messageId,
    original_message: text,
    original_attachments: cleanAttachments(turn.attachments),
    message: modelMessage(turn, attachments),
    history: compactHistory(turn.earlier.map(historyEntry)),
    attachments,
    workspace_id: workspaceId,
    workspace_type: type,
    action_mode: isAdultTopic ? 'discuss' : 'create',
    context_type: 'main',
    ai_private,
    imports_lists: checkActionAllowed({ type: 'CREATE_ASSET_DRAFT', payload: {} }, session.gate) === null,
  };
  const reply = await askWhileConnected(session.userId, request, (failure) =>
    session.setError(describeSendFailure(failure)),
  );
  // An empty reply ends the turn with a note. A rejection isn't caught here and reaches the
  // caller.
  if (!reply) return void postAssistantNote(turn.thread, tx('Сеть пропала — продолжу, как появится связь.'), turn.mode);
  // The service has stored the reply; its actions wait as cards for the user's return.
  if (targetWorkspaceId(session) !== workspaceId) return;

  const processed = withDeviceActions(reply.proposed_actions, {
    text,
    waiting: reply.waiting_actions ?? [],
    attachments,
    isAdultTopic,
    picture: askedPicture(turn),
    canEdit: session.gate.canEdit,
  });
  // A reply without user_message counts as the model's, because the negated undefined is true.
  const hasModel = !reply.user_message?.startsWith(WITHOUT_MODEL.talk);
  // The processed actions are passed, not the raw ones, so that items which the final list
  // describes aren't queued again.
  const plan = hasModel ? await planDescriptions(turn, processed.actions) : '';
  await saveReplyAndRunActions(turn, { ...processed, reply, plan });
}

function modelMessage({ session, displayText }: Turn, attachments: readonly RequestAttachment[]): string {
  const file = session.memory.deliveredFile;
  const fileFact =
    file &&
    `Факт: в этом чате уже лежит файл «${file.title}» (карточка выше). Не отправляй в раздел документов и не говори, что PDF делает кнопка экспорта. «Где» = этот файл.`;
  // The fact about the file comes first, and missing or empty parts leave no blank paragraphs
  // behind.
  return [fileFact, displayText, ...fileTextBlocks(attachments)].filter(Boolean).join('\n\n');
}

export function historyEntry({ role, content, proposed_actions }: ThreadMessage): HistoryEntry {
  if (!proposed_actions?.length) return { role, content };
  // Keys set to undefined vanish in JSON.stringify, which is how rows and totals stay out. A
  // missing result is passed on as it is.
  const results = proposed_actions.map(({ id, type, status, payload, result }) => ({
    ...{ id, type, status, payload },
    // The summary of a question tells its rows too.
    result: result && { ...result, rows: undefined, totals: undefined },
  }));
  // The cut goes by length alone and may fall inside a value, so this is text to be read and can't
  // be parsed back.
  const cut = JSON.stringify(results).slice(0, ACTION_RESULTS_HISTORY_MAX);
  return { role, content: `${content}\nРезультаты действий: ${cut}` };
}
