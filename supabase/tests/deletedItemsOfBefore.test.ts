/*
 * Checks that an upgrade can restore the record of an account that was deleted under an older
 * schema. Each case migrates an embedded database part of the way, writes the account's history by
 * hand, deletes the account and then applies the full schema. The cases differ in the log entry
 * that tells of the creation, written either by a form or by the assistant, and both must lead to
 * the same deleted item.
 */
import { expect, test } from 'vitest';
import { openEmbedded } from '../../server/database/embedded.ts';
import { migrate, readSchema } from '../../server/database/migrate.ts';

const OWNER = 'a0000000-0000-4000-8000-000000000001';
const SAFE = 'c0000000-0000-4000-8000-000000000001';

test.each([
  ['a form', ['asset', 'created', 'Сейф', { quantity: 11_000 }]],
  ['the assistant', ['doroz', 'action_persisted', 'CREATE_ASSET_DRAFT', { id: SAFE, name: 'Сейф', quantity: 11_000 }]],
])(
  'an account that %s has made, deleted before an upgrade, counts on the days that it was there',
  async (_maker, log) => {
    const database = await openEmbedded();
    try {
      const schema = readSchema('supabase');
      // Leaves out this migration and the later ones. Names are compared as text, which gives the
      // right order as long as they begin with a timestamp of fixed length.
      await migrate(database, {
        ...schema,
        migrations: schema.migrations.filter(({ name }) => name < '20261230091113'),
      });
      await database.query("insert into auth.users (id, email) values ($1, 'anna@duroz.test')", [OWNER]);
      // The test inserts no workspace itself; it takes the one that is there once the user has
      // been added.
      const { rows: spaces } = await database.query<{ id: string }>('select id from workspaces');
      const [space] = spaces;
      await database.query(
        `insert into activity_log (workspace_id, entity_type, action, title, details, created_at)
       values ($1, $2, $3, $4, $5, '2026-12-02')`,
        [space.id, ...log],
      );
      // The description joins 1000 md5 sums into 32,000 characters that compress badly, so
      // Postgres keeps it outside the row itself.
      await database.query(
        `insert into assets (id, workspace_id, name, kind, unit, quantity, description)
         select $1, $2, 'Сейф', 'account', '₽', 11000, string_agg(md5(line::text), '') from generate_series(1, 1000) as line`,
        [SAFE, space.id],
      );
      // One was written before movements had to be of a day that can be listed, and no change of it is taken.
      await database.query('alter table inventory_events drop constraint movement_of_a_listed_day');
      await database.query(
        `insert into inventory_events (workspace_id, user_id, asset_id, asset_name, event_type, quantity_change, created_at)
       values ($1, $2, $3, 'Сейф', 'consumed', 11000, '2026-12-17'), ($1, $2, $3, 'Сейф', 'transferred', 1, '0044-03-15 BC')`,
        [space.id, OWNER, SAFE],
      );
      await database.query('delete from assets');
      // `not valid` skips the rows that are already there; without it, the old movement would make
      // this statement fail. Later writes are checked all the same, so the upgrade has to work
      // without updating that row.
      await database.query(
        "alter table inventory_events add constraint movement_of_a_listed_day check (created_at >= '0001-01-01') not valid",
      );
      await migrate(database, schema);

      const { rows } = await database.query<{ item: Record<string, unknown> }>('select item from deleted_items');
      expect(rows).toHaveLength(1);
      // 11,000 at the start less 11,000 consumed leaves 0; the 'transferred' movement of 1 does
      // not change that.
      expect(rows[0].item).toMatchObject({ name: 'Сейф', quantity: 0 });
      // The day is that of the log entry, as the insert into `assets` gave no created_at.
      expect(String(rows[0].item.created_at)).toMatch('2026-12-02');
      const { rows: movements } = await database.query<{ kept: object }>(
        "select deleted_item as kept from inventory_events where event_type = 'consumed'",
      );
      // The movement keeps just these four fields of the account, so the long description is not
      // copied along.
      expect(Object.keys(movements[0].kept).sort()).toEqual(['category', 'id', 'kind', 'unit']);
    } finally {
      // Runs after a failed expectation too, so that each case gives back the database it opened.
      await database.close();
    }
  },
);
