import { russianTextOf } from '../../../core/i18n/englishTexts.ts';
import { isImageAttachment } from '../../../core/images/imageTypes.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { peopleCalled } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { ShelfReply } from '../../../core/text/shelfReply.ts';
import { splitStickers } from '../../../ui/stickers/stickerMarker.ts';
import type { ProposedAction, RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';
import { isErrand } from '../../engine/parser/tasks/errands.ts';
import { type KnownNames, withoutNames } from '../../engine/parser/withoutNames.ts';
import { parseArchiveAllTasks } from '../../engine/requests/archiveAllTasks.ts';
import { isRetryWriteRequest } from '../../engine/requests/followUps.ts';
import { buildGenerateImageAction } from '../../engine/requests/imageQuery.ts';
import { isNewImageRequest } from '../../engine/requests/pictures.ts';
import { type ChatSession, replyMode, targetWorkspaceId } from '../chatSession.ts';
import type { AssistantThread, ThreadMessage } from '../thread/assistantThread.ts';
import { hasConnectedModel } from './connectedModel.ts';
import { defaultAttachmentPrompt } from './defaultAttachmentPrompt.ts';

/** One message of the user and what was true when it was sent. */
export interface Turn {
  session: ChatSession;
  thread: AssistantThread;
  workspaceId: string;
  mode: string;
  messageId: string;
  text: string;
  /** What the records are called, as far as this device knows: the people, and beside no model the stock. */
  names: KnownNames;
  /** The text as the model reads it. */
  displayText: string;
  attachments: readonly RequestAttachment[];
  /** The user wants a failed write repeated. */
  isRetry: boolean;
  /** The thread before this message. */
  earlier: readonly ThreadMessage[];
  /** What of the message a sheet does not take into account. */
  unread?: readonly string[];
}

/** An answer made on the device. */
export interface LocalReply extends ShelfReply {
  actions?: readonly ProposedAction[];
  /** Where its proposals are to be confirmed, when that is not the current workspace. */
  gate?: ChatSession['gate'];
}

/** Answers a turn without the model, or leaves it to the next one with null. */
export type Shortcut = (turn: Turn) => LocalReply | null | Promise<LocalReply | null>;

export function beginTurn(
  session: ChatSession,
  messageId: string,
  written: string,
  sent: readonly RequestAttachment[],
): Turn {
  const { thread } = session;
  // Without a language model only Russian is understood, also where the application itself offers the words in English.
  const text = (!hasConnectedModel() && russianTextOf(written)) || written;
  const earlier = thread.messages.filter(({ id }) => id !== messageId);
  const isRetry = isRetryWriteRequest(text, lastTexts(earlier, 'assistant', 8));
  const attachments = isRetry && sent.length === 0 ? lastPhotos(earlier) : sent;
  const { text: words, stickers } = splitStickers(text);
  const displayText = words || stickers.map(({ label }) => label).join(', ') || defaultAttachmentPrompt(attachments);
  const place = { workspaceId: targetWorkspaceId(session), mode: replyMode(session) };
  const names = { people: session.assigneeCandidates.map(({ name, label }) => name ?? label) };
  return { session, thread, ...place, messageId, text, names, displayText, attachments, isRetry, earlier };
}

/** What the user wants is read from this: a name asks for no file, no picture and no answer. */
export const unnamed = onceForEach(({ text, names }: Pick<Turn, 'text' | 'names'>): string =>
  withoutNames(text, names),
);

export const lastTexts = (messages: readonly ThreadMessage[], role: ThreadMessage['role'], count: number): string[] =>
  messages
    .filter((message) => message.role === role)
    .slice(-count)
    .map(({ content }) => content);

function lastPhotos(earlier: readonly ThreadMessage[]): RequestAttachment[] {
  const photos = earlier.slice(-12).map(({ role, attachments }) => (role === 'user' && attachments) || []);
  return photos.findLast((files) => files.some(isImageAttachment))?.filter(isImageAttachment) ?? [];
}

/** The action that draws what the turn asks for; null when it asks for no picture. */
export function askedPicture(turn: Turn): ProposedAction | null {
  const { session, text, isRetry, earlier } = turn;
  const said = unnamed(turn);
  if (!isNewImageRequest(said, isRetry) || parseArchiveAllTasks(said) || isErrand(said)) return null;
  // «Марат, сфоткай витрину»
  const [addressed, order] = text.split(/[,:]/, 2);
  if (order && peopleCalled(addressed, session.assigneeCandidates, ({ name, label }) => name ?? label).length > 0)
    return null;
  return buildGenerateImageAction(text, lastTexts(earlier, 'user', 8), session.memory.lastImageQuery);
}

export const workingText = (kind: 'image' | 'document'): string => (kind === 'image' ? 'Рисую…' : 'Собираю…');
