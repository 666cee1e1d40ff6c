import { startTestServer } from './testServer.ts';

/** A server in a process of its own, to be killed or measured. */
const [dataDir, backendDir, databaseUrl] = process.argv.slice(2).map((text) => text || undefined);
const { url, anonKey, serviceKey } = await startTestServer({ dataDir, backendDir, databaseUrl });
process.send?.({ url, anonKey, serviceKey });
