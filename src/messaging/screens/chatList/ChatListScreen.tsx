/*
 * Lays out the chat list with its search, filters and ways to start a new chat. The entries come
 * from the list model; search text and filter are local and narrow them before ChatRows draws
 * them. The search field doubles as a place for an invite code, which opens the new-chat dialog
 * already filled in. The layout differs when a chat is open beside the list.
 */
import SquarePen from 'lucide-react/icons/square-pen';
import UserPlus from 'lucide-react/icons/user-plus';
import { type KeyboardEvent, use, useMemo, useState } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { SearchField } from '../../../ui/controls/SearchField.tsx';
import { CLEAR_OF_FLOATING_CLASS, FloatingActions, FloatingButton } from '../../../ui/layout/FloatingButton.tsx';
import { ListState } from '../../../ui/layout/ListState.tsx';
import { PaneShownContext } from '../../../ui/layout/TabPane.tsx';
import { parseInviteCode } from '../../data/inviteCode.ts';
import { ChatPeopleModal } from '../people/ChatPeopleModal.tsx';
import { ChatFilterChips } from './ChatFilterChips.tsx';
import { ChatRows } from './ChatRows.tsx';
import { type ChatFilter, filterChatEntries } from './chatEntries.ts';
import { NoChats } from './NoChats.tsx';
import type { ChatListModel } from './useChatListModel.ts';

interface ChatListScreenProps {
  list: ChatListModel;
  active: boolean;
  /** A chat is open beside it, and leaves it the width of a phone. */
  isBeside: boolean;
}

export function ChatListScreen({ list, active, isBeside }: ChatListScreenProps) {
  const { tx } = useLanguage();
  // Used for data-card-ground below. It falls back to undefined, because React writes false on a
  // data attribute as the text "false", and a selector on the bare attribute would still match.
  const isShown = use(PaneShownContext);
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<ChatFilter>('all');
  // Three states in one value: null is closed, an empty object opens the dialog with no code, and
  // an object with a code passes it on as initialCode.
  const [newChat, setNewChat] = useState<{ code?: string } | null>(null);
  const { entries } = list;
  const shown = useMemo(() => filterChatEntries(entries, filter, search), [entries, filter, search]);
  // Worked out from the same text that filters the list, so a code may well leave no rows. The
  // button for it is drawn apart from them.
  const code = parseInviteCode(search);

  // Escape empties the search. Enter acts only on text that parses as a code; for an ordinary
  // search it does nothing, as the list is filtered while typing.
  const handleSearchKey = ({ key }: KeyboardEvent) => {
    if (key === 'Escape') setSearch('');
    if (key === 'Enter' && code) setNewChat({ code });
  };
  // Both are reset, since either one alone can leave the list empty.
  const showAll = () => {
    setSearch('');
    setFilter('all');
  };
  // Trouble with the list itself comes first. The other text is for the case where only the team
  // chats are lacking, which is passed to ListState as 'failed'.
  const failureText = list.trouble
    ? tx('Не удалось обновить чаты. Сохранённые переписки остаются доступны.')
    : tx('Не удалось обновить общие чаты. Повторим после восстановления связи.');

  // Used in two places that exclude each other: in the heading of a wide window with the list
  // alone, and floating when a chat is open beside it. On a narrow window a round floating button
  // replaces it.
  const newChatButton = (
    <Button onClick={() => setNewChat({})}>
      <SquarePen size={18} aria-hidden />
      {tx('Новый чат')}
    </Button>
  );

  // The chips are given the number of chats with unread messages, not of messages, taken over all
  // entries: unread counts of 3, 0 and 1 give 2. Loading is reported only while there are no
  // entries, so a refresh does not count as a first load. A recognised code holds back NoChats,
  // because its button already answers the search.
  return (
    <div
      data-card-ground={(isShown && !isBeside) || undefined}
      className="relative mx-auto flex min-h-0 w-full max-w-200 flex-1 flex-col"
    >
      <div className={`flex items-center gap-4 px-4 ${isBeside ? 'pt-1.5' : 'pt-0.5 lg:pt-4'}`}>
        <div className="shrink-0">
          <h2 className="font-bold text-heading">{tx('Чаты')}</h2>
          <p className="text-caption text-muted">{tx('Ближе к своим')}</p>
        </div>
        <SearchField
          compact
          allTabs={false}
          value={search}
          onChange={setSearch}
          onKeyDown={handleSearchKey}
          label={tx('Поиск чатов')}
          placeholder={tx('Найти чат или ввести код')}
          fieldClassName="h-11 rounded-chip bg-bg"
        />
        {!isBeside && <div className="max-lg:hidden">{newChatButton}</div>}
      </div>
      <ChatFilterChips
        filter={filter}
        onChange={setFilter}
        unreadChats={entries.filter((entry) => entry.unreadCount > 0).length}
      />
      <section
        aria-label={tx('Список чатов')}
        className={`min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 ${isBeside ? 'pb-22' : `pb-4 ${CLEAR_OF_FLOATING_CLASS}`}`}
      >
        {code && (
          <Button variant="secondary" onClick={() => setNewChat({ code })} className="my-2 w-full">
            <UserPlus size={18} aria-hidden />
            {tx('Начать чат по коду')} <span className="font-mono text-accent-text">{code}</span>
          </Button>
        )}
        <ListState
          list={{
            isLoading: list.isLoading && entries.length === 0,
            isKnown: list.isKnown,
            trouble: list.trouble ?? (list.lacksTeamChats ? 'failed' : null),
            reload: list.reload,
          }}
          isEmpty={entries.length === 0}
          offlineText={tx('Нет интернета. Новые сообщения появятся после подключения.')}
          failureText={failureText}
        >
          <ChatRows entries={shown} list={list} active={active} />
          {shown.length === 0 && !code && (
            <NoChats
              isSearching={search.trim() !== ''}
              filter={filter}
              hasChats={entries.length > 0}
              onShowAll={showAll}
              onStart={() => setNewChat({})}
            />
          )}
        </ListState>
      </section>
      <div className={isBeside ? '' : 'lg:hidden'}>
        <FloatingActions>
          {isBeside ? (
            newChatButton
          ) : (
            <FloatingButton label={tx('Новый чат')} icon={<SquarePen aria-hidden />} onClick={() => setNewChat({})} />
          )}
        </FloatingActions>
      </div>
      <ChatPeopleModal open={newChat !== null} initialCode={newChat?.code} onClose={() => setNewChat(null)} />
    </div>
  );
}
