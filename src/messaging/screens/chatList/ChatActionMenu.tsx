/*
 * Opens a dialog next to a pressed chat row, with a copy of the row and the actions that fit the
 * chat. The target carries the entry, its avatar and the row's place on screen; null means closed.
 * The actions are only reported to the parent, which does the pinning and deleting.
 */
import Pin from 'lucide-react/icons/pin';
import PinOff from 'lucide-react/icons/pin-off';
import Trash from 'lucide-react/icons/trash-2';
import UsersRound from 'lucide-react/icons/users-round';
import type { CSSProperties, ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { MenuRow } from '../../../ui/controls/MenuRow.tsx';
import { DialogFrame } from '../../../ui/dialogs/DialogFrame.tsx';
import { CHAT_ROW_HEIGHT, ChatRowContent } from './ChatListRow.tsx';
import type { ChatListEntry } from './chatEntries.ts';

export interface ChatMenuTarget {
  entry: ChatListEntry;
  avatar: ReactNode;
  /** Where the pressed row stands. */
  rect: DOMRect;
}

interface ChatActionMenuProps {
  target: ChatMenuTarget | null;
  onClose: () => void;
  onPin: (pinKey: string, pinned: boolean) => void;
  onMe: (conversationId: string, pinKey: string) => void;
  onBoth: (conversationId: string) => void;
}

const EDGE = 10;
const GAP = 8;
const WIDTH = 340;
/** The copy of the row, three actions and what is between them. */
const GREATEST_HEIGHT = CHAT_ROW_HEIGHT + 3 * 48 + 20;

/** What a long press on a chat offers, under a copy of its row. Choosing closes it. */
export function ChatActionMenu({ target, onClose, ...actions }: ChatActionMenuProps) {
  // The rows of the menu have no closing call of their own: their click bubbles up to the frame,
  // whose onClick closes it after the action has run.
  return (
    <DialogFrame
      open={target !== null}
      onClose={onClose}
      aria-label={tx('Действия с чатом')}
      onClick={onClose}
      className="overlay-modal absolute gap-2 outline-none"
      style={target ? placeAt(target.rect) : undefined}
    >
      {target && <MenuContent {...target} {...actions} />}
    </DialogFrame>
  );
}

type MenuContentProps = ChatMenuTarget & Omit<ChatActionMenuProps, 'target' | 'onClose'>;

function MenuContent({ entry, avatar, onPin, onMe, onBoth }: MenuContentProps) {
  // The entry's id is what the callbacks take as pinKey. A chat without a conversationId has
  // nothing to delete and offers pinning alone; a team chat adds deletion for oneself, and a
  // direct chat has all three actions.
  const { id, conversationId, pinned } = entry;
  const PinIcon = pinned ? PinOff : Pin;
  return (
    <>
      <div className="rounded-card bg-raised pl-3 shadow-raised">
        <ChatRowContent entry={entry} avatar={avatar} bare />
      </div>
      <div className="w-56 rounded-card bg-raised p-1 shadow-raised">
        <MenuRow icon={<PinIcon size={18} aria-hidden />} onClick={() => onPin(id, !pinned)}>
          {tx(pinned ? 'Открепить' : 'Закрепить')}
        </MenuRow>
        {conversationId && (
          <MenuRow danger icon={<Trash size={18} aria-hidden />} onClick={() => onMe(conversationId, id)}>
            {tx('У себя')}
          </MenuRow>
        )}
        {conversationId && entry.kind === 'dm' && (
          <MenuRow danger icon={<UsersRound size={18} aria-hidden />} onClick={() => onBoth(conversationId)}>
            {tx('У обоих')}
          </MenuRow>
        )}
      </div>
    </>
  );
}

/** Under the row, or above it where there is no room. In CSS terms, so that it stays inside a window that is resized. */
function placeAt(row: DOMRect): CSSProperties {
  // The greatest height is 68 + 144 + 20 = 232. In a window 800 high, a row ending at 400 needs
  // 640 of the allowed 790, so the menu starts at 408. A row from 632 to 700 would need 940, so it
  // goes above, at 392.
  const fitsBelow = row.bottom + GAP + GREATEST_HEIGHT <= window.innerHeight - EDGE;
  const top = fitsBelow ? row.bottom + GAP : row.top - GAP - GREATEST_HEIGHT;
  // When the upper bound of a clamp falls below the lower one, the lower wins: in a window 320
  // wide, left stays at 10 and the width shrinks to 300.
  return {
    width: `min(${WIDTH}px, 100vw - ${2 * EDGE}px)`,
    left: `clamp(${EDGE}px, ${row.left}px, 100vw - ${WIDTH + EDGE}px)`,
    top: `clamp(${EDGE}px, ${top}px, 100dvh - ${GREATEST_HEIGHT + EDGE}px)`,
  };
}
