/*
 * Delivers 50 changed rows to 100 members who share one user and checks that other work gets its
 * turn in between. The fake `query` answers both statements, the one that narrows the listeners
 * and the one that asks the rules, so no database is needed. A getter on `caller` counts how often
 * the code looks at a member, which measures the work done.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Database } from '../database/types.ts';
import { deliverChanges } from './deliverChanges.ts';
import type { Member } from './rooms.ts';
import type { RowChange } from './rowBinding.ts';
import { RowListeners } from './rowListeners.ts';

afterEach(() => void vi.restoreAllMocks());

const CHANGES = 50;
const MEMBERS = 100;

test('thousands of listeners hold up nobody while they are told of thousands of rows', async () => {
  // So much time passes between two looks at the clock that each of them lets others in.
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000));
  const table = {
    schema: 'public',
    table: 'tasks',
    name: 'public.tasks',
    readers: 'tasks_readers',
    reading: 'read_tasks',
    columns: [],
  };
  let looked = 0;
  let told = 0;
  const listeners = new RowListeners();
  for (let count = 0; count < MEMBERS; count++) {
    listeners.add({
      rows: [{ id: 1, event: '*', tables: [table] }],
      get caller() {
        looked++;
        return { role: 'authenticated', claims: { sub: 'anna' } };
      },
      send: () => told++,
    } as unknown as Member);
  }
  const places = Array.from({ length: CHANGES }, (_, index) => index + 1);
  const query = async (sql: string) => ({
    rows: sql.includes('tasks_readers')
      ? places.map(() => ({ people: ['anna'] }))
      : [{ answer: { records: {}, seen: [places] } }],
  });
  const changes = places.map(
    (id): RowChange => ({ schema: 'public', table: 'tasks', type: 'UPDATE', at: '', key: { id }, values: { id } }),
  );

  // The most looks at `caller` between two runs of `watch`, which sets itself up anew each time.
  let mostInATurn = 0;
  const watch = () => {
    mostInATurn = Math.max(mostInATurn, looked);
    looked = 0;
    watching = setImmediate(watch);
  };
  let watching = setImmediate(watch);
  await deliverChanges({ query } as unknown as Database, listeners, table, changes);
  clearImmediate(watching);
  expect(told).toBe(CHANGES * MEMBERS);
  // One pass over all pairs takes 50 × 100 = 5000 looks, so a pass without breaks would exceed the
  // 1000 allowed here.
  expect(mostInATurn).toBeLessThan(10 * MEMBERS);
});
