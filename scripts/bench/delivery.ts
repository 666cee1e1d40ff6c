/*
 * Times how long a newly inserted row takes to reach its subscribers, first with one person
 * listening and then with 200. The listeners share one counter: deliver resets it, inserts a row
 * and waits until the count reaches the number expected. The first person stays subscribed during
 * the second measurement, so the expected number adds up. Results are printed, with no pass or
 * fail.
 */
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { SupabaseClient } from '@supabase/supabase-js';
import { startOrdinaryPostgres } from '../../server/testing/ordinaryPostgres.ts';
import { signUpUser, startTestServer } from '../../server/testing/testServer.ts';

const SUBSCRIBERS = 200;
const CHANGES = 20;

/** How much later the last of 200 people sees a changed row than one person alone would. */
export async function compareDelivery(): Promise<void> {
  const postgres = await startOrdinaryPostgres();
  const server = await startTestServer({
    backendDir: join(import.meta.dirname, '../../server/testing/backend'),
    databaseUrl: await postgres.createDatabase(),
  });
  const people = await Promise.all(Array.from({ length: SUBSCRIBERS }, () => signUpUser(server)));
  const clients = people.map(({ client }) => client);

  let arrived = 0;
  let everybodyHasIt = () => {};
  let expected = 0;
  // Called once for each client that hears of a row; the last expected call ends the delivery
  // being waited for.
  const hear = () => {
    arrived += 1;
    if (arrived === expected) everybodyHasIt();
  };
  let id = 0;
  async function deliver(): Promise<number> {
    // The counter and the promise are renewed before the insert, as the first notice may arrive
    // before the insert itself has returned.
    arrived = 0;
    const delivered = new Promise<void>((resolve) => {
      everybodyHasIt = resolve;
    });
    const started = performance.now();
    await server.database.query('insert into announcements values ($1, $2)', [++id, 'Привезли цемент']);
    await delivered;
    return performance.now() - started;
  }
  async function measure(subscribers: SupabaseClient[]): Promise<number> {
    await Promise.all(subscribers.map((client) => subscribe(client, hear)));
    // Added to, not set: 1 for the first measurement, then 1 + 199 = 200 for the second.
    expected += subscribers.length;
    const times: number[] = [];
    for (let change = 0; change < CHANGES; change++) {
      times.push(await deliver());
      // The server rests as long as a delivery took, which is no part of the next one.
      await wait(2 * times[change]);
    }
    // The middle time, so that a few slow deliveries don't shift it: of 20 sorted times, the
    // eleventh.
    return times.sort((a, b) => a - b)[CHANGES / 2];
  }

  const [first, ...others] = clients;
  const alone = await measure([first]);
  const together = await measure(others);
  console.log(`  one row change: ${alone.toFixed(1)} ms to one person, ${together.toFixed(1)} ms to ${SUBSCRIBERS}`);
  console.log(`  ×${(together / alone).toFixed(1)} for ${SUBSCRIBERS} times the people`);

  await Promise.all(clients.map((client) => client.realtime.disconnect()));
  await server.close();
  await postgres.close();
}

function subscribe(client: SupabaseClient, hear: () => void): Promise<void> {
  return new Promise((resolve, reject) => {
    client
      .channel('announcements')
      .on('postgres_changes', { event: 'INSERT', schema: 'public', table: 'announcements' }, hear)
      .subscribe((status, error) => {
        // Settles once the channel is confirmed, so no row is inserted before its listener is
        // ready. Status calls after that have no effect on the promise.
        if (status === 'SUBSCRIBED') resolve();
        else if (error) reject(error);
      });
  });
}
