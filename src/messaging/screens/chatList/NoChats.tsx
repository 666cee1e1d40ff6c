/*
 * Shown in place of the list when it has no rows: an icon, a title, a subtitle and one button. The
 * words come from explain, which tests the search before the filter, so a search without a hit is
 * reported as that under whichever filter is set. The button is chosen apart from the words.
 */
import MessageCircle from 'lucide-react/icons/message-circle';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { EmptyState } from '../../../ui/text/EmptyState.tsx';
import type { ChatFilter } from './chatEntries.ts';

interface NoChatsProps {
  isSearching: boolean;
  filter: ChatFilter;
  /** There are some, but none passes. */
  hasChats: boolean;
  onShowAll: () => void;
  onStart: () => void;
}

export function NoChats(props: NoChatsProps) {
  // A search or a filter may be hiding chats, so the button lifts it; with neither, it offers to
  // start a chat.
  const action =
    props.isSearching || props.filter !== 'all' ? (
      <Button variant="secondary" onClick={props.onShowAll}>
        {tx('Показать все чаты')}
      </Button>
    ) : (
      <Button onClick={props.onStart}>{tx('Начать разговор')}</Button>
    );
  return <EmptyState icon={<MessageCircle size={28} />} {...explain(props)} action={action} />;
}

function explain({ isSearching, filter, hasChats }: NoChatsProps): { title: string; subtitle: string } {
  if (isSearching) {
    const subtitle = tx('Ищем по имени и последнему сообщению. Попробуйте другой запрос или фильтр.');
    return { title: tx('Чат не найден'), subtitle };
  }
  if (filter === 'unread') {
    const subtitle = tx('Новые сообщения появятся здесь. Можно вернуться к остальным разговорам.');
    return { title: tx('Всё прочитано'), subtitle };
  }
  const subtitle = tx('Семейные планы, рабочие вопросы и просто разговоры. Начните с одного сообщения.');
  // Without any chats, 'team' and 'dm' get the same title as 'all'.
  if (!hasChats) return { title: tx('Близкие и коллеги — в одном месте'), subtitle };
  return { title: tx(filter === 'team' ? 'Здесь будут чаты семьи и команды' : 'Здесь будут личные чаты'), subtitle };
}
