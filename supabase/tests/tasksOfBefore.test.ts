/*
 * Fills an embedded database as it stood before one migration, runs the remaining ones and checks
 * that a finished task gets no stock movements of its own afterwards.
 */
import { expect, test } from 'vitest';
import { openEmbedded } from '../../server/database/embedded.ts';
import { migrate, readSchema } from '../../server/database/migrate.ts';

const OWNER = 'a0000000-0000-4000-8000-000000000001';
const FLOUR = 'c0000000-0000-4000-8000-000000000001';

test('an upgrade books no materials for finished tasks, which somebody may have booked by hand', async () => {
  const database = await openEmbedded();
  try {
    const schema = readSchema('supabase');
    // Names are compared as text, which gives the order of time as long as they begin with a
    // timestamp of this width.
    const ofBefore = schema.migrations.filter(({ name }) => name < '20261230090234');
    await migrate(database, { ...schema, migrations: ofBefore });
    await database.query("insert into auth.users (id, email) values ($1, 'anna@duroz.test')", [OWNER]);
    const { rows: spaces } = await database.query<{ id: string }>('select id from workspaces');
    const line = { id: FLOUR, n: 'Мука', qty: '3', op: 'issued', s: 'Склад', t: 'Цех' };
    await database.query(
      "insert into assets (id, workspace_id, name, kind, quantity) values ($1, $2, 'Мука', 'goods', 100)",
      [FLOUR, spaces[0].id],
    );
    await database.query(
      "insert into tasks (workspace_id, title, description, status) values ($1, 'Пирог', $2, 'done')",
      [spaces[0].id, `<!--zv:${JSON.stringify([line])}-->`],
    );
    // Booked by hand as 4, while the task says 3, so the two can be told apart: 100 − 4 leaves 96
    // and one movement. Had the upgrade booked the task as well, it would be 93 and two.
    await database.query(
      "insert into inventory_events (workspace_id, asset_id, event_type, quantity_change) values ($1, $2, 'issued', 4)",
      [spaces[0].id, FLOUR],
    );
    await migrate(database, schema);

    const { rows } = await database.query(
      'select quantity::int, (select count(*)::int from inventory_events) from assets',
    );
    expect(rows).toEqual([{ quantity: 96, count: 1 }]);
  } finally {
    await database.close();
  }
});
