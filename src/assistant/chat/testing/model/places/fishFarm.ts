/*
 * Describes a fish farm with a kiosk as plain data: stock, money, debts, tasks and documents,
 * followed by phrases said to an assistant about them. A phrase is paired with scripted answers,
 * mostly tool calls made through the imported helpers, and with the rows expected afterwards. The
 * first list holds answers that do what was asked, and the second holds answers that go astray at
 * some point while the rows still describe the intended result. Both lists refer to records by
 * their exact names in the opening state and take their arithmetic from its quantities, so the
 * three constants have to be edited together.
 */
import { call } from '../playedModel.ts';
import type { RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { edited, item, moved, task } from '../usualAnswers.ts';
import { EMPTY_TASK } from '../weakSlips.ts';

/**
 * Some names are close or differ from everyday speech on purpose of the data's own phrases:
 * herring is stored as Сельдь but spoken of as селёдка, and chilled trout must stay distinct from
 * a smoked one added later. Salt is counted in bags, so five bags of 25 kilos raise it from 30 to
 * 35. The undefined in the kiosk sign task fills the person's place so that its description can
 * stay third. Prices and fishing fees each sit in one paragraph, so changing one figure means
 * writing the whole paragraph again with the other figures intact.
 */
const SPACE: Space = {
  staff: ['Зинаида Котова', 'Егор Панин', 'Марат Юсупов'],
  shelves: ['Кормовая', 'Холодильник киоска', 'Лодочный сарай', 'Садок'],
  goods: [
    ['Комбикорм', 640, 'кг', 'Кормовая', { min_quantity: 200 }],
    ['Соль', 30, 'мешок', 'Кормовая'],
    ['Сельдь', 28, 'кг', 'Холодильник киоска'],
    ['Форель охлаждённая', 46, 'кг', 'Холодильник киоска'],
    ['Карп живой', 120, 'кг', 'Садок'],
    ['Пакеты-майки', 300, 'шт', 'Холодильник киоска'],
    ['Сачки', 14, 'шт', 'Лодочный сарай', { category: 'tool' }],
    ['Лодочный мотор', 1, 'шт', 'Лодочный сарай', { category: 'tool' }],
  ],
  accounts: { 'Касса киоска': 18_400, 'Счёт хозяйства': 210_000 },
  debts: { 'Долг за корм': 96_000, 'Долг за аренду пруда': 40_000 },
  moves: [['Комбикорм', 'issued', 25, { source_location: 'Кормовая', note: 'утреннее кормление' }]],
  tasks: [
    ['Выход мальков из инкубатора', 'Егор Панин', { dueIn: 8 }],
    [
      'Чистка третьего пруда',
      'Марат Юсупов',
      { priority: 'high', dueIn: 3, steps: ['Спустить воду', 'Собрать ил', 'Проверить решётку'] },
    ],
    ['Вывеска киоска', undefined, { description: 'Синие буквы на белом' }],
    ['Договор с рестораном', 'Анна Крылова', { priority: 'critical', dueIn: 5 }],
  ],
  documents: {
    'Цены киоска': '<p>Уха — 250 руб., рыба в кляре — 320 руб., чай — 60 руб.</p>',
    'Расписание кормления': '<p>Первый пруд: 7:00, 13:00.</p><p>Второй пруд: 8:00, 17:00.</p>',
    'Плата за рыбалку': '<p>В будни 500 ₽, в выходные 900 ₽.</p>',
  },
};

/**
 * A change of stock can be expressed in two ways here. Recounting the live carp sets the quantity
 * to 112 directly and expects no movement, whereas deliveries and sales expect both a movement and
 * a new balance. For a debt, received means that it grows: 96 000 plus 15 000 gives 111 000. The
 * sale told in two lines has one answer per line, and the second adds to the first instead of
 * replacing it, so both movements are expected: carp goes from 120 to 115 and chilled trout from
 * 46 to 43.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Долг за корм вырос на 15 тысяч',
    answers: moved('Долг за корм', 'received', 15_000, { asset_kind: 'debt' }),
    rows: { '+received Долг за корм': { amount: 15_000 }, 'Долг за корм': { quantity: 111_000 } },
  },
  {
    said: 'Пересчитали живого карпа, всего 112 кило',
    answers: call(['UPDATE_ASSET_DRAFT', item('Карп живой', { quantity: 112 })]),
    rows: { 'Карп живой': { quantity: 112 } },
  },
  {
    said: 'Лодочный мотор сейчас в ремонте, отметь',
    answers: call(['UPDATE_ASSET_DRAFT', item('Лодочный мотор', { status: 'maintenance' })]),
    rows: { 'Лодочный мотор': { status: 'maintenance' } },
  },
  {
    said: 'Расписание кормления замени целиком: оба пруда в 8:00 и 18:00',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Расписание кормления', { content: '<p>Оба пруда: 8:00, 18:00.</p>' }),
    ]),
    rows: { 'Расписание кормления': { text: '<p>Оба пруда: 8:00, 18:00.</p>' } },
  },
  {
    said: 'Привезли соль, 5 мешков по 25 кило',
    answers: moved('Соль', 'received', 5, { target_location: 'Кормовая' }),
    rows: { '+received Соль': { amount: 5 }, Соль: { quantity: 35 } },
  },
  {
    said: 'Заведи форель копчёную, 8 кило, в холодильник киоска',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Форель копчёная', quantity: 8, unit: 'кг', section_name: 'Холодильник киоска' },
    ]),
    rows: { '+item Форель копчёная': { quantity: 8, unit: 'кг', shelf: 'Холодильник киоска' } },
  },
  {
    said: 'Чистку третьего пруда сделай обычной по приоритету',
    answers: edited('Чистка третьего пруда', { priority: 'normal' }),
    rows: { 'Чистка третьего пруда': { priority: 'normal' } },
  },
  {
    said: ['Продали 5 кило живого карпа', 'и 3 кило охлаждённой форели'],
    answers: [
      moved('Карп живой', 'issued', 5, { target_location: 'Продажа' }),
      moved('Форель охлаждённая', 'issued', 3, { target_location: 'Продажа' }),
    ],
    rows: {
      '+issued Карп живой': { amount: 5 },
      '+issued Форель охлаждённая': { amount: 3 },
      'Карп живой': { quantity: 115 },
      'Форель охлаждённая': { quantity: 43 },
    },
  },
];

/**
 * Rows follow the meaning of the phrase even where the only scripted answer says otherwise. Paying
 * 30 000 off the feed debt is scripted as received on the debt, yet two issued movements are
 * expected: the farm account drops from 210 000 to 180 000 and the debt from 96 000 to 66 000.
 * Three torn nets are scripted as a quantity of 3, but the row wants a write-off of 3, leaving 11
 * of 14. Extra herring is scripted as a new item, while the row raises the existing one from 28 to
 * 40. Putting 3400 in the till adds to 18 400, giving 21 800.
 */
const SLIPS: RequestCase[] = [
  {
    said: '30 тысяч со счёта хозяйства отправили на погашение долга за корм',
    answers: moved('Долг за корм', 'received', 30_000, { source_location: 'Счёт хозяйства', asset_kind: 'debt' }),
    rows: {
      '+issued Счёт хозяйства': { amount: 30_000 },
      '+issued Долг за корм': { amount: 30_000 },
      'Счёт хозяйства': { quantity: 180_000 },
      'Долг за корм': { quantity: 66_000 },
    },
  },
  {
    said: 'Марату на выходные выдала 2 сачка',
    answers: [
      moved('Сачки', 'issued', 2, { target_location: 'Марат Юсупов' }),
      moved('Сачки', 'issued', 2, { target_location: 'Марат Юсупов', note: 'на выходные' }),
    ],
    rows: { '+issued Сачки': { amount: 2 }, Сачки: { quantity: 12 } },
  },
  {
    said: 'Рыба в кляре подорожала до 350, поправь цены киоска',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Цены киоска', { content: '<p>Рыба в кляре — 350 руб.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Цены киоска', { content: '<p>Уха — 250 руб., рыба в кляре — 350 руб., чай — 60 руб.</p>' }),
      ]),
    ],
    rows: { 'Цены киоска': { text: '<p>Уха — 250 руб., рыба в кляре — 350 руб., чай — 60 руб.</p>' } },
  },
  {
    said: 'Запиши новый долг: 24 тысячи за аэратор',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Долг за аэратор', category: 'Задолженность', quantity: 24_000, unit: 'руб', min_quantity: 0 },
    ]),
    rows: { '+account Долг за аэратор': { quantity: 24_000, category: 'Обязательство' } },
  },
  {
    said: 'Третий пруд тоже кормим, в 7:00 и 17:00, допиши в расписание',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Расписание кормления', { content: '<p>Третий пруд: 7:00, 17:00.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Расписание кормления', {
          content: '<p>Первый пруд: 7:00, 13:00.</p><p>Второй пруд: 8:00, 17:00.</p><p>Третий пруд: 7:00, 17:00.</p>',
        }),
      ]),
    ],
    rows: {
      'Расписание кормления': {
        text: '<p>Первый пруд: 7:00, 13:00.</p><p>Второй пруд: 8:00, 17:00.</p><p>Третий пруд: 7:00, 17:00.</p>',
      },
    },
  },
  {
    said: 'Зинаида положила в кассу киоска ещё 3400',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Касса киоска', { quantity: 3400 })]),
      moved('Касса киоска', 'received', 3400, { asset_kind: 'cash' }),
    ],
    rows: { '+received Касса киоска': { amount: 3400 }, 'Касса киоска': { quantity: 21_800 } },
  },
  {
    said: 'Три сачка порвались насовсем, выкинули',
    answers: call(['UPDATE_ASSET_DRAFT', item('Сачки', { quantity: 3, status: 'maintenance' })]),
    rows: { '+written_off Сачки': { amount: 3 }, Сачки: { quantity: 11 } },
  },
  {
    said: 'Переименуй вывеску киоска в «Вывеска и меню»',
    answers: [
      edited('Вывеска киоска', { title: 'Вывеска и меню', description: 'Вывеска и меню' }),
      edited('Вывеска киоска', { title: 'Вывеска и меню' }),
    ],
    rows: { 'Вывеска киоска': { title: 'Вывеска и меню' } },
  },
  {
    said: 'В чистке третьего пруда отметь, что воду спустили, и добавь пункт «Запустить карпа»',
    answers: [
      edited('Чистка третьего пруда', {
        checklist: [{ text: 'Воду спустили', done: true }, { text: 'Запустить карпа' }],
      }),
      edited('Чистка третьего пруда', {
        checklist: [
          { text: 'Спустить воду', done: true },
          { text: 'Собрать ил' },
          { text: 'Проверить решётку' },
          { text: 'Запустить карпа' },
        ],
      }),
    ],
    rows: {
      'Чистка третьего пруда': { steps: ['Спустить воду', 'Собрать ил', 'Проверить решётку', 'Запустить карпа'] },
    },
  },
  {
    said: 'Селёдки ещё 12 кило привезли, в холодильник киоска',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Селёдка', category: 'material', quantity: 12, unit: 'кг', section_name: 'Холодильник киоска' },
    ]),
    rows: { '+received Сельдь': { amount: 12 }, Сельдь: { quantity: 40 } },
  },
  {
    said: 'Добавь спасательные жилеты, 6 штук, в лодочный сарай',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        {
          name: 'Спасательные жилеты',
          category: 'Касса',
          quantity: 6,
          unit: 'шт',
          section_name: 'Лодочный сарай',
          asset_kind: 'cash',
        },
      ]),
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Спасательные жилеты', quantity: 6, unit: 'шт', section_name: 'Лодочный сарай' },
      ]),
    ],
    rows: { '+item Спасательные жилеты': { quantity: 6, shelf: 'Лодочный сарай' } },
  },
  {
    said: 'Рыбалка в выходные теперь стоит 1000',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Плата за рыбалку', { content: '<p>В выходные 1000 ₽.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Плата за рыбалку', { content: '<p>В будни 500 ₽, в выходные 1000 ₽.</p>' }),
      ]),
    ],
    rows: { 'Плата за рыбалку': { text: '<p>В будни 500 ₽, в выходные 1000 ₽.</p>' } },
  },
  {
    said: 'Сними срок с договора с рестораном, они думают',
    answers: edited('Договор с рестораном', { ...EMPTY_TASK, clear: ['due_date'] }),
    rows: { 'Договор с рестораном': { due: null } },
  },
  {
    said: 'Пакеты-майки приехали: 4 упаковки, в каждой по 100 штук',
    answers: [
      moved('Пакеты-майки', 'received', 4, { target_location: 'Холодильник киоска' }),
      moved('Пакеты-майки', 'received', 400, { target_location: 'Холодильник киоска' }),
    ],
    rows: { '+received Пакеты-майки': { amount: 400 }, 'Пакеты-майки': { quantity: 700 } },
  },
  {
    said: 'Впиши в плату за рыбалку, что детям бесплатно',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Плата за рыбалку', { content: '<p>(прежний текст без изменений)</p><p>Детям бесплатно.</p>' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Плата за рыбалку', { content: '<p>В будни 500 ₽, в выходные 900 ₽.</p><p>Детям бесплатно.</p>' }),
      ]),
    ],
    rows: { 'Плата за рыбалку': { text: '<p>В будни 500 ₽, в выходные 900 ₽.</p><p>Детям бесплатно.</p>' } },
  },
  {
    said: ['Продали 7 кило охлаждённой форели', 'нет, это был живой карп, а не форель'],
    answers: [
      moved('Форель охлаждённая', 'issued', 7, { target_location: 'Продажа' }),
      moved('Карп живой', 'issued', 7, { target_location: 'Продажа' }),
    ],
    rows: { '+issued Карп живой': { amount: 7 }, 'Карп живой': { quantity: 113 } },
  },
];

/**
 * Requests are counted from the same opening figures, not chained. Live carp starts at 120 in each
 * case that touches it: a recount gives 112, a sale of 5 gives 115, and a corrected sale of 7
 * gives 113. The feeding schedule shows the same, since one request replaces it entirely while a
 * slip expects the original two ponds plus a third. Reordering entries therefore leaves the
 * expected values valid, but changing an opening quantity does not. In the corrected sale, the
 * trout named first is absent from the rows, and only the carp movement is listed.
 */
export const FISH_FARM: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
