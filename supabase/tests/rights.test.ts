/*
 * Checks that, for each listed table and each of the four operations, exactly the named roles get
 * a row back. The lists are plain data, whoCan plays them through, and one server and one cast
 * serve all the cases.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer.ts';
import { type Cast, gatherCast, ROLES } from './cast.ts';
import { ASSISTANT_RIGHTS } from './rightsAssistant.ts';
import { OPERATIONS, whoCan } from './rightsCase.ts';
import { MESSAGING_RIGHTS } from './rightsMessaging.ts';
import { PEOPLE_RIGHTS } from './rightsPeople.ts';
import { WORK_RIGHTS } from './rightsWork.ts';

const RIGHTS = [...PEOPLE_RIGHTS, ...WORK_RIGHTS, ...ASSISTANT_RIGHTS, ...MESSAGING_RIGHTS];

/** Their rows come with an account or by procedure; the tests below this table look after them. */
const MADE_BY_THE_SERVER = ['profiles', 'workspaces', 'team_members'];

let server: TestServer;
let cast: Cast;

beforeAll(async () => {
  server = await startTestServer();
  cast = await gatherCast(server);
});
afterAll(() => server.close());

describe.each(RIGHTS)('$table', (rights) => {
  test.each(OPERATIONS)('%s', async (operation) => {
    // Filtered from ROLES to stand in the order in which whoCan collects them. An operation the
    // table leaves out gives an empty list.
    const expected = ROLES.filter((role) => rights[operation]?.includes(role));
    expect(await whoCan(operation, rights, cast)).toEqual(expected);
  });
});

test('no table is missing here', async () => {
  const { rows } = await server.database.query<{ name: string }>(
    `select relname as name from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' order by 1`,
  );
  // Both sides are sorted, so a table in no list, or one named twice, breaks the equality.
  const known = [...RIGHTS.map(({ table }) => table), ...MADE_BY_THE_SERVER];
  expect(known.sort()).toEqual(rows.map(({ name }) => name));
});
