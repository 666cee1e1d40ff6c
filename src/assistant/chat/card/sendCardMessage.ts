import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { cleanAttachments, insertCardChatMessage } from '../../../core/tasks/cardThread.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { russian } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { playSound } from '../../../ui/sound/playSound.ts';
import { isStickerOnly } from '../../../ui/stickers/stickerMarker.ts';
import { transcribeVoice } from '../../../ui/voice/transcribeVoice.ts';
import { isMeaningfulTranscript } from '../../../ui/voice/transcriptFilter.ts';
import { filterProposedActions } from '../../engine/actions/actionFilters.ts';
import { type PendingAction, readPendingActions } from '../../engine/actions/chatRecords.ts';
import { runsWithoutConfirmation } from '../../engine/actions/confirmation.ts';
import { type ExecutedAction, savedResultsSummary } from '../../engine/actions/operationResult.ts';
import { looksLikeActionJson, MODEL_NO_REPLY_MESSAGE, PREPARED } from '../../engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../engine/actions/sanitizeReply.ts';
import { compactHistory } from '../../engine/orchestrator/compactHistory.ts';
import { unwrapAssistantText } from '../../engine/orchestrator/replyText.ts';
import type { OrchestratorResponse, RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';
import { BEFORE_NOTE, unquoted } from '../../engine/parser/namePattern.ts';
import { restoreComposer } from '../chatState.ts';
import { readRow } from '../executor/findRecord.ts';
import { writeComment } from '../executor/taskParts.ts';
import { prepareChatAttachment } from '../pipeline/chatAttachments.ts';
import { defaultAttachmentPrompt } from '../pipeline/defaultAttachmentPrompt.ts';
import { fileTextBlocks, prepareForModel } from '../pipeline/modelAttachments.ts';
import { callOrchestrator } from '../pipeline/orchestratorClient.ts';
import { type CardTalk, threadKeyOf } from './cardTalk.ts';
import type { GuardianMessage } from './guardianStorage.ts';
import { runCardAction } from './runCardAction.ts';

const CONTEXT_MAX_LENGTH = 600;

/** The row of a message that was not answered; the next try takes it over. */
const unansweredIds = new WeakMap<CardTalk['chat'], string>();

/** Sends the given text and files, else the composer's. Never rejects: what was not answered goes back into the composer. */
export async function sendCardMessage(
  talk: CardTalk,
  givenText?: string,
  givenFiles: readonly RequestAttachment[] = [],
): Promise<void> {
  const { chat } = talk;
  const state = chat.getState();
  const isTyped = givenText === undefined;
  const text = (givenText ?? state.input).trim();
  const files = isTyped ? state.attachments : givenFiles;
  if (!text && files.length === 0) return;
  // A recording exists nowhere else.
  if (state.busy) return givenFiles.length > 0 ? restoreComposer(chat, text, givenFiles) : undefined;

  const asks = !isStickerOnly(text) || files.length > 0;
  chat.setState({ busy: asks, error: null, ...(isTyped && { input: '', attachments: [] }) });
  const own = show(talk, {
    role: 'user',
    content: text,
    attachments: files.length > 0 ? cleanAttachments(files) : null,
  });
  const id = unansweredIds.get(chat) ?? newUuid();
  unansweredIds.delete(chat);
  const stored = store(talk, own, id).then(() => playSound('sent'));
  if (!asks) return stored;
  try {
    const comment = files.length === 0 && text.match(COMMENT)?.groups?.said;
    const reply = comment ? await addComment(talk, comment, id) : await ask(talk, text, files);
    await stored;
    await takeReply(talk, reply, text);
  } catch (failure) {
    remove(talk, own);
    unansweredIds.set(chat, id);
    restoreComposer(chat, text, files);
    chat.setError(describeError(failure));
  } finally {
    chat.setState({ busy: false });
  }
}

/** The assistant hears the words, the user sees the note. False when the recording could not be stored. */
export async function sendCardVoice(talk: CardTalk, recording: File): Promise<boolean> {
  const { name, type, size } = recording;
  const url = URL.createObjectURL(recording);
  const placeholder = show(talk, {
    role: 'user',
    content: '',
    attachments: [{ url, name, type: type || 'audio/webm', size }],
  });
  talk.chat.setState({ uploading: true });
  const [heard, attachment] = await Promise.all([
    transcribeVoice(recording).catch(() => ''),
    prepareChatAttachment(recording, talk.workspace.id).catch(() => null),
  ]);
  talk.chat.setState({ uploading: false });
  remove(talk, placeholder);
  URL.revokeObjectURL(url);
  if (attachment) await sendCardMessage(talk, isMeaningfulTranscript(heard) ? heard : '', [attachment]);
  return attachment !== null;
}

/** «комментарий: ключи у охраны»: the words go under the task as they are, whoever reads orders here. */
const COMMENT = russian`^(?:(?:добавь|напиши|запиши|оставь)(?:те)? )?комментарий(?: к (?:этой )?задаче)?${BEFORE_NOTE}(?<said>.{1,10000})$`;

async function addComment({ card, userId, workspace, candidates }: CardTalk, said: string, id: string) {
  const task = await readRow<Task>('tasks', workspace.id, card.entityId);
  if (!task) throw new Error('Запись недоступна в этом пространстве.');
  const author_name = candidates.find((person) => person.id === userId)?.name ?? 'Участник';
  const comment = { id, workspace_id: workspace.id, content: unquoted(said), author_id: userId, author_name };
  return { user_message: await writeComment(task, comment), proposed_actions: [] };
}

async function ask({ card, workspace, messages }: CardTalk, text: string, files: readonly RequestAttachment[]) {
  const attachments = await prepareForModel(files);
  return callOrchestrator({
    message: [text || defaultAttachmentPrompt(files), ...fileTextBlocks(attachments)].join('\n\n'),
    history: compactHistory(messages.map(({ role, content }) => ({ role, content }))),
    attachments,
    context: {
      entity_type: card.entityType,
      entity_id: card.entityId,
      entity_title: card.entityTitle,
      entity_context: card.entityContext.slice(0, CONTEXT_MAX_LENGTH),
    },
    context_type: 'card',
    action_mode: 'discuss',
    workspace_id: workspace.id,
    workspace_type: workspace.type,
    ai_private: workspace.ai_private === true,
  });
}

async function takeReply(talk: CardTalk, reply: OrchestratorResponse, message: string): Promise<void> {
  const proposed = readPendingActions(reply.proposed_actions).map((action) => ({
    ...action,
    id: action.id || newUuid(),
    message,
  }));
  const edits = filterProposedActions(proposed, { actionMode: 'discuss', contextType: 'card', message });
  const waiting = edits.filter((action) => !runsWithoutConfirmation(action));
  const outcomes: ExecutedAction[] = [];
  // One after another: each edit of the description starts from what the one before has written.
  for (const action of edits) if (!waiting.includes(action)) outcomes.push(await runCardAction(talk, action));
  const said = waiting.length > 0 ? { ...reply, user_message: announced(reply, waiting, message) } : reply;
  const answer = show(talk, {
    role: 'assistant',
    content: replyText(said, outcomes),
    proposed_actions: waiting.length > 0 ? waiting : null,
  });
  playSound('reply');
  await store(talk, answer);
}

/** Beside a card that waits nothing is told as done. */
const announced = ({ user_message }: OrchestratorResponse, waiting: readonly PendingAction[], message: string) =>
  sanitizeAssistantReply(unwrapAssistantText(user_message), waiting, 'confirm', message) || PREPARED;

/** The model wrote its words before anything was done: they stand only when all went as it meant. */
function replyText({ user_message }: OrchestratorResponse, outcomes: readonly ExecutedAction[]): string {
  const said = unwrapAssistantText(user_message).trim();
  const wentAsMeant = outcomes.every(({ ok, action }) => ok && !action.result?.summary);
  if (said && !looksLikeActionJson(said) && wentAsMeant) return said;
  return outcomes.length > 0 ? savedResultsSummary(outcomes) : tx(MODEL_NO_REPLY_MESSAGE);
}

function show(talk: CardTalk, fields: Omit<GuardianMessage, 'created_at'>): GuardianMessage {
  const message = { ...fields, created_at: currentTime().toISOString() };
  talk.changeMessages((messages) => [...messages, message]);
  return message;
}

const remove = (talk: CardTalk, message: GuardianMessage) =>
  talk.changeMessages((messages) => messages.filter((other) => other !== message));

const store = (talk: CardTalk, { role, content, attachments }: GuardianMessage, id?: string) =>
  insertCardChatMessage({ ...threadKeyOf(talk), id, role, content, attachments });
