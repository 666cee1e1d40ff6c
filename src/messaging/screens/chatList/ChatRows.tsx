/*
 * Draws the filtered chats in a long list under headings for pinned and recent ones, and carries
 * out what the long-press menu offers. A long press stores the entry, its avatar and its place,
 * which opens the menu. Deleting for oneself runs straight away, while deleting for both first
 * passes through a dialog. Either way the row leaves the list only after the deletion succeeds.
 */
import Pin from 'lucide-react/icons/pin';
import { useMemo, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { openDirectChat, openTeamChat } from '../../../core/navigation/openChat.ts';
import { AvatarWithPresence } from '../../../ui/avatar/AvatarWithPresence.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { LongList } from '../../../ui/layout/LongList.tsx';
import { usePresenceOf } from '../../presence/presenceContext.ts';
import { DeleteChatDialog } from '../DeleteChatDialog.tsx';
import { SpaceFaces } from '../SpaceFaces.tsx';
import { useChatRemoval } from '../useChatRemoval.ts';
import { useTeamFaces } from '../useTeamFaces.ts';
import { ChatActionMenu, type ChatMenuTarget } from './ChatActionMenu.tsx';
import { CHAT_ROW_HEIGHT, ChatListRow } from './ChatListRow.tsx';
import type { ChatListEntry } from './chatEntries.ts';
import type { ChatListModel } from './useChatListModel.ts';

interface ChatRowsProps {
  /** Those that pass the filter and the search. */
  entries: readonly ChatListEntry[];
  list: ChatListModel;
  active: boolean;
}

/** The chats under their headings, with what a long press on one offers. */
export function ChatRows({ entries, list, active }: ChatRowsProps) {
  const faces = useTeamFaces(list.spaces, active)?.faces;
  // Asks about the people of all direct chats, not only the filtered ones, so typing in the search
  // does not change whose presence is wanted. Team chats add nothing, as flatMap drops their empty
  // arrays.
  const infoFor = usePresenceOf(list.entries.flatMap((entry) => (entry.kind === 'dm' ? entry.person.otherId : [])));
  // Holds the entry and avatar as they were when pressed; later changes to the list do not reach
  // an open menu.
  const [menu, setMenu] = useState<ChatMenuTarget | null>(null);
  // The conversation waiting for an answer in the delete dialog; null keeps that dialog closed.
  const [doomed, setDoomed] = useState<string | null>(null);
  const { deleteChatForMe } = useChatRemoval();
  const { run } = useAction();
  // A group begins or ends where pinned differs from the neighbour, and a missing neighbour counts
  // as different. For pinned values true, true, false the first and third rows open a group, and
  // the second and third close one. This relies on pinned chats standing together: mixed in with
  // others, they would repeat the headings.
  const rows = useMemo(
    () =>
      entries.map((entry, index) => ({
        id: entry.id,
        entry,
        opensGroup: entry.pinned !== entries[index - 1]?.pinned,
        closesGroup: entry.pinned !== entries[index + 1]?.pinned,
      })),
    [entries],
  );

  // Called for the row and again for the menu, so that the copy shows the same picture.
  const avatarOf = (entry: ChatListEntry) =>
    entry.kind === 'team' ? (
      <SpaceFaces space={entry.space} faces={faces?.get(entry.space.id)} size={48} />
    ) : (
      <AvatarWithPresence
        name={entry.name}
        url={entry.person.avatarUrl}
        size={48}
        visual={infoFor(entry.person.otherId).visual}
      />
    );
  // The order matters: a rejected deletion skips list.remove, so the chat stays in the list and
  // run receives the failure.
  const deleteForMe = (conversationId: string, pinKey: string) =>
    run(tx('Не удалось удалить'), async () => {
      await deleteChatForMe(conversationId);
      list.remove(pinKey);
    });

  return (
    <>
      <LongList rows={rows} rowHeight={CHAT_ROW_HEIGHT} gap={0}>
        {({ entry, opensGroup, closesGroup }) => (
          <>
            {opensGroup && (
              <h3 className="flex h-8 items-center gap-1.5 font-semibold text-muted text-small">
                {entry.pinned && <Pin size={14} aria-hidden />}
                {tx(entry.pinned ? 'Закреплённые' : 'Недавние')}
              </h3>
            )}
            <ChatListRow
              entry={entry}
              avatar={avatarOf(entry)}
              divided={!closesGroup}
              unsent={list.hasUnsent(entry.conversationId)}
              onClick={() => open(entry)}
              onLongPress={(rect) => setMenu({ entry, rect, avatar: avatarOf(entry) })}
            />
          </>
        )}
      </LongList>
      <ChatActionMenu
        target={menu}
        onClose={() => setMenu(null)}
        onPin={list.setPinned}
        onMe={deleteForMe}
        // The chat of two people doesn't go for good at one slip of a finger.
        onBoth={setDoomed}
      />
      <DeleteChatDialog conversationId={doomed} onClose={() => setDoomed(null)} onDeleted={list.remove} />
    </>
  );
}

/**
 * Hides the browser's global open within this module. A direct chat passes on its conversationId,
 * name and picture, which the list already has.
 */
function open(entry: ChatListEntry): void {
  if (entry.kind === 'team') openTeamChat(entry.space.id);
  else openDirectChat(entry.person.otherId, entry.name, entry.person.avatarUrl, entry.conversationId);
}
