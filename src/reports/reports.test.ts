// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { bindBookCurrency } from '../core/money/bookCurrency.ts';
import {
  type AnalyticsCard,
  type AnalyticsLayout,
  defaultAnalyticsLayout,
} from '../core/warehouse/analyticsLayout/layout.ts';
import { buildFinancialReport } from './financialReport.ts';
import { parseReportPeriod } from './period/parsePeriod.ts';
import { buildStockSheet } from './stockSheet.ts';
import type { ReportAsset, ReportEvent, ReportWarehouse } from './warehouseRows.ts';
import { buildWarehouseStatement } from './warehouseStatement.ts';

// Only Date is faked, so promises and real timers go on as usual while reports are awaited.
// Running before every test also undoes what one test leaves to the next: those that bind dollars
// would otherwise change the amounts of the tests after them.
beforeEach(() => {
  // Reports say when they were made, and «март» is the last one that there was.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-04-01T09:00:00Z') });
  // The expectations quote Russian words and number formats, so the language is set and not left
  // to the environment.
  localStorage.setItem('app_language', 'ru');
  bindBookCurrency('w', 'RUB');
});

/**
 * `more` is spread last, so a test can override any default. The quantity is the balance of now;
 * reports on a past day count back from it. Without a `section_id` the item belongs under «Без
 * раздела».
 */
const item = (id: string, name: string, quantity: number, more: Partial<ReportAsset> = {}): ReportAsset => ({
  id,
  name,
  kind: 'goods',
  quantity,
  unit: 'шт',
  category: '',
  status: 'available',
  section_id: null,
  description: '',
  created_at: '2026-01-01T09:00:00Z',
  is_archived: false,
  ...more,
});

/**
 * The quantity is given without a sign, and the reports derive that from the type: an issue of 1
 * is shown as «−1». The name is looked up in WAREHOUSE alone and falls back to the id, so tests
 * that add their own accounts set `asset_name` over it. The id joins asset and time, so two
 * movements of one asset need different times. WAREHOUSE stands further down, which works because
 * nothing calls this before it is set.
 */
const movement = (asset: string, type: string, quantity: number, at: string, note = ''): ReportEvent => ({
  id: `${asset}-${at}`,
  asset_id: asset,
  asset_name: WAREHOUSE.assets.find(({ id }) => id === asset)?.name ?? asset,
  event_type: type,
  quantity_change: quantity,
  created_at: at,
  note,
  target_location: '',
  source_location: '',
});

/**
 * Each entry is there for a case: sections given against their `sort_order`, a name with markup in
 * it, an item at zero, one without a section, an account and a debt. The 9150 roubles are chosen
 * to come out as 100 dollars. Tests share this object, so they spread it into a new one and leave
 * it unchanged.
 */
const WAREHOUSE: ReportWarehouse = {
  sections: [
    { id: 's2', name: 'Расходники', sort_order: 2 },
    { id: 's1', name: '1. Инструменты', sort_order: 1 },
  ],
  assets: [
    item('drill', 'Дрель', 3, { section_id: 's1', description: 'SN-1' }),
    item('glue', 'Клей <b>', 2.5, { section_id: 's2', unit: 'кг' }),
    item('old', 'Пила', 0, { section_id: 's1' }),
    item('rope', 'Канат', 4),
    item('cash', 'Касса', 9150, { kind: 'account', unit: '₽' }),
    item('debt', 'Долг Семёнову', 1000, { kind: 'debt', unit: '₽' }),
  ],
  events: [],
};

/**
 * Both days belong to the period. Its last day ends at 21:00 UTC, which is midnight at UTC+3, as
 * the tests at the edge of the month show.
 */
const march = { from: '2026-03-01', to: '2026-03-31' };

/** The text of a report's cells and paragraphs, as a reader sees it. */
const textOf = (html: string) =>
  html
    .replace(/<[^>]+>/g, '|')
    .replace(/\|+/g, '|')
    .replace(/[\u00A0\u202F]/g, ' ');

describe('the stock sheet', () => {
  test('lists sections in their order, items without one, and money last', async () => {
    // The three positions are the drill, the glue and the rope. The saw is at zero, and the
    // account and the debt are no stock, though their group is named as «Бюджет».
    const sheet = await buildStockSheet({ data: WAREHOUSE, message: 'остатки' });
    expect(sheet?.summary).toBe('3 позиции · Инструменты, Расходники, Бюджет');
    const text = textOf(sheet?.content ?? '');
    const names = ['Инструменты', 'Дрель', 'Расходники', 'Клей &lt;b&gt;', 'Без раздела', 'Канат', 'Касса'];
    // The positions of the names must equal their own sorted copy, which holds when the names
    // follow each other as listed. The bars around a name make it match a whole cell and not a
    // part of other text. The glue is looked for with its markup escaped.
    expect(names.map((name) => text.indexOf(`|${name}|`))).toEqual(
      names.map((name) => text.indexOf(`|${name}|`)).toSorted((a, b) => a - b),
    );
    expect(text).not.toContain('Пила');
    expect(text).toContain('|1|Дрель|шт|3|—|SN-1|');
  });

  test('holds nothing else of the kind when goods are named in full', async () => {
    const data = { ...WAREHOUSE, assets: ['Мыло Лаванда', 'Мыло Ромашка', 'Сахар'].map((name) => item(name, name, 5)) };
    // Returns the names found anywhere in the sheet, headings included, together with the
    // narrowing. A missing sheet becomes an empty object, so the comparison fails with a readable
    // difference instead of an exception. «Сахар» matches with its capital only, so «сахара» in
    // the narrowing is not counted as a row.
    const named = async (message: string) => {
      const { content = '', narrowedTo } = (await buildStockSheet({ data, message })) ?? {};
      return [textOf(content).match(/Мыло [А-Я][а-я]+|Сахар/g), narrowedTo];
    };
    expect(await named('остатки мыла Лаванда в pdf')).toEqual([
      ['Мыло Лаванда', 'Мыло Лаванда'],
      'только «Мыло Лаванда»',
    ]);
    expect(await named('остатки мыла Лаванда и сахара в pdf')).toEqual([
      ['Мыло Лаванда', 'Мыло Лаванда', 'Сахар'],
      'только «Мыло Лаванда, сахара»',
    ]);
  });

  // Three readings of one stem: goods asked for, goods left out, and the shelf itself. Both goods
  // lie on that shelf, so taking «сыра» for the shelf would list the curd as well.
  test.each([
    ['остатки сыра в excel', 'Сыр молодой', 'только «сыра»'],
    ['остатки без сыра в excel', 'Творог', 'без «сыра»'],
    ['остатки сыроварни в excel', 'Сыр молодой, Творог', 'только «Сыроварня»'],
  ])('goods that are named win over a shelf that only begins like them: %s', async (message, names, narrowedTo) => {
    const sections = [{ id: 's', name: 'Сыроварня', sort_order: 0 }];
    const assets = ['Сыр молодой', 'Творог'].map((name) => item(name, name, 5, { section_id: 's' }));
    // The user's own vocabulary maps «сыра» to the shelf, which makes the wrong reading as
    // tempting as it can be. The key ends in the workspace id, so it must agree with the
    // `workspaceId` passed below.
    localStorage.setItem('doroz_jargon_w', '{"сыра":"Сыроварня"}');
    const sheet = await buildStockSheet({ data: { sections, assets, events: [] }, workspaceId: 'w', message });
    // Removed before the expectation, so that a failed comparison does not leave the word behind
    // for later tests.
    localStorage.removeItem('doroz_jargon_w');
    const shown = textOf(sheet?.content ?? '').match(/Сыр молодой|Творог/g);
    expect([shown?.join(', '), sheet?.narrowedTo]).toEqual([names, narrowedTo]);
  });

  // Money owed is not money at hand: 9150 and 1000 stay two totals and are not joined into 10 150.
  test('does not add debts to money', async () => {
    const text = textOf((await buildStockSheet({ data: WAREHOUSE, message: 'остатки' }))?.content ?? '');
    expect(text).toContain('|Итого денег: 9 150 ₽|ИТОГО ПО ВЕДОМОСТИ|Итого долгов: 1 000 ₽|');
  });

  // The drill stands at 3 now. The issue at 21:00 UTC already belongs to April and is undone: 3 +
  // 2 = 5. The receipt one second earlier is still March and stays in; undoing it would give 4.
  // The transfer changes no balance, though it is later, too.
  test('counts back to the end of a past day', async () => {
    const events = [
      movement('drill', 'issued', 2, '2026-03-31T21:00:00Z'),
      movement('drill', 'received', 1, '2026-03-31T20:59:59Z'),
      movement('drill', 'transferred', 1, '2026-04-02T10:00:00Z'),
    ];
    const sheet = await buildStockSheet({ data: { ...WAREHOUSE, events }, period: march });
    expect(textOf(sheet?.content ?? '')).toContain('|1|Дрель|шт|5|');
  });

  // Corrections are undone like movements, but only those after the period. Of the two, −1.5 lies
  // in April: 3 + 1.5 = 4.5 for the drill, 100 + 1.5 = 101.50 for the account. The +10 falls in
  // the last second of March and is already part of that balance.
  test('a stocktake leaves the balances of the days before it as they were', async () => {
    const corrections = [
      { at: '2026-03-31T20:59:59Z', change: 10 },
      { at: '2026-04-02T10:00:00Z', change: -1.5 },
    ];
    const assets = [
      item('drill', 'Дрель', 3, { corrections }),
      item('cash', 'Касса', 100, { kind: 'account', unit: '₽', corrections }),
    ];
    const data = { assets, events: [], sections: [] };
    const sheet = await buildStockSheet({ data, period: march });
    expect(textOf(sheet?.content ?? '')).toContain('|1|Дрель|шт|4,5|');
    const { content } = await buildFinancialReport({ workspaceId: 'w', data, period: march });
    expect(textOf(content)).toContain('|Касса|—|101,50 ₽|');
  });

  // Undoing 0.1 and 0.2 from 0.3 in binary fractions leaves a tiny number that is not zero.
  // Without rounding the glue would count as a second position. The template turns the two amounts
  // into 11:00 and 12:00, which keeps the ids of the movements apart.
  test('a rest of calculating with decimals is no stock', async () => {
    const assets = [item('drill', 'Дрель', 1), item('glue', 'Клей', 0.3, { unit: 'кг' })];
    const events = [0.1, 0.2].map((kilos) => movement('glue', 'received', kilos, `2026-04-01T1${kilos * 10}:00:00Z`));
    const sheet = await buildStockSheet({ data: { assets, events, sections: [] }, period: march });
    expect(sheet?.summary).toBe('1 позиция');
  });

  // The account's 9150 becomes 100, and the sign of the currency takes the unit's column.
  test('shows money in the currency of the books', async () => {
    bindBookCurrency('w', 'USD');
    const sheet = await buildStockSheet({ data: WAREHOUSE, workspaceId: 'w', message: 'остатки' });
    expect(textOf(sheet?.content ?? '')).toContain('|Касса|$|100|');
  });

  // The box has the word of the shelf in its name but lies on no shelf, so a search by name alone
  // would bring it in.
  test('a shelf is no item elsewhere whose name has the word, too', async () => {
    const data = { ...WAREHOUSE, assets: [...WAREHOUSE.assets, item('box', 'Ящик для расходников', 1)] };
    const sheet = await buildStockSheet({ data, message: 'остатки, только полку Расходники' });
    const text = textOf(sheet?.content ?? '');
    expect(text).toContain('Клей');
    expect(text).not.toContain('Ящик');
  });

  // Adjective and noun have to match the same item: «белых роз» takes neither the white ribbon nor
  // the red rose. Items joined by «и» are added up, and a place narrows to its shelf. A trailing
  // word such as «срочно» is passed over, while an unknown name after «для» leads to a question
  // back.
  test.each([
    ['остатки белых роз в pdf', 'Роза белая'],
    ['остатки роз и лент в pdf', 'Лента белая, Роза белая, Роза красная, Роза красная'],
    ['остатки роз в квартире на Лесной', 'Роза красная'],
    ['остатки в квартире на Лесной', 'Ваза, Роза красная'],
    ['остатки белых роз и ваз', 'Роза белая, Ваза'],
    ['остатки белых роз срочно', 'Роза белая'],
    ['остатки красных роз и белых роз', 'Роза белая, Роза красная, Роза красная'],
    ['остатки роз для Анны', '«анны» в названиях нет'],
  ])('«%s» holds no other goods that share a word', async (message, names) => {
    // The street serves as the section id as well, so the assets below can name their shelf
    // directly. Both shelves begin with the same word, and only the street tells them apart.
    const sections = ['на Мира', 'на Лесной'].map((street, at) => ({
      id: street,
      name: `Квартира ${street}`,
      sort_order: at,
    }));
    const on = (id: string, name: string, section_id: string) => item(id, name, 1, { section_id });
    const assets = [
      ...[on('w', 'Роза белая', 'на Мира'), on('r', 'Роза красная', 'на Мира'), on('l', 'Лента белая', 'на Мира')],
      ...[on('v', 'Ваза', 'на Лесной'), on('r2', 'Роза красная', 'на Лесной')],
    ];
    const sheet = await buildStockSheet({ data: { sections, assets, events: [] }, message });
    // A row is known by its number, name and unit in a line, which keeps headings and the
    // narrowing out of the list. A red rose on each shelf is therefore listed twice, once for each
    // row.
    const listed = Array.from(textOf(sheet?.content ?? '').matchAll(/\|\d+\|([^|]+)\|шт/g), ([, name]) => name);
    // When the sheet asks back, the first sentence of its question is compared in place of the
    // list.
    expect(sheet?.ask?.text.split('.')[0] ?? listed.join(', ')).toBe(names);
  });

  // The reply names the shelves that exist, so the user can choose one instead of getting an empty
  // sheet.
  test('asks back for a shelf that the workspace does not have', async () => {
    const sheet = await buildStockSheet({ data: WAREHOUSE, message: 'только полку Абракадабра' });
    expect(sheet?.ask?.text).toMatch(/^«Абракадабра» на полках нет\. Есть: .*Расходники/);
  });
});

describe('the warehouse statement', () => {
  // Within March there is one receipt and three outgoing movements: the issue and the transfer of
  // the drill, and the scrap that has no item card. The glue leaves on April 1 and must stay out.
  const events = [
    movement('rope', 'received', 10, '2026-03-05T09:00:00Z'),
    movement('drill', 'issued', 1, '2026-03-06T09:00:00Z'),
    movement('drill', 'transferred', 1, '2026-03-07T09:00:00Z'),
    movement('glue', 'issued', 1, '2026-04-01T09:00:00Z'),
    { ...movement('Лом', 'issued', 2, '2026-03-08T09:00:00Z'), asset_id: null },
  ];
  const build = (message: string) =>
    buildWarehouseStatement({ data: { ...WAREHOUSE, events }, period: march, message });

  // The saw is at zero now, but the issue of April 2 is undone, so it had 2 at the end of March.
  // With the drill, the glue and the rope that makes four.
  test('counts the items that were in stock at the end of the period', async () => {
    const soldSince = [movement('old', 'issued', 2, '2026-04-02T09:00:00Z')];
    const sheet = await buildWarehouseStatement({
      data: { ...WAREHOUSE, events: soldSince },
      period: march,
      message: 'выписка',
    });
    expect(textOf(sheet?.content ?? '')).toContain('|Позиций склада|4 шт.|');
  });

  // The top says −3 because a transfer counts among the outgoing movements. Each of the three must
  // be found again in the tables, the scrap under «Без раздела» because its `asset_id` is null.
  test('its tables add up to the figures on top, also for items without a section', async () => {
    const text = textOf((await build('выписка'))?.content ?? '');
    expect(text).toContain('|Поступления|+1 опер.|Выдачи / Списания|−3 опер.|');
    expect(text).toMatch(/\|Без раздела\|.*\|Канат\|Приход\|\+10\|шт\|/);
    expect(text).toMatch(/\|Без раздела\|.*\|Лом\|Выдача\|−2\|шт\|/);
    expect(text.match(/\|Дрель\|(Выдача|Перемещение)\|−1\|/g)).toHaveLength(2);
    expect(text).not.toContain('|Клей &lt;b&gt;|Выдача|');
  });

  // The added section holds nothing but the account. Once money is left out it is empty, and its
  // name must go as well.
  test('names no section of accounts where money is left out', async () => {
    const sections = [...WAREHOUSE.sections, { id: 's3', name: 'Счета и кассы', sort_order: 0 }];
    const assets = WAREHOUSE.assets.map((one) => (one.id === 'cash' ? { ...one, section_id: 's3' } : one));
    const data = { assets, sections, events };
    const textFor = async (message: string) =>
      textOf((await buildWarehouseStatement({ data, period: march, message }))?.content ?? '');
    expect(await textFor('выписка')).toContain('Счета и кассы');
    expect(await textFor('выписка без бюджета')).not.toContain('Счета и кассы');
  });

  test('tells nothing of the sections that it leaves out', async () => {
    const text = textOf((await build('выписка только полка Инструменты'))?.content ?? '');
    expect(text).toContain('|Состав: 1. Инструменты|');
    expect(text).not.toContain('Расходники');
  });

  test('says the same of a closed month when its items are deleted since, also of one shelf', async () => {
    const [drill, ...assets] = WAREHOUSE.assets;
    // The item is deleted after the period ended, so March must read as if it were still there.
    // Its movements lose their `asset_id` and carry a copy of the item instead, from which its
    // shelf can still be told.
    const deletedItems = [{ ...drill, deleted_at: '2026-04-02T09:00:00Z' }];
    const deleted = events.map((event) =>
      event.asset_id === 'drill' ? { ...event, asset_id: null, deleted_item: { ...drill, category: '' } } : event,
    );
    const plain = defaultAnalyticsLayout(WAREHOUSE.sections);
    const cards = plain.cards.map((card) => ({ ...card, hidden: card.id === 'section:s2' }));
    // The three cases take different ways of choosing sections: none, by the message, and by a
    // layout that hides one. A deleted item has to come through each of them.
    for (const [message, layout] of [
      ['выписка'],
      ['выписка только полка Инструменты'],
      ['выписка', { ...plain, cards }],
    ] as const) {
      const build = async (data: ReportWarehouse) =>
        textOf((await buildWarehouseStatement({ data, period: march, message, layout }))?.content ?? '');
      const before = await build({ ...WAREHOUSE, events });
      // Makes sure that the drill is in the first text, since two reports that both lack it would
      // be equal, too.
      expect(before).toContain('|Дрель|Выдача|−1|');
      expect(await build({ ...WAREHOUSE, assets, deletedItems, events: deleted })).toBe(before);
    }
  });

  // The question uses the name on the card, while the movements keep the one they were written
  // with. They meet through `asset_id`, and the row shows the movement's own name. In the second
  // case the card is found among the deleted items only.
  test.each<[string, Partial<ReportWarehouse>]>([
    ['renamed', {}],
    [
      'renamed and deleted',
      { assets: [], deletedItems: [{ ...WAREHOUSE.assets[0], deleted_at: '2026-03-20T09:00:00Z' }] },
    ],
  ])('finds what an item did that was %s since', async (_, more) => {
    const data = { ...WAREHOUSE, events: events.map((event) => ({ ...event, asset_name: 'Бур' })), ...more };
    const sheet = await buildWarehouseStatement({ data, period: march, message: 'отчёт по дрелям в pdf' });
    expect(textOf(sheet?.content ?? '')).toContain('|Бур|Выдача|−1|');
  });

  // The payment raises the outgoing movements from 3 to 4, yet the positions in stock stay at 3.
  // Leaving out the budget takes it away again and says so in `narrowedTo`.
  test('money is no piece of the stock, also where an arranged sheet leaves it out', async () => {
    const data = { ...WAREHOUSE, events: [...events, movement('cash', 'issued', 500, '2026-03-05T09:00:00Z')] };
    const layout = defaultAnalyticsLayout(WAREHOUSE.sections);
    const build = (message: string) => buildWarehouseStatement({ data, period: march, message, layout });
    const [whole, narrowed] = [await build('выписка'), await build('выписка без бюджета')];
    expect(textOf(whole?.content ?? '')).toContain('|Касса|Выдача|−500|₽|');
    expect(textOf(narrowed?.content ?? '')).not.toContain('Касса');
    expect([whole, narrowed].map((sheet) => [sheet?.summary, sheet?.narrowedTo])).toEqual([
      ['поступлений 1, выдач и списаний 4, позиций на складе 3', ''],
      ['поступлений 1, выдач и списаний 3, позиций на складе 3', 'без бюджета'],
    ]);
  });

  test('of an account holds its money, and none of all debts', async () => {
    const assets = [...WAREHOUSE.assets, item('bank', 'Сбер', 700, { kind: 'account', unit: '₽' })];
    const spent = { ...movement('bank', 'issued', 300, '2026-03-05T09:00:00Z'), asset_name: 'Сбер' };
    const data = { ...WAREHOUSE, assets, events: [...events, spent] };
    // Reads `data` anew at each call, so the assets and events replaced further down take effect.
    // The object is a copy, and WAREHOUSE keeps its own.
    const build = (message: string) => buildWarehouseStatement({ data, period: march, message });
    const sheet = await build('отчёт по сберу за март в pdf');
    expect(textOf(sheet?.content ?? '')).toContain('|Сбер|Выдача|−300|₽|');
    expect(sheet?.summary).toBe('поступлений 0, выдач и списаний 1, счетов и долгов 1');
    expect((await build('списания со сбера за март в pdf'))?.summary).toBe('выдач и списаний 1');
    expect((await build('отчёт по сберу без расходов за март в pdf'))?.summary).toMatch(/списаний 0/);
    // This account has «Касса» as its category and not as its name. The one named so is taken out
    // below, leaving the category as the way to find it.
    const till = item('till', 'Основная', 40, { kind: 'account', unit: '₽', category: 'Касса' });
    data.assets = [...assets.filter(({ id }) => id !== 'cash'), till];
    data.events = [spent, { ...movement('till', 'received', 40, '2026-03-05T09:00:00Z'), asset_name: 'Основная' }];
    expect((await build('приход в кассу за март в pdf'))?.narrowedTo).toBe('только «Основная», только пришло');
    // A debt is among the assets, but none has moved in March, and the report asks back about the
    // word instead of coming out empty.
    expect((await build('долги за март в excel'))?.ask?.wordNotFound).toBe('долги');
  });

  // A name may be a recipient, a source, an item or an account, and the verb or preposition
  // settles the direction. What somebody received was issued by the warehouse, so it is found
  // among the issues. Item and recipient must both fit: the rope went to someone else, so that
  // report has no movements. A null summary stands for a question back.
  test.each([
    [
      'отчёт для СтальСтроя за март в pdf',
      'поступлений 0, выдач и списаний 1, счетов и долгов 1',
      'только «СтальСтрой»',
    ],
    ['выдачи Глебу за март в excel', 'выдач 1', /^только «Глеб Орлов», только ушло/],
    ['отчёт по канату для Глеба за март в pdf', null, /движений нет/],
    ['что пришло от Орлова за март в excel', 'поступлений 1', /^только «Глеб Орлов», только пришло/],
    ['что получил Глеб за март в excel', 'выдач и списаний 1', /^только «Глеб Орлов», только ушло/],
    ['кому что выдали за март в pdf', 'выдач 3', /^только ушло/],
    ['выдачи дрелям за март в pdf', 'выдач 1', /^только «дрелям»/],
    ['приход каната за 5 марта в pdf', null, /^За 5 марта 2026 движений нет\..* Последний раз: 1 марта 2026\.$/],
    [
      'приход и расход кассы за март в pdf',
      'поступлений 1, выдач и списаний 0, счетов и долгов 1',
      /^только «кассы», только оп/,
    ],
  ])('finds whom it is for, and is made of something: %s', async (message, summary, told) => {
    const on = (day: number) => `2026-03-0${day}T09:00:00Z`;
    const data = {
      ...WAREHOUSE,
      assets: [
        ...WAREHOUSE.assets,
        item('client', 'СтальСтрой', 700, { kind: 'debt', unit: '₽' }),
        item('bank', 'Сбер', 700, { kind: 'account', unit: '₽', category: 'Касса' }),
      ],
      events: [
        { ...movement('drill', 'issued', 1, on(4)), target_location: 'Глеб Орлов' },
        { ...movement('rope', 'issued', 2, on(3)), target_location: 'СтальСтрой' },
        { ...movement('glue', 'issued', 1, on(2)), target_location: 'дрелям' },
        { ...movement('glue', 'received', 1, on(2)), source_location: 'Глеб Орлов' },
        { ...movement('bank', 'received', 50, on(2)), asset_name: 'Сбер' },
        movement('cash', 'received', 40, on(2)),
        movement('rope', 'received', 10, on(1)),
      ],
    };
    // The period is read from the message itself, as in use, and a month without a year depends on
    // the faked date.
    const sheet = await buildWarehouseStatement({ data, message, period: parseReportPeriod(message) });
    expect(sheet?.summary ?? null).toBe(summary);
    // A report tells its narrowing and a question back has its text, so one column of the table
    // serves both. A plain string in that column matches as a part of the text.
    expect(sheet?.narrowedTo ?? sheet?.ask?.text).toEqual(expect.stringMatching(told));
  });

  test('shows movements of money in the currency of the books', async () => {
    bindBookCurrency('w', 'USD');
    // The movement has no name of its own, so «Касса» must come from the item with its id. Its
    // amount is converted like a balance: 9150 becomes 100.
    const cash = [{ ...movement('cash', 'issued', 9150, '2026-03-05T09:00:00Z'), asset_name: null }];
    const data = { ...WAREHOUSE, events: cash };
    const statement = await buildWarehouseStatement({ data, workspaceId: 'w', period: march, message: 'выписка' });
    expect(textOf(statement?.content ?? '')).toContain('|Касса|Выдача|−100|$|');
  });

  describe('follows the arrangement of the analytics screen', () => {
    // Starts from the default layout and changes only what a test names. Changes to cards are
    // merged by card id, and since `cards` comes last, they have to be passed in the second
    // argument.
    const arranged = async (layout: Partial<AnalyticsLayout>, cards: Record<string, Partial<AnalyticsCard>> = {}) => {
      const plain = defaultAnalyticsLayout(WAREHOUSE.sections);
      const statement = await buildWarehouseStatement({
        data: { ...WAREHOUSE, events },
        period: march,
        message: 'выписка',
        layout: { ...plain, ...layout, cards: plain.cards.map((card) => ({ ...card, ...cards[card.id] })) },
      });
      return textOf(statement?.content ?? '');
    };

    test('that shows everything until something is hidden', async () => {
      expect(await arranged({})).toMatch(/\|Без раздела\|.*\|Канат\|Приход\|\+10\|.*\|Канат\|шт\|4\|/);
      // Hiding a single section turns the whole sheet into a selection: the rope and the scrap,
      // which have no section, disappear along with the glue.
      const narrowed = await arranged({}, { 'section:s2': { hidden: true } });
      expect(narrowed).toContain('|Состав: 1. Инструменты|');
      expect(narrowed).toContain('|Дрель|Выдача|−1|');
      expect(narrowed).not.toMatch(/Канат|Клей|Лом/);
    });

    test('down to items, their statuses and types of movements', async () => {
      // The card picks two items and two statuses, and the layout one type of movement. All three
      // choices must be told in the composition line, and the drill's transfer must be gone
      // although the drill is chosen.
      const card = { assetIds: ['drill', 'old'], statusKeys: ['available', 'in_use'] };
      const text = await arranged({ eventTypes: ['issued'] }, { 'section:s1': card });
      expect(text).toContain('1. Инструменты: Дрель, Пила (Доступен, Недоступен)');
      expect(text).toContain('|Состав: Операции: Расходы · ');
      expect(text).not.toContain('|Перемещение|');
    });
  });

  // Parts can be chosen by asking for one or by taking one away. Handing over a shift keeps all
  // three, adds the line to sign and changes the title.
  test.each([
    ['выписка только ушло', ['Ушло'], 'Выписка'],
    ['выписка без бюджета, убери раздел ушло', ['Пришло', 'Осталось'], 'Выписка'],
    ['сдаём смену', ['Пришло', 'Ушло', 'Осталось', 'Сдал смену (Ответственное лицо):'], 'Пересменка'],
  ])('«%s» shows %j', async (message, parts, title) => {
    const statement = await build(message);
    const text = textOf(statement?.content ?? '');
    // Filtering the full list gives the parts in a fixed order and shows at once which one is
    // missing or too many.
    const all = ['Пришло', 'Ушло', 'Осталось', 'Сдал смену (Ответственное лицо):'];
    expect(all.filter((part) => text.includes(`|${part}|`))).toEqual(parts);
    expect(statement?.title).toContain(title);
  });
});

describe('the financial report', () => {
  // Article, counterparty and transfer are written as tags in the note. The last movement belongs
  // to a debt, so its 1000 must not be taken for income.
  const events = [
    movement('cash', 'received', 9150, '2026-03-05T09:00:00Z'),
    movement('cash', 'issued', 300, '2026-03-06T09:00:00Z', '[Статья: Аренда] [Контрагент: ИП Петров] за март'),
    movement('cash', 'issued', 100, '2026-03-06T10:00:00Z', '[Статья: Связь]'),
    movement('cash', 'issued', 50, '2026-03-07T10:00:00Z', '[Перевод] в сейф'),
    movement('debt', 'received', 1000, '2026-03-08T10:00:00Z'),
  ];
  const build = (workspaceId = 'w') =>
    buildFinancialReport({ data: { ...WAREHOUSE, events }, period: march, workspaceId });

  // Expenses are 300 + 100 = 400, and 9150 − 400 = 8750. The transfer of 50 is listed without a
  // sign and is no expense. Shares are of the expenses: 300 of 400 is 75%. The tags are cut from
  // the note, leaving «за март», and 09:00 UTC is shown as 12:00.
  test('separates income, expenses by article, transfers and debts', async () => {
    const report = await build();
    const text = textOf(report.content);
    expect(report.filename).toBe('financial_report_2026-03-01_2026-03-31');
    expect(text).toContain('|Поступления / Доход|+9 150 ₽|Операционные расходы|−400 ₽|');
    expect(text).toContain('|Чистая прибыль / Сальдо|+8 750 ₽|Остаток по счетам|9 150 ₽|');
    expect(text).toContain('|Аренда|300 ₽|75%|Связь|100 ₽|25%|');
    expect(text).toContain('|06.03.2026, 12:00|Касса|Выдача|−300 ₽|Аренда|ИП Петров|за март|');
    expect(text).toContain('|Касса|Перевод|50 ₽|—|—|в сейф|');
    expect(text).not.toContain('Долг Семёнову');
  });

  // The receipt of 9150 is shown as 100 dollars: movements are converted, not just given another
  // sign.
  test('converts every amount', async () => {
    bindBookCurrency('w', 'USD');
    expect(textOf((await build()).content)).toContain('|+100 $|');
  });
});
