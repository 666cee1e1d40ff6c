/*
 * Checks that balances and debts come out right when writes race, lose their answer, arrive twice
 * or wait offline. The tests steer one shared scene: they switch its device on or off line, set
 * the fate of coming requests, flush the queue, and compare the database rows and reported
 * conflicts with what is expected. A colleague's change goes straight to the database, past the
 * device.
 */
import { expect, test } from 'vitest';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

const scene = offlineScene();

const sql = async (text: string) => (await scene.server.database.query<object>(text, [scene.workspaceId])).rows;
/**
 * Gives pairs of name and quantity in order of name. The cast lets quantities be compared with
 * JavaScript numbers.
 */
const stored = async () =>
  (await sql('select name, quantity::float8 from public.assets where workspace_id = $1 order by name')).map(
    Object.values,
  );
const items = async () =>
  (await (await import('../../../core/warehouse/readWarehouse.ts')).readWarehouse(scene.workspaceId)).assets;
/**
 * Without a given snapshot the balance is read anew. An older one plays a device that acts on what
 * it saw before.
 */
const accrue = async (name: string, quantity: number, seen = items()) =>
  (await import('./moneyItems.ts')).accrueDebt(scene.workspaceId, await seen, { name, quantity, description: '' });

test('Of two equal accruals at once neither is lost, and one whose answer was lost counts once', async () => {
  await accrue('Иванов', 100);
  const seen = items();
  // Both start from 100 and would write 100.1. The guard refuses the later write, which then reads
  // 100.1 and makes it 100.2. The spellings differ because names are matched without regard to
  // case.
  await Promise.all([accrue('иванов', 0.1, seen), accrue('ИВАНОВ', 0.1, seen)]);
  expect(await stored()).toEqual([['Иванов', 100.2]]);

  // Read before the fate is set, so that the fate falls on the write and not on this read.
  const fresh = Promise.resolve(await items());
  scene.device.fates = ['answer lost'];
  await accrue('Иванов', 50, fresh);
  await scene.tab.flush(scene.workspaceId);
  expect([await stored(), scene.device.conflicts]).toEqual([[['Иванов', 150.2]], []]);

  const latest = Promise.resolve(await items());
  scene.device.fates = ['sent twice'];
  await accrue('Иванов', 30, latest);
  expect(await stored()).toEqual([['Иванов', 180.2]]);
});

/**
 * Takes the time as SQL text, so that a test can choose the very moment the row claims to have
 * changed.
 */
const othersAccrue = (amount: number, at = 'clock_timestamp()') =>
  sql(`update public.assets set quantity = quantity + ${amount}, updated_at = ${at} where workspace_id = $1`);

test.each([
  ['sent at once', true],
  ['made offline', false],
])('What a colleague accrues in the same millisecond passes for no accrual of this device, %s', async (_, isOnline) => {
  await accrue('Иванов', 100);
  const seen = Promise.resolve(await items());
  scene.device.isOnline = isOnline;
  if (!isOnline) await accrue('Иванов', 50, seen);
  // Just before this device writes, which the queue does after it has read the debt.
  let requestsBefore = isOnline ? 0 : 1;
  scene.device.beforeRequest = async () => {
    // The colleague's row gets the same millisecond as the device's own clock, so the time alone
    // can't tell whose write it was.
    const millisecond = Number(localStorage.getItem('doroz_queue_clock'));
    // The counter is zero only once, so the colleague accrues once: before the first request when
    // online, before the second when the queue has to read first.
    if (requestsBefore-- === 0) await othersAccrue(50, `to_timestamp(${millisecond} / 1000.0)`);
  };
  scene.device.isOnline = true;
  await (isOnline ? accrue('Иванов', 50, seen) : scene.tab.flush(scene.workspaceId));
  expect([await stored(), scene.device.conflicts]).toEqual([[['Иванов', 200]], []]);
});

test.each(['answered', 'answer lost', 'not sent', 'sent twice'] as const)(
  'An accrual made offline joins what a colleague has accrued meanwhile: %s',
  async (fate) => {
    await accrue('Иванов', 100);
    const seen = Promise.resolve(await items());
    scene.device.isOnline = false;
    await accrue('Иванов', 50, seen);
    await accrue('Иванов', 20, seen);
    const { assets } = await scene.tab.warehouse.loadLocalWarehouse(scene.workspaceId);
    // The device already shows both queued accruals on top of what it saw: 100 + 50 + 20.
    expect(assets).toMatchObject([{ quantity: 170 }]);
    await othersAccrue(1000);

    scene.device.isOnline = true;
    // The first request reads the debt, the second writes it.
    scene.device.fates = ['answered', fate];
    await scene.tab.flush(scene.workspaceId);
    expect(await items()).toMatchObject([{ quantity: 1170 }]);
    // Whatever the first flush left in doubt is settled now, and must not be added again to 1170.
    await scene.tab.flush(scene.workspaceId);
    expect([await stored(), scene.device.conflicts]).toEqual([[['Иванов', 1170]], []]);
  },
);

test('An accrual that may have arrived is not added twice when the debt has changed since; its author is told', async () => {
  await accrue('Иванов', 100);
  const seen = Promise.resolve(await items());
  scene.device.isOnline = false;
  await accrue('Иванов', 50, seen);
  scene.device.isOnline = true;
  // The debt is read and the write arrives, making it 150, but the device never hears of it. After
  // the colleague's 1 the balance is 151, which no longer shows whether the 50 is in it.
  scene.device.fates = ['answered', 'answer lost'];
  await scene.tab.flush(scene.workspaceId);
  await othersAccrue(1);
  await scene.tab.flush(scene.workspaceId);
  expect(await stored()).toEqual([['Иванов', 151]]);
  expect(scene.device.conflicts).toMatchObject([{ payload: { quantity_change: 50 } }]);
});

test('Without a network the section goes before its accounts, and is made once', async () => {
  const { createMoneyItem } = await import('./moneyItems.ts');
  // This name shares its first letters with «счёт», yet must not be taken for the money section.
  await sql(`insert into public.asset_sections (workspace_id, name) values ($1, 'Счётчики')`);
  await items();
  scene.device.isOnline = false;
  await createMoneyItem(scene.workspaceId, {
    ...{ name: 'Карта', kind: 'account', quantity: 5 },
    ...{ category: 'Банк', description: '' },
  });
  await accrue('Иванов', 1);
  // The first accrual opens a debt that exists only on the device, and this one must find it
  // there: one row of 3, not two.
  await accrue('Иванов', 2);
  scene.device.isOnline = true;
  await scene.tab.flush(scene.workspaceId);
  expect(await stored()).toEqual([
    ['Иванов', 3],
    ['Карта', 5],
  ]);
  expect(
    await sql(`select distinct s.name from public.assets a join public.asset_sections s on s.id = a.section_id
      where a.workspace_id = $1`),
  ).toEqual([{ name: 'Счета и кассы' }]);
});
