import { supabase } from '../../core/backend/client.ts';
import { isUuid } from '../../core/records/ids.ts';
import { filterHiddenMessages } from './messageRules.ts';
import { BASE_MESSAGE_COLUMNS, type ChatMessageRow } from './messageTypes.ts';
import { unlessFeatureMissing } from './olderBackend.ts';

export const HISTORY_PAGE_SIZE = 60;

/** The oldest message that is loaded. */
export type HistoryCursor = Pick<ChatMessageRow, 'created_at' | 'id'>;

const THREAD_COLUMNS = `${BASE_MESSAGE_COLUMNS},edited_at,deleted_at,ephemeral_mode,ephemeral_ttl_seconds,ephemeral_media_kind,ephemeral_opened_at,ephemeral_opened_by,ephemeral_expires_at,ephemeral_consumed_at,reactions`;
const ISO_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d+)?(?:Z|[+-]\d\d:\d\d)$/;

/** The cursor's values become the text of a filter, and may come from the device's copy: they are checked first. */
export function historyCursorFilter({ created_at, id }: HistoryCursor): string {
  if (!isUuid(id) || !ISO_TIME.test(created_at) || Number.isNaN(Date.parse(created_at))) {
    throw new Error('Некорректный курсор истории');
  }
  return `created_at.lt.${created_at},and(created_at.eq.${created_at},id.lt.${id})`;
}

/** The newest messages, or those before the cursor; oldest first. Behind a full page there may be more. */
export async function loadMessagePage(
  conversationId: string,
  cursor?: HistoryCursor | null,
): Promise<ChatMessageRow[]> {
  const before = cursor && historyCursorFilter(cursor);
  const read = (columns: string) => {
    const rows = supabase.from('team_chat_messages').select(columns).eq('conversation_id', conversationId);
    return (before ? rows.or(before) : rows)
      .order('created_at', { ascending: false })
      .order('id', { ascending: false })
      .limit(HISTORY_PAGE_SIZE)
      .overrideTypes<ChatMessageRow[], { merge: false }>();
  };
  let page = await read(THREAD_COLUMNS);
  if (page.error && /edited_at|deleted_at|column/.test(page.error.message)) page = await read(BASE_MESSAGE_COLUMNS);
  if (page.error) throw new Error(page.error.message);
  return page.data.reverse();
}

/** Null when the message is gone or the user may not read it. */
export async function loadMessageRow(conversationId: string, messageId: string): Promise<ChatMessageRow | null> {
  const { data } = await supabase
    .from('team_chat_messages')
    .select()
    .eq('conversation_id', conversationId)
    .eq('id', messageId)
    .maybeSingle()
    .throwOnError();
  return data;
}

export interface VisibleRows {
  rows: ChatMessageRow[];
  hiddenIds: Set<string>;
  clearedAt: string | null;
}

/** Leaves out what the user hid or cleared, and says what that is, for the rows that arrive later. */
export async function applyHiddenAndCleared(
  userId: string,
  conversationId: string,
  rows: readonly ChatMessageRow[],
): Promise<VisibleRows> {
  const ids = rows.map(({ id }) => id);
  const hidesOfPage = supabase.from('chat_message_hides').select('message_id').eq('user_id', userId);
  const clears = supabase.from('chat_conversation_clears').select('cleared_at').eq('user_id', userId);
  const [hides, clear] = await Promise.all([
    ids.length > 0 ? unlessFeatureMissing(hidesOfPage.in('message_id', ids)) : null,
    unlessFeatureMissing(clears.eq('conversation_id', conversationId).maybeSingle()),
  ]);
  const hidden = { hiddenIds: new Set(hides?.map((hide) => hide.message_id)), clearedAt: clear?.cleared_at ?? null };
  return { rows: filterHiddenMessages(rows, hidden), ...hidden };
}
