/*
 * Reads one page of raw rows, leaves out what the user has hidden or cleared, decodes the rest and
 * says which stretch the page covers. `KnownMessages.learnPage` relies on that stretch: a known
 * message inside it that the page doesn't list counts as gone.
 */
import { withTimeout } from '../../../core/backend/withTimeout.ts';
import { applyHiddenAndCleared, HISTORY_PAGE_SIZE, type HistoryCursor, loadMessagePage } from '../../data/history.ts';
import { decodeMessages } from '../../data/messageDecode.ts';
import { isAtOrBefore } from '../../data/messageRules.ts';
import type { MessagePage } from './knownMessages.ts';

const PAGE_TIMEOUT_MS = 20_000;

export const PAGE_FAILURE_TEXTS = {
  newest: 'Не удалось загрузить чат. Проверьте соединение и повторите.',
  older: 'Не удалось загрузить историю. Повторите попытку.',
  hidden: 'Не удалось обновить историю. Повторите попытку.',
};

/** The newest messages, or those before the cursor, without what the user has hidden or cleared. */
export async function readPage(
  userId: string,
  conversationId: string,
  before: HistoryCursor | null,
): Promise<MessagePage> {
  const { newest, older, hidden } = PAGE_FAILURE_TEXTS;
  const rows = await withTimeout(loadMessagePage(conversationId, before), PAGE_TIMEOUT_MS, before ? older : newest);
  const { rows: visible, ...leftOut } = await withTimeout(
    applyHiddenAndCleared(userId, conversationId, rows),
    PAGE_TIMEOUT_MS,
    before ? hidden : newest,
  );
  // Nothing can be shown from before the user has cleared the chat.
  const mayHaveOlder = rows.length === HISTORY_PAGE_SIZE && !isAtOrBefore(rows[0].created_at, leftOut.clearedAt);
  // Taken from the raw rows, so a hidden oldest message still bounds the page. `from` is included
  // and `before` is not, so neighbouring pages don't overlap.
  const from = mayHaveOlder ? rows[0] : null;
  return { messages: await decodeMessages(null, visible), newest: rows.at(-1) ?? null, from, before, ...leftOut };
}
