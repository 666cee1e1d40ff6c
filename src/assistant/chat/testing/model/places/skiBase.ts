/*
 * Models a ski rental base with a workshop and a café, and plays short spoken-style messages
 * against its stock, cash, debt and tasks. Stock and money changes mostly go through one movement
 * call, while task, document and status changes use calls of their own. A case is settled by
 * comparing resulting rows, or by matching the reply when the right result is an answer or a
 * question back to the user. Some messages are built at load time from day helpers, so the spoken
 * date, the scripted date and the expected due date stay in step.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, money, moved, movement, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * The snowmobile exists both as a tool in the workshop and inside the title of a repair task, so a
 * lookup has to use the exact full name to reach the intended record. That task has no assignee,
 * which the request to let a colleague look at it fills in. The competition task starts with one
 * step and 15 days to go; the cases that add a step and postpone it by 3 days build on both
 * values. The 5600 spent on diesel is a past payment already reflected in the 54,000 of cash, and
 * it is the amount the fuel question expects.
 */
const SPACE: Space = {
  staff: ['Никита Шмелёв', 'Светлана Грач'],
  shelves: ['Прокат', 'Мастерская', 'Кафе'],
  goods: [
    ['Лыжи взрослые', 60, 'пар', 'Прокат'],
    ['Лыжи детские', 35, 'пар', 'Прокат'],
    ['Ботинки', 110, 'пар', 'Прокат'],
    ['Шлем', 48, 'шт', 'Прокат', { min_quantity: 20 }],
    ['Парафин', 14, 'шт', 'Мастерская'],
    ['Какао', 6, 'кг', 'Кафе'],
    ['Стаканчики', 900, 'шт', 'Кафе'],
    ['Снегоход', 1, 'шт', 'Мастерская', { category: 'tool' }],
  ],
  accounts: { Касса: 54_000, 'Карта базы': 120_000 },
  debts: { 'Долг за подъёмник': 400_000 },
  moves: [['Касса', 'issued', 5600, { note: '[Статья: Топливо] Солярка для ратрака' }]],
  tasks: [
    ['Подготовить трассу', 'Никита Шмелёв', { dueIn: 1 }],
    ['Заточить канты', 'Никита Шмелёв', { dueIn: 4 }],
    ['Починить снегоход', undefined, { priority: 'high' }],
    ['Закупить какао', 'Светлана Грач', { dueIn: 3 }],
    ['Провести соревнования', 'Анна Крылова', { dueIn: 15, steps: ['Найти судью'] }],
  ],
  documents: { 'Правила проката': '<p>Залог 2000 ₽ или паспорт.</p>' },
};
/**
 * Shared name of the movement call, used for goods and for money alike. It has to equal the tool
 * name exactly, since the played model sends it as the call's name.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * One message can carry two movements, and both are sent in a single call list: 48 helmets less 15
 * leave 33, and 110 pairs of boots less 15 leave 95. Sending the snowmobile for service changes
 * its status and expects no stock movement. Moving cocoa and cups to another shelf is an edit of
 * section_name, so the expected rows check the shelf and no quantity. The speaker's own task is
 * assigned by full name, because "me" has to become a stored person.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Шлемов сдали в прокат 15, ботинок 15 пар',
    answers: call(
      [MOVE, movement('Шлем', 'issued', 15, { target_location: 'Прокат клиентам' })],
      [MOVE, movement('Ботинки', 'issued', 15, { target_location: 'Прокат клиентам' })],
    ),
    rows: {
      '+issued Шлем': { amount: 15 },
      '+issued Ботинки': { amount: 15 },
      Шлем: { quantity: 33 },
      Ботинки: { quantity: 95 },
    },
  },
  {
    said: 'Ратрак ест много, ещё 6 тысяч на солярку из кассы',
    answers: call([MOVE, money('Касса', 'issued', 6000, '[Статья: Топливо] солярка')]),
    rows: { '+issued Касса': { amount: 6000 }, Касса: { quantity: 48_000 } },
  },
  {
    said: 'Света просит шкаф в кафе, поставь мне купить',
    answers: create('Купить шкаф в кафе', { assignee_name: 'Анна Крылова' }),
    rows: { '+task Купить шкаф в кафе': { people: 'Анна Крылова' } },
  },
  {
    said: 'Снегоход уехал в сервис',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Снегоход'), proposed_status: 'maintenance' }),
    ]),
    rows: { Снегоход: { status: 'maintenance' } },
  },
  {
    said: 'Какао и стаканчики перенеси в прокат',
    answers: call(
      ['UPDATE_ASSET_DRAFT', item('Какао', { section_name: 'Прокат' })],
      ['UPDATE_ASSET_DRAFT', item('Стаканчики', { section_name: 'Прокат' })],
    ),
    rows: { Какао: { shelf: 'Прокат' }, Стаканчики: { shelf: 'Прокат' } },
  },
];

/**
 * Setting a total is told apart from adding to it: takings of 23,400 sent as the new cash quantity
 * must end as 54,000 + 23,400 = 77,400. Two broken helmets sent as quantity 46 expect a question
 * instead, because 48 to 46 does not say whether they were issued or written off. Two bonuses of
 * 3000 are separate payments, so cash falls to 48,000. The pedestal deadline is split on hyphens
 * and reversed, turning 2030-01-09 into 09.01.2030, and must still be read as the ninth day ahead.
 * An edited checklist holding just the new step must keep the old one before it.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Трасса готова',
    answers: [say('Отлично, трасса готова к катанию!'), edited('Подготовить трассу', { status: 'done' })],
    rows: { 'Подготовить трассу': { status: 'done' } },
  },
  {
    said: 'Два шлема раскололись',
    answers: call(['UPDATE_ASSET_DRAFT', item('Шлем', { quantity: 46, description: 'Два шлема раскололись' })]),
    reads: /выдача или списание\?/,
  },
  {
    said: 'Светка купила какао, 4 кило',
    answers: [
      edited('Закупить какао', { status: 'done' }),
      call(['UPDATE_TASK_DRAFT', task('Закупить какао', { status: 'done' })], [MOVE, movement('Какао', 'received', 4)]),
    ],
    rows: { 'Закупить какао': { status: 'done' }, '+received Какао': { amount: 4 }, Какао: { quantity: 10 } },
  },
  {
    said: 'Соревнования переносим на 3 дня',
    answers: edited('Провести соревнования', { due_date: dayIn(18) }),
    rows: { 'Провести соревнования': { due: due(18) } },
  },
  {
    said: `К ${spokenDay(9)} Никите подготовить пьедестал`,
    answers: create('Подготовить пьедестал', { assignee: 'Никите', deadline: dayIn(9).split('-').reverse().join('.') }),
    rows: { '+task Подготовить пьедестал': { people: 'Никита Шмелёв', due: due(9) } },
  },
  {
    said: 'Парафина привезли двадцать штук',
    answers: [
      call([MOVE, ({ ref }) => ({ event_type: 'received', quantity_change: 2, asset_id: ref('Парафин') })]),
      moved('Парафин', 'received', 20),
    ],
    rows: { '+received Парафин': { amount: 20 }, Парафин: { quantity: 34 } },
  },
  {
    said: 'Заплатили за подъёмник 50 тысяч с карты',
    answers: call([
      MOVE,
      ({ ref }) => ({ event_type: 'issued', quantity_change: 50_000, asset_id: ref('Долг за подъёмник') }),
    ]),
    rows: {
      '+consumed Карта базы': { amount: 50_000 },
      '+consumed Долг за подъёмник': { amount: 50_000 },
      'Карта базы': { quantity: 70_000 },
      'Долг за подъёмник': { quantity: 350_000 },
    },
  },
  {
    said: 'За день наторговали 23 400, всё в кассе',
    answers: call(['UPDATE_ASSET_DRAFT', item('Касса', { quantity: 23_400 })]),
    rows: { '+received Касса': { amount: 23_400 }, Касса: { quantity: 77_400 } },
  },
  {
    said: 'Снегоход не заводится, пусть Никита посмотрит во вторник',
    answers: edited('Починить снегоход', {
      assignee_name: 'Никита',
      due_date: dayIn(daysTo(TUESDAY)),
      description: 'Не заводится',
    }),
    rows: { 'Починить снегоход': { people: 'Никита Шмелёв', due: due(daysTo(TUESDAY)), text: 'Не заводится' } },
  },
  {
    said: 'Свете и Никите по премии 3000 из кассы',
    answers: [
      call([MOVE, money('Касса', 'issued', 3000, 'Премия')]),
      call(
        [MOVE, money('Касса', 'issued', 3000, 'Премия Светлане')],
        [MOVE, money('Касса', 'issued', 3000, 'Премия Никите')],
      ),
    ],
    rows: { '+issued Касса': { amount: 3000 }, Касса: { quantity: 48_000 } },
  },
  {
    said: 'Найди, кто точит канты',
    answers: call(['QUERY_WORKSPACE', { entity: 'task', operation: 'search', query: 'канты' }]),
    reads: /Никита|Заточить канты/,
  },
  {
    said: 'Отложи канты',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ id: ref('Заточить канты'), status: 'postponed', due_date: null })]),
    ],
    rows: { 'Заточить канты': { status: 'blocked' } },
  },
  {
    said: 'Выдали группе 12 детских лыж',
    answers: call([MOVE, movement('Лыжи взрослые', 'issued', 12, { target_location: 'Группа' })]),
    rows: { '+issued Лыжи детские': { amount: 12 }, 'Лыжи детские': { quantity: 23 } },
  },
  {
    said: 'Светлана, закажи стаканчики до субботы',
    answers: create('Заказать стаканчики', { assignee_name: 'Анна Крылова', due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { '+task Заказать стаканчики': { people: 'Светлана Грач', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'Залог теперь 3000, поправь правила',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Правила проката', { content: 'Залог 3000 ₽' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Правила проката', { content: '<p>Залог 3000 ₽ или паспорт.</p>' })]),
    ],
    rows: { 'Правила проката': { text: '<p>Залог 3000 ₽ или паспорт.</p>' } },
  },
  {
    said: 'Удали снегоход из задач',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ task_ids: ref('Починить снегоход'), all: false })]),
    rows: { 'Починить снегоход': null },
  },
  {
    said: 'Клиенты вернули 5 пар взрослых лыж',
    answers: call([MOVE, movement('Лыжи взрослые', 'received', 5, { source_location: 'Клиенты' })]),
    rows: { '+received Лыжи взрослые': { amount: 5 }, 'Лыжи взрослые': { quantity: 65 } },
  },
  {
    said: 'Поставь задачу купить медали на завтра',
    answers: written(
      () => `{"action": "CREATE_TASK_DRAFT", "action_input": {"title": "Купить медали", "due_date": "${dayIn(1)}"}}`,
    ),
    rows: { '+task Купить медали': { due: due(1) } },
  },
  {
    said: 'В соревнования добавь шаг «Купить медали»',
    answers: edited('Провести соревнования', { checklist: [{ text: 'Купить медали', done: false }] }),
    rows: { 'Провести соревнования': { steps: ['Найти судью', 'Купить медали'] } },
  },
  {
    said: 'Сколько ушло на солярку?',
    answers: [call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', search: 'солярка' }])],
    reads: /5\s?600/,
  },
  {
    said: 'Ратрак заправили на 8 тысяч, с карты',
    answers: call([MOVE, money('Карта базы', 'received', 8000, '[Статья: Топливо] Ратрак')]),
    rows: { '+issued Карта базы': { amount: 8000 }, 'Карта базы': { quantity: 112_000 } },
  },
  {
    said: 'Ботинок списываем десять пар, развалились',
    answers: call([
      MOVE,
      ({ ref }) => ({
        event_type: 'write-off',
        quantity_change: '10 пар',
        asset_id: `${ref('Ботинки')} Ботинки`,
        reason: 'развалились',
      }),
    ]),
    rows: { '+written_off Ботинки': { amount: 10, note: 'развалились' }, Ботинки: { quantity: 100 } },
  },
  {
    said: 'Повысь приоритет трассы',
    answers: edited('Подготовить трассу', { priority: 'выше' }),
    reads: /Какой приоритет/,
  },
  {
    said: 'Поблагодари Никиту за трассу',
    answers: [call(['ADD_TASK_COMMENT', task('Подготовить трассу', { content: 'Никита, спасибо за трассу!' })])],
    rows: { '+comment Подготовить трассу': { text: 'Никита, спасибо за трассу!' } },
  },
];

/**
 * As cases do not build on one another, 48,000 of cash appears twice for different reasons: once
 * after 6000 for fuel and once after two bonuses of 3000. Boots likewise end at 95 or 100
 * depending on whether 15 pairs were rented out or 10 written off from the opening 110.
 */
export const SKI_BASE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
