import { afterAll, expect, test } from 'vitest';
import { startTestServer } from '../../server/testing/testServer.ts';

const server = await startTestServer();
afterAll(() => server.close());

/** Cards that several people edit: a save over a row that was stamped since is refused. */
const CARDS = ['asset_sections', 'assets', 'profiles', 'tasks'];

/** The columns of the cards that clients write and no trigger of that name watches. */
async function unwatched(trigger: string, ofType = ''): Promise<Record<string, string[]>> {
  const { rows } = await server.database.query<{ card: string; columns: string[] }>(
    `select relname as card, json_agg(attname order by attname) as columns
     from pg_attribute a join pg_class c on c.oid = a.attrelid
     where relnamespace = 'public'::regnamespace and relname = any ($1) and attnum > 0 and not attisdropped
       and has_column_privilege('authenticated', attrelid, attnum, 'update')
       and format_type(atttypid, atttypmod) ~ $3
       and not exists (
         select from pg_trigger where tgrelid = attrelid and tgname = replace($2, '*', attname) and attnum = any (tgattr)
       )
     group by relname order by relname`,
    [CARDS, trigger, ofType],
  );
  return Object.fromEntries(rows.map(({ card, columns }) => [card, columns]));
}

test('an edit of any column of a card is noticed by whoever saves another one', async () => {
  expect(await unwatched('stamp_change')).toEqual({
    asset_sections: ['created_at', 'id', 'sort_order', 'workspace_id'],
    assets: ['corrections', 'created_at', 'id', 'kind', 'section_id', 'sort_order', 'user_id', 'workspace_id'],
    profiles: ['last_seen_at'],
    tasks: ['assignee_id', 'created_at', 'id', 'repeat_source_id', 'status', 'user_id', 'workspace_id'],
  });
});

test('every text of a card has a limit, or a rule for what it says', async () => {
  expect(await unwatched('limit_*', '^(text|jsonb)')).toEqual({
    assets: ['corrections', 'kind'],
    profiles: ['invite_code'],
    tasks: ['status'],
  });
});
