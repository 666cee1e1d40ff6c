/*
 * Sets up a wedding agency as a test place: a starting workspace, everyday requests with
 * well-formed answers, and further requests whose played answers mostly go astray first. Each case
 * pairs what a person says with the model's scripted replies and with what must hold afterwards:
 * `rows` for stored data, `reads` for the wording of the reply. Expected figures are worked out
 * from the starting stock and balances, not from the case before. Dates are counted from the
 * current day through `dayIn`, `daysTo` and `due`, so answers and expectations move together.
 */
import { dayIn } from '../company.ts';
import { call, type Played, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Names here double as lookup keys: answers and `rows` repeat them letter for letter, so renaming
 * an entry means renaming it there too. Stock and balances already include `moves`: the 3200 taxi
 * spend is not taken off the 45 000 again, and a transfer of 20 000 out of the till is expected to
 * leave 25 000. The taxi question depends on that move and on the word in its note. In `tasks`,
 * `undefined` keeps the assignee's place empty so that the options stay third.
 */
const SPACE: Space = {
  staff: ['Инна Савельева', 'Марк Дроздов'],
  shelves: ['Офис', 'Гараж'],
  goods: [
    ['Арка деревянная', 2, 'шт', 'Гараж', { category: 'tool' }],
    ['Стулья белые', 80, 'шт', 'Гараж'],
    ['Вазы', 30, 'шт', 'Гараж'],
    ['Гирлянды', 14, 'шт', 'Гараж'],
    ['Скатерти', 24, 'шт', 'Офис'],
    ['Свечи', 150, 'шт', 'Офис', { min_quantity: 50 }],
    ['Лента атласная', 60, 'м', 'Офис'],
    ['Конверты', 200, 'шт', 'Офис'],
  ],
  accounts: { Касса: 45_000, 'Расчётный счёт': 310_000 },
  debts: { 'Долг флористу': 38_000 },
  moves: [['Касса', 'consumed', 3200, { note: 'Такси для гостей' }]],
  tasks: [
    ['Свадьба Орловых', 'Инна Савельева', { priority: 'critical', dueIn: 12, steps: ['Ресторан', 'Фотограф'] }],
    ['Забронировать теплоход', 'Марк Дроздов', { dueIn: 2 }],
    ['Найти ведущего', undefined, { description: 'Без конкурсов' }],
    ['Согласовать меню', 'Инна Савельева', { dueIn: 3, estimated_hours: 2 }],
    ['Забрать платье из химчистки', 'Анна Крылова', { dueIn: 1 }],
  ],
  documents: {
    'Смета Орловых': '<p>Ресторан 240 000, декор 60 000, фотограф 45 000.</p>',
    'Список гостей': '<p>Орлова Нина, Орлов Павел, Зайцева Ольга.</p>',
  },
};

/**
 * Keys in `rows` that start with a plus stand for something the request adds; plain keys give the
 * state of an existing entry. Paying 10 000 off the florist's debt adds a `consumed` movement on
 * both sides, taking the account from 310 000 to 300 000 and the debt from 38 000 to 28 000. A
 * checklist edit sends the old steps along with the new one. The 15:00 meeting is expected as
 * 12:00, three hours less than the answer says. The candle question changes nothing, so only its
 * wording is checked.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Марк забрал 40 стульев на площадку',
    answers: moved('Стулья белые', 'issued', 40, { source_location: 'Гараж', target_location: 'Марк Дроздов' }),
    rows: { '+issued Стулья белые': { amount: 40 }, 'Стулья белые': { quantity: 40 } },
  },
  {
    said: 'в свадьбу Орловых добавь пункт торт',
    answers: edited('Свадьба Орловых', {
      checklist: [{ text: 'Ресторан' }, { text: 'Фотограф' }, { text: 'Торт' }],
    }),
    rows: { 'Свадьба Орловых': { steps: ['Ресторан', 'Фотограф', 'Торт'] } },
  },
  {
    said: 'отдали флористу десятку с расчетного, в счет долга',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг флористу'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг флористу': { amount: 10_000 },
      'Расчётный счёт': { quantity: 300_000 },
      'Долг флористу': { quantity: 28_000 },
    },
  },
  {
    said: 'Инне в среду в 15:00 встреча с невестой',
    answers: create('Встреча с невестой', {
      assignee_name: 'Инна Савельева',
      due_date: `${dayIn(daysTo(WEDNESDAY))}T15:00`,
    }),
    rows: { '+task Встреча с невестой': { people: 'Инна Савельева', due: `${dayIn(daysTo(WEDNESDAY))} 12:00` } },
  },
  {
    said: 'свечей хватит на 12 столов, если по 10 штук?',
    answers: say('Да: нужно 120 свечей, а есть 150.'),
    reads: /нужно 120/,
  },
  {
    said: 'Переименуй список гостей в Гости Орловых',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Список гостей', { title: 'Гости Орловых' })]),
    rows: { 'Список гостей': { title: 'Гости Орловых' } },
  },
  {
    said: 'ведущего нашли, вычеркивай',
    answers: edited('Найти ведущего', { status: 'done' }),
    rows: { 'Найти ведущего': { status: 'done' } },
  },
  {
    said: 'лента подмокла, 6 метров на выброс',
    answers: moved('Лента атласная', 'written_off', 6, { note: 'подмокла' }),
    rows: { '+written_off Лента атласная': { amount: 6 }, 'Лента атласная': { quantity: 54 } },
  },
];

/**
 * Feeds both the played answers and the expected rows of the five-task case, while the request
 * spells the same tasks out by hand, so change them together. It has to stand above `SLIPS`, which
 * maps over it while the module loads.
 */
const FIVE = ['Купить рис', 'Заказать голубей', 'Найти баяниста', 'Напечатать меню', 'Снять зал'];

/** Begins again from the first when it is told to go on. */
const fourThenAll: Played = (seen) => {
  // Looks for the word right after the message label, ignoring case, so the same word elsewhere in
  // the text does not count as being told to go on.
  const isNext = /Сообщение:\s*дальше/i.test(seen.text);
  // The first turn leaves out the fifth title, 'Снять зал'. The second sends all five, so four
  // titles come twice while the expected rows name each one once.
  const titles = isNext ? FIVE : FIVE.slice(0, 4);
  // Builds one call per title and passes them together as a single answer, then runs it on the
  // same `seen`. The cast is needed because TypeScript would otherwise infer an array of mixed
  // elements instead of a name and payload pair.
  return call(...titles.map((title) => ['CREATE_TASK_DRAFT', { title }] as [string, object]))(seen);
};

/**
 * In an array of answers the last one carries the values that `rows` or `reads` expect; a lone
 * answer must lead there by itself. So creating 'Свечи' anew has to end as 100 received on the
 * existing item, 150 + 100 = 250, and '45 тыс.' has to count as 45 000. Blank fields are spread in
 * before the real ones, so the real ones win. The taxi reply looks only at the text after the last
 * message label and says '0 ₽.' unless 3200 is there. People are expected in alphabetical order,
 * whatever order the answer used.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'свечи приехали, сотня',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Свечи', category: 'material', quantity: 100, unit: 'шт', section_name: 'Офис' },
    ]),
    rows: { '+received Свечи': { amount: 100 }, Свечи: { quantity: 250 } },
  },
  {
    said: 'в смету Орловых допиши торт 30 000',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Смета Орловых', { content: '<p>Торт 30 000.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Смета Орловых', {
          content: '<p>Ресторан 240 000, декор 60 000, фотограф 45 000.</p><p>Торт 30 000.</p>',
        }),
      ]),
    ],
    rows: {
      'Смета Орловых': { text: '<p>Ресторан 240 000, декор 60 000, фотограф 45 000.</p><p>Торт 30 000.</p>' },
    },
  },
  {
    said: 'меню согласуем в субботу, перенеси',
    answers: [
      edited('Согласовать меню', { ...EMPTY_TASK, due_date: dayIn(daysTo(SATURDAY)), repeat_rule: {} }),
      edited('Согласовать меню', { due_date: dayIn(daysTo(SATURDAY)) }),
    ],
    rows: { 'Согласовать меню': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'с площадки вернулись 10 ваз',
    answers: moved('Вазы', 'returned', 10, { source_location: 'площадка', target_location: 'Гараж' }),
    rows: { '+received Вазы': { amount: 10 }, Вазы: { quantity: 40 } },
  },
  {
    said: 'переведи 20 тысяч из кассы на расчетный',
    answers: [
      moved('Расчётный счёт', 'received', 20_000, { source_location: 'Касса', note: 'перевод' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 20_000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 20_000 },
      '+received Расчётный счёт': { amount: 20_000 },
      Касса: { quantity: 25_000 },
      'Расчётный счёт': { quantity: 330_000 },
    },
  },
  {
    said: 'платье забрала',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'платье', status: 'выполнено' }]),
      edited('Забрать платье из химчистки', { status: 'done' }),
    ],
    rows: { 'Забрать платье из химчистки': { status: 'done' } },
  },
  {
    said: 'сколько на такси ушло?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          domain: 'money',
          event_types: ['issued', 'consumed'],
          search: 'такси',
          from: '',
          to: '',
        },
      ]),
      (seen) => say(/3.?200/.test(seen.text.split('Сообщение:').at(-1) ?? '') ? 'На такси ушло 3200 ₽.' : '0 ₽.')(seen),
    ],
    reads: /3.?200/,
  },
  {
    said: 'Марку и Инне завтра развесить гирлянды',
    answers: [
      create('Развесить гирлянды', { assignee_name: ['Марк', 'Инна'], due_date: 'завтра' }),
      create('Развесить гирлянды', { assignee_name: 'Марк Дроздов, Инна Савельева', due_date: dayIn(1) }),
    ],
    rows: { '+task Развесить гирлянды': { people: 'Инна Савельева, Марк Дроздов', due: due(1) } },
  },
  {
    said: 'выдала Инне 50 конвертов под приглашения',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity: 50, name: 'Конверты', target_location: 'Инна' },
      ]),
      moved('Конверты', 'issued', 50, { target_location: 'Инна Савельева' }),
    ],
    rows: { '+issued Конверты': { amount: 50 }, Конверты: { quantity: 150 } },
  },
  {
    said: 'подготовь письмо в ресторан',
    answers: call(['GENERATE_DOCUMENT', { title: 'Письмо в ресторан', format: 'docx', content: '' }]),
    reads: /текст|о ч[её]м|содержани|что (?:в н[её]м|написать)/i,
  },
  {
    said: 'список гостей удали, он старый',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Список гостей', { archive: true })]),
      call(['UPDATE_DOCUMENTS_BATCH', (seen) => ({ items: [task('Список гостей', { archive: true })(seen)] })]),
    ],
    rows: { 'Список гостей': null },
  },
  {
    said: 'теплоход забронировали',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        { entity_type: 'task', entity_id: 'Забронировать теплоход', proposed_status: 'completed' },
      ]),
      edited('Забронировать теплоход', { status: 'done' }),
    ],
    rows: { 'Забронировать теплоход': { status: 'done' } },
  },
  {
    said: 'ленту переложи в гараж',
    answers: call(['UPDATE_ASSET_DRAFT', item('Лента атласная', { ...EMPTY_ITEM, section_name: 'гараж' })]),
    rows: { 'Лента атласная': { shelf: 'Гараж' } },
  },
  {
    said: 'что у Марка на этой неделе',
    answers: say('У Марка одна задача: забронировать теплоход. Она ещё не выполнена.'),
    reads: /ещё не выполнена/,
  },
  {
    said: 'пометь в свадьбе Орловых: у невесты аллергия на лилии',
    answers: [
      call([
        'ADD_TASK_COMMENT',
        ({ ref }) => ({ task_id: ref('Свадьба Орловых'), comment: 'У невесты аллергия на лилии' }),
      ]),
      call(['ADD_TASK_COMMENT', task('Свадьба Орловых', { content: 'У невесты аллергия на лилии' })]),
    ],
    rows: { '+comment Свадьба Орловых': { text: 'У невесты аллергия на лилии' } },
  },
  {
    said: 'фотографу заплатили 45 тысяч с расчетного',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'consumed', quantity_change: '45 тыс.', asset_name: 'Расчетный счет', note: 'фотограф' },
    ]),
    rows: { '+consumed Расчётный счёт': { amount: 45_000 }, 'Расчётный счёт': { quantity: 265_000 } },
  },
  {
    said: 'меню с рестораном согласовали, можно закрывать',
    answers: [
      written(({ ref }) => `UPDATE_TASK_DRAFT(id="${ref('Согласовать меню')}", status="done")`),
      edited('Согласовать меню', { status: 'done' }),
    ],
    rows: { 'Согласовать меню': { status: 'done' } },
  },
  {
    said: ['поставь задачи: купить рис, заказать голубей, найти баяниста, напечатать меню, снять зал', 'дальше'],
    answers: fourThenAll,
    rows: Object.fromEntries(FIVE.map((title) => [`+task ${title}`, {}])),
  },
  {
    said: 'ведущего пусть Марк ищет',
    answers: edited('Найти ведущего', { ...EMPTY_TASK, title: 'Найти ведущего', assignee_name: 'Марк' }),
    rows: { 'Найти ведущего': { people: 'Марк Дроздов' } },
  },
  {
    said: 'спиши 3 белых стула, сломались',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Стулья белые', { quantity: 3, status: 'written_off' })]),
      moved('Стулья белые', 'written_off', 3, { note: 'сломались' }),
    ],
    rows: { '+written_off Стулья белые': { amount: 3 }, 'Стулья белые': { quantity: 77 } },
  },
];

/**
 * Both lists are measured against the same `SPACE`. Changing the account's 310 000, for instance,
 * shifts the expected 300 000 in `REQUESTS` and the 330 000 and 265 000 in `SLIPS`.
 */
export const WEDDING_AGENCY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
