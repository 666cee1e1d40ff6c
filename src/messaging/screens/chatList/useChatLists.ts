/*
 * Holds the user's chats in one loader and lets several sources change them: polling, live rows,
 * window events and previews. Small changes are patched into the current list at once, and a later
 * read confirms them or, if it can't be limited to the changed chats, replaces the list. Previews
 * are fetched after the list is there, and a chat needs one whenever its previewAt differs from
 * its updatedAt.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useWindowEvents } from '../../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { type Loaded, useLoader } from '../../../core/live/useLoader.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { type DirectChatSummary, loadChatStates } from '../../data/chatLists.ts';
import { attachChatPreviews } from '../../data/chatPreviews.ts';
import {
  allChats,
  type ChatLists,
  loadChatList,
  mergeChatLists,
  NO_CHATS,
  patchChats,
  withChatStates,
} from './loadChatList.ts';
import { countMessage, watchChatInbox } from './watchChatInbox.ts';

const POLL_MS = 15_000;
/**
 * An undefined previewAt equals no updatedAt, so usePreviews asks again. The old text stays until
 * the new one is there.
 */
const READS_PREVIEW_AGAIN = { previewAt: undefined };

/** The user's chats, kept fresh. New messages are counted and sound also while the list is hidden. */
export function useChatLists(userId: string, spaceIds: string[], active: boolean): Loaded<ChatLists> {
  const key = snapshotKey(['direct-chats', userId]);
  const lists = useLoader<ChatLists>({
    key,
    read: () => loadChatList(userId, spaceIds),
    merge: mergeChatLists,
    copy: { read: () => readDeviceCopy(key) },
    pollMs: POLL_MS,
    active,
  });
  const { data, reload, change } = lists;

  // Sorted, so the same spaces in another order cause no reload; the copy leaves the caller's
  // array as it is.
  const spaceKey = [...spaceIds].sort().join();
  // Starts with the current spaces, so mounting asks for no extra reload. The loader's key names
  // just the user, hence a change of spaces has to ask for one itself.
  const readSpaces = useRef(spaceKey);
  useEffect(() => {
    if (readSpaces.current === spaceKey) return;
    readSpaces.current = spaceKey;
    void reload();
  }, [spaceKey, reload]);

  useEffect(() => {
    // Just the direct chats are stored, so a device copy has no team chats. Data that came from
    // the device isn't written back.
    if (data && data.source !== 'device') void putSnapshot(key, data.direct);
  }, [key, data]);

  // Before the first answer there is nothing to count in.
  const patch = (how: Parameters<typeof patchChats>[1]) => data && change((now = NO_CHATS) => patchChats(now, how));
  // Sees the latest data when called from an effect, so the inbox watcher below needs to be set up
  // again just for another user.
  const count = useEffectEvent(patch);
  /** Reads no more than has changed, unless a chat is new to the list. */
  const readChanged = useEffectEvent(async (ids: readonly string[] | 'any') => {
    if (ids === 'any' || data?.source !== 'server') return reload();
    const states = await loadChatStates(userId, ids).catch(() => null);
    const listed = new Set(allChats(data).map(({ conversationId }) => conversationId));
    // States that couldn't be read also end in a full reload.
    if (!states || [...states.keys()].some((id) => !listed.has(id))) return reload();
    change((now = NO_CHATS) => withChatStates(now, ids, states));
  });
  useEffect(
    () =>
      watchChatInbox(userId, {
        onMessage: (row) => count((chat) => countMessage(chat, row, userId)),
        onEdit: (row) => count((chat) => chat.conversationId === row.conversation_id && READS_PREVIEW_AGAIN),
        onPause: (changed) => readChanged(changed),
      }),
    [userId],
  );
  // Zeroes the count at once. watchChatInbox hears the same event and has the chat read again
  // after a pause; without an id no count changes here, and any chat may be meant there.
  useWindowEvents({
    'direct-chats-changed': (detail) =>
      patch((chat) => chat.conversationId === detail?.conversationId && { unreadCount: 0 }),
  });

  const { lang, complete } = useLanguage();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a preview is in the language in which it was read
  useEffect(() => void (complete && count(() => READS_PREVIEW_AGAIN)), [lang, complete]);

  usePreviews(userId, lists);
  return lists;
}

async function readDeviceCopy(key: string): Promise<ChatLists | null> {
  const direct = (await getSnapshot<DirectChatSummary[]>(key))?.data;
  // A message may have been edited since.
  return direct?.length ? { ...NO_CHATS, direct: direct.map((chat) => ({ ...chat, ...READS_PREVIEW_AGAIN })) } : null;
}

/** Previews follow the list, which doesn't wait for them. One that was read for an earlier state of its chat is dropped. */
function usePreviews(userId: string, { data, change }: Loaded<ChatLists>): void {
  // The chat states whose previews are on their way, so that a change of data meanwhile doesn't
  // ask for them twice.
  const asked = useRef(new Set<string>());
  useEffect(() => {
    if (!data || data.source === 'device') return;
    // A newer message changes updatedAt and with it this key, so the chat is asked about again
    // even while the earlier request runs.
    const stateOf = (chat: { conversationId: string; updatedAt: string }) => `${chat.conversationId} ${chat.updatedAt}`;
    const stale = allChats(data).filter(
      (chat) => chat.previewAt !== chat.updatedAt && !asked.current.has(stateOf(chat)),
    );
    if (stale.length === 0) return;
    for (const chat of stale) asked.current.add(stateOf(chat));

    void attachChatPreviews(stale, userId).then((chats) => {
      // Freed before the list changes, so a preview that didn't come can be asked for on the next
      // change of data.
      for (const chat of stale) asked.current.delete(stateOf(chat));
      const read = new Map(
        chats.filter((chat) => chat.previewAt === chat.updatedAt).map((chat) => [stateOf(chat), chat]),
      );
      if (read.size === 0) return;
      change((now = NO_CHATS) =>
        patchChats(now, (chat) => {
          // Matched against the list as it is now: if updatedAt went from 10:01 to 10:02 during
          // the request, the key finds nothing and the chat keeps what it has.
          const { preview, previewAt } = read.get(stateOf(chat)) ?? chat;
          return { preview, previewAt };
        }),
      );
    });
  }, [userId, data, change]);
}
