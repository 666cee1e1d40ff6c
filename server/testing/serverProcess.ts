import { startJobs } from '../functions/jobs.ts';
import { readSettings } from '../settings.ts';
import { startTestServer } from './testServer.ts';

/** A server in a process of its own, to be killed or measured. */
const [dataDir, backendDir, databaseUrl] = process.argv.slice(2).map((text) => text || undefined);
const { url, anonKey, serviceKey, database } = await startTestServer({ dataDir, backendDir, databaseUrl });
await startJobs({ database, url }, readSettings({ BACKEND_DIR: backendDir }).backendDir);
process.send?.({ url, anonKey, serviceKey });
