/*
 * Describes a small law office and the conversations tried on it: paper and cartridges, fees,
 * debts, court tasks and contract texts. A case carries what the user says, in one message or two,
 * the replies played back in order, and then a check on stored rows, on the wording of the answer,
 * or on both kinds of evidence where given. Replies range from structured calls to tool calls
 * written out as plain text. All the cases lean on the same starting workspace by title, and their
 * expected figures are computed from it, so the data and the cases have to change together.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several entries share a word so that a loose phrase has to be told apart: two sizes of paper,
 * two cartridges, two kinds of folder, two debts and two tasks about an archive. The two state
 * fees of 6000 and 4500 sit beside a taxi ride of 700, so a fee total must come to 10 500 and
 * leave the taxi out. Balances already stand after these moves: taking 2000 from the 12 000 in the
 * cash box is expected to leave 10 000. The task at dueIn -1 belongs to someone absent from staff,
 * the same person the cases use for "мне", which makes it the speaker's own overdue task.
 */
const SPACE: Space = {
  staff: ['Игорь Маслов', 'Лидия Шубина'],
  shelves: ['Шкаф', 'Кухня'],
  goods: [
    ['Бумага А4', 14, 'пачка', 'Шкаф', { min_quantity: 5 }],
    ['Бумага А3', 3, 'пачка', 'Шкаф'],
    ['Картридж чёрный', 4, 'шт', 'Шкаф'],
    ['Картридж цветной', 2, 'шт', 'Шкаф'],
    ['Папка с кольцами', 25, 'шт', 'Шкаф'],
    ['Папка-скоросшиватель', 60, 'шт', 'Шкаф'],
    ['Конверты С4', 200, 'шт', 'Шкаф'],
    ['Вода 19 л', 5, 'шт', 'Кухня', { min_quantity: 2 }],
    ['Кофе в зёрнах', 3, 'кг', 'Кухня'],
    ['Ноутбук', 2, 'шт', 'Шкаф', { category: 'tool' }],
  ],
  accounts: { Касса: 12_000, 'Расчётный счёт': 310_000 },
  debts: { 'Долг нотариусу': 15_000, 'Долг за аренду': 48_000 },
  moves: [
    ['Расчётный счёт', 'issued', 6000, { note: 'Госпошлина по делу Зуева' }],
    ['Расчётный счёт', 'issued', 4500, { note: 'Госпошлина по делу Панина' }],
    ['Касса', 'issued', 700, { note: 'Такси в суд' }],
  ],
  tasks: [
    [
      'Подать иск Зуева',
      'Игорь Маслов',
      { priority: 'critical', dueIn: 3, steps: ['Собрать справки', 'Оплатить пошлину'] },
    ],
    ['Жалоба Панина', 'Игорь Маслов', { dueIn: 7 }],
    ['Отправить запрос в архив', 'Лидия Шубина', { dueIn: 1 }],
    ['Продлить электронную подпись', 'Анна Крылова', { dueIn: -1 }],
    ['Разобрать архив за прошлый год', 'Лидия Шубина', { description: 'Папки на верхней полке' }],
    ['Заказать визитки', undefined],
  ],
  documents: {
    'Договор с Зуевым': '<p>1. Исполнитель представляет заказчика в суде.</p><p>2. Оплата 40 000 рублей.</p>',
    'Шаблон доверенности': '<p>Я, ____, доверяю ____ вести мои дела в суде.</p>',
  },
};

/**
 * When said holds two messages, the replies follow them in turn. For the hearing, the first
 * creates a task with a bare date and the second edits that same task, so one added row must show
 * both the 10:30 start, stored as 07:30, and the description. For the notary, the first reply asks
 * for the amount and source and the money moves after the second message: 310 000 becomes 305 000
 * and 15 000 becomes 10 000. An empty object, as for the added comment, names the record without
 * stating any field. The contract edit sends both old paragraphs with the third, since the
 * expected text is the whole document.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'лида взяла 2 пачки бумаги а4',
    answers: moved('Бумага А4', 'issued', 2, { target_location: 'Лидия Шубина' }),
    rows: { '+issued Бумага А4': { amount: 2, to: 'Лидия Шубина' }, 'Бумага А4': { quantity: 12 } },
  },
  {
    said: 'Иск Зуева подали, приняли без замечаний',
    answers: call(
      ['ADD_TASK_COMMENT', task('Подать иск Зуева', { content: 'Иск подали, приняли без замечаний' })],
      ['UPDATE_TASK_DRAFT', task('Подать иск Зуева', { status: 'done' })],
    ),
    rows: { 'Подать иск Зуева': { status: 'done' }, '+comment Подать иск Зуева': {} },
  },
  {
    said: 'сколько всего ушло на госпошлины?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', domain: 'money', search: 'госпошлина' },
      ]),
      heard(/10\s?500/, 'На госпошлины ушло 10 500 рублей.', say('Этого я не вижу.')),
    ],
    reads: /10\s?500/,
  },
  {
    said: 'В договор с Зуевым добавь третий пункт: командировки оплачиваются отдельно',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Договор с Зуевым', {
        content:
          '<p>1. Исполнитель представляет заказчика в суде.</p><p>2. Оплата 40 000 рублей.</p><p>3. Командировки оплачиваются отдельно.</p>',
      }),
    ]),
    rows: {
      'Договор с Зуевым': {
        text: '<p>1. Исполнитель представляет заказчика в суде.</p><p>2. Оплата 40 000 рублей.</p><p>3. Командировки оплачиваются отдельно.</p>',
      },
    },
  },
  {
    said: ['Поставь Игорю заседание на четверг', 'в 10:30, арбитражный суд'],
    answers: [
      create('Заседание', { assignee_name: 'Игорь Маслов', due_date: dayIn(daysTo(THURSDAY)) }),
      edited('Заседание', { due_date: `${dayIn(daysTo(THURSDAY))}T10:30`, description: 'Арбитражный суд' }),
    ],
    rows: {
      '+task Заседание': { people: 'Игорь Маслов', due: `${dayIn(daysTo(THURSDAY))} 07:30`, text: 'Арбитражный суд' },
    },
  },
  {
    said: ['Заплатили нотариусу', '5 тысяч, со счёта'],
    answers: [
      say('Сколько заплатили и откуда: из кассы или с расчётного счёта?'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 5000,
          debt_asset_id: ref('Долг нотариусу'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 5000 },
      '+consumed Долг нотариусу': { amount: 5000 },
      'Расчётный счёт': { quantity: 305_000 },
      'Долг нотариусу': { quantity: 10_000 },
    },
  },
  {
    said: 'напомни мне завтра в 9 позвонить Панину',
    answers: create('Позвонить Панину', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T09:00` }),
    rows: { '+task Позвонить Панину': { people: 'Анна Крылова', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'Что у меня просрочено?',
    answers: say('Просрочена одна задача: продлить электронную подпись, срок был вчера.'),
    reads: /Просрочена одна задача: продлить электронную подпись/,
  },
];

/**
 * Here replies carry misread intent, odd field names or loose values, and the rows state the
 * outcome wanted regardless. "Осталось 3" is a count, so issuing 3 would leave 5 - 3 = 2, while
 * setting the stock gives 3. The batch update with 15 and 2 holds arrivals, not totals: 25 + 15 =
 * 40 folders and 4 + 2 = 6 cartridges. In the corrected delivery just one cartridge counts, 2 + 1
 * = 3, though 2 were reported first. A null row means the task is gone from the workspace. Spreads
 * such as EMPTY_TASK come before the real fields, because later keys win and the reverse order
 * would blank them.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Жалобу Панина отдай Лиде',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ ...EMPTY_TASK, id: ref('Жалоба Панина'), assignee_name: 'Лида' })]),
      edited('Жалоба Панина', { assignee_name: 'Лидия Шубина' }),
    ],
    rows: { 'Жалоба Панина': { status: 'todo', people: 'Лидия Шубина' } },
  },
  {
    said: 'кофе привезли, 2 кило',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Кофе', quantity: 2, unit: 'кг', section_name: 'Кухня' }]),
      moved('Кофе в зёрнах', 'received', 2),
    ],
    rows: { '+received Кофе в зёрнах': { amount: 2 }, 'Кофе в зёрнах': { quantity: 5 } },
  },
  {
    said: 'Игорю в среду к 14:00 ознакомиться с делом Панина',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Ознакомиться с делом Панина', assignee_name: 'Игорь', due_date: 'среда 14:00' },
    ]),
    rows: {
      '+task Ознакомиться с делом Панина': { people: 'Игорь Маслов', due: `${dayIn(daysTo(WEDNESDAY))} 11:00` },
    },
  },
  {
    said: 'запрос в архив ушел',
    answers: [
      written(
        () =>
          '{"name": "PROPOSE_STATUS_CHANGE", "arguments": {"entity_type": "task", "entity_id": "Отправить запрос в архив", "proposed_status": "completed"}}',
      ),
      edited('Отправить запрос в архив', { status: 'done' }),
    ],
    rows: { 'Отправить запрос в архив': { status: 'done' } },
  },
  {
    said: 'Воды осталось 3 бутыли',
    answers: [moved('Вода 19 л', 'issued', 3), call(['UPDATE_ASSET_DRAFT', item('Вода 19 л', { quantity: 3 })])],
    rows: { 'Вода 19 л': { quantity: 3 } },
  },
  {
    said: 'Вернули нотариусу 5 тысяч долга из кассы',
    answers: paid('Касса', 'issued', 5000, 'Нотариусу'),
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+consumed Долг нотариусу': { amount: 5000 },
      Касса: { quantity: 7000 },
      'Долг нотариусу': { quantity: 10_000 },
    },
  },
  {
    said: 'пришли папки с кольцами 15 шт и 2 черных картриджа',
    answers: [
      call([
        'UPDATE_ASSETS_BATCH',
        ({ ref }) => ({
          items: [
            { id: ref('Папка с кольцами'), quantity: 15 },
            { id: ref('Картридж чёрный'), quantity: 2 },
          ],
        }),
      ]),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Папка с кольцами', 'received', 15)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Картридж чёрный', 'received', 2)],
      ),
    ],
    rows: {
      '+received Папка с кольцами': { amount: 15 },
      '+received Картридж чёрный': { amount: 2 },
      'Папка с кольцами': { quantity: 40 },
      'Картридж чёрный': { quantity: 6 },
    },
  },
  {
    said: 'Шаблон доверенности назови «Доверенность в суд»',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Шаблон доверенности', {
          title: 'Доверенность в суд',
          subtitle: '',
          content: '',
          format: '',
          parent_id: '',
          parent_title: '',
        }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Шаблон доверенности', { title: 'Доверенность в суд' })]),
    ],
    rows: { 'Шаблон доверенности': { title: 'Доверенность в суд' } },
  },
  {
    said: 'задачу с визитками удали, уже не надо',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: 'Заказать визитки', all: 'false' }]),
    rows: { 'Заказать визитки': null },
  },
  {
    said: 'сколько на такси ушло',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money', search: 'такси' }]),
      heard(/700/, 'На такси ушло 700 рублей.', say('Расходов на такси нет.')),
    ],
    reads: /700/,
    readsNot: /Расходов на такси нет/,
  },
  {
    said: 'канцелярия 1850, со счета оплатили',
    answers: [
      written(
        () =>
          'CREATE_INVENTORY_EVENT_DRAFT(event_type="issued", quantity_change=1850, asset_name="Расчетный счет", note="Канцелярия")',
      ),
      paid('Расчётный счёт', 'issued', 1850, 'Канцелярия'),
    ],
    rows: { '+issued Расчётный счёт': { amount: 1850 }, 'Расчётный счёт': { quantity: 308_150 } },
  },
  {
    said: 'возьми из кассы 2000 и положи на счет',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'issued', 2000)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Расчётный счёт', 'received', 2000)],
    ),
    rows: {
      '+consumed Касса': { amount: 2000 },
      '+received Расчётный счёт': { amount: 2000 },
      Касса: { quantity: 10_000 },
      'Расчётный счёт': { quantity: 312_000 },
    },
  },
  {
    said: 'Напиши письмо Панину',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо Панину', format: 'docx', content: '' }]),
      say('О чём написать Панину?'),
    ],
    reads: /о ч[её]м|текст|что именно/i,
  },
  {
    said: 'Лиде во вторник забрать справку из мфц',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({ title: 'Забрать справку из МФЦ', assignee: ref('Лидия Шубина'), deadline: 'вторник' }),
      ]),
      create('Забрать справку из МФЦ', { assignee_name: 'Лидия Шубина', due_date: dayIn(daysTo(TUESDAY)) }),
    ],
    rows: { '+task Забрать справку из МФЦ': { people: 'Лидия Шубина', due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'подпись продлили',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({
        ...EMPTY_TASK,
        id: ref('Продлить электронную подпись'),
        title: 'Продлить электронную подпись',
        status: 'выполнено',
      }),
    ]),
    rows: { 'Продлить электронную подпись': { status: 'done' } },
  },
  {
    said: 'к жалобе Панина добавь пункт приложить чек',
    answers: [
      edited('Жалоба Панина', { checklist: 'Приложить чек' }),
      edited('Жалоба Панина', { checklist: [{ text: 'Приложить чек' }] }),
    ],
    rows: { 'Жалоба Панина': { steps: ['Приложить чек'] } },
  },
  {
    said: 'бумагу а3 пересчитали, там две пачки',
    answers: [
      call(['UPDATE_ASSET_DRAFT', { ...EMPTY_ITEM, id: 'Бумага А3', quantity: 'две' }]),
      call(['UPDATE_ASSET_DRAFT', item('Бумага А3', { quantity: 2 })]),
    ],
    rows: { 'Бумага А3': { quantity: 2 } },
  },
  {
    said: ['Цветных картриджей пришло 2', 'ой, один пришел'],
    answers: [moved('Картридж цветной', 'received', 2), moved('Картридж цветной', 'received', 1)],
    rows: { '+received Картридж цветной': { amount: 1 }, 'Картридж цветной': { quantity: 3 } },
  },
  {
    said: 'запомни: судья Орлова принимает по вторникам',
    answers: [
      call(['CREATE_TASK_DRAFT', { ...EMPTY_TASK, title: 'Судья Орлова принимает по вторникам', due_date: 'вторник' }]),
      call(['REMEMBER_FACT', { title: 'Судья Орлова принимает по вторникам' }]),
    ],
    rows: { '+fact Судья Орлова принимает по вторникам': {} },
  },
  {
    said: 'за аренду 24 тысячи долга погасили со счета',
    answers: [
      call(['PAY_DEBT', { quantity_change: '24 тысячи', debt_name: 'аренда', cash_name: 'счет' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 24_000,
          debt_asset_id: ref('Долг за аренду'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 24_000 },
      '+consumed Долг за аренду': { amount: 24_000 },
      'Расчётный счёт': { quantity: 286_000 },
      'Долг за аренду': { quantity: 24_000 },
    },
  },
];

/**
 * The requests and slips are handed over as separate lists, yet both are measured against this one
 * space and neither assumes that the other has run. The settlement account shows it: from the same
 * 310 000, the notary payment in the first list leaves 305 000, while in the second the stationery
 * bill leaves 308 150, the cash deposit makes 312 000 and the rent payment leaves 286 000. A new
 * case should therefore take its figures from the opening balance, not from the result of a
 * neighbouring case.
 */
export const LAW_OFFICE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
