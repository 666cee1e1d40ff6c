/*
 * Filters the messages for the feed, with or without a search query.
 */
import { tx } from '../../core/i18n/translate.ts';
import { splitStickers } from '../../ui/stickers/stickerMarker.ts';
import { isHockeyStatusOnly } from '../data/hockeyInvite.ts';
import type { ChatMessage } from '../data/messageTypes.ts';

/** The messages that the feed shows; with a query, those whose words or file names contain it. */
export function visibleMessages(messages: readonly ChatMessage[], query: string): ChatMessage[] {
  // A query of spaces alone becomes empty and so filters nothing by text.
  const wanted = query.trim().toLowerCase();
  const isFound = (message: ChatMessage) =>
    !message.deleted &&
    !message.callEvent &&
    searchedTexts(message).some((text) => text.toLowerCase().includes(wanted));
  // Messages that are only a hockey status are dropped even without a query. Deleted messages and
  // calls drop out only during a search.
  return messages.filter((message) => !isHockeyStatusOnly(message) && (!wanted || isFound(message)));
}

function searchedTexts({ text, attachments, hockeyInvite }: ChatMessage): string[] {
  // Stickers are cut from the text so that their markers can't match. An invite is found by its
  // translated label; the empty string otherwise never matches, since isFound runs only for a
  // non-empty query.
  return [splitStickers(text).text, ...attachments.map(({ name }) => name), hockeyInvite ? tx('Вызов в хоккей') : ''];
}
