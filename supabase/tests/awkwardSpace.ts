/*
 * Fills a database with one owner's workspace of sections, items and movements, whose words are
 * chosen to mislead anything that tells money from goods by name. The tables at the top are plain
 * data, and `openAwkwardSpace` turns them into SQL inserts. Positions in the arrays become ids, so
 * reordering or inserting entries changes the ids of those after them. Rows go in by dependency:
 * user, sections, items, movements, and last the deletion of some items.
 */
import type { Database } from '../../server/database/types.ts';

// A shop whose goods are named after money, and its money after goods.

type Item = [
  name: string,
  unit: string,
  category: string,
  description: string,
  section: string | null,
  quantity: number,
];

/**
 * The position of a name serves as both its sort_order and the number in its id.
 */
const SECTIONS = ['Инструмент', 'Счета и кассы', 'Деньги'];

/**
 * Similar words stand on both sides: "Касса магазина" is counted in ₽, "Лента для кассы" in rolls,
 * and one tape has a non-breaking space before that word. Units vary too, as in " РУБ. " with
 * spaces and capitals. Names must stay unique, because movements find their item by name.
 */
const ITEMS: Item[] = [
  ['Касса магазина', '₽', 'Касса', '', null, 50_000],
  ['Касса для выплат', '₽', 'Касса', '', null, 40_000],
  ['Карта', '₽', 'Банк', 'Финансовый счёт', 'Счета и кассы', 1000],
  ['Доллары', '$', 'Банк', '', 'Счета и кассы', 9150],
  ['Кошелёк', ' РУБ. ', 'material', '', null, 55],
  ['Сейф', 'шт', 'material', '', 'Счета и кассы', 700],
  ['Резинки', 'уп', 'material', '', 'Деньги', 8],
  ['Семёнов', '₽', 'Долг / Обязательство', 'К выплате · Стяжка', 'Счета и кассы', 3000],
  ['Анна Белова', '₽', 'Обязательство', '', null, 15],
  ['К выплате Петрову', 'шт', 'material', '', null, 7],
  ['ЗАДОЛЖЕННОСТЬ по аренде', '₽', 'material', '', null, 600],
  ['Цемент', 'мешок', 'material', 'Дали Иванову в долг', null, 10],
  ['Бланк счёта', 'шт', 'material', '', 'Инструмент', 30],
  ['Набор «Деньги»', 'компл', 'material', '', null, 2],
  ['Бюджет на июнь', '', 'material', '', null, 900],
  ['Счётчик воды', 'шт', 'material', '', 'Инструмент', 4],
  ['Краска долговечная', 'кг', 'material', 'Долго сохнет', null, 2.5],
  ['Лента для кассы', 'рул', 'material', '', null, 12],
  ['Лента для\u00a0кассы широкая', 'рул', 'material', '', null, 13],
  ['Рулоны для новых онлайн-касс', 'шт', 'material', '', null, 5],
  ['Бюджетный кабель', 'м', 'material', '', 'Инструмент', 80],
  ['Кассета', 'шт', 'material', '', null, 9],
  ['Перчатки', 'пар', 'material', '', 'Инструмент', 6],
];

/** Deleted before anything else happens; their movements stay. */
const DELETED: Item[] = [
  ['Старая касса', '₽', 'Касса', '', null, 0],
  ['Копилка', '₽', 'material', '', null, 0],
  ['Долг Орлову', '₽', 'Обязательство', '', null, 0],
  ['Бланк счёта старый', 'шт', 'material', '', null, 0],
  ['Гвозди', 'кг', 'material', '', null, 0],
];

type Movement = [item: string, type: string, quantity: number, note?: string, source?: string, target?: string];

/**
 * Each item gets two movements whose quantities follow its position, so they can be told apart:
 * Карта at 2 receives 102 and issues 3. The deleted items count on from 23, so Старая касса
 * receives 123 and issues 24. The transfer from Карта to Кошелёк is a pair, 80 out and 80 in.
 */
const MOVEMENTS: Movement[] = [
  ...[...ITEMS, ...DELETED].flatMap(([name], at): Movement[] => [
    [name, 'received', 100 + at, '', 'База'],
    [name, 'issued', 1 + at, '', '', 'Объект'],
  ]),
  ['Карта', 'consumed', 70, '[Статья: Такси] [Контрагент: Парк]'],
  ['Карта', 'consumed', 80, '[Перевод] Перевод на счёт Кошелёк.'],
  ['Кошелёк', 'received', 80, '[Перевод] Поступление со счёта Карта.'],
  ['Перчатки', 'issued', 2, '[Статья: Спецодежда]'],
  ['Семёнов', 'consumed', 90, '[Погашение долга] [Статья: Зарплата]'],
];

/** Movements that never had a card, or lost it before anything was kept of it. */
const NAMED_ONLY: Movement[] = [
  ['Касса на рынке', 'received', 11, '', 'Поступление', 'Касса на рынке'],
  ['Сундук', 'consumed', 12, '', 'Сундук', 'Получатель'],
  ['Счёт в банке', 'consumed', 13, '[Статья: Связь]'],
  ['Счёт за воду', 'issued', 14, '', 'Склад', 'Объект'],
  ['Доски', 'issued', 15, '', 'Склад', 'Объект'],
  ['Бумага для кассы', 'received', 16, '', 'База', 'Склад'],
];

/**
 * The leading digit keeps the tables apart and must be hexadecimal to form a UUID: idOf('c', 2)
 * gives c0000000-0000-4000-8000-000000000002.
 */
const idOf = (digit: string, at: number) => `${digit}0000000-0000-4000-8000-${String(at).padStart(12, '0')}`;

/** Writes the shop as the version before kinds were stored did. */
export async function openAwkwardSpace(database: Database): Promise<void> {
  const [owner, items] = [idOf('a', 1), [...ITEMS, ...DELETED]];
  await database.query(`insert into auth.users (id, email) values ($1, 'anna@duroz.test')`, [owner]);
  const { rows } = await database.query<{ id: string }>('select id from public.workspaces where owner_id = $1', [
    owner,
  ]);
  // The workspace is read, not inserted, so adding the user must have created it; without a row
  // this destructuring throws.
  const [{ id: space }] = rows;
  // Builds the statement from the row's keys, so { id, name } gives (id,name) and ($1,$2). Values
  // travel as parameters, but table and column names are put in as they are and must be literals
  // from this code.
  const insert = (table: string, row: object) =>
    database.query(
      `insert into public.${table} (${Object.keys(row)}) values (${Object.keys(row).map((_, at) => `$${at + 1}`)})`,
      Object.values(row),
    );
  for (const [at, name] of SECTIONS.entries()) {
    await insert('asset_sections', { id: idOf('b', at), workspace_id: space, name, sort_order: at });
  }
  for (const [at, [name, unit, category, description, section, quantity]] of items.entries()) {
    // A null section stays null. Other names must occur in SECTIONS, since the -1 of a failed
    // search would not make a valid UUID.
    const section_id = section && idOf('b', SECTIONS.indexOf(section));
    const words = { name, unit, category, description, section_id, quantity };
    await insert('assets', { id: idOf('c', at), workspace_id: space, ...words, created_at: '2026-01-01T00:00:00Z' });
  }
  for (const [at, [name, type, quantity, note = '', source = '', target = '']] of [
    ...MOVEMENTS,
    ...NAMED_ONLY,
  ].entries()) {
    // A name without an item gives -1, and the movement is then stored with a null asset_id and
    // the name alone.
    const place = items.findIndex(([known]) => known === name);
    // Movements are a minute apart from 08:00 UTC on 5 March (months count from 0), so their order
    // is fixed. Date.UTC carries minutes over: position 66 becomes 09:06.
    await insert('inventory_events', {
      ...{ id: idOf('d', at), workspace_id: space, asset_id: place < 0 ? null : idOf('c', place), asset_name: name },
      ...{ event_type: type, quantity_change: quantity, note, source_location: source, target_location: target },
      created_at: new Date(Date.UTC(2026, 2, 5, 8, at)).toISOString(),
    });
  }
  // Runs last, so that these items' movements are written while the items still exist.
  await database.query('delete from public.assets where name = any ($1)', [DELETED.map(([name]) => name)]);
}
