import { startTestServer } from '../server/testing/testServer.ts';
import { fillSpaces } from './bench/rows/fillSpaces.ts';

/** The benches fill tables past all triggers: what a migration asks of new rows, they have to bring along. */
const server = await startTestServer();
try {
  await server.database.transaction((statements) => statements.query(fillSpaces(1)));
  console.log('Benches: their rows fit the database');
} catch (failure) {
  console.error(`scripts/bench/rows/spaces.sql: ${(failure as Error).message}`);
  process.exitCode = 1;
} finally {
  await server.close();
}
