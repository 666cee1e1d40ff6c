/*
 * Measures how long a message takes from its insert to the realtime event at the last member of
 * its chat, first on an embedded and then on an ordinary Postgres. The clients' realtime channels
 * in this process play the pages and report to one shared emitter, where send counts the arrivals
 * of its own message. The people of a chat must therefore be subscribed before talk starts on it.
 * Two comparisons of delays decide the answer; the figures of the large team are only printed.
 */
import { randomUUID } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { say } from '../../supabase/tests/chats.ts';
import { call, dataOf, type Person } from '../../supabase/tests/people.ts';
import { type Chat, openCompany } from './chat/company.ts';

/**
 * The first bounds the ratio of two medians, the second the slowest message of either run. After
 * the third a message counts as lost.
 */
const MOST_TIMES_SLOWER = 3;
const LATEST_MS = 5000;
const GIVEN_UP_MS = 60_000;
const TEAM = 50;
/** `LARGE_TEAM=300 npm run bench chat` finds out what a machine carries. */
const LARGE_TEAM = Number(process.env.LARGE_TEAM ?? 100);
/** As the dock does. */
const RECOUNT_PAUSE_MS = 800;

/** Emits the id of a message for each page that it reaches. */
const arrivals = new EventEmitter().setMaxListeners(0);

interface Delay {
  median: number;
  longest: number;
}

/** How long a message takes from its sending to the last page of its chat, with many people and with many messages. */
export async function compareChat(): Promise<boolean> {
  console.log('On the embedded Postgres');
  // Kept rather than returned at once, so the ordinary Postgres is measured even when this one is
  // too slow.
  const embedded = await measureCompany();
  console.log('On an ordinary Postgres');
  const postgres = await startOrdinaryPostgres();
  const ordinary = await measureCompany(await postgres.createDatabase()).finally(() => postgres.close());
  return embedded && ordinary;
}

async function measureCompany(databaseUrl?: string): Promise<boolean> {
  const { people, direct, teams, close } = await openCompany([TEAM, LARGE_TEAM], databaseUrl);
  try {
    // Only the two people of the direct chat are connected at first. The slice(2) below relies on
    // them being the first two of all people; in another order somebody would be connected twice
    // and somebody left out.
    for (const person of direct.people) await openPage(person);
    // A warm-up: its times are dropped.
    await talk(direct, 20, 40);
    const few = await talk(direct, 10, 40);
    for (const person of people.slice(2)) await openPage(person);
    const many = await talk(direct, 10, 40);
    const slow = await talk(teams[TEAM], 1, 10);
    const fast = await talk(teams[TEAM], 10, 100);
    // Both comparisons are made before every() looks at them, so the second is printed even if the
    // first fails.
    const holds = [
      compare(`a direct message, 2 → ${people.length} people connected`, few, many),
      compare(`a team of ${TEAM}, 1 → 10 messages a second`, slow, fast),
    ].every(Boolean);

    const large = teams[LARGE_TEAM];
    const stopRecounting = recountLikeTheDock(large);
    // The recounting stops before the next measurement, which is meant to run without it.
    const counted = await talk(large, 1, 10).finally(stopRecounting);
    console.log(`  a team of ${LARGE_TEAM}, 1 message a second and every dock recounting: ${describe(counted)}`);
    console.log(`  a team of ${LARGE_TEAM}, 10 messages a second: ${describe(await talk(large, 10, 100))}`);
    return holds;
  } finally {
    await close();
  }
}

/** Listens to what an open page with a list of chats does. */
function openPage({ id, client }: Person): Promise<void> {
  const rows = (table: string, filter?: string) => ({ event: '*' as const, schema: 'public', table, filter });
  return new Promise((resolve, reject) => {
    client
      .channel('page')
      .on<{ id: string }>('postgres_changes', { ...rows('team_chat_messages'), event: 'INSERT' }, ({ new: row }) => {
        // Two signals for one row: the message's id is for send, the person's for recounting. The
        // empty handlers below matter too, as their subscriptions make the server carry the load
        // of a whole page.
        arrivals.emit(row.id);
        arrivals.emit(`to ${id}`);
      })
      .on('postgres_changes', rows('team_conversations'), () => {})
      .on('postgres_changes', rows('notifications', `user_id=eq.${id}`), () => {})
      .on('postgres_changes', rows('conversation_reads', `user_id=eq.${id}`), () => {})
      .subscribe((status, error) => (status === 'SUBSCRIBED' ? resolve() : reject(error)));
  });
}

function recountLikeTheDock({ people, workspaceId }: Chat): () => void {
  const stops = people.map((person) => {
    let timer: NodeJS.Timeout | undefined;
    const soon = () => {
      // Every arrival starts the pause anew, so a burst ends in one recount 800 ms after its last
      // message. With messages a full second apart, each gets a recount.
      clearTimeout(timer);
      timer = setTimeout(call, RECOUNT_PAUSE_MS, person, 'count_total_unread', { p_workspace_ids: [workspaceId] });
    };
    arrivals.on(`to ${person.id}`, soon);
    return () => {
      clearTimeout(timer);
      arrivals.off(`to ${person.id}`, soon);
    };
  });
  return () => {
    for (const stop of stops) stop();
  };
}

/** Its people write in turns and by the clock, whether the messages before have arrived or not. */
async function talk(chat: Chat, perSecond: number, count: number): Promise<Delay> {
  const sendInTurn = async (_: unknown, turn: number) => {
    // All turns are started together and wait for their own moment: at 10 a second, turn 25 sends
    // after 2,500 ms.
    await wait((turn * 1000) / perSecond);
    return send(chat, chat.people[turn % chat.people.length]);
  };
  // A lost message is infinite and sorts to the end, so it shows as the longest. For 40 messages
  // the median is index 20, the upper of the two middle ones.
  const times = (await Promise.all(Array.from({ length: count }, sendInTurn))).sort((a, b) => a - b);
  return { median: times[Math.floor(count / 2)], longest: times[count - 1] };
}

/** Infinite when it is lost for anybody. */
async function send(chat: Chat, author: Person): Promise<number> {
  const id = randomUUID();
  const started = performance.now();
  // The author is counted as well, since their own page has to show the message too. The listeners
  // are set before the insert, because the event may arrive earlier than the insert's answer.
  let missing = chat.people.length;
  arrivals.on(id, () => --missing === 0 && arrivals.emit(`all ${id}`));
  const arrived = once(arrivals, `all ${id}`, { signal: AbortSignal.timeout(GIVEN_UP_MS) }).then(
    () => performance.now() - started,
    () => Number.POSITIVE_INFINITY,
  );
  await dataOf(say(author, chat.id, 'Привезли цемент', { id, workspace_id: chat.workspaceId }));
  return arrived;
}

function compare(what: string, before: Delay, after: Delay): boolean {
  // Medians of 40 and 100 ms give ×2.5 and pass, 40 and 130 give ×3.3 and fail. One lost message
  // fails the comparison whatever the ratio, being infinitely late.
  const ratio = after.median / before.median;
  const holds = ratio <= MOST_TIMES_SLOWER && Math.max(before.longest, after.longest) <= LATEST_MS;
  const times = `${describe(before)} → ${describe(after)}`;
  console.log(`${holds ? ' ' : '✗'} ${what}: ${times}, ×${ratio.toFixed(1)} (aim: ${MOST_TIMES_SLOWER})`);
  return holds;
}

function describe({ median, longest }: Delay): string {
  return `${median.toFixed(0)} ms (at most ${longest.toFixed(0)})`;
}
