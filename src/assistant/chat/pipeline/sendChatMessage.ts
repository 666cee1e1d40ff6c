/*
 * Takes a message from the composer or a caller, shows it at once and gets it answered. A lone
 * sticker is answered with a sticker after a pause; anything else becomes a turn that the device's
 * shortcuts try first and the orchestrator takes if none replies. `memory.isSending` admits one
 * send at a time, and `memory.failedMessageId` carries the id of a failed message over to the next
 * one.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { cleanAttachments } from '../../../core/tasks/cardThread.ts';
import { playSound } from '../../../ui/sound/playSound.ts';
import { pickReplySticker } from '../../../ui/stickers/replySticker.ts';
import { isStickerOnly, splitStickers, stickerMarker } from '../../../ui/stickers/stickerMarker.ts';
import type { RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';
import { type ChatSession, replyMode } from '../chatSession.ts';
import { restoreComposer } from '../chatState.ts';
import { runAssistantJob } from '../jobs/runAssistantJob.ts';
import { loadChatHistory } from '../thread/loadChatHistory.ts';
import { postAssistantNote } from '../thread/messageEdits.ts';
import { newMessage, storeMessage } from '../thread/storeMessage.ts';
import { describeSendFailure } from './describeSendFailure.ts';
import { askOrchestrator } from './orchestratorRound.ts';
import { replyWithActions } from './replyWithActions.ts';
import { answerLocally } from './shortcuts.ts';
import { beginTurn } from './turn.ts';

/**
 * A text repeated after 4999 ms is dropped, after 5000 ms it is sent. A dropped press does not
 * restart the window.
 */
const SEND_REPEAT_WINDOW_MS = 5000;
const STICKER_REPLY_DELAY_MS = 1000;

/**
 * Sends the given text and files, else those of the composer, and resolves when the reply is shown. Never rejects: a
 * failure goes to the error line, and what was sent goes back into the composer.
 */
export async function sendChatMessage(
  session: ChatSession,
  givenText?: string,
  givenFiles?: readonly RequestAttachment[],
): Promise<void> {
  const { memory } = session;
  const state = session.getState();
  const text = (givenText ?? state.input).trim();
  const files = givenFiles ?? state.attachments;
  if (!text && files.length === 0) return;
  // No `await` stands between this check and the line that sets the flag, so two calls in a row
  // cannot both pass.
  if (memory.isSending || !session.personalWorkspaceId) {
    if (!session.personalWorkspaceId) session.setError(tx('Личное пространство ещё загружается'));
    // A recording exists nowhere else.
    if (givenFiles?.length) restoreComposer(session, text, givenFiles);
    return;
  }
  const isSticker = isStickerOnly(text) && files.length === 0;
  // Text typed in the composer is not checked, nor are stickers and messages with files: these may
  // be repeated on purpose.
  if (givenText && !isSticker && files.length === 0 && isDoublePress(session, text)) return;

  memory.isSending = true;
  memory.expectsReply = true;
  // Empties just those parts of the composer that were taken from it. A caller that gives its own
  // text leaves the user's draft standing.
  session.setState({
    error: null,
    busy: !isSticker,
    ...(givenText === undefined && { input: '' }),
    ...(!givenFiles && { attachments: [] }),
  });
  try {
    await (isSticker ? exchangeStickers(session, text) : converse(session, text, files));
  } finally {
    memory.isSending = false;
    session.setState({ busy: false });
  }
}

/**
 * Also records the text as the last one sent, so call it once for each send and after the other
 * checks.
 */
function isDoublePress({ memory }: ChatSession, text: string): boolean {
  if (memory.lastSend?.text === text && Date.now() - memory.lastSend.at < SEND_REPEAT_WINDOW_MS) return true;
  memory.lastSend = { text, at: Date.now() };
  return false;
}

/** Shows the user's message at once and stores it on the side. */
function postUserMessage(
  { thread, memory }: ChatSession,
  content: string,
  files: readonly RequestAttachment[],
): string {
  // After a failure the next message takes over the id of the failed one, whatever its text, so a
  // row that was stored after all gets no twin.
  const message = newMessage(thread, {
    role: 'user',
    content,
    attachments: files.length > 0 ? cleanAttachments(files) : null,
    ...(memory.failedMessageId && { id: memory.failedMessageId }),
  });
  memory.failedMessageId = null;
  thread.append(message);
  // Not awaited: the reply does not wait for storage, and the sound is played only once the
  // message is stored.
  void storeMessage(thread, message.id).then((isStored) => isStored && playSound('sent'));
  return message.id;
}

async function exchangeStickers(session: ChatSession, text: string): Promise<void> {
  const { thread } = session;
  // The last of several stickers decides the reply. There is at least one, since the caller has
  // checked the text.
  const [sticker] = splitStickers(text).stickers.slice(-1);
  postUserMessage(session, text, []);
  await new Promise((resolve) => setTimeout(resolve, STICKER_REPLY_DELAY_MS));
  await postAssistantNote(thread, stickerMarker(pickReplySticker(sticker.id)), replyMode(session));
}

async function converse(session: ChatSession, text: string, files: readonly RequestAttachment[]): Promise<void> {
  const turn = beginTurn(session, postUserMessage(session, text, files), text, files);
  const { thread, messageId } = turn;
  thread.isHeld = true;
  try {
    const local = await answerLocally(turn);
    await (local ? replyWithActions(turn, local.reply) : askOrchestrator(turn));
    // Lowered before the reload and the job start, both of which outlive this call. The `finally`
    // does the same for a failed turn.
    thread.isHeld = false;
    void loadChatHistory(session);
    if (!local) void runAssistantJob(session);
  } catch (failure) {
    // The message leaves the thread because its text returns to the composer; its id is kept for
    // the next try. The failure ends here and does not reach the caller.
    thread.remove(messageId);
    session.memory.failedMessageId = messageId;
    session.setError(describeSendFailure(failure));
    restoreComposer(session, text, files);
  } finally {
    thread.isHeld = false;
  }
}
