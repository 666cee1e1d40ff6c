import { Client } from 'pg';

const RECONNECT_AFTER = 1000;

/**
 * A connection for what lasts only as long as a session does: listening, a lock. When it breaks it is opened and
 * prepared again, and `onBack` is called. Answers what ends it.
 */
export async function connectSteadily(
  address: string,
  prepare: (client: Client) => Promise<unknown>,
  onBack?: () => void,
): Promise<() => Promise<void>> {
  let client: Client;
  let hasEnded = false;

  async function connect(): Promise<void> {
    // It never sends anything, so only the system's own probes can find out that the line is dead.
    client = new Client({ connectionString: address, keepAlive: true, keepAliveInitialDelayMillis: 10_000 });
    // A connection tells of several errors while it breaks, but ends once.
    client.on('error', () => {});
    try {
      await client.connect();
      await prepare(client);
    } catch (error) {
      await client.end();
      throw error;
    }
    client.once('end', reconnect);
  }
  function reconnect(): void {
    setTimeout(() => hasEnded || connect().then(onBack, reconnect), RECONNECT_AFTER).unref();
  }

  await connect();
  return async () => {
    hasEnded = true;
    await client.end();
  };
}
