/*
 * Joins direct chats and the user's spaces into one sorted list, narrows it by filter and search,
 * and words the preview and badge of a row. Both sources get one shape, told apart by kind.
 * Filtering keeps the order that listChatEntries made, so it runs on that result and never sorts.
 */
import { tx } from '../../../core/i18n/translate.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import type { DirectChatSummary } from '../../data/chatLists.ts';
import { normalizePreviewLabel } from '../../data/messagePreview.ts';
import type { ChatLists } from './loadChatList.ts';

interface Entry {
  /** Also the key of its pin. */
  id: string;
  name: string;
  pinned: boolean;
  isOpen: boolean;
  unreadCount: number;
  /** A space whose chat nobody has opened has neither. */
  conversationId?: string;
  updatedAt?: string;
  preview?: string;
}

export type ChatListEntry = Entry & ({ kind: 'dm'; person: DirectChatSummary } | { kind: 'team'; space: Workspace });

export type ChatFilter = 'all' | 'unread' | 'dm' | 'team';

/** Pinned chats first; within both groups the newest first, then by name. */
export function listChatEntries(
  { direct, team }: ChatLists,
  spaces: readonly Workspace[],
  pins: readonly string[],
  language: string,
  /** The person or space whose chat is being read. */
  openId?: string,
): ChatListEntry[] {
  // Rows follow the spaces, not the team chats: a space without a chat still gets a row, while a
  // chat whose space isn't in the list gets none.
  const chatOfSpace = new Map(team.map((chat) => [chat.workspaceId, chat]));
  const keyed = (id: string, partnerId: string) => {
    const isOpen = partnerId === openId;
    // Spread after the chat's own fields, so the zero replaces the count of the open chat. For
    // other chats the key is left out, as an undefined value would overwrite their count.
    return { id, pinned: pins.includes(id), isOpen, ...(isOpen && { unreadCount: 0 }) };
  };
  const entries: ChatListEntry[] = [
    ...direct.map((person) => ({
      ...person,
      ...keyed(person.conversationId, person.otherId),
      kind: 'dm' as const,
      person,
    })),
    ...spaces.map((space) => ({
      unreadCount: 0,
      ...chatOfSpace.get(space.id),
      ...keyed(`ws:${space.id}`, space.id),
      name: space.name || tx('Команда'),
      kind: 'team' as const,
      space,
    })),
  ];
  // A missing or unreadable time counts as 0. NaN would make the comparison fall through to the
  // names and leave the order inconsistent.
  const time = (entry: Entry) => Date.parse(entry.updatedAt ?? '') || 0;
  const names = new Intl.Collator(language);
  return entries.sort(
    (a, b) => Number(b.pinned) - Number(a.pinned) || time(b) - time(a) || names.compare(a.name, b.name),
  );
}

/** Only names and last messages are searched. */
export function filterChatEntries(entries: readonly ChatListEntry[], filter: ChatFilter, search: string) {
  // An empty search passes everything, since each string includes ''.
  const wanted = search.trim().toLowerCase();
  const passes = (entry: ChatListEntry) =>
    filter === 'unread' ? entry.unreadCount > 0 : filter === 'all' || filter === entry.kind;
  // The preview is normalized as in entryPreview, so the search sees the words of the row. The
  // fallback texts there are not searched.
  const matches = ({ name, preview = '' }: ChatListEntry) =>
    `${name} ${normalizePreviewLabel(preview)}`.toLowerCase().includes(wanted);
  return entries.filter((entry) => passes(entry) && matches(entry));
}

export function entryPreview(entry: ChatListEntry): string {
  if (entry.preview) return normalizePreviewLabel(entry.preview);
  if (entry.unreadCount > 0) return tx('Новое сообщение');
  if (entry.kind === 'dm') return tx('Начните разговор');
  return tx(entry.space.purpose === 'family' ? 'Чат семьи' : 'Общий чат команды');
}

/**
 * 99 stays "99", 100 becomes "99+".
 */
export const badgeCount = (count: number): string => (count > 99 ? '99+' : String(count));
