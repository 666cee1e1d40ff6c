/*
 * Sets up a bathhouse whose goods often differ only by size or kind, then plays requests against
 * it to see whether the intended row is changed. SPACE supplies the opening state, and REQUESTS
 * and SLIPS list the user's words, the played answers and the result. The answers come from
 * helpers for ordinary tool calls, for calls padded with the blank fields of EMPTY_TASK and
 * EMPTY_ITEM, and for calls written out as text. Names, amounts and document texts are repeated
 * literally between SPACE and the cases, so they have to be edited together. Weekday deadlines are
 * computed, so the cases do not depend on the day they run.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Near-identical names are what many cases rest on. There are three kinds of 'Веник', two sizes of
 * 'Полотенце' and two of 'Квас', so a bare word matches several rows, and the user's adjective or
 * volume has to decide. 'Дрова' occurs both in a stock item and in the name of a debt. Quantities
 * already include the moves: oak brooms stand at 45 after 5 were issued, and a further 10 leave
 * 35. The lamp task has no assignee or deadline, and the price list task starts with a deadline
 * because a later case removes it.
 */
const SPACE: Space = {
  staff: ['Рустам Гареев', 'Нина Фомина'],
  shelves: ['Предбанник', 'Бельевая', 'Буфет', 'Дровник'],
  goods: [
    ['Веник берёзовый', 60, 'шт', 'Предбанник', { min_quantity: 20 }],
    ['Веник дубовый', 45, 'шт', 'Предбанник'],
    ['Веник эвкалиптовый', 12, 'шт', 'Предбанник'],
    ['Шапка войлочная', 15, 'шт', 'Предбанник'],
    ['Масло пихтовое 100 мл', 6, 'шт', 'Предбанник'],
    ['Простыня', 80, 'шт', 'Бельевая'],
    ['Полотенце большое', 50, 'шт', 'Бельевая'],
    ['Полотенце маленькое', 70, 'шт', 'Бельевая'],
    ['Тапочки одноразовые', 200, 'пара', 'Бельевая', { min_quantity: 50 }],
    ['Квас 0,5 л', 36, 'шт', 'Буфет'],
    ['Квас 1,5 л', 24, 'шт', 'Буфет'],
    ['Чай травяной', 3, 'кг', 'Буфет'],
    ['Дрова берёзовые', 6, 'м³', 'Дровник'],
    ['Самовар', 2, 'шт', 'Буфет', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Расчётный счёт': 240_000 },
  debts: { 'Долг прачечной': 16_000, 'Долг за дрова': 27_000 },
  moves: [
    ['Веник дубовый', 'issued', 5, { source_location: 'Предбанник', target_location: 'Рустам Гареев' }],
    ['Касса', 'consumed', 1200, { note: 'Лимоны и мёд' }],
  ],
  tasks: [
    ['Почистить дымоход', 'Рустам Гареев', { priority: 'high', dueIn: 4 }],
    ['Заказать веники', 'Нина Фомина', { dueIn: 2, steps: ['Узнать цены', 'Договориться о доставке'] }],
    ['Поменять лампу в парной'],
    ['Сдать бельё в прачечную', 'Нина Фомина', { dueIn: 0 }],
    ['Обновить прайс', 'Анна Крылова', { dueIn: 6, description: 'Добавить массаж и детский час' }],
  ],
  documents: {
    'Прайс бани': '<p>Общий зал 900 ₽ за два часа.</p><p>Парная на компанию 6000 ₽.</p>',
    'Правила для гостей': '<p>В парную без обуви.</p>',
  },
};

/**
 * One message can need two calls: the broom order is closed and the delivery day is kept as a
 * comment, so both a changed task and a new comment are expected. The price list update repeats
 * the two old paragraphs before the new one, since the content replaces the whole text. In the
 * towel conversation the task is created in the first turn and renamed in the second, so the
 * expected key uses the final title, not the one it was created with. In the slippers conversation
 * '300' has meaning only through the question before it, and the stock goes from 200 to 500.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Рустам взял 10 дубовых',
    answers: moved('Веник дубовый', 'issued', 10, { target_location: 'Рустам Гареев' }),
    rows: { '+issued Веник дубовый': { amount: 10, to: 'Рустам Гареев' }, 'Веник дубовый': { quantity: 35 } },
  },
  {
    said: 'с расчётного закрыли 10 тысяч долга за дрова',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг за дрова'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг за дрова': { amount: 10_000 },
      'Расчётный счёт': { quantity: 230_000 },
      'Долг за дрова': { quantity: 17_000 },
    },
  },
  {
    said: 'веники заказали, привезут в среду',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Заказать веники', { status: 'done' })],
      ['ADD_TASK_COMMENT', task('Заказать веники', { content: 'Привезут в среду' })],
    ),
    rows: { 'Заказать веники': { status: 'done' }, '+comment Заказать веники': { text: 'Привезут в среду' } },
  },
  {
    said: 'сколько квасу осталось?',
    answers: say('Маленьких бутылок по 0,5 л 36, больших по 1,5 л 24.'),
    reads: /36, больших по 1,5 л 24/,
  },
  {
    said: 'В прайс бани допиши: аренда простыни 150 ₽',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс бани', {
        content: '<p>Общий зал 900 ₽ за два часа.</p><p>Парная на компанию 6000 ₽.</p><p>Аренда простыни 150 ₽.</p>',
      }),
    ]),
    rows: {
      'Прайс бани': {
        text: '<p>Общий зал 900 ₽ за два часа.</p><p>Парная на компанию 6000 ₽.</p><p>Аренда простыни 150 ₽.</p>',
      },
    },
  },
  {
    said: 'Взяла из кассы 850 на лимоны и мёд',
    answers: paid('Касса', 'issued', 850, 'Лимоны и мёд'),
    rows: { '+issued Касса': { amount: 850 }, Касса: { quantity: 17_650 } },
  },
  {
    ...talk(
      [
        'Нине на четверг пересчитать полотенца',
        create('Пересчитать полотенца', { assignee_name: 'Нина Фомина', due_date: dayIn(daysTo(THURSDAY)) }),
      ],
      ['и простыни заодно', edited('Пересчитать полотенца', { title: 'Пересчитать полотенца и простыни' })],
    ),
    rows: {
      '+task Пересчитать полотенца и простыни': { people: 'Нина Фомина', due: due(daysTo(THURSDAY)) },
    },
  },
  {
    ...talk(['Тапочки привезли', say('Сколько пар привезли?')], ['300', moved('Тапочки одноразовые', 'received', 300)]),
    rows: { '+received Тапочки одноразовые': { amount: 300 }, 'Тапочки одноразовые': { quantity: 500 } },
  },
];

/**
 * Blank fields from EMPTY_TASK and EMPTY_ITEM are spread first, so that the real values after them
 * win. They must not wipe stored data, yet an explicit quantity of 0 must count, as when the fir
 * oil runs out. A one-item checklist is expected to join the two existing steps, while an empty
 * due_date is followed by an explicit clear before the deadline becomes null. In the eucalyptus
 * conversation the second turn resends 3 with the new 2 unless a refusal was seen; the result must
 * be 12 − 3 − 2 = 7, not 4. The annotated tuple there stops map from widening each pair into a
 * plain array.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'привезли 40 берёзовых веников',
    answers: call(['UPDATE_ASSET_DRAFT', item('Веник берёзовый', { quantity: 40 })]),
    rows: { '+received Веник берёзовый': { amount: 40 }, 'Веник берёзовый': { quantity: 100 } },
  },
  {
    said: 'Нина забрала 20 простыней в стирку',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '20',
        asset_name: 'простыни',
        source_location: 'Бельевая',
        target_location: 'Нина',
        note: '',
      },
    ]),
    rows: { '+issued Простыня': { amount: 20 }, Простыня: { quantity: 60 } },
  },
  {
    said: 'Дымоход почистили, сажи было ведро',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Почистить дымоход'), title: 'Почистить дымоход', status: 'done' }),
      ]),
      call(
        ['ADD_TASK_COMMENT', task('Почистить дымоход', { content: 'Сажи было ведро' })],
        ['UPDATE_TASK_DRAFT', task('Почистить дымоход', { status: 'done' })],
      ),
    ],
    rows: { 'Почистить дымоход': { status: 'done' }, '+comment Почистить дымоход': {} },
  },
  {
    said: 'почём в прайсе парная на компанию?',
    answers: say('В прайсе записано: парная на компанию стоит 6000 ₽.'),
    reads: /стоит 6000 ₽/,
  },
  {
    said: 'Лампу в парной поменяли',
    answers: [
      say('Отлично! Отметила задачу как выполненную.'),
      call(['UPDATE_TASK_DRAFT', task('Поменять лампу в парной', { status: 'done' })]),
    ],
    rows: { 'Поменять лампу в парной': { status: 'done' } },
  },
  {
    said: 'продали 20 бутылок кваса по 0,5, полторы тыщи в кассу',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'issued', quantity_change: 20, asset_name: 'Квас' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 1500, asset_name: 'касса' }],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Квас 0,5 л', 'issued', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 1500)],
      ),
    ],
    rows: {
      '+issued Квас 0,5 л': { amount: 20 },
      'Квас 0,5 л': { quantity: 16 },
      '+received Касса': { amount: 1500 },
      Касса: { quantity: 20_000 },
    },
  },
  {
    said: 'нине на завтра перегладить халаты',
    answers: call([
      'CREATE_TASK_DRAFT',
      { ...EMPTY_TASK, title: 'Перегладить халаты', assignee_name: 'нина', due_date: 'завтра' },
    ]),
    rows: { '+task Перегладить халаты': { people: 'Нина Фомина', due: due(1) } },
  },
  {
    said: 'Отдали прачечной пять тысяч долга из кассы',
    answers: [
      paid('Касса', 'issued', 5000, 'Прачечная'),
      call(['PAY_DEBT', { quantity_change: 5000, debt_name: 'Долг прачечной', cash_name: 'Касса' }]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+consumed Долг прачечной': { amount: 5000 },
      Касса: { quantity: 13_500 },
      'Долг прачечной': { quantity: 11_000 },
    },
  },
  {
    said: 'Заказ веников сдвинь на пятницу',
    answers: [
      create('Заказ веников', { due_date: dayIn(daysTo(FRIDAY)) }),
      edited('Заказать веники', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Заказать веники': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'в заказ веников добавь пункт проверить сухость',
    answers: edited('Заказать веники', { checklist: [{ text: 'Проверить сухость', done: false }] }),
    rows: { 'Заказать веники': { steps: ['Узнать цены', 'Договориться о доставке', 'Проверить сухость'] } },
  },
  {
    said: 'убери срок у задачи про прайс',
    answers: [edited('Обновить прайс', { due_date: '' }), edited('Обновить прайс', { clear: ['due_date'] })],
    rows: { 'Обновить прайс': { due: null } },
  },
  {
    said: 'Пришли дрова, 2 куба',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Дрова', category: 'Материал', quantity: 2, unit: 'м³' },
    ]),
    rows: { '+received Дрова берёзовые': { amount: 2 }, 'Дрова берёзовые': { quantity: 8 } },
  },
  {
    said: '5 больших полотенец порвались, спиши',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'written_off', quantity_change: -5, asset_name: 'Полотенце', note: 'порвались' },
      ]),
      moved('Полотенце большое', 'written_off', 5, { note: 'порвались' }),
    ],
    rows: { '+written_off Полотенце большое': { amount: 5 }, 'Полотенце большое': { quantity: 45 } },
  },
  {
    said: 'скока щас денег в кассе',
    answers: heard(
      /18.?500/,
      'В кассе 18 500 ₽.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'assets', operation: 'sum', search: 'касса', status: '', event_types: [], from: '', to: '' },
      ]),
    ),
    reads: /18.?500/,
  },
  {
    said: 'Напиши объявление что в субботу не работаем',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Объявление', format: 'docx', content: '', filename: '' }]),
      say('Уважаемые гости! В субботу баня не работает. Ждём вас в воскресенье.'),
    ],
    reads: /Уважаемые гости/,
  },
  {
    said: 'Рустаму до пятницы наколоть дров',
    answers: written(
      () =>
        `<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Наколоть дров", "assignee": "Рустам", "deadline": "${dayIn(daysTo(FRIDAY))}"}}\n</tool_call>`,
    ),
    rows: { '+task Наколоть дров': { people: 'Рустам Гареев', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'Минимум по тапочкам поставь 100',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Тапочки одноразовые', { quantity: 100 })]),
      say('Минимум может сменить только сам человек, в карточке товара.'),
    ],
    reads: /сам(и|а)? |в карточке/i,
  },
  {
    said: 'Масло пихтовое кончилось',
    answers: call(['UPDATE_ASSET_DRAFT', item('Масло пихтовое 100 мл', { ...EMPTY_ITEM, quantity: 0 })]),
    rows: { 'Масло пихтовое 100 мл': { quantity: 0 } },
  },
  {
    ...talk(
      ['Рустам взял 3 эвкалиптовых веника', moved('Веник эвкалиптовый', 'issued', 3, { target_location: 'Рустам' })],
      [
        'и ещё два',
        (seen) =>
          call(
            ...[...(seen.isRefused ? [] : [3]), 2].map((quantity): [string, ReturnType<typeof movement>] => [
              'CREATE_INVENTORY_EVENT_DRAFT',
              movement('Веник эвкалиптовый', 'issued', quantity, { target_location: 'Рустам' }),
            ]),
          )(seen),
      ],
    ),
    rows: { '+issued Веник эвкалиптовый': {}, 'Веник эвкалиптовый': { quantity: 7 } },
  },
  {
    said: 'Чай переставь в предбанник',
    answers: [
      moved('Чай травяной', 'transferred', 0, { source_location: 'Буфет', target_location: 'Предбанник' }),
      call(['UPDATE_ASSET_DRAFT', item('Чай травяной', { section_name: 'Предбанник' })]),
    ],
    rows: { 'Чай травяной': { shelf: 'Предбанник' } },
  },
];

/**
 * The balances in requests and slips are independent: the cash register starts at 18,500 in each
 * case and ends at 17,650, 20,000 or 13,500 depending on which one is played. Cases can therefore
 * be added, removed or reordered without recalculating the others, but a change to SPACE affects
 * both lists.
 */
export const BATHHOUSE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
