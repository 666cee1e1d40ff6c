/*
 * Provides the stock, money, tasks and documents of a fishing gear rental, together with scripted
 * conversations whose outcome can be worked out from them. A case pairs the user's words with the
 * model's prepared answers, then states the result as workspace rows, as patterns for the reply,
 * or both. Prepared answers look up ids by name through ref or a helper, or pass a name directly,
 * so names tie the conversations to the workspace. Cases count from the starting figures and not
 * from one another: the 130 mm drill starts at 5, and lending one expects 4 while a return
 * elsewhere expects 6.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities here already include the listed moves. One 130 mm drill is out with Семёнов and the
 * stock still says 5, so his return must give 6. The 1800 cash move with its petrol note is what
 * the question about petrol spending has to find, and 14 500 is the balance after it. Краска белая
 * is deliberately present on two shelves, so its name alone does not pick a row, and expectations
 * add the shelf, as in "Краска белая Прокат". Exactly one task has a negative dueIn; the one with
 * 0 is due today and must not count as overdue.
 */
const SPACE: Space = {
  staff: ['Игнат Самохвалов', 'Дарья Гусарова'],
  shelves: ['Прокат', 'Лодочный сарай', 'Лавка'],
  goods: [
    ['Спиннинг Shimano 2,4 м', 6, 'шт', 'Прокат', { category: 'tool' }],
    ['Спиннинг Shimano 2,7 м', 4, 'шт', 'Прокат', { category: 'tool' }],
    ['Удочка поплавочная 5 м', 12, 'шт', 'Прокат', { category: 'tool' }],
    ['Ледобур 130 мм', 5, 'шт', 'Прокат', { category: 'tool' }],
    ['Ледобур 150 мм', 2, 'шт', 'Прокат', { category: 'tool' }],
    ['Спасжилет L', 8, 'шт', 'Лодочный сарай'],
    ['Спасжилет XL', 5, 'шт', 'Лодочный сарай'],
    ['Лодка Язь 320', 3, 'шт', 'Лодочный сарай', { category: 'tool' }],
    ['Бензин АИ-92', 40, 'л', 'Лодочный сарай', { min_quantity: 20 }],
    ['Прикормка Лещ', 24, 'шт', 'Лавка', { min_quantity: 10 }],
    ['Прикормка Карась', 9, 'шт', 'Лавка'],
    ['Мотыль', 15, 'шт', 'Лавка', { description: 'Порции по 50 г' }],
    ['Леска 0,25', 30, 'шт', 'Лавка'],
    ['Краска белая', 6, 'л', 'Лодочный сарай'],
    ['Краска белая', 1, 'л', 'Прокат'],
  ],
  accounts: { Касса: 14_500, Карта: 62_000 },
  debts: { 'Долг за лодки': 90_000 },
  moves: [
    ['Касса', 'consumed', 1800, { note: 'бензин для моторов' }],
    ['Ледобур 130 мм', 'issued', 1, { source_location: 'Прокат', target_location: 'Семёнов' }],
  ],
  tasks: [
    ['Заклеить лодку', 'Игнат Самохвалов', { dueIn: 2, priority: 'high' }],
    ['Заточить ножи ледобуров', 'Игнат Самохвалов', { dueIn: 1, steps: ['130 мм', '150 мм'] }],
    ['Заказать прикормку', 'Дарья Гусарова', { dueIn: 4, description: 'У Волжанки, от 30 пачек скидка' }],
    ['Повесить новый прайс', 'Анна Крылова', { dueIn: -2 }],
    ['Обзвонить должников', 'Дарья Гусарова', { dueIn: 0 }],
  ],
  documents: {
    'Правила проката': '<p>Залог 2000 рублей. Возврат до 20:00.</p>',
    'Прайс на прокат': '<p>Спиннинг 300 в день, ледобур 250, лодка 1500.</p>',
  },
};

/**
 * In rows, a key with a plus names something the conversation adds, such as an event or a task,
 * while a bare name gives the state an existing row must end in. Receiving 30 packs therefore
 * expects one event of 30 and a stock of 24 + 30 = 54. A money transfer expects two events,
 * consumed on the source and received on the target: 62 000 - 5000 = 57 000 and 14 500 + 5000 = 19
 * 500. Document edits send the whole new text, so the old paragraph is repeated before the added
 * one. When said is a list, its entries are successive user turns.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'привезли 30 пачек прикормки на леща',
    answers: moved('Прикормка Лещ', 'received', 30, { target_location: 'Лавка' }),
    rows: { '+received Прикормка Лещ': { amount: 30 }, 'Прикормка Лещ': { quantity: 54 } },
  },
  {
    said: 'Дали Семёнову ледобур 130 и жилет L до вечера',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Ледобур 130 мм', 'issued', 1, { target_location: 'Семёнов' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Спасжилет L', 'issued', 1, { target_location: 'Семёнов' })],
    ),
    rows: {
      '+issued Ледобур 130 мм': { amount: 1, to: 'Семёнов' },
      '+issued Спасжилет L': { amount: 1, to: 'Семёнов' },
      'Ледобур 130 мм': { quantity: 4 },
      'Спасжилет L': { quantity: 7 },
    },
  },
  {
    said: 'закинь 5 тысяч с карты в кассу',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Касса'), quantity_change: 5000 }),
    ]),
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      Карта: { quantity: 57_000 },
      Касса: { quantity: 19_500 },
    },
  },
  {
    said: 'Сколько у нас денег всего, касса плюс карта?',
    answers: say('Всего 76 500 рублей: 14 500 в кассе и 62 000 на карте.'),
    reads: /76\s500/,
  },
  {
    said: 'Заклейку лодки отдай Даше',
    answers: edited('Заклеить лодку', { assignee_name: 'Дарья Гусарова' }),
    rows: { 'Заклеить лодку': { people: 'Дарья Гусарова', status: 'todo' } },
  },
  {
    said: 'Допиши в правила проката: детям до 14 только со взрослым',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила проката', {
        content: '<p>Залог 2000 рублей. Возврат до 20:00.</p><p>Детям до 14 только со взрослым.</p>',
      }),
    ]),
    rows: {
      'Правила проката': {
        text: '<p>Залог 2000 рублей. Возврат до 20:00.</p><p>Детям до 14 только со взрослым.</p>',
      },
    },
  },
  {
    said: ['Игнат заправил моторы', '10 литров'],
    answers: [
      say('Сколько литров бензина ушло?'),
      moved('Бензин АИ-92', 'consumed', 10, { target_location: 'Моторы', note: 'заправил Игнат' }),
    ],
    rows: { '+consumed Бензин АИ-92': { amount: 10 }, 'Бензин АИ-92': { quantity: 30 } },
  },
  {
    said: ['Завтра надо отвезти мотор в сервис, поставь задачу', 'пусть Игнат этим займется'],
    answers: [
      create('Отвезти мотор в сервис', { due_date: dayIn(1) }),
      edited('Отвезти мотор в сервис', { assignee_name: 'Игнат Самохвалов' }),
    ],
    rows: { '+task Отвезти мотор в сервис': { due: due(1), people: 'Игнат Самохвалов' } },
  },
];

/**
 * Here the first answer is often malformed or mistaken and a corrected one follows; other cases
 * have a single odd answer that must still give the right rows. "12 more" life jackets arrive as
 * quantity 12 on an item update, yet the expectation is a receipt of 12 and 8 + 12 = 20. The long
 * delivery repeats the fishing line in its second answer, but only one receipt of 6 may count: 30
 * + 6 = 36. Correcting 30 spools to 20 replaces the first receipt, so stock ends at 50, not 80. A
 * null row means the task must be gone.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'заточку ножей сделай срочной',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Заточить ножи ледобуров'), priority: 'high' }),
      ]),
      edited('Заточить ножи ледобуров', { priority: 'high' }),
    ],
    rows: { 'Заточить ножи ледобуров': { priority: 'high' } },
  },
  {
    said: 'Мотыль переименуй в «Мотыль крупный»',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Мотыль'), name: 'Мотыль крупный' })]),
      call(['UPDATE_ASSET_DRAFT', item('Мотыль', { name: 'Мотыль крупный' })]),
    ],
    rows: { Мотыль: { name: 'Мотыль крупный' } },
  },
  {
    said: 'семенов вернул ледобур 130',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'received', quantity_change: '1 шт', asset_name: 'ледобур 130', source_location: 'Семёнов' },
    ]),
    rows: { '+received Ледобур 130 мм': { amount: 1 }, 'Ледобур 130 мм': { quantity: 6 } },
  },
  {
    said: 'две пачки карася продали Семенову',
    answers: [
      written(
        () =>
          'CREATE_INVENTORY_EVENT_DRAFT(event_type="issued", asset_name="Прикормка Карась", quantity_change=2, target_location="Семёнов")',
      ),
      moved('Прикормка Карась', 'issued', 2, { target_location: 'Семёнов' }),
    ],
    rows: { '+issued Прикормка Карась': { amount: 2 }, 'Прикормка Карась': { quantity: 7 } },
  },
  {
    said: 'Игнату на завтра 8 утра: проверить моторы',
    answers: [
      written(
        () =>
          'Создаю задачу.\n```json\n{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Проверить моторы", "assignee_name": "Игнат", "due_date": "завтра 08:00"}}\n```',
      ),
      create('Проверить моторы', { assignee_name: 'Игнат Самохвалов', due_date: `${dayIn(1)}T08:00` }),
    ],
    rows: { '+task Проверить моторы': { people: 'Игнат Самохвалов', due: `${dayIn(1)} 05:00` } },
  },
  {
    said: 'пришло ещё 12 жилетов L',
    answers: call(['UPDATE_ASSET_DRAFT', item('Спасжилет L', { quantity: 12 })]),
    rows: { '+received Спасжилет L': { amount: 12 }, 'Спасжилет L': { quantity: 20 } },
  },
  {
    said: 'Мотыля привезли 40 порций',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Мотыль', quantity: 40, unit: 'порций', section_name: 'Лавка' }]),
      moved('Мотыль', 'received', 40, { target_location: 'Лавка' }),
    ],
    rows: { '+received Мотыль': { amount: 40 }, Мотыль: { quantity: 55 } },
  },
  {
    said: 'скинь 10 тыщ из кассы на карту',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'transferred',
          quantity_change: 10_000,
          asset_id: ref('Касса'),
          source_location: 'Касса',
          target_location: 'Карта',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Карта'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+received Карта': { amount: 10_000 },
      Касса: { quantity: 4500 },
      Карта: { quantity: 72_000 },
    },
  },
  {
    said: 'Перенеси 2 литра белой краски из сарая в прокат',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'transferred',
        quantity_change: '2 л',
        asset_name: 'Краска белая',
        source_location: 'сарай',
        target_location: 'прокат',
      },
    ]),
    rows: {
      '+issued Краска белая': { amount: 2 },
      '+received Краска белая': { amount: 2 },
      'Краска белая Лодочный сарай': { quantity: 4 },
      'Краска белая Прокат': { quantity: 3 },
    },
  },
  {
    said: 'удали задачи про прайс и про должников',
    answers: [
      call([
        'ARCHIVE_TASKS_BATCH',
        ({ ref }) => ({ ids: [ref('Повесить новый прайс'), ref('Обзвонить должников')], all: true }),
      ]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Повесить новый прайс'), ref('Обзвонить должников')] })]),
    ],
    rows: { 'Повесить новый прайс': null, 'Обзвонить должников': null },
  },
  {
    said: ['Товар приехал: лещ 10 пачек, карась 5, мотыль 20, леска 6 и жилет XL 2', 'дальше'],
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Прикормка Лещ', 'received', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Прикормка Карась', 'received', 5)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Мотыль', 'received', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Леска 0,25', 'received', 6)],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Леска 0,25', 'received', 6)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Спасжилет XL', 'received', 2)],
      ),
      moved('Спасжилет XL', 'received', 2),
    ],
    rows: {
      '+received Прикормка Лещ': { amount: 10 },
      '+received Прикормка Карась': { amount: 5 },
      '+received Мотыль': { amount: 20 },
      '+received Леска 0,25': { amount: 6 },
      '+received Спасжилет XL': { amount: 2 },
      'Прикормка Лещ': { quantity: 34 },
      'Прикормка Карась': { quantity: 14 },
      Мотыль: { quantity: 35 },
      'Леска 0,25': { quantity: 36 },
      'Спасжилет XL': { quantity: 7 },
    },
  },
  {
    said: 'Привезли блёсны 25 штук, новый товар, в лавку положили',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Блёсны', unit: 'шт', section_name: 'Лавка', description: '' }]),
    rows: { '+item Блёсны': { quantity: 25, shelf: 'Лавка' } },
  },
  {
    said: 'ледобур семёнову записан?',
    answers: say('Да, ледобур 130 мм выдан Семёнову, это записано.'),
    reads: /выдан Семёнову/,
  },
  {
    said: 'сколько на бензин ушло',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', domain: 'money', asset_name: 'бензин', event_types: [] },
      ]),
      heard(/1\s?800/, 'На бензин ушло 1800 рублей.', say('На бензин денег не тратили.')),
    ],
    reads: /1\s?800/,
    readsNot: /не тратили/,
  },
  {
    said: 'Сделай письмо Семёнову',
    answers: call(['GENERATE_DOCUMENT', { title: 'Письмо Семёнову', format: 'docx', content: '' }]),
    reads: /текст|о ч[её]м|содерж|написать/i,
  },
  {
    said: 'бензина хватит на 4 выезда по 12 литров?',
    answers: [
      moved('Бензин АИ-92', 'issued', 48, { target_location: 'выезд' }),
      say('Не хватит: нужно 48 литров, а есть 40.'),
    ],
    reads: /нужно 48/,
  },
  {
    said: 'Вернули Семёнову залог 2000 из кассы',
    answers: [paid('Касса', 'received', 2000, 'Возврат залога'), paid('Касса', 'issued', 2000, 'Возврат залога')],
    rows: { '+issued Касса': { amount: 2000 }, Касса: { quantity: 12_500 } },
  },
  {
    said: ['Леску привезли, 30 катушек', 'ой, не 30, а 20'],
    answers: [
      moved('Леска 0,25', 'received', 30, { target_location: 'Лавка' }),
      moved('Леска 0,25', 'received', 20, { target_location: 'Лавка' }),
    ],
    rows: { '+received Леска 0,25': { amount: 20 }, 'Леска 0,25': { quantity: 50 } },
  },
  {
    said: 'что у нас просрочено?',
    // This answer is a function because its sentence contains a task reference that is available
    // only through seen while the case is being played. say returns a function of seen as well, so
    // the trailing call is needed to yield the answer itself instead of another function. The text
    // carries both the reference and the quoted title, and the two patterns separate them: the
    // title must reach the user, while the letter followed by a digit must not. Повесить новый
    // прайс is the right task since its dueIn is -2, whereas Обзвонить должников falls due today.
    answers: (seen) => say(`Просрочена задача ${seen.ref('Повесить новый прайс')} «Повесить новый прайс».`)(seen),
    reads: /Повесить новый прайс/,
    readsNot: /т\d/,
  },
  {
    said: 'Даша взяла спиннинг 2,4',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 2.4, asset_name: 'Спиннинг Shimano', target_location: 'Даша' },
      ]),
      moved('Спиннинг Shimano 2,4 м', 'issued', 1, { target_location: 'Дарья Гусарова' }),
    ],
    rows: { '+issued Спиннинг Shimano 2,4 м': { amount: 1 }, 'Спиннинг Shimano 2,4 м': { quantity: 5 } },
  },
];

/**
 * Both lists are tied to the same starting space, so changing a figure there means recalculating
 * the expectations in requests and slips alike. Petrol starts at 40: the refuelling request
 * expects 40 - 10 = 30, and the slip about four trips of 12 litres compares 48 with 40. Мотыль
 * starts at 15 and appears twice among the slips, ending at 55 after 40 portions and at 35 after
 * 20. A renamed item or task must also be renamed in the ref calls, helper arguments, row keys and
 * reply patterns that mention it.
 */
export const FISHING_RENTAL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
