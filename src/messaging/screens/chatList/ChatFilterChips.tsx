/*
 * Draws the four filters of the chat list as toggle buttons. The choice lives in the parent, which
 * gets the new value through onChange.
 */
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { badgeCount, type ChatFilter } from './chatEntries.ts';

interface ChatFilterChipsProps {
  filter: ChatFilter;
  onChange: (filter: ChatFilter) => void;
  unreadChats: number;
}

export function ChatFilterChips({ filter, onChange, unreadChats }: ChatFilterChipsProps) {
  // Pressing the chosen chip again reports the same value; it does not switch the filter off.
  const chip = (value: ChatFilter, label: ReactNode) => (
    <button
      type="button"
      aria-pressed={filter === value}
      onClick={() => onChange(value)}
      className={mergeClassNames(CHIP_CLASS, filter === value && CHIP_ACTIVE_CLASS)}
    >
      {label}
    </button>
  );
  // The unread chip holds a long and a short label. Its container queries meet at 328px, so one of
  // them shows at a given width, and the badge appears only above zero.
  return (
    <fieldset
      aria-label={tx('Фильтры чатов')}
      className="@container flex min-w-0 shrink-0 gap-2 overflow-x-auto px-4 pt-2.5 pb-1.5"
    >
      {chip('all', tx('Все'))}
      {chip(
        'unread',
        <>
          <span className="@max-[328px]:hidden">{tx('Непрочитанные')}</span>
          <span className="@min-[328px]:hidden">{tx('Новые')}</span>
          {unreadChats > 0 && <b className="text-accent-text">{badgeCount(unreadChats)}</b>}
        </>,
      )}
      {chip('dm', tx('Личные'))}
      {chip('team', tx('Общие'))}
    </fieldset>
  );
}
