/*
 * Renders one chat of the list: a button that takes clicks, long presses and menu keys, around
 * content that can also stand alone. The action menu reuses that content in its bare form as the
 * copy of the pressed row. Time, preview, pin and unread badge all come from the entry, while the
 * avatar is made by the caller.
 */
import House from 'lucide-react/icons/house';
import Pin from 'lucide-react/icons/pin';
import Users from 'lucide-react/icons/users';
import { type KeyboardEvent, type MouseEvent, type ReactNode, useRef } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useDay } from '../../../core/live/useDay.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { useLongPress } from '../../../ui/motion/useLongPress.ts';
import { spaceKindLabel } from '../SpaceFaces.tsx';
import { badgeCount, type ChatListEntry, entryPreview } from './chatEntries.ts';
import { chatListTimeLabel } from './chatListTime.ts';

/**
 * Shared with the list that lays out the rows and with the action menu, which adds it to its
 * greatest height. A change here moves all of them together.
 */
export const CHAT_ROW_HEIGHT = 68;

interface ChatRowContentProps {
  entry: ChatListEntry;
  avatar: ReactNode;
  /** A hairline parts it from the next row. */
  divided?: boolean;
  /** A message waits in it that was not sent. */
  unsent?: boolean;
  /** Without its time and unread count. */
  bare?: boolean;
}

interface ChatListRowProps extends ChatRowContentProps {
  onClick: () => void;
  onLongPress: (row: DOMRect) => void;
}

export function ChatListRow({ onClick, onLongPress, ...content }: ChatListRowProps) {
  const row = useRef<HTMLButtonElement>(null);
  // The place is measured at the moment of the press, because scrolling moves the row. Without a
  // mounted button nothing is reported.
  const openMenu = () => row.current && onLongPress(row.current.getBoundingClientRect());
  // Stops the browser's own context menu from opening over this one. A right click, the
  // ContextMenu key and Shift+F10 all come through here.
  const askForMenu = (event: MouseEvent | KeyboardEvent) => {
    event.preventDefault();
    openMenu();
  };
  // The negative margins and the extra 2rem of width carry the hover and current backgrounds over
  // the list's side padding, while pl-4 keeps the content in line. The current mark is undefined
  // rather than false, so that the attribute is left out for other rows.
  return (
    <button
      ref={row}
      type="button"
      {...useLongPress(openMenu)}
      onClick={onClick}
      onContextMenu={askForMenu}
      onKeyDown={(event) =>
        (event.key === 'ContextMenu' || (event.shiftKey && event.key === 'F10')) && askForMenu(event)
      }
      aria-current={content.entry.isOpen || undefined}
      className="-mx-4 block w-[calc(100%+2rem)] select-none pl-4 text-left [-webkit-touch-callout:none] hover:bg-sunken/70 focus-visible:-outline-offset-2 aria-current:bg-accent/12 lg:rounded-card"
    >
      <ChatRowContent {...content} />
    </button>
  );
}

export function ChatRowContent({ entry, avatar, divided, unsent, bare }: ChatRowContentProps) {
  // Zero in the bare form removes the badge and the unread colouring in one go, whatever the entry
  // says.
  const unread = bare ? 0 : entry.unreadCount;
  // The value is not used; the call is here for the new render it can bring. The time label is
  // worked out during render, so an idle row would otherwise keep its old wording.
  useDay();
  return (
    <span className="flex items-center gap-3.5" style={{ height: CHAT_ROW_HEIGHT }}>
      {avatar}
      <span
        className={mergeClassNames(
          'flex h-full min-w-0 flex-1 flex-col justify-center pr-4',
          divided && 'border-border/70 border-b',
        )}
      >
        <span className="flex items-center gap-1.5">
          <span className="truncate font-semibold">{entry.name}</span>
          {entry.kind === 'team' && <SpaceKindMark space={entry.space} />}
          {!bare && (
            <span
              className={`ml-auto shrink-0 pl-2 text-small ${unread > 0 ? 'font-semibold text-accent-text' : 'text-muted'}`}
            >
              {chatListTimeLabel(entry.updatedAt)}
            </span>
          )}
        </span>
        <span className="flex items-center gap-2">
          <span className={`flex-1 truncate ${unsent ? 'text-danger' : unread > 0 ? '' : 'text-muted'}`}>
            {unsent ? tx('Не удалось отправить') : entryPreview(entry)}
          </span>
          {entry.pinned && <Pin size={14} role="img" aria-label={tx('Закреплено')} className="shrink-0 text-muted" />}
          {unread > 0 && (
            <span
              role="img"
              aria-label={`${tx('Непрочитанные')}: ${unread}`}
              className="grid h-5 min-w-5 shrink-0 place-items-center rounded-chip bg-accent px-1.5 font-bold text-caption text-on-accent"
            >
              {badgeCount(unread)}
            </span>
          )}
        </span>
      </span>
    </span>
  );
}

function SpaceKindMark({ space }: { space: Workspace }) {
  // Follows the same rule as spaceKindLabel, so the icon and its title agree: a house for a
  // family, people for anything else.
  const Icon = space.purpose === 'family' ? House : Users;
  return (
    <span title={spaceKindLabel(space)} className="shrink-0 text-muted">
      <Icon size={14} aria-hidden />
    </span>
  );
}
