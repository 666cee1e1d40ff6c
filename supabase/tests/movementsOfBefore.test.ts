/*
 * Fills a database whose schema stops short of one migration with movements in the old form, then
 * runs the full list of migrations and checks what each movement has been linked to. The table of
 * movements holds both the rows to insert and the expected result, and positions in it double as
 * row ids. Stock balances are read before and after, since linking old movements must not count
 * them again. The embedded database is opened for this test alone and closed even if a check
 * fails.
 */
import { expect, test } from 'vitest';
import { openEmbedded } from '../../server/database/embedded.ts';
import { migrate, readSchema } from '../../server/database/migrate.ts';

/**
 * Builds a fixed UUID from a leading hex digit for the kind of record and a number padded to
 * twelve digits: id('e', 2) gives e0000000-0000-4000-8000-000000000002. Equal padding makes ids of
 * one kind sort by their number.
 */
const id = (digit: string, at: number) => `${digit}0000000-0000-4000-8000-${String(at).padStart(12, '0')}`;
const [TASK, OTHER_TASK] = [id('e', 1), id('e', 2)];
/**
 * The numbers start at one and follow the order of KINDS, so item n has the kind at index n - 1:
 * `debt` is 4 and KINDS[3] is `debt`. Change the two together.
 */
const ITEMS = { till: 1, bank: 2, safe: 3, debt: 4, flour: 5, shelfFlour: 6 };
const KINDS = ['account', 'account', 'account', 'debt', 'goods', 'goods'];
const [FLOUR, TILL] = [id('c', ITEMS.flour), id('c', ITEMS.till)];

type Movement = [second: number, item: keyof typeof ITEMS | null, type: string, quantity: number, note?: string];

/** As the version before wrote them, with what people made of them since; and what each is part of now. */
const MOVEMENTS: [Movement, part: string | null, note: string, other?: number][] = [
  [[1, 'till', 'consumed', 60, '[Перевод] Списание'], 'transfer', '[Перевод] Списание', 1],
  [[1, 'bank', 'received', 50, 'на аренду'], 'transfer', '[Перевод] на аренду', 0],
  [[2, 'till', 'consumed', 70, '[Статья: Долг]'], 'payment', '[Статья: Долг]', 3],
  [[2, 'debt', 'consumed', 40, '[Погашение долга] x'], 'reduction', '[Погашение долга] x', 2],
  [[3, 'till', 'received', 5, '[Перевод] от мамы'], null, 'от мамы'],
  [[10, 'flour', 'issued', 6], 'relocation', '', 6],
  [[12, 'shelfFlour', 'received', 6], 'relocation', '', 5],
  [[13, 'shelfFlour', 'received', 6], null, ''],
  [[20, 'flour', 'issued', 3, `task:${TASK}:${FLOUR}\nПо задаче`], TASK, `task:${TASK}:${FLOUR}\nПо задаче`],
  [[21, 'flour', 'issued', 3, `task:${TASK} всё`], TASK, `task:${TASK} всё`],
  // Forged: an account, no item at all, a task of another space.
  [[22, 'till', 'received', 9, `task:${TASK}:${FLOUR}\nx`], null, 'x'],
  [[23, null, 'consumed', 9, `task:${TASK}:${TILL}\nx`], null, 'x'],
  [[24, 'flour', 'issued', 9, `task:${OTHER_TASK}:${FLOUR}\nx`], null, 'x'],
];

test('movements of before learn once what they belong to, as far as that agrees', async () => {
  const database = await openEmbedded();
  try {
    const schema = readSchema('supabase');
    // Migration names begin with a timestamp of fixed width, so comparing them as strings compares
    // them in time. The named one is left out, and the rows below are written to the schema as it
    // stood before it.
    const ofBefore = schema.migrations.filter(({ name }) => name < '20261229205854');
    await migrate(database, { ...schema, migrations: ofBefore });
    const spaces: string[] = [];
    // Only the account is inserted, and its workspace is then read back by owner, so the insert
    // has to come first. The two people give the two separate spaces that the tasks need.
    for (const person of [1, 2]) {
      await database.query('insert into auth.users (id, email) values ($1, $2)', [
        id('a', person),
        `${person}@duroz.test`,
      ]);
      const { rows } = await database.query<{ id: string }>('select id from workspaces where owner_id = $1', [
        id('a', person),
      ]);
      spaces.push(rows[0].id);
    }
    // The first task goes to the first space and the other task to the second. All movements are
    // in the first space, so a note that names the other task must not link to it.
    for (const [at, task] of [TASK, OTHER_TASK].entries()) {
      await database.query("insert into tasks (id, workspace_id, title) values ($1, $2, 'Пирог')", [task, spaces[at]]);
    }
    // Both goods get the same name, which lets them stand for one article kept in two places,
    // while each account has a name of its own.
    for (const [at, kind] of KINDS.entries()) {
      await database.query('insert into assets (id, workspace_id, name, kind, quantity) values ($1, $2, $3, $4, 100)', [
        ...[id('c', at + 1), spaces[0], kind === 'goods' ? 'Мука' : `Счёт ${at}`, kind],
      ]);
    }
    // The first number of a movement becomes its distance in seconds from a common start. The
    // issue at second 10 is thus paired with the receipt at 12, while the like receipt at 13 stays
    // alone.
    for (const [at, [[second, item, type, quantity, note = '']]] of MOVEMENTS.entries()) {
      await database.query(
        `insert into inventory_events (id, workspace_id, user_id, asset_id, event_type, quantity_change, note, created_at,
           source_location, target_location)
         values ($1, $2, $3, $4, $5, $6, $7, '2026-03-01'::timestamptz + $8 * interval '1 second', 'Склад', 'Зал')`,
        [id('d', at), spaces[0], id('a', 1), item && id('c', ITEMS[item]), type, quantity, note, second],
      );
    }
    // `updated_at` is compared as well as the quantity, so even a write that left the amount as it
    // was would show.
    const balances = () => database.query('select id, quantity, updated_at from assets order by id');
    const { rows: before } = await balances();
    await migrate(database, schema);

    const { rows } = await database.query('select * from inventory_events order by id');
    // The rows come back in the order of MOVEMENTS, because their ids are built from its
    // positions. A half of a pair shows its kind, another movement its task or null. For the first
    // row the expected other half is id('d', 1), the second row. That one's note gains the
    // transfer mark, while the unpaired receipt at second 3 loses it.
    expect(rows.map((row) => [row.half_of ?? row.task_id, row.note, row.other_half_id])).toEqual(
      MOVEMENTS.map(([, part, note, other]) => [part, note, other === undefined ? null : id('d', other)]),
    );
    expect((await balances()).rows).toEqual(before);
  } finally {
    await database.close();
  }
});
