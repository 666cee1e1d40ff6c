/*
 * Checks the pure steps behind the chat list without a backend: sorting and filtering, counting a
 * new message, and merging an answer into what is shown. Times differ by minutes within one hour,
 * and in chatWith one name serves as conversation, person and title, so an expected result can be
 * read off directly.
 */
import { expect, test } from 'vitest';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import type { DirectChatSummary } from '../../data/chatLists.ts';
import { mergeChatList } from '../../data/mergeChatList.ts';
import type { ChatMessageRow } from '../../data/messageTypes.ts';
import { type ChatFilter, filterChatEntries, listChatEntries } from './chatEntries.ts';
import { withChatStates } from './loadChatList.ts';
import { countMessage } from './watchChatInbox.ts';

/**
 * Takes one digit: 5 gives 10:05, while 10 would give the invalid 10:010.
 */
const at = (minute: number) => `2026-03-05T10:0${minute}:00+00:00`;
const chatWith = (name: string, minute: number, more: Partial<DirectChatSummary> = {}): DirectChatSummary => ({
  conversationId: name,
  otherId: name,
  name,
  avatarUrl: null,
  updatedAt: at(minute),
  unreadCount: 0,
  ...more,
});

/**
 * Белова leads by its pin in spite of minute 1. Ёлкин and Яков tie at minute 5, so the Russian
 * collation decides; Цех follows with minute 3, and Арка, which has no chat and so time 0, comes
 * last.
 */
const entries = listChatEntries(
  {
    direct: [chatWith('Яков', 5), chatWith('Ёлкин', 5, { preview: 'Voice message' }), chatWith('Белова', 1)],
    team: [{ workspaceId: 'Цех', conversationId: 'c', updatedAt: at(3), unreadCount: 2 }],
    source: 'server',
  },
  ['Арка', 'Цех'].map((name) => ({ id: name, name }) as Workspace),
  ['Белова'],
  'ru',
);

// "аудио" finds the preview "Voice message" through its normalized label, and "цех" finds nothing
// under 'dm' because filter and search must both pass.
test.each<[ChatFilter, string, string[]]>([
  ['all', '', ['Белова', 'Ёлкин', 'Яков', 'Цех', 'Арка']],
  ['unread', '', ['Цех']],
  ['team', ' аРк ', ['Арка']],
  ['dm', 'аудио', ['Ёлкин']],
  ['dm', 'цех', []],
])('pinned first, then by time and name: %s, %j', (filter, search, names) => {
  expect(filterChatEntries(entries, filter, search).map(({ name }) => name)).toEqual(names);
});

// Minute 5 equals the chat's updatedAt, which countMessage takes as counted already, so 2 stays 2.
test.each([
  ['a new message of somebody else', 'petr', 6, 3],
  ['an own message', 'anna', 6, 2],
  ['a message that the list was read after', 'petr', 5, 2],
])('the unread count after %s', (_, author_id, minute, count) => {
  const chat = chatWith('petr', 5, { unreadCount: 2 });
  const row = { conversation_id: 'petr', author_id, created_at: at(minute), ciphertext: '{"text":"Да"}' };
  expect({ ...chat, ...countMessage(chat, row as ChatMessageRow, 'anna') }.unreadCount).toBe(count);
});

test('a list that was read before a message came takes neither its count nor its line away', () => {
  const shown = chatWith('Яков', 3, { unreadCount: 2, preview: 'Приехал', previewAt: at(3) });
  expect(mergeChatList([shown], [chatWith('Яков', 2, { unreadCount: 1 })])).toEqual([shown]);
  const lists = { direct: [shown, chatWith('Белова', 1)], team: [], source: 'server' as const };
  // Белова is asked about but has no state, which means deleted. The state of Яков is from minute
  // 2, older than the shown 3, and is ignored.
  const states = new Map([['Яков', { updatedAt: at(2), unreadCount: 1 }]]);
  expect(withChatStates(lists, ['Яков', 'Белова'], states).direct).toEqual([shown]);
});

test('a fresh list blanks neither a preview nor the name of somebody whose profile could not be read', () => {
  const shown = chatWith('Яков', 1, { avatarUrl: 'яков.png', preview: 'Еду', previewAt: at(1) });
  const fresh = chatWith('Яков', 2, { name: 'Участник', unreadCount: 1 });
  // previewAt stays at minute 1 while updatedAt moves to 2; this difference is what makes
  // usePreviews read the preview again.
  expect(mergeChatList([shown], [fresh])).toEqual([{ ...shown, updatedAt: at(2), unreadCount: 1 }]);
});
