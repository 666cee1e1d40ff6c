import { splitStickers } from '../../ui/stickers/stickerMarker.ts';
import { isTempMessageId } from '../data/messageRules.ts';
import type { ChatMessage } from '../data/messageTypes.ts';

export const isCallOrGameEvent = (message: ChatMessage): boolean => Boolean(message.callEvent || message.hockeyInvite);

/** Its body can't be read. */
export const isLocked = (message: ChatMessage): boolean => Boolean(message.decryptError || message.unavailable);

/** It can be selected, answered and reacted to. */
export const isOpenToActions = (message: ChatMessage): boolean =>
  !message.deleted && !isLocked(message) && !isCallOrGameEvent(message) && !isTempMessageId(message.id);

/** What the author wrote: without the stickers, and without the label that stands for burned media. */
export const wordsOf = (message: ChatMessage): string =>
  message.ephemeralConsumed ? '' : splitStickers(message.text).text;

/** People who have left a chat still stand in it: two others need their faces, however few are members now. */
export const hasSeveralAuthors = (messages: readonly ChatMessage[], userId: string): boolean =>
  new Set(messages.map(({ author_id }) => author_id).filter((id) => id !== userId)).size > 1;
