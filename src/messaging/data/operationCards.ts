import { supabase } from '../../core/backend/client.ts';
import { sessionUserId } from '../../core/backend/session.ts';
import { tx } from '../../core/i18n/translate.ts';
import {
  formatOperationCard,
  type OperationCardInput,
  parseOperationCard,
  withOpenLink,
} from '../../core/records/cardText.ts';
import { hasAdultContent } from '../../core/text/adultContent.ts';
import { splitStickers } from '../../ui/stickers/stickerMarker.ts';
import { ensureTeamGroupConversation } from './conversations.ts';
import { editConversationMessage } from './editMessage.ts';
import { readPlainBody } from './messageDecode.ts';
import { sendConversationMessage } from './sendMessage.ts';

/** A card further up than this is history, and no edit of its movement follows it there. */
const SEARCHED_MESSAGES = 80;

interface CardSpace {
  workspaceId: string | null | undefined;
  /** A personal space has no chat. */
  isTeam: boolean;
}

export interface OperationPosting extends CardSpace, OperationCardInput {
  /** The signed-in user unless given. */
  authorId?: string | null;
  authorName?: string | null;
  eventId?: string | null;
}

export interface OperationCardUpdate extends CardSpace {
  eventId: string;
  next: OperationCardInput;
  previous?: OperationCardInput | null;
}

/** Announces a movement to the team. Never fails: the movement stands whether or not its card does. */
export async function postOperationCardToTeamChat(posting: OperationPosting): Promise<void> {
  await postCard(posting).catch(() => undefined);
}

/** The assistant names the place where goods go a shelf, and its notes are not for the chat. */
export function postAssistantOperationToTeamChat(posting: OperationPosting & { shelf?: string | null }): Promise<void> {
  return postOperationCardToTeamChat({ ...posting, target: posting.target || posting.shelf, note: null });
}

/** Edits the card of an edited movement in place. Never fails. */
export async function updateOperationCardInTeamChat(update: OperationCardUpdate): Promise<void> {
  await updateCard(update).catch(() => undefined);
}

async function postCard(posting: OperationPosting): Promise<void> {
  const { workspaceId, isTeam, eventId } = posting;
  const text = cardText(posting, eventId);
  if (!isTeam || !workspaceId || !isFitForChat(text)) return;
  const authorId = posting.authorId || (await sessionUserId());
  if (!authorId) return;
  await sendConversationMessage({
    conversationId: await ensureTeamGroupConversation(workspaceId),
    workspaceId,
    authorId,
    authorName: posting.authorName?.trim() || tx('Участник'),
    text,
    opEventId: eventId ?? undefined,
  });
}

async function updateCard({ workspaceId, isTeam, eventId, next, previous }: OperationCardUpdate): Promise<void> {
  const text = cardText(next, eventId);
  if (!isTeam || !workspaceId || !eventId || !isFitForChat(text)) return;
  if (previous && cardText(previous, eventId) === text) return;
  const messages = await loadNewestMessages(await ensureTeamGroupConversation(workspaceId));
  const card = findOperationCardMessage(messages, { eventId, previous });
  if (!card) return;
  // By the kept `opEventId` the backend lets an editor change a card that somebody else posted.
  const { id: messageId, attachments } = card;
  await editConversationMessage({ messageId, text, attachments, opEventId: eventId, previous: card });
}

const cardText = (card: OperationCardInput, eventId: string | null | undefined): string =>
  withOpenLink(formatOperationCard(card), 'event', eventId);

const isFitForChat = (text: string): boolean => !hasAdultContent(text) && splitStickers(text).stickers.length === 0;

async function loadNewestMessages(conversationId: string) {
  const { data: rows } = await supabase
    .from('team_chat_messages')
    .select('id,ciphertext,created_at')
    .eq('conversation_id', conversationId)
    .order('created_at', { ascending: false })
    .limit(SEARCHED_MESSAGES)
    .throwOnError();
  return rows.flatMap((row) => {
    const body = readPlainBody(row);
    return body ? [{ ...body, id: row.id }] : [];
  });
}

/** Cards of older clients carry no id and are found by their text. One with another id is another movement's. */
export function findOperationCardMessage<Message extends { text: string; opEventId?: string }>(
  newestFirst: readonly Message[],
  { eventId, previous }: Pick<OperationCardUpdate, 'eventId' | 'previous'>,
): Message | undefined {
  return (
    newestFirst.find(({ opEventId }) => opEventId === eventId) ??
    newestFirst.find(({ opEventId, text }) => !opEventId && previous && cardMatchesOperation(text, previous))
  );
}

function cardMatchesOperation(text: string, operation: OperationCardInput): boolean {
  if (text.trim() === formatOperationCard(operation).trim()) return true;
  const line = parseOperationCard(text)?.qtyLine.toLowerCase();
  const item = operation.assetName?.trim().toLowerCase();
  return Boolean(line && item && line.includes(item) && line.includes(String(Math.abs(operation.quantity))));
}
