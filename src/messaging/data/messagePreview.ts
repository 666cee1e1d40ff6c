import { formatDate } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';
import {
  type MessagePiece,
  parseOperationCard,
  splitCardsAndWords,
  stripOpenLink,
} from '../../core/records/cardText.ts';
import { readableQtyLine } from '../../core/records/readableQtyLine.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { localDaysBetween } from '../../core/time/messageTime.ts';
import { splitStickers } from '../../ui/stickers/stickerMarker.ts';
import { isVideoNoteName, isVoiceNote } from './attachmentNames.ts';
import { callEventLine } from './callEvents.ts';
import { hockeyInviteLabel } from './hockeyInvite.ts';
import { decodePlainMessage } from './messageDecode.ts';
import { ENCRYPTED_PLACEHOLDER } from './messageRules.ts';
import type { ChatAttachment, ChatMessage, ChatMessageRow } from './messageTypes.ts';

const PREVIEW_MAX = 90;

/**
 * The line of a conversation in the list of chats; null when its newest row needs a key. The stored line is the
 * sender's: in the sender's language, from the sender's side of a call, and older than an edit.
 */
export function rowPreviewLine(row: ChatMessageRow | null | undefined, viewerId?: string | null): string | null {
  if (!row) return tx('Нет сообщений');
  const message = decodePlainMessage(row);
  return message ? messagePreviewLine(message, viewerId) : row.notify_preview?.trim() || null;
}

export function messagePreviewLine(message: Partial<ChatMessage>, viewerId?: string | null): string {
  if (message.hockeyInvite) return hockeyInviteLabel(message.hockeyInvite);
  if (message.callEvent) return callEventLine(message.callEvent, viewerId);
  if (message.decryptError || message.unavailable) return tx(ENCRYPTED_PLACEHOLDER);
  return messagePreviewText(message);
}

export function messagePreviewText({ text, attachments = [], isVideoNote }: Partial<ChatMessage>): string {
  const { text: words, stickers } = splitStickers(text);
  if (words) return shorten(splitCardsAndWords(words).map(pieceLine).join('\n'));
  if (stickers.length > 0) return tx('Стикер');
  return attachments.length > 0 ? attachmentsLabel(attachments, isVideoNote) : tx('Сообщение');
}

function pieceLine({ text, isCard }: MessagePiece): string {
  const card = isCard && parseOperationCard(text);
  if (!card) return stripOpenLink(text);
  return [tx(card.typeLabel), readableQtyLine(card.qtyLine), card.route].filter(Boolean).join(' · ');
}

function attachmentsLabel(attachments: ChatAttachment[], isVideoNote?: boolean): string {
  const [{ name, type }] = attachments;
  const count = attachments.length;
  if (isVideoNoteName(name, isVideoNote)) return tx('Видесообщение');
  if (isVoiceNote(name, type)) return tx('Аудиосообщение');
  if (type.startsWith('image/')) return count > 1 ? `${tx('Фото')} · ${count}` : tx('Фото');
  if (type.startsWith('video/')) return tx('Видео');
  return count > 1 ? `${count} файла` : name.trim() || tx('Файл');
}

function shorten(line: string): string {
  if (line.length <= PREVIEW_MAX) return line;
  // Half an emoji is no valid text, and the database would refuse the whole message for it.
  return `${line.slice(0, PREVIEW_MAX - 1).replace(/[\uD800-\uDBFF]$/, '')}…`;
}

/** Older clients stored other words for the same things. */
export function normalizePreviewLabel(text: string): string {
  const label = text.trim();
  if (['Кружок', 'Видео-сообщение', 'Video note'].includes(label)) return tx('Видесообщение');
  if (['Голосовое сообщение', 'Voice message'].includes(label)) return tx('Аудиосообщение');
  return label === 'Стикеры' || label.startsWith('Стикер ·') ? tx('Стикер') : text;
}

/** Chats go by the device's calendar, unlike the work area, whose days are Moscow's. */
export function messageDayLabel(time: string, now: Date = currentTime()): string {
  const moment = new Date(time);
  if (Number.isNaN(moment.getTime())) return '';
  const daysAgo = localDaysBetween(moment, now);
  if (daysAgo === 0) return tx('Сегодня');
  return daysAgo === 1 ? tx('Вчера') : formatDate(moment, { day: 'numeric', month: 'long' });
}
