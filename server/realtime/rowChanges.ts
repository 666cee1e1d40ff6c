import { setTimeout as rest } from 'node:timers/promises';
import type { Database } from '../database/types.ts';
import { deliverChanges } from './deliverChanges.ts';
import type { PublishedTable } from './publishedTables.ts';
import type { RowChange } from './rowBinding.ts';
import type { RowListeners } from './rowListeners.ts';

const LONGEST_REST = 500;
/** A statement can change any number of rows, and requests have to get in between. */
const MOST_IN_A_ROUND = 2000;

/** Tells the pages what the triggers notify. Answers what ends it. */
export async function startRowChanges(
  database: Database,
  listeners: RowListeners,
  tables: PublishedTable[],
): Promise<() => Promise<void>> {
  const queues = new Map(
    tables.map((table) => [`${table.schema}.${table.table}`, openQueue((changes) => deliverOrOwnUp(table, changes))]),
  );

  async function deliverOrOwnUp(table: PublishedTable, changes: RowChange[]): Promise<void> {
    try {
      await deliverChanges(database, listeners, table, changes);
    } catch (error) {
      console.error(`Changes of ${table.name} were not told: ${(error as Error).message}`);
      tellOfGap();
    }
  }

  /** Pages join again by themselves, and read anew whenever they have joined. */
  function tellOfGap(): void {
    for (const member of listeners.all()) member.interrupt('Changes were lost');
  }

  function hear(message: string): void {
    const change: RowChange = JSON.parse(message);
    queues.get(`${change.schema}.${change.table}`)?.(change);
  }

  return database.listen('row_changes', hear, tellOfGap);
}

/**
 * Asking the rules costs much for each reader and little for each further row. So a round is followed by a rest as long
 * as it took: the busier the table, the more changes gather for the next one.
 */
function openQueue(deliver: (changes: RowChange[]) => Promise<void>): (change: RowChange) => void {
  const waiting: RowChange[] = [];
  let isBusy = false;

  async function deliverAll(): Promise<void> {
    isBusy = true;
    // The changes of one transaction arrive one by one.
    await Promise.resolve();
    while (waiting.length > 0) {
      const began = performance.now();
      await deliver(waiting.splice(0, MOST_IN_A_ROUND));
      await rest(Math.min(performance.now() - began, LONGEST_REST));
    }
    isBusy = false;
  }

  return (change) => {
    waiting.push(change);
    if (!isBusy) void deliverAll();
  };
}
