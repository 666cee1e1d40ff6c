/*
 * Sets up a plastering crew's workspace and a set of spoken requests to play against it, each with
 * the played model's replies and the rows or wording expected at the end. SPACE holds the opening
 * stock, money, tasks and documents; REQUESTS plays replies that fit what was said, while SLIPS
 * plays wrong or malformed ones, often followed by a corrected reply. Both lists point into SPACE
 * by exact name, and replies written as functions pick up ids through ref at play time. Each
 * expectation starts from the opening figures, never from an earlier case: Касса at 54,000 ends at
 * 52,100 in one case and 44,000 in another.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, moved, moveRef, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * The quantities are balances as they stand after the listed moves, not before them. Ротбанд opens
 * at 46 with 12 bags already issued, and receiving 30 is expected to give 76, not 64. Units decide
 * how a spoken amount is read: cement plaster is counted in bags although its name says 25 кг,
 * while Бетоноконтакт is counted in kilograms. The two Маяк sizes sit side by side so that a
 * request has to pick the right one. Deadlines are day offsets, with 0 for today, which keeps the
 * tasks valid on whatever day they run. An undefined assignee holds the slot so the options stay
 * third.
 */
const SPACE: Space = {
  staff: ['Рустам Юсупов', 'Виктор Самойлов', 'Денис Рябов'],
  shelves: ['Бытовка', 'Гараж'],
  goods: [
    ['Ротбанд 30 кг', 46, 'мешок', 'Бытовка', { min_quantity: 20 }],
    ['Штукатурка цементная 25 кг', 18, 'мешок', 'Бытовка'],
    ['Шпаклёвка финишная', 12, 'мешок', 'Бытовка'],
    ['Маяк 6 мм', 70, 'шт', 'Бытовка'],
    ['Маяк 10 мм', 45, 'шт', 'Бытовка'],
    ['Бетоноконтакт', 35, 'кг', 'Бытовка'],
    ['Серпянка', 8, 'рулон', 'Гараж'],
    ['Уголок перфорированный', 30, 'шт', 'Гараж'],
    ['Плёнка укрывная', 14, 'рулон', 'Гараж'],
    ['Штукатурная станция', 1, 'шт', 'Гараж', { category: 'tool' }],
    ['Правило 2 м', 4, 'шт', 'Гараж', { category: 'tool' }],
  ],
  accounts: { Касса: 54_000, 'Карта Анны': 23_500 },
  debts: { 'Долг Стройдвору': 38_000 },
  moves: [
    ['Касса', 'issued', 2600, { note: 'Бензин на объект' }],
    ['Ротбанд 30 кг', 'issued', 12, { source_location: 'Бытовка', target_location: 'Садовая 12' }],
  ],
  tasks: [
    [
      'Оштукатурить зал на Садовой',
      'Рустам Юсупов',
      { priority: 'high', dueIn: 4, steps: ['Прогрунтовать', 'Выставить маяки'] },
    ],
    ['Сдать квартиру на Мира', 'Виктор Самойлов', { dueIn: 2 }],
    ['Починить миксер', 'Денис Рябов', { dueIn: 1 }],
    ['Заказать контейнер под мусор', undefined, { dueIn: 0 }],
    ['Посчитать смету на коттедж', 'Анна Крылова', { dueIn: 12, description: 'Стены 240 м², потолки 3 метра' }],
  ],
  documents: {
    'Договор Садовая 12': '<p>Аванс 30%.</p><p>Срок 20 рабочих дней.</p>',
    Расценки: '<p>Стены по маякам 650 руб.</p><p>Откосы 700 руб.</p>',
  },
};

/**
 * In rows, a key with a leading plus stands for something the case adds, and a bare key for the
 * state of an existing row. Paying 15,000 from the card to the supplier therefore needs four
 * entries: two consumed movements, the card at 23,500 - 15,000 = 8,500 and the debt at 38,000 -
 * 15,000 = 23,000. Cases built with talk have several turns and are judged on the end state: lunch
 * money of 1,800 corrected to 1,900 leaves one movement of 1,900 and 52,100 in Касса. The document
 * case sends the old paragraphs along with the new one, since the expected text contains all
 * three.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'разгрузили 30 мешков ротбанда',
    answers: moved('Ротбанд 30 кг', 'received', 30, { target_location: 'Бытовка' }),
    rows: { '+received Ротбанд 30 кг': { amount: 30 }, 'Ротбанд 30 кг': { quantity: 76 } },
  },
  {
    said: 'Рустам забрал 12 маяков шестёрок на садовую',
    answers: moved('Маяк 6 мм', 'issued', 12, { target_location: 'Рустам Юсупов, Садовая' }),
    rows: { '+issued Маяк 6 мм': { amount: 12 }, 'Маяк 6 мм': { quantity: 58 } },
  },
  {
    ...talk(
      [
        'Денису завтра отвезти станцию в ремонт',
        create('Отвезти штукатурную станцию в ремонт', { assignee_name: 'Денис Рябов', due_date: dayIn(1) }),
      ],
      ['не завтра а послезавтра', edited('Отвезти штукатурную станцию в ремонт', { due_date: dayIn(2) })],
    ),
    rows: { '+task Отвезти штукатурную станцию в ремонт': { people: 'Денис Рябов', due: due(2) } },
  },
  {
    said: 'сколько на бензин ушло?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', domain: 'money', event_type: 'issued', search: 'бензин' },
      ]),
      conclude(/2\D?600/, 'На бензин ушло 2600 рублей.'),
    ],
    reads: /2\D?600/,
  },
  {
    said: 'допиши в договор по садовой что мусор вывозит заказчик',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Договор Садовая 12', {
        content: '<p>Аванс 30%.</p><p>Срок 20 рабочих дней.</p><p>Мусор вывозит заказчик.</p>',
      }),
    ]),
    rows: {
      'Договор Садовая 12': { text: '<p>Аванс 30%.</p><p>Срок 20 рабочих дней.</p><p>Мусор вывозит заказчик.</p>' },
    },
  },
  {
    said: 'отдала стройдвору 15 тыщ с моей карты',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 15_000,
        debt_asset_id: ref('Долг Стройдвору'),
        cash_asset_id: ref('Карта Анны'),
      }),
    ]),
    rows: {
      '+consumed Карта Анны': { amount: 15_000 },
      '+consumed Долг Стройдвору': { amount: 15_000 },
      'Карта Анны': { quantity: 8500 },
      'Долг Стройдвору': { quantity: 23_000 },
    },
  },
  {
    ...talk(
      ['взяла из кассы 1800 бригаде на обед', paid('Касса', 'issued', 1800, 'Обед бригаде')],
      [
        'ой, 1900',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Касса: 1800'), quantity_change: 1900 }),
        ]),
      ],
    ),
    rows: { '+issued Касса': { amount: 1900 }, Касса: { quantity: 52_100 } },
  },
  {
    said: 'На Мира всё, квартиру приняли, закрывай',
    answers: edited('Сдать квартиру на Мира', { status: 'done' }),
    rows: { 'Сдать квартиру на Мира': { status: 'done' } },
  },
];

/**
 * The corrected reply for the second turn of the case about three bags of filler and ten corners.
 * It is a function of what the model has seen, so the case calls it with seen rather than placing
 * it in a list. The turn first sends both movements, repeating the three bags already issued in
 * the first turn; once seen.isRefused is set, it sends this one alone. The expected rows count
 * each movement once: filler 12 - 3 = 9 and corners 30 - 10 = 20. Changing the 10 here means
 * changing it in the combined call and in both corner rows too.
 */
const TAKE_CORNERS = moved('Уголок перфорированный', 'issued', 10);

/**
 * Where answers is an array, the flawed reply comes first and the mended one follows; a lone
 * flawed reply must reach the expected rows by itself. The torn bag shows the first kind: 25 is
 * taken from the product name, then 1, so 18 becomes 17. The recount shows the second: the reply
 * receives 40 beacons, yet the row expects a stock of 40, not 70 + 40. The tape delivery sends the
 * same 4 rolls twice, by id and by name, and expects 8 + 4 = 12. A removed task is expected as
 * null, and a renamed document keeps its old title as the row key.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'контейнер на рустама повесь',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({
          id: ref('Заказать контейнер под мусор'),
          title: 'Заказать контейнер под мусор',
          description: null,
          priority: 'normal',
          due_date: 'null',
          assignee_name: 'Рустам',
          status: 'in_progress',
        }),
      ]),
      edited('Заказать контейнер под мусор', { assignee_name: 'Рустам Юсупов' }),
    ],
    rows: { 'Заказать контейнер под мусор': { people: 'Рустам Юсупов' } },
  },
  {
    said: 'порвался мешок цементной штукатурки, спиши его',
    answers: [
      moved('Штукатурка цементная 25 кг', 'written_off', 25, { note: 'порвался мешок' }),
      moved('Штукатурка цементная 25 кг', 'written_off', 1, { note: 'порвался мешок' }),
    ],
    rows: { '+written_off Штукатурка цементная 25 кг': { amount: 1 }, 'Штукатурка цементная 25 кг': { quantity: 17 } },
  },
  {
    said: 'пересчитала маяки шестёрки, их 40',
    answers: moved('Маяк 6 мм', 'received', 40, { note: 'пересчёт' }),
    rows: { 'Маяк 6 мм': { quantity: 40 } },
  },
  {
    said: 'Виктор взял бетоноконтакт, два ведра по 5 кило',
    answers: [
      moved('Бетоноконтакт', 'issued', 2, { target_location: 'Виктор Самойлов' }),
      moved('Бетоноконтакт', 'issued', 10, { target_location: 'Виктор Самойлов' }),
    ],
    rows: { '+issued Бетоноконтакт': { amount: 10 }, Бетоноконтакт: { quantity: 25 } },
  },
  {
    said: 'Виктор завтра к 11 едет на замер в Сосновку, запиши ему',
    answers: [
      create('Замер в Сосновке', { assignee_name: 'Виктор Соколов', due_date: 'завтра в 11:00' }),
      create('Замер в Сосновке', { assignee_name: 'Виктор Самойлов', due_date: `${dayIn(1)}T11:00` }),
    ],
    rows: { '+task Замер в Сосновке': { people: 'Виктор Самойлов', due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'маяков по 10 сколько осталось',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'count', search: 'маяки по 10', status: 'todo' }]),
      heard(/45/, 'Осталось 45 штук.', say('Таких маяков на складе нет.')),
    ],
    reads: /45/,
  },
  {
    said: 'в зал на садовой добавь пункт снять маяки',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ id: ref('Оштукатурить зал на Садовой'), title: 'Снять маяки', checklist: 'Снять маяки' }),
      ]),
      edited('Оштукатурить зал на Садовой', {
        checklist: [{ text: 'Прогрунтовать' }, { text: 'Выставить маяки' }, { text: 'Снять маяки' }],
      }),
    ],
    rows: { 'Оштукатурить зал на Садовой': { steps: ['Прогрунтовать', 'Выставить маяки', 'Снять маяки'] } },
  },
  {
    said: 'дала рустаму аванс 10 тысяч из кассы',
    answers: [
      call(['PAY_DEBT', { quantity_change: 10_000, debt_name: 'Рустам Юсупов', cash_name: 'Касса', note: 'аванс' }]),
      paid('Касса', 'issued', 10_000, '[Контрагент: Рустам Юсупов] Аванс'),
    ],
    rows: { '+issued Касса': { amount: 10_000 }, Касса: { quantity: 44_000 } },
  },
  {
    said: 'смету на коттедж сдвинь на четверг',
    answers: edited('Посчитать смету на коттедж', { due_date: `2024${dayIn(daysTo(THURSDAY)).slice(4)}` }),
    rows: { 'Посчитать смету на коттедж': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'удали задачу про миксер, мы новый купили',
    answers: [
      edited('Починить миксер', { status: 'done', description: 'Купили новый' }),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Починить миксер')] })]),
    ],
    rows: { 'Починить миксер': null },
  },
  {
    said: 'договор садовой переименуй в «Садовая 12 кв 4»',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор Садовая 12', {
          title: 'Садовая 12 кв 4',
          subtitle: 'Договор',
          content: 'Садовая 12 кв 4',
          format: 'docx',
        }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Договор Садовая 12', { title: 'Садовая 12 кв 4' })]),
    ],
    rows: { 'Договор Садовая 12': { title: 'Садовая 12 кв 4' } },
  },
  {
    said: 'Привезли серпянку, 4 рулона',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 4, asset_id: ref('Серпянка') }),
      ],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 4, asset_name: 'Серпянка', target_location: 'Гараж' },
      ],
    ),
    rows: { '+received Серпянка': { amount: 4 }, Серпянка: { quantity: 12 } },
  },
  {
    said: 'денис завтра пусть вынесет мешки со строймусором с мира',
    answers: [
      written(
        () =>
          `<tool_call>CREATE_TASK_DRAFT\n<arg_key>title</arg_key>\n<arg_value>Вынести строймусор с Мира</arg_value>\n<arg_key>assignee_name</arg_key>\n<arg_value>Денис</arg_value>\n<arg_key>due_date</arg_key>\n<arg_value>${dayIn(1)}</arg_value>\n</tool_call>`,
      ),
      create('Вынести строймусор с Мира', { assignee_name: 'Денис Рябов', due_date: dayIn(1) }),
    ],
    rows: { '+task Вынести строймусор с Мира': { people: 'Денис Рябов', due: due(1) } },
  },
  {
    said: 'контейнер заказан',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Посчитать смету на коттедж'), status: 'done' })]),
      edited('Заказать контейнер под мусор', { status: 'done' }),
    ],
    rows: { 'Заказать контейнер под мусор': { status: 'done' } },
  },
  {
    said: 'пометь в задаче с миксером что нужна новая насадка',
    answers: say('Пометила в задаче «Починить миксер»: нужна новая насадка.'),
    rows: { '+comment Починить миксер': {} },
  },
  {
    ...talk(
      ['3 мешка финишной ушло на садовую', moved('Шпаклёвка финишная', 'issued', 3)],
      [
        'и уголков 10',
        (seen) =>
          seen.isRefused
            ? TAKE_CORNERS(seen)
            : call(
                [
                  'CREATE_INVENTORY_EVENT_DRAFT',
                  ({ ref }) => ({ event_type: 'issued', quantity_change: 3, asset_id: ref('Шпаклёвка финишная') }),
                ],
                [
                  'CREATE_INVENTORY_EVENT_DRAFT',
                  ({ ref }) => ({ event_type: 'issued', quantity_change: 10, asset_id: ref('Уголок перфорированный') }),
                ],
              )(seen),
      ],
    ),
    rows: {
      '+issued Шпаклёвка финишная': { amount: 3 },
      'Шпаклёвка финишная': { quantity: 9 },
      '+issued Уголок перфорированный': { amount: 10 },
      'Уголок перфорированный': { quantity: 20 },
    },
  },
  {
    said: 'дениса тоже поставь на зал, рустам один не успеет',
    answers: [
      edited('Оштукатурить зал на Садовой', { assignee_name: 'Денис Рябов', priority: 'critical' }),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Оштукатурить зал на Садовой', { assignee_names: 'Денис Рябов', mode: 'add' }),
      ]),
    ],
    rows: { 'Оштукатурить зал на Садовой': { people: 'Денис Рябов, Рустам Юсупов' } },
  },
  {
    said: 'взяли у стройдвора в долг ещё на 12 тысяч',
    answers: moved('Долг Стройдвору', 'issued', 12_000, { asset_kind: 'debt', note: 'Материалы в долг' }),
    rows: { '+received Долг Стройдвору': { amount: 12_000 }, 'Долг Стройдвору': { quantity: 50_000 } },
  },
  {
    said: 'переложи 5 тысяч с карты в кассу',
    answers: [
      call(['TRANSFER_MONEY', { from_asset_id: 'Карта', to_asset_id: 'касса', quantity_change: '5 тысяч' }]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта Анны'), to_asset_id: ref('Касса'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Карта Анны': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      'Карта Анны': { quantity: 18_500 },
      Касса: { quantity: 59_000 },
    },
  },
  {
    said: 'а стройдвору мы сколько должны?',
    answers: [
      call([
        'PAY_DEBT',
        ({ ref }) => ({ quantity_change: 38_000, debt_asset_id: ref('Долг Стройдвору'), cash_asset_id: ref('Касса') }),
      ]),
      say('Стройдвору должны 38 000 рублей.'),
    ],
    reads: /38\D?000/,
  },
];

/**
 * Ties the two lists to the one space they were worked out from, so a change to an opening figure
 * has to be carried into requests and slips together. The debt of 38,000, for example, stands
 * behind 23,000 after a payment, 50,000 after borrowing 12,000 more, and the pattern that looks
 * for 38 000 in a spoken answer. Such patterns allow a single non-digit inside the number, so both
 * 38000 and 38 000 match. Names need the same care: a renamed item must also be renamed in the
 * replies, the ref lookups and the row keys, with and without the plus.
 */
export const PLASTERERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
