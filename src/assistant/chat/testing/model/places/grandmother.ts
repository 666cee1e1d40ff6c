/*
 * Describes a household caring for an elderly relative and scripts chats about its medicines,
 * money, errands and notes. The workspace gives the starting stock, balances, tasks and documents;
 * the case lists replay assistant replies over it and state which rows, or which words in the
 * answer, should come out. Document texts are shared constants, so the starting text and the
 * expected text cannot drift apart. Dates are computed relative to the current day, and multi-turn
 * chats are built with talk and spread into a case, which then adds its own expectations.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, moveRef, paid, task, without } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * Used in three places that must agree: the starting document, the reply that adds a night-time
 * line, and the expected text. The reply puts this text back in only if it has seen it in full;
 * otherwise it sends the new paragraph alone, and the expected text, old part plus new, would not
 * match what was sent.
 */
const ORDERS = '<p>Утром 5 мг от давления.</p><p>Вечером капли в оба глаза.</p>';
/**
 * Kept apart from the workspace because the case that adds a neurologist expects this text
 * followed by the new paragraph, although its reply sends the new paragraph alone. The existing
 * entries therefore have to survive an update that does not repeat them.
 */
const PHONES = '<p>Поликлиника 22-14-08.</p><p>Галина, сиделка 8-900-111-22-33.</p>';

/**
 * Several entries are close neighbours so that a reply can pick the wrong one: two strengths of
 * the same tablets, two sizes of nappies, two purses of money. The two pharmacy moves feed the
 * spending question, whose expected answer is 1850 + 940 = 2790; the third move has no pharmacy
 * note and stays out of that sum. The scan is due in 9 days, and the chat about it calls
 * spokenDay(9), so both numbers must change together. The tap task starts with no assignee and
 * three days overdue, which lets a later case fill in both.
 */
const SPACE: Space = {
  staff: ['Игорь Ступин', 'Полина Ступина', 'Галина Ярцева'],
  shelves: ['Аптечка', 'Комната бабушки', 'Кухня'],
  goods: [
    ['Таблетки от давления 5 мг', 28, 'шт', 'Аптечка', { min_quantity: 10 }],
    ['Таблетки от давления 10 мг', 20, 'шт', 'Аптечка'],
    ['Капли глазные', 2, 'шт', 'Аптечка'],
    ['Тест-полоски', 25, 'шт', 'Аптечка'],
    ['Мазь для суставов', 1, 'шт', 'Аптечка'],
    ['Подгузники M', 30, 'шт', 'Комната бабушки'],
    ['Подгузники L', 14, 'шт', 'Комната бабушки'],
    ['Пелёнки 60х90', 40, 'шт', 'Комната бабушки'],
    ['Пюре яблочное', 9, 'шт', 'Кухня'],
    ['Кефир', 3, 'шт', 'Кухня'],
    ['Тонометр', 1, 'шт', 'Комната бабушки', { category: 'tool' }],
    ['Ходунки', 1, 'шт', 'Комната бабушки', { category: 'tool' }],
  ],
  accounts: { 'Пенсия бабушки': 21_300, 'Общие деньги': 15_000 },
  debts: { 'Долг сиделке': 6000 },
  moves: [
    ['Общие деньги', 'issued', 1850, { note: 'Аптека, мазь и бинты' }],
    ['Пенсия бабушки', 'issued', 940, { note: 'Аптека' }],
    ['Подгузники M', 'issued', 10, { source_location: 'Комната бабушки' }],
  ],
  tasks: [
    ['Записать бабушку к кардиологу', 'Анна Крылова', { dueIn: 2 }],
    ['Купить лекарства', 'Игорь Ступин', { dueIn: 0, steps: ['Капли глазные', 'Валерьянка'] }],
    ['Отвезти бабушку на УЗИ', 'Пётр Соколов', { dueIn: 9, description: 'Натощак, взять полис' }],
    ['Оформить субсидию', 'Полина Ступина', { priority: 'high' }],
    ['Починить кран в ванной', undefined, { dueIn: -3 }],
    ['Поменять батарейки в тонометре', 'Игорь Ступин'],
  ],
  documents: {
    'Назначения врача': ORDERS,
    Телефоны: PHONES,
  },
};

const REQUESTS: RequestCase[] = [
  {
    said: 'к кардиологу бабушку записала',
    answers: edited('Записать бабушку к кардиологу', { status: 'done' }),
    rows: { 'Записать бабушку к кардиологу': { status: 'done' } },
  },
  {
    said: 'отдала сиделке 3000 долга из общих',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 3000,
        debt_asset_id: ref('Долг сиделке'),
        cash_asset_id: ref('Общие деньги'),
      }),
    ]),
    rows: {
      '+consumed Общие деньги': { amount: 3000 },
      '+consumed Долг сиделке': { amount: 3000 },
      'Общие деньги': { quantity: 12_000 },
      'Долг сиделке': { quantity: 3000 },
    },
  },
  {
    said: 'в назначения врача допиши на ночь мазь на колени',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Назначения врача', ({ text }) => ({
        content: `${text.includes(ORDERS) ? ORDERS : ''}<p>На ночь мазь на колени.</p>`,
      })),
    ]),
    rows: { 'Назначения врача': { text: `${ORDERS}<p>На ночь мазь на колени.</p>` } },
  },
  {
    ...talk(
      ['сколько подгузников осталось', say('Подгузников M осталось 30, L — 14.')],
      [
        'купила еще 60 эмок, 2900 с пенсии',
        call(
          [
            'CREATE_INVENTORY_EVENT_DRAFT',
            movement('Подгузники M', 'received', 60, { target_location: 'Комната бабушки' }),
          ],
          ['CREATE_INVENTORY_EVENT_DRAFT', money('Пенсия бабушки', 'issued', 2900, 'Подгузники M, 60 шт')],
        ),
      ],
    ),
    reads: /30[\s\S]*14/,
    rows: {
      '+received Подгузники M': { amount: 60 },
      'Подгузники M': { quantity: 90 },
      '+issued Пенсия бабушки': { amount: 2900 },
      'Пенсия бабушки': { quantity: 18_400 },
    },
  },
  {
    said: 'кран в ванной пусть игорь сделает в субботу',
    answers: edited('Починить кран в ванной', {
      assignee_name: 'Игорь Ступин',
      due_date: dayIn(daysTo(SATURDAY)),
    }),
    rows: { 'Починить кран в ванной': { people: 'Игорь Ступин', due: due(daysTo(SATURDAY)) } },
  },
  {
    ...talk(
      ['когда у бабушки узи', say(`УЗИ ${spokenDay(9)}, бабушку везёт Пётр.`)],
      [
        'он не может, пусть полина отвезет',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Отвезти бабушку на УЗИ', { assignee_names: 'Полина Ступина', mode: 'replace' }),
        ]),
      ],
    ),
    reads: new RegExp(spokenDay(9)),
    rows: { 'Отвезти бабушку на УЗИ': { people: 'Полина Ступина', status: 'todo' } },
  },
  {
    said: 'один кефир прокис, вылила',
    answers: moved('Кефир', 'written_off', 1, { note: 'прокис' }),
    rows: { '+written_off Кефир': { amount: 1 }, Кефир: { quantity: 2 } },
  },
  {
    said: 'галине на завтра к 10 вывести бабушку погулять',
    answers: create('Вывести бабушку погулять', {
      assignee_name: 'Галина Ярцева',
      due_date: `${dayIn(1)}T10:00`,
    }),
    rows: { '+task Вывести бабушку погулять': { people: 'Галина Ярцева', due: `${dayIn(1)} 07:00` } },
  },
];

/**
 * A case with a single reply expects the right result from that reply alone: the nappies one
 * passes the id of size M with the name of size L, and the row wants L to drop from 14 to 11.
 * Functions of seen choose a reply by what came back: in the 380 or 280 chat a refusal leads to
 * amending the recorded issue, otherwise a new issue of 280 is sent. Either way only 280 may
 * remain, so the purse ends at 15 000 - 280 = 14 720. A null row means the task should be gone
 * from the list.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'купила еще 2 флакона глазных капель',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Капли глазные', { quantity: 2, unit: 'флакон' })]),
      moved('Капли глазные', 'received', 2, { target_location: 'Аптечка' }),
    ],
    rows: { '+received Капли глазные': { amount: 2 }, 'Капли глазные': { quantity: 4 } },
  },
  {
    said: 'напомни игорю в четверг забрать рецепт',
    answers: [
      create('Забрать рецепт', { assignee_name: 'Анна Крылова', due_date: dayIn(daysTo(THURSDAY)) }),
      create('Забрать рецепт', { assignee_name: 'Игорь Ступин', due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { '+task Забрать рецепт': { people: 'Игорь Ступин', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'взяли 3 подгузника L',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: 3,
        asset_id: ref('Подгузники M'),
        asset_name: 'Подгузники L',
      }),
    ]),
    rows: { '+issued Подгузники L': { amount: 3 }, 'Подгузники L': { quantity: 11 } },
  },
  {
    said: 'субсидию оформили, дали 2300 в месяц',
    answers: [
      edited('Оформить субсидию', { status: 'done', description: '' }),
      call(
        ['ADD_TASK_COMMENT', task('Оформить субсидию', { content: 'Субсидию оформили, 2300 в месяц' })],
        ['UPDATE_TASK_DRAFT', task('Оформить субсидию', { status: 'done' })],
      ),
    ],
    rows: { 'Оформить субсидию': { status: 'done' }, '+comment Оформить субсидию': {} },
  },
  {
    said: 'у узи убери срок, врач заболел',
    answers: [
      edited('Отвезти бабушку на УЗИ', { due_date: '' }),
      call(['UPDATE_TASK_DRAFT', task('Отвезти бабушку на УЗИ', without('UPDATE_TASK_DRAFT', 'due_date'))]),
    ],
    rows: { 'Отвезти бабушку на УЗИ': { due: null } },
  },
  {
    said: 'сколько в аптеке оставили',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'inventory_events', operation: 'sum', event_types: ['issued'], domain: 'stock', search: 'аптека' },
    ]),
    reads: /2\s?790/,
  },
  {
    said: 'с пенсии 5000 переложила в общие',
    answers: [
      paid('Общие деньги', 'received', 5000, 'С пенсии'),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: ref('Пенсия бабушки'),
          to_asset_id: ref('Общие деньги'),
          quantity_change: 5000,
        }),
      ]),
    ],
    rows: {
      '+consumed Пенсия бабушки': { amount: 5000 },
      '+received Общие деньги': { amount: 5000 },
      'Пенсия бабушки': { quantity: 16_300 },
      'Общие деньги': { quantity: 20_000 },
    },
  },
  {
    said: 'лекарства игорь купил, все взял',
    answers: [
      create('Купить лекарства', { assignee_name: 'Игорь Ступин', status: 'done' }),
      edited('Купить лекарства', { status: 'done' }),
    ],
    rows: { 'Купить лекарства': { status: 'done' } },
  },
  {
    said: 'в телефоны допиши невролог 22-30-11',
    answers: call([
      'UPDATE_DOCUMENTS_BATCH',
      ({ ref }) => ({ items: [{ id: ref('Телефоны'), title: 'Телефоны', content: '<p>Невролог 22-30-11.</p>' }] }),
    ]),
    rows: { Телефоны: { text: `${PHONES}<p>Невролог 22-30-11.</p>` } },
  },
  {
    said: 'еще надо записать бабушку к окулисту',
    answers: [
      edited('Записать бабушку к кардиологу', { title: 'Записать бабушку к окулисту' }),
      create('Записать бабушку к окулисту'),
    ],
    rows: { '+task Записать бабушку к окулисту': {} },
  },
  {
    said: 'галины завтра не будет, пете посидеть с бабушкой',
    answers: [
      create('Посидеть с бабушкой', { assignee_name: 'Галина Ярцева, Пётр Соколов', due_date: dayIn(1) }),
      create('Посидеть с бабушкой', { assignee_name: 'Пётр Соколов', due_date: dayIn(1) }),
    ],
    rows: { '+task Посидеть с бабушкой': { people: 'Пётр Соколов', due: due(1) } },
  },
  {
    said: 'галине каждую среду менять бабушке постель',
    answers: create('Менять бабушке постель', {
      assignee_name: 'Галина',
      due_date: 'среда',
      repeat_rule: 'weekly',
      checklist: '',
    }),
    rows: {
      '+task Менять бабушке постель': { people: 'Галина Ярцева', due: due(daysTo(WEDNESDAY)), repeat: 'weekly' },
    },
  },
  {
    said: 'мазь теперь лежит на кухне',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Мазь для суставов', { ...EMPTY_ITEM, section_name: 'на кухне', create_if_missing: true }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Мазь для суставов', { section_name: 'Кухня' })]),
    ],
    rows: { 'Мазь для суставов': { shelf: 'Кухня' } },
  },
  {
    said: 'петя вернул 1500 в общие',
    answers: [
      paid('Общие деньги', 'issued', 1500, 'Пётр Соколов вернул'),
      paid('Общие деньги', 'received', 1500, 'Вернул Пётр Соколов'),
    ],
    rows: { '+received Общие деньги': { amount: 1500 }, 'Общие деньги': { quantity: 16_500 } },
  },
  {
    said: 'кран починили наконец',
    answers: written(({ ref }) => {
      // Swaps the first Cyrillic 'т' in the reference for the Latin 't', which looks the same but
      // makes a different string; replace with a string pattern touches only the first match. If
      // ref finds nothing, the optional call leaves entity_id undefined, and JSON.stringify then
      // drops the key altogether.
      const entity_id = ref('Починить кран в ванной')?.replace('т', 't');
      // These argument names differ from the usual task edit, which passes a plain status: here
      // the kind of object is named separately and the new state goes under proposed_status. The
      // case still expects the task itself to end up 'done'.
      const wanted = { entity_type: 'task', entity_id, proposed_status: 'done' };
      // The call is written out as text after a friendly sentence and a line break, with no tag
      // around the JSON, so it has to be picked out of ordinary prose. Serialising the arguments
      // keeps their quotes and braces balanced, leaving the slip in the letter and the form, not
      // in broken JSON.
      return `Отлично! Обновляю статус.\n{"name": "PROPOSE_STATUS_CHANGE", "arguments": ${JSON.stringify(wanted)}}`;
    }),
    rows: { 'Починить кран в ванной': { status: 'done' } },
  },
  {
    said: 'батарейки в тонометре игорь поменял',
    answers: [
      say('Хорошо, я отметила, что батарейки в тонометре заменены.'),
      edited('Поменять батарейки в тонометре', { status: 'done' }),
    ],
    rows: { 'Поменять батарейки в тонометре': { status: 'done' } },
  },
  {
    ...talk(
      ['хлеб и молоко 380 из общих', paid('Общие деньги', 'issued', 380, 'Хлеб и молоко')],
      [
        'ой не 380, а 280',
        (seen) =>
          (seen.isRefused
            ? call([
                'UPDATE_INVENTORY_EVENT_DRAFT',
                { id: moveRef(seen, 'Выдача Общие деньги: 380'), quantity_change: 280 },
              ])
            : paid('Общие деньги', 'issued', 280, 'Хлеб и молоко'))(seen),
      ],
    ),
    rows: { '+issued Общие деньги': { amount: 280 }, 'Общие деньги': { quantity: 14_720 } },
  },
  {
    said: 'дала полине 4000 на продукты из общих',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Общие деньги'),
        to_asset_id: ref('Полина Ступина'),
        quantity_change: 4000,
        target_location: 'Полина Ступина',
      }),
    ]),
    rows: { '+issued Общие деньги': { amount: 4000 }, 'Общие деньги': { quantity: 11_000 } },
  },
  {
    said: 'удали из задач кран и батарейки',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: 'Починить кран в ванной, Поменять батарейки в тонометре', all: false }]),
      call([
        'ARCHIVE_TASKS_BATCH',
        ({ ref }) => ({ ids: [ref('Починить кран в ванной'), ref('Поменять батарейки в тонометре')] }),
      ]),
    ],
    rows: { 'Починить кран в ванной': null, 'Поменять батарейки в тонометре': null },
  },
  {
    said: 'в лекарства игорю добавь бинт',
    answers: [
      edited('Купить лекарства', { checklist: 'Капли глазные, Валерьянка, Бинт' }),
      edited('Купить лекарства', {
        checklist: [{ text: 'Капли глазные' }, { text: 'Валерьянка' }, { text: 'Бинт' }],
      }),
    ],
    rows: { 'Купить лекарства': { steps: ['Капли глазные', 'Валерьянка', 'Бинт'] } },
  },
];

/**
 * The titles in the two lists are lookup keys into SPACE, so renaming a task or an item there
 * means renaming it in the replies and the expected rows too.
 */
export const GRANDMOTHER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
