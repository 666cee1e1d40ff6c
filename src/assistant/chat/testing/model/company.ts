/*
 * Replaces the scene's small stock with the fuller books of a building company and staffs its
 * team. Importing it also sets the time zone of the whole process. fillCompany writes assets
 * before movements and tasks before assignees, since the later rows carry ids of the earlier ones.
 * It must run after the scene's own restock, which would wipe it, and it removes most of the rows
 * that the scene's `ids` point to. Names and amounts here are the ground for the expected results
 * of the everyday requests, so change both together.
 */
import { randomUUID } from 'node:crypto';
import type { Person } from '../../../../../supabase/tests/people.ts';
import type { chatScene } from '../chatScene.ts';

/** Its people live by the clock of Moscow, wherever the test runs. */
process.env.TZ = 'Europe/Moscow';

type Scene = Awaited<ReturnType<typeof chatScene>>;

/**
 * Three hours are added because toISOString prints UTC. At 22:30 UTC on a Monday it is 01:30 on
 * Tuesday in Moscow, and the shifted time gives Tuesday's date. The offset is the same all year,
 * so steps of 86,400,000 ms land on the right day.
 */
const MOSCOW_MS = 3 * 3_600_000;

/** A day from today on, as the database keeps the days of tasks. */
export const dayIn = (days: number): string =>
  new Date(Date.now() + MOSCOW_MS + days * 86_400_000).toISOString().slice(0, 10);

/**
 * Each of these names must be a key of the `colleagues` given to fillCompany; a missing one throws
 * there when its id is read. Анна and Пётр are left out because the scene brings them.
 */
export const COLLEAGUES = ['Мария Белова', 'Олег Журавлёв', 'Ахмед Каримов'] as const;

/** The records of a small building company, for requests in which people name them in passing. */
export async function fillCompany({ userId, petr, rows, insert }: Scene, colleagues: Record<string, Person>) {
  // Chat messages, pending actions and memory events are not in the list, so the fact that restock
  // stored is still there.
  for (const table of ['entity_assignees', 'comments', 'inventory_events', 'tasks', 'assets', 'asset_sections']) {
    await rows(`delete from ${table}`);
  }
  await rows('update documents set parent_id = null');
  await rows('delete from documents');
  const shelves = { store: randomUUID(), garage: randomUUID(), site: randomUUID() };
  await insert('asset_sections', [
    { id: shelves.store, name: 'Основной склад', sort_order: 1 },
    { id: shelves.garage, name: 'Гараж', sort_order: 2 },
    { id: shelves.site, name: 'Лесная 5', sort_order: 3 },
  ]);

  // Optional fields are spelled out even when null, because insert takes its columns from the
  // first record. Without min_quantity here, a limit given only to a later item could be lost.
  // `more` comes last and can replace any field, as the tools do with their category.
  const goods = (name: string, quantity: number, unit: string, section_id: string, more: object = {}) => ({
    id: randomUUID() as string,
    name,
    quantity,
    unit,
    section_id,
    category: 'material',
    description: '',
    min_quantity: null as number | null,
    ...more,
  });
  // «Краска белая» stands on two shelves on purpose of the requests: 15 litres in «Гараж» and 4 at
  // «Лесная 5», so its name alone does not settle which is meant.
  const items = [
    goods('Цемент М500', 40, 'шт', shelves.store, { min_quantity: 10 }),
    goods('Кабель ВВГ 3х2,5', 200, 'м', shelves.store),
    goods('Саморезы 4,2х75', 1500, 'шт', shelves.store),
    goods('Перчатки рабочие', 60, 'шт', shelves.store, { min_quantity: 20 }),
    goods('Гипсокартон 12,5', 80, 'шт', shelves.store),
    goods('Грунтовка', 20, 'л', shelves.garage, { description: 'Глубокого проникновения' }),
    goods('Краска белая', 15, 'л', shelves.garage),
    goods('Краска белая', 4, 'л', shelves.site),
    goods('Плитка серая', 35, 'м²', shelves.site),
    goods('Перфоратор', 2, 'шт', shelves.garage, { category: 'tool' }),
    goods('Лестница', 3, 'шт', shelves.garage, { category: 'tool' }),
  ];
  // Money is kept as an asset counted in ₽. It borrows the fields of goods so that both fit one
  // insert, and null then replaces the shelf.
  const money = (name: string, quantity: number, category: string) => ({
    ...goods(name, quantity, '₽', '', { category }),
    section_id: null,
  });
  // The three accounts of category «Касса» hold 48,000 + 310,000 + 12,500 = 370,500 together. One
  // money request uses that sum to recognise a reply about all accounts instead of the cash box.
  const books = [
    money('Касса', 48_000, 'Касса'),
    money('Расчётный счёт', 310_000, 'Касса'),
    money('Карта Анны', 12_500, 'Касса'),
    money('Долг Лесторгу', 30_000, 'Обязательство'),
  ];
  await insert('assets', [...items, ...books]);

  // Returns the first item of that name, so «Краска белая» would mean the one in the garage. For
  // an unknown name it gives undefined, which JSON leaves out, and the movement is stored with a
  // null asset_id.
  const idOf = (name: string) => [...items, ...books].find((item) => item.name === name)?.id;
  const move = (asset_name: string, event_type: string, quantity_change: number, more: object) => ({
    id: randomUUID(),
    asset_id: idOf(asset_name),
    asset_name,
    event_type,
    quantity_change,
    source_location: '',
    target_location: '',
    note: '',
    ...more,
  });
  // Only the first expense carries «Топливо» in its note; the petrol for 1,200 does not. A search
  // for that word should therefore meet 3,500, not 4,700.
  await insert('inventory_events', [
    move('Касса', 'issued', 3500, { note: '[Статья: Топливо] Заправка газели' }),
    move('Касса', 'issued', 1200, { note: 'Бензин для генератора' }),
    move('Цемент М500', 'issued', 6, { source_location: 'Основной склад', target_location: 'Лесная 5' }),
    move('Гипсокартон 12,5', 'received', 80, { target_location: 'Основной склад' }),
  ]);

  const task = (title: string, more: object = {}) => ({
    id: randomUUID(),
    title,
    user_id: userId,
    description: '',
    status: 'todo',
    priority: 'normal',
    due_date: null as string | null,
    checklist: [] as object[],
    ...more,
  });
  // The deadlines lie on both sides of today: only the tax report, at -2 days, is overdue. The
  // tile checklist has its first step done and its second open.
  const tasks = [
    task('Покрасить забор', { due_date: dayIn(3), description: 'Серой краской, в два слоя' }),
    task('Заменить щиток', { priority: 'high', due_date: dayIn(1) }),
    task('Закупить плитку', {
      checklist: ['Замерить ванную', 'Выбрать образец'].map((text, at) => ({ id: `p${at}`, text, done: at === 0 })),
    }),
    task('Смонтировать лестницу на объекте', { status: 'in_progress', priority: 'critical' }),
    task('Сдать отчёт в налоговую', { due_date: dayIn(-2) }),
    task('Вывезти мусор с Лесной'),
  ];
  await insert('tasks', tasks);
  const people: Record<string, string> = { 'Анна Крылова': userId, 'Пётр Соколов': petr.id };
  for (const name of COLLEAGUES) people[name] = colleagues[name].id;
  // «Закупить плитку» is the only task given to Анна, which is what a question about her own tasks
  // relies on. The stairs and the rubbish have no assignee.
  const given = [
    ['Покрасить забор', 'Пётр Соколов'],
    ['Заменить щиток', 'Олег Журавлёв'],
    ['Сдать отчёт в налоговую', 'Мария Белова'],
    ['Закупить плитку', 'Анна Крылова'],
  ];
  // Tasks are looked up by title, so titles in the list above must stay unique and match these
  // pairs letter for letter.
  await insert(
    'entity_assignees',
    given.map(([title, name]) => ({
      entity_type: 'task',
      entity_id: tasks.find((one) => one.title === title)?.id,
      user_id: people[name],
      status: 'accepted',
    })),
  );

  // The movements above have moved the balances; the story begins where it says.
  for (const { id, quantity } of [...items, ...books])
    await rows('update assets set quantity = $2 where id = $1', id, quantity);

  // The id is drawn beforehand because the folder and the contract inside it are written in the
  // same insert and both need it.
  const folder = randomUUID();
  const document = (title: string, more: object = {}) => ({
    id: randomUUID(),
    title,
    content: '',
    format: 'docx',
    is_folder: false,
    parent_id: null as string | null,
    ...more,
  });
  await insert('documents', [
    document('Договоры', { id: folder, is_folder: true, format: '' }),
    document('Договор с Лесторгом', {
      parent_id: folder,
      content: '<h1>Договор</h1><p>1. Лесторг поставляет доску.</p><p>2. Оплата за 10 дней.</p>',
    }),
    document('Смета Лесная 5', { content: '<p>Итого 480 000 руб.</p>' }),
  ]);
}

/** Those who work in the team beside its owner and Пётр; all others leave. */
export async function hire({ teamId, petr, rows }: Scene, staff: readonly Person[]): Promise<void> {
  // Пётр's row is kept as it is, so `staff` should name only the others; listing him would try to
  // add him again.
  await rows('delete from team_members where workspace_id = $1 and member_id <> $2', teamId, petr.id);
  for (const { id } of staff) {
    // The owner is read from the workspace row itself. If no workspace has this id, the select is
    // empty and nobody is added, without an error.
    await rows(
      `insert into team_members (workspace_id, team_owner_id, member_id, status, can_edit, visible_tabs)
       select id, owner_id, $2, 'active', true, null from workspaces where id = $1`,
      teamId,
      id,
    );
  }
}
