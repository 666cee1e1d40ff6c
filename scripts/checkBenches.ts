import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { startTestServer } from '../server/testing/testServer.ts';
import { fillOldCompany } from './bench/pages/oldCompany.ts';
import { fillSpaces } from './bench/rows/fillSpaces.ts';
import { findStatements } from './checks/statements.ts';

const BENCHES = join(import.meta.dirname, 'bench');
/** They measure the server alone, with tables of their own. */
const WITH_OTHER_TABLES = ['delivery.ts', 'server.ts'];

const server = await startTestServer();
const { database } = server;
let faults = 0;

async function check(what: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (failure) {
    faults += 1;
    console.error(`scripts/bench/${what}: ${(failure as Error).message}`);
  }
}

// The benches fill tables past most triggers: what a migration asks of new rows, they have to bring along.
await check('rows/spaces.sql', () => database.transaction((statements) => statements.query(fillSpaces(1))));
await check('pages/oldCompany.ts', async () => {
  const owner = await server.createAccount('anna@example.com', 'Анна');
  await fillOldCompany(server, owner, { items: 20, movements: 20, tasks: 2, chats: 2 });
});

// All others are prepared only, which tells whether their tables and columns are there.
const files = readdirSync(BENCHES, { recursive: true, encoding: 'utf8' }).filter((path) => path.endsWith('.ts'));
const statements = files
  .filter((path) => !WITH_OTHER_TABLES.includes(path))
  .flatMap((path) => findStatements(path, readFileSync(join(BENCHES, path), 'utf8')));
for (const [index, { place, sql }] of statements.entries()) {
  await check(place, () => database.query(`prepare bench_${index} as ${sql}`));
}

await server.close();
console.log(`Benches: ${statements.length} statements, ${faults} faults`);
process.exitCode = faults > 0 ? 1 : 0;
