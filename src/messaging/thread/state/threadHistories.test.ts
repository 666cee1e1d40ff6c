import fc from 'fast-check';
import { afterAll, expect, test, vi } from 'vitest';
import { messageBody } from '../../../../supabase/tests/chats.ts';
import { call, makeTeam, signUp } from '../../../../supabase/tests/people.ts';
import { openServer } from '../../../core/testing/server.ts';
import { compareMessages, isTempMessageId } from '../../data/messageRules.ts';
import { type ChatTab, chatTabsOf, type WriteFate } from '../testing/chatTabs.ts';
import type { Conversation } from './conversations.ts';

/**
 * Generated histories of three people in one chat, the first with two tabs. Nothing waits for anything: sends, edits and
 * loads overlap with breaks, lost answers and reloads. In the end every open thread equals the database, every text is
 * stored once, and every unread count is right. HISTORIES=200 runs more of them.
 */
const HISTORIES = Number(process.env.HISTORIES ?? 12);

type Step = {
  do: keyof typeof WEIGHTS;
  tab: number;
  /** Chooses the message that is acted on. */
  pick: number;
  fate: WriteFate;
  delays: number[];
};
const WEIGHTS = {
  send: 8,
  edit: 3,
  react: 3,
  delete: 2,
  hide: 2,
  older: 2,
  burst: 2,
  cut: 2,
  mend: 2,
  reload: 2,
  leave: 1,
  clear: 1,
};

const step: fc.Arbitrary<Step> = fc.record({
  do: fc.constantFrom(
    ...Object.entries(WEIGHTS).flatMap(([name, weight]) => Array<Step['do']>(weight).fill(name as Step['do'])),
  ),
  tab: fc.nat(3),
  pick: fc.nat(200),
  fate: fc.constantFrom<WriteFate>('answered', 'answered', 'answered', 'not sent', 'answer lost'),
  delays: fc.array(fc.nat(120), { maxLength: 3 }),
});

const server = await openServer();
const { Анна, Пётр, Вера } = await signUp(server, 'Анна', 'Пётр', 'Вера');
const workspaceId = await makeTeam(Анна, Пётр, Вера);
const sender = { authorName: 'Участник', workspaceId };
const tabs: ChatTab[] = [];
afterAll(() => Promise.all(tabs.map(({ supabase }) => supabase.realtime.disconnect())));

/** One tab with the chat on its screen, or left for the chat list. */
class Screen {
  conversation: Conversation;
  private stops: (() => void)[] = [];

  constructor(
    readonly tab: ChatTab,
    private readonly chat: string,
  ) {
    this.conversation = tab.newConversation(chat);
  }

  get isOpen() {
    return this.stops.length > 0;
  }

  open() {
    const { thread } = this.conversation;
    this.stops = [this.tab.followThread(thread), this.tab.keepMarkingRead(thread), () => thread.close()];
    return thread.open();
  }

  leave() {
    for (const stop of this.stops.splice(0)) stop();
  }

  reload() {
    this.leave();
    this.conversation = this.tab.newConversation(this.chat);
    return this.open();
  }

  shown() {
    return this.conversation.thread.getState().messages.map(({ id, text, deleted, reactions }) => ({
      id,
      text: deleted ? null : text,
      reactions: deleted ? {} : (reactions ?? {}),
    }));
  }
}

async function storedFor(userId: string, chat: string) {
  const { rows } = await server.database.query<{ id: string; text: string | null; reactions: object }>(
    `select id, nullif(ciphertext, '')::jsonb ->> 'text' as text,
       case when deleted_at is null then coalesce(reactions, '{}') else '{}' end as reactions
     from public.team_chat_messages m
     where conversation_id = $2
       and not exists (select from public.chat_message_hides where user_id = $1 and message_id = m.id)
       and not exists (select from public.chat_conversation_clears
         where user_id = $1 and conversation_id = $2 and cleared_at >= m.created_at)
     order by created_at, id`,
    [userId, chat],
  );
  return rows;
}

async function live(steps: Step[]) {
  await server.database.query('delete from public.team_conversations');
  const chat = await call(Анна, 'ensure_team_group_conversation', { p_workspace_id: workspaceId });
  const screens = tabs.map((tab) => new Screen(tab, chat));
  const burst = (author: string, count: number) =>
    server.database.query(
      `insert into public.team_chat_messages (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce)
       select $1, $2, $3, 'Участник', $4, 'plain' from generate_series(1, $5::int)`,
      [chat, workspaceId, author, messageBody('поток'), count],
    );
  await burst(Вера.id, 70);
  await Promise.all(screens.map((screen) => screen.open()));

  const written: string[] = [];
  const writers = new Set<Conversation['composer']>();
  const running: Promise<unknown>[] = [];

  function act(screen: Screen, { do: action, pick, fate }: Step): unknown {
    const { tab } = screen;
    const { thread, composer } = screen.conversation;
    const stored = thread.getState().messages.filter(({ id, deleted }) => !isTempMessageId(id) && !deleted);
    const any = stored.at(-1 - (pick % stored.length));
    // The texts that were typed stay as they are, so that they can be counted.
    const own = stored.filter(({ author_id, text }) => author_id === tab.userId && text.startsWith('поток'));
    const mine = own[pick % own.length];
    if (['send', 'edit', 'react', 'delete', 'hide'].includes(action)) tab.network.fates = [fate];

    switch (action) {
      case 'send': {
        const { draft, editingId, savingEdit } = composer.getState();
        // What has come back is sent again as it is, before anything new is typed.
        if (draft || editingId || savingEdit) return composer.sendDraft(sender);
        written.push(`текст ${written.length}`);
        writers.add(composer);
        composer.set({ draft: written.at(-1) });
        return composer.sendDraft(sender);
      }
      case 'edit': {
        if (!mine) return;
        const editor = new (composer.constructor as new (of: typeof thread) => typeof composer)(thread);
        editor.startEdit(mine);
        editor.set({ draft: `поток, правка ${pick}` });
        return editor.sendDraft(sender);
      }
      case 'react':
        return any && tab.react(thread, any.id, pick % 2 ? '👍' : '🔥');
      case 'delete':
        return mine && tab.deleteForEveryone(thread, [mine.id]);
      case 'hide':
        return any && tab.deleteForMe(thread, [any.id]);
      case 'older':
        return thread.loadOlder();
      case 'burst':
        return burst(tab.userId, 1 + (pick % 140));
      case 'clear':
        return tab.supabase.rpc('clear_chat_history_for_me', { p_conversation_id: chat });
      case 'cut':
        return tab.cutNetwork();
      case 'mend':
        tab.network.isUp = true;
        return;
      case 'reload':
        return screen.reload();
      case 'leave':
        return screen.leave();
    }
  }

  for (const step of steps) {
    const screen = screens[step.tab];
    if (!screen.isOpen) running.push(screen.open());
    screen.tab.network.delays = [...step.delays];
    // A refused deletion is told in a toast.
    running.push(Promise.resolve(act(screen, step)).catch(() => {}));
    await new Promise((resolve) => setTimeout(resolve, step.pick % 30));
  }

  for (const { network } of tabs) Object.assign(network, { isUp: true, fates: [], delays: [] });
  await Promise.all(running);
  // A socket that was cut tries again after up to ten seconds, and on a busy machine it may need several attempts.
  const settle = (check: () => Promise<void>) => vi.waitFor(check, { timeout: 90_000, interval: 100 });
  const opened = screens.filter((screen) => screen.isOpen);

  // Each thread ends as the newest stretch of the database, without a hole.
  const expectCurrent = async () => {
    for (const screen of opened) {
      const [stored, shown] = [await storedFor(screen.tab.userId, chat), screen.shown()];
      const { hasOlder } = screen.conversation.thread.getState();
      expect(shown).toEqual(hasOlder ? stored.slice(stored.length - shown.length) : stored);
    }
  };
  await settle(expectCurrent);
  for (const composer of writers) await composer.sendDraft(sender);
  for (const { conversation } of opened) {
    while (conversation.thread.getState().hasOlder) await conversation.thread.loadOlder();
    const { messages } = conversation.thread.getState();
    expect(messages).toEqual(messages.toSorted(compareMessages));
  }
  await settle(expectCurrent);

  const { rows } = await server.database.query<{ line: string }>(
    `select regexp_split_to_table(ciphertext::jsonb ->> 'text', '\n') as line from public.team_chat_messages
     where ciphertext like '%"текст %'`,
  );
  expect(rows.map(({ line }) => line).sort()).toEqual(written.sort());

  // Whoever looks at the chat has read it; whoever has left counts what comes from then on.
  const unreadOf = async ({ tab }: Screen) => (await tab.loadUnreadCounts(tab.userId, [chat])).get(chat) ?? 0;
  await settle(async () => {
    for (const screen of opened) expect(await unreadOf(screen)).toBe(0);
  });
  for (const screen of screens) screen.leave();
  await burst(Вера.id, 2);
  for (const screen of opened) expect(await unreadOf(screen)).toBe(screen.tab.userId === Вера.id ? 0 : 2);
}

test(
  'whatever happens, every open thread and every unread count ends equal to the database',
  async () => {
    const openTab = chatTabsOf(server);
    for (const { id } of [Анна, Анна, Пётр, Вера]) tabs.push(await openTab(id));
    // A history depends on timing, so a shrunk one would seldom fail again.
    await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 25, maxLength: 45 }), live), {
      numRuns: HISTORIES,
      endOnFailure: true,
    });
  },
  HISTORIES * 40_000 + 180_000,
);
