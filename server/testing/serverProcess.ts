import { startTestServer } from './testServer.ts';

/** A server that a test can kill: node --import tsx serverProcess.ts <data folder> <backend folder> */
const [dataDir, backendDir] = process.argv.slice(2);
const { url, anonKey, serviceKey } = await startTestServer({ dataDir, backendDir });
process.send?.({ url, anonKey, serviceKey });
