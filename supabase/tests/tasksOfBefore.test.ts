import { expect, test } from 'vitest';
import { openEmbedded } from '../../server/database/embedded.ts';
import { migrate, readSchema } from '../../server/database/migrate.ts';

const OWNER = 'a0000000-0000-4000-8000-000000000001';
const FLOUR = 'c0000000-0000-4000-8000-000000000001';
/** Too long for any movement, also when it is compressed. */
const ENDLESS_PLACE = Array.from({ length: 6000 }, (_, at) => String.fromCodePoint(0x400 + ((at * at) % 251))).join('');

test('an upgrade takes the materials that a finished task never took, and passes over what it can not take', async () => {
  const database = await openEmbedded();
  try {
    const schema = readSchema('supabase');
    const ofBefore = schema.migrations.filter(({ name }) => name < '20261230090234');
    await migrate(database, { ...schema, migrations: ofBefore });
    await database.query("insert into auth.users (id, email) values ($1, 'anna@duroz.test')", [OWNER]);
    const { rows: spaces } = await database.query<{ id: string }>('select id from workspaces');
    await database.query(
      "insert into assets (id, workspace_id, name, kind, quantity) values ($1, $2, 'Мука', 'goods', 100)",
      [FLOUR, spaces[0].id],
    );
    for (const place of [ENDLESS_PLACE, 'Цех']) {
      const line = { id: FLOUR, n: 'Мука', qty: '3', op: 'issued', s: 'Склад', t: place };
      await database.query(
        "insert into tasks (workspace_id, title, description, status) values ($1, 'Пирог', $2, 'done')",
        [spaces[0].id, `<!--zv:${JSON.stringify([line])}-->`],
      );
    }
    await migrate(database, schema);

    const { rows } = await database.query('select target_location, quantity_change::int from inventory_events');
    expect(rows).toEqual([{ target_location: 'Цех', quantity_change: 3 }]);
  } finally {
    await database.close();
  }
});
