import { splitStickers } from '../../../ui/stickers/stickerMarker.ts';
import { unwrapAssistantText } from './replyText.ts';
import type { HistoryEntry } from './requestTypes.ts';

const MESSAGES_MAX = 40;
const CONTENT_MAX_LENGTH = 32_000;

/** The last messages as the language model reads them: plain text, with the names of stickers in place of pictures. */
export function compactHistory(messages: readonly HistoryEntry[]): HistoryEntry[] {
  return messages
    .filter(({ content }) => content.trim() !== '')
    .slice(-MESSAGES_MAX)
    .map(({ role, content }) => {
      const { text, stickers } = splitStickers(unwrapAssistantText(content));
      const labels = stickers.map(({ label }) => label).join(', ');
      return { role, content: [text, labels].filter(Boolean).join(' ').slice(0, CONTENT_MAX_LENGTH) };
    });
}
