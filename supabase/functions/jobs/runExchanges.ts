import type { SupabaseClient } from '@supabase/supabase-js';
import { connectTo } from '../_shared/exchange/connectTo.ts';
import {
  type Access,
  ExchangeFailure,
  type Item,
  type OtherSystem,
  type Write,
} from '../_shared/exchange/otherSystem.ts';
import { unseal } from '../_shared/exchange/sealedText.ts';
import type { Reach } from '../_shared/outsideFetch.ts';

const CYCLE_MS = 60_000;
/** One record that always fails must not hold up the others; after this many in a row the next run goes on. */
const FAILURES_IN_A_ROW = 5;
/** Anybody may call for a run, and what it receives waits in memory. Those under way take what has become due. */
const RUNS_AT_ONCE = 2;
/** Between the portions the database serves others. */
const TAKEN_AT_ONCE = 50;

interface Connection extends Access {
  id: string;
  workspace_id: string;
  lease_until: string;
}

type OutboxEntry = Write & { link: string };

type Taken = Pick<Run['report'], 'imported' | 'conflicts'>;

interface Run {
  backend: SupabaseClient;
  connection: Connection;
  deadline: number;
  /** Keys of the writes that this run has sent. */
  tried: Set<string>;
  report: { error: string; imported: number; exported: number; conflicts: string[] };
}

let runs = 0;

/** Gives every connection that is due one cycle. */
export async function runExchanges(backend: SupabaseClient, reach?: Reach, cycleMs = CYCLE_MS): Promise<void> {
  if (runs === RUNS_AT_ONCE) return;
  runs++;
  await exchangeAll(backend, cycleMs, reach).finally(() => runs--);
}

async function exchangeAll(backend: SupabaseClient, cycleMs: number, reach?: Reach): Promise<void> {
  const done: string[] = [];
  for (;;) {
    const connection = await call<Connection | null>(backend, 'take_due_exchange', { p_done: done });
    if (!connection) return;
    done.push(connection.id);
    const report = { error: '', imported: 0, exported: 0, conflicts: [] };
    const run: Run = { backend, connection, deadline: Date.now() + cycleMs, tried: new Set(), report };
    await exchange(run, reach).catch((failure: Error) => {
      if (!(failure instanceof ExchangeFailure)) console.error(`job exchange: ${failure.message}`);
      run.report.error = failure instanceof ExchangeFailure ? failure.message : 'Ошибка обмена';
    });
    await finish(run);
  }
}

async function exchange(run: Run, reach?: Reach): Promise<void> {
  const { backend, connection, report } = run;
  const [endpoint, token] = await Promise.all(
    [connection.endpoint, connection.token].map((sealed) => unseal(sealed, connection.workspace_id)),
  );
  const system = connectTo({ ...connection, endpoint, token }, reach);
  // Without their promise of idempotency a repeated write could double a record.
  await system.verify();
  const repeats = new Set((await readOutbox(run)).map(({ key }) => key));
  if (!(await sendOutbox(run, system, repeats))) return;

  const items = await system.list();
  const lease = { p_connection_id: connection.id, p_lease: connection.lease_until };
  for (let first = 0; first < items.length; first += TAKEN_AT_ONCE) {
    const p_items = items.slice(first, first + TAKEN_AT_ONCE);
    const taken = await call<Taken | null>(backend, 'reconcile_exchange', { ...lease, p_items });
    if (!taken) return;
    report.imported += taken.imported;
    report.conflicts.push(...taken.conflicts);
  }
  const p_known_ids = items.flatMap(({ id, originId }) => [id, originId ?? '']);
  if (await call<boolean>(backend, 'offer_exchange_records', { ...lease, p_known_ids })) {
    await sendOutbox(run, system, repeats);
  }
}

/** False when the run has to end: its time is up, or the owner has paused it. */
async function sendOutbox(run: Run, system: OtherSystem, repeats: ReadonlySet<string>): Promise<boolean> {
  const { backend, connection, report } = run;
  let failures = 0;
  for (const write of inAnotherOrder(await readOutbox(run)).filter(({ key }) => !run.tried.has(key))) {
    if (Date.now() > run.deadline) return false;
    run.tried.add(write.key);
    let stored: Item | undefined;
    try {
      stored = await system.write(write, repeats.has(write.key));
      report.exported++;
    } catch (failure) {
      if (!(failure instanceof ExchangeFailure) || failure.kind === 'stop') throw failure;
      if (failure.kind === 'passing') {
        report.error = failure.message;
        if (++failures === FAILURES_IN_A_ROW) return true;
        continue;
      }
      const { title, name } = write.body.data;
      report.conflicts.push(`«${String(title ?? name).slice(0, 100)}»: ${failure.message}`);
    }
    failures = 0;
    const settled = { p_connection_id: connection.id, p_link_id: write.link, p_key: write.key, p_item: stored };
    if (!(await call<boolean>(backend, 'settle_exchange_write', settled))) return false;
  }
  return true;
}

/** Begins at another place in each run, so that writes which always fail don't keep those behind them waiting. */
function inAnotherOrder<Entry>(entries: Entry[]): Entry[] {
  const start = Math.floor(Math.random() * entries.length);
  return [...entries.slice(start), ...entries.slice(0, start)];
}

async function finish(run: Run): Promise<void> {
  const { backend, connection, report } = run;
  const remaining = (await readOutbox(run)).length;
  await call(backend, 'finish_exchange', {
    p_connection_id: connection.id,
    p_lease: connection.lease_until,
    p_report: { ...report, conflicts: [...new Set(report.conflicts)], remaining },
    p_pending: remaining > 0,
  });
}

const readOutbox = ({ backend, connection }: Run) =>
  call<OutboxEntry[]>(backend, 'exchange_outbox', { p_connection_id: connection.id });

async function call<Result>(backend: SupabaseClient, procedure: string, values: object): Promise<Result> {
  const { data, error } = await backend.rpc(procedure, values);
  // What a procedure raises itself is a sentence for the owner.
  if (error) throw error.code === 'P0001' ? new ExchangeFailure('stop', error.message) : new Error(error.message);
  return data;
}
