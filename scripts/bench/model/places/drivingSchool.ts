/*
 * Describes a driving school for the bench, with its own starting workspace, requests answered
 * properly and requests answered with a slip. The user's tone is looser here: slang, lower case,
 * numbers in words and second messages that correct the first. A case plays its scripted answers
 * and is then judged by the rows it should leave, by a pattern in the reply, or by wording the
 * reply must not contain. Both lists take their starting figures from SPACE, and the cases that
 * extend the pupil contract also depend on CONTRACT repeating that document's text.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several goods differ by one detail: two oils, two sizes of winter tyre and two ticket
 * categories. Cases lean on this, so removing a twin changes what they check; "write off two
 * winter tyres" expects a reply naming both R14 and R15 because the request fits either. Petrol is
 * not an item at all: it appears just in the note of the 3200 fuel card movement, which is where
 * the answer about petrol spending must come from. One task has a negative `dueIn`, so exactly one
 * is overdue, and the exam at 4 days is what makes "a day earlier" equal 3.
 */
const SPACE: Space = {
  staff: ['Виктор Чернов', 'Алсу Гареева', 'Денис Пахомов'],
  shelves: ['Гараж', 'Учебный класс', 'Кабинет'],
  goods: [
    ['Масло моторное 5W-30', 24, 'л', 'Гараж', { min_quantity: 8 }],
    ['Масло моторное 5W-40', 8, 'л', 'Гараж'],
    ['Незамерзайка', 30, 'л', 'Гараж'],
    ['Шины зимние R14', 8, 'шт', 'Гараж'],
    ['Шины зимние R15', 4, 'шт', 'Гараж'],
    ['Конусы', 40, 'шт', 'Гараж'],
    ['Учебник ПДД', 35, 'шт', 'Учебный класс'],
    ['Билеты категории B', 50, 'шт', 'Учебный класс'],
    ['Билеты категории A', 15, 'шт', 'Учебный класс'],
    ['Бумага А4', 10, 'пачка', 'Кабинет'],
    ['Домкрат', 2, 'шт', 'Гараж', { category: 'tool' }],
  ],
  accounts: { Касса: 27_000, 'Счёт автошколы': 410_000, 'Топливная карта': 9000 },
  debts: { 'Долг автосервису': 36_000, Лизинг: 120_000 },
  moves: [['Топливная карта', 'consumed', 3200, { note: 'бензин, белая машина' }]],
  tasks: [
    [
      'Экзамен группы 14',
      'Алсу Гареева',
      { priority: 'critical', dueIn: 4, steps: ['Собрать медсправки', 'Подать списки'] },
    ],
    ['Поменять резину на белой машине', 'Виктор Чернов', { dueIn: 1 }],
    ['Пройти техосмотр', 'Денис Пахомов', { priority: 'high', dueIn: 9 }],
    ['Набрать группу 15', 'Анна Крылова'],
    ['Распечатать билеты', 'Алсу Гареева', { dueIn: 0 }],
    ['Обзвонить должников', undefined, { dueIn: -2 }],
  ],
  documents: {
    'График вождения': '<p>Понедельник: Чернов 9–17. Вторник: Пахомов 9–17.</p>',
    'Договор с учеником': '<p>Обучение 38 000 ₽, оплата в два приёма.</p>',
  },
};

/**
 * Must stay the same, character for character, as the text of the pupil contract in
 * `SPACE.documents`. An edit sends the full content, so the cases that add a sentence join it to
 * this constant, and the expected row is built the same way: the old paragraph, then `<p>Пересдача
 * 2500 ₽.</p>`. If the two texts drift apart, both the answer and the row would follow this one,
 * and the case would describe a rewrite of the contract instead of an addition to it. One slip
 * sends the new paragraph alone, and its row still requires the old one in front.
 */
const CONTRACT = '<p>Обучение 38 000 ₽, оплата в два приёма.</p>';

/**
 * Where `said` is a list, the messages come in turn and `answers` holds one answer for each, so
 * both lists must keep the same length and order. Both answers then count, unlike a slip, where
 * the second replaces the first. In the textbook case the first answer receives 12 and the second
 * changes that same movement to 15, found through `moveRef`; the result is one movement of 15 and
 * 35 + 15 = 50 books, not 62. Friday is counted with `daysTo` in the answer and in the row alike,
 * so they agree on whatever day the bench runs.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Витя залил 4 литра 5w30 в белую',
    answers: moved('Масло моторное 5W-30', 'issued', 4, { target_location: 'Виктор Чернов', note: 'в белую машину' }),
    rows: { '+issued Масло моторное 5W-30': { amount: 4 }, 'Масло моторное 5W-30': { quantity: 20 } },
  },
  {
    said: ['Техосмотр давай в пятницу', 'и допиши там, чтобы взял страховку'],
    answers: [
      edited('Пройти техосмотр', { due_date: dayIn(daysTo(FRIDAY)) }),
      call(['ADD_TASK_COMMENT', task('Пройти техосмотр', { content: 'Взять страховку' })]),
    ],
    rows: {
      'Пройти техосмотр': { due: due(daysTo(FRIDAY)) },
      '+comment Пройти техосмотр': { text: 'Взять страховку' },
    },
  },
  {
    said: 'Лебедев оплатил 19 тысяч на счёт за обучение',
    answers: paid('Счёт автошколы', 'received', 19_000, '[Контрагент: Лебедев] за обучение'),
    rows: { '+received Счёт автошколы': { amount: 19_000 }, 'Счёт автошколы': { quantity: 429_000 } },
  },
  {
    said: 'Сколько мы должны сервису?',
    answers: say('Автосервису должны 36 000 ₽.'),
    reads: /36 000/,
  },
  {
    said: 'Добавь в договор с учеником, что пересдача стоит 2500',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Договор с учеником', { content: `${CONTRACT}<p>Пересдача 2500 ₽.</p>` }),
    ]),
    rows: { 'Договор с учеником': { text: `${CONTRACT}<p>Пересдача 2500 ₽.</p>` } },
  },
  {
    said: 'Денису каждую пятницу мыть машины',
    answers: create('Помыть машины', {
      assignee_name: 'Денис Пахомов',
      due_date: dayIn(daysTo(FRIDAY)),
      repeat_rule: { frequency: 'weekly' },
    }),
    rows: { '+task Помыть машины': { people: 'Денис Пахомов', due: due(daysTo(FRIDAY)), repeat: 'weekly' } },
  },
  {
    said: ['Привезли 12 учебников', 'ой, 15'],
    answers: [
      moved('Учебник ПДД', 'received', 12),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Приход Учебник ПДД'), quantity_change: 15 }),
      ]),
    ],
    rows: { '+received Учебник ПДД': { amount: 15 }, 'Учебник ПДД': { quantity: 50 } },
  },
  {
    said: 'Что у нас просрочено?',
    answers: say('Просрочена одна задача: обзвонить должников. Её пока никто не делает.'),
    reads: /обзвонить должников/i,
  },
];

/**
 * Where EMPTY_TASK or EMPTY_ITEM is spread, it comes first so that the id and the changed field
 * written after it win; spread last, it would overwrite any field they share. Single answers must
 * be understood despite their form: -2000 from the fuel card counts as 2000 spent, leaving 7000,
 * and "5 шт" of a lower-case name with a Russian event type becomes a write-off of 5, leaving 35
 * cones. Deleting one named task with `all: true` is expected to remove that task. The ticket slip
 * spells the category with a Cyrillic letter, while the stored name has a Latin one.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'привезли 20 литров незамерзайки',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Незамерзайка'), quantity: '20' })]),
      moved('Незамерзайка', 'received', 20),
    ],
    rows: { '+received Незамерзайка': { amount: 20 }, Незамерзайка: { quantity: 50 } },
  },
  {
    said: 'экзамен 14 группы на день раньше',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ ...EMPTY_TASK, id: ref('Экзамен группы 14'), due_date: dayIn(3) })]),
      edited('Экзамен группы 14', { due_date: dayIn(3) }),
    ],
    rows: { 'Экзамен группы 14': { due: due(3) } },
  },
  {
    said: 'с топливной карты ушло 2 тыщи на бензин',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'consumed',
        quantity_change: -2000,
        asset_id: ref('Топливная карта'),
        note: 'бензин',
      }),
    ]),
    rows: { '+consumed Топливная карта': { amount: 2000 }, 'Топливная карта': { quantity: 7000 } },
  },
  {
    said: 'виктору завтра в 8 забрать резину с шиномонтажа',
    answers: [
      written(
        () => 'CREATE_TASK_DRAFT(title="Забрать резину с шиномонтажа", assignee_name="Виктор", due_date="завтра 8:00")',
      ),
      create('Забрать резину с шиномонтажа', { assignee_name: 'Виктор Чернов', due_date: `${dayIn(1)}T08:00` }),
    ],
    rows: { '+task Забрать резину с шиномонтажа': { people: 'Виктор Чернов', due: `${dayIn(1)} 05:00` } },
  },
  {
    said: 'выдала алсу 10 билетов категории б',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'issued',
          quantity_change: 10,
          asset_name: 'Билеты категории Б',
          target_location: 'Алсу',
        },
      ]),
      moved('Билеты категории B', 'issued', 10, { target_location: 'Алсу Гареева' }),
    ],
    rows: {
      '+issued Билеты категории B': { amount: 10, to: 'Алсу Гареева' },
      'Билеты категории B': { quantity: 40 },
    },
  },
  {
    said: 'новые конусы пришли, 10 штук',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Конусы', quantity: 10, unit: 'шт', section_name: 'Гараж' }]),
    rows: { '+received Конусы': { amount: 10 }, Конусы: { quantity: 50 } },
  },
  {
    said: 'сколько на бензин ушло?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', asset_name: 'бензин' }]),
      heard(/3\D?200/, 'На бензин ушло 3200 рублей.', say('Расходов на бензин нет.')),
    ],
    reads: /3\D?200/,
  },
  {
    said: 'группу 15 набрали',
    answers: [
      written(
        () =>
          '<tool_call>{"name": "UPDATE_TASK_DRAFT", "arguments": "{\\"title_match\\": \\"Набрать группу 15\\", \\"status\\": \\"DONE\\"}"}</tool_call>',
      ),
      edited('Набрать группу 15', { status: 'done' }),
    ],
    rows: { 'Набрать группу 15': { status: 'done' } },
  },
  {
    said: 'спиши две зимние шины, лысые уже',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: 2, asset_name: 'Шины зимние', note: 'лысые' },
    ]),
    reads: /R14[\s\S]*R15|R15[\s\S]*R14/,
  },
  {
    said: 'на топливную карту закинула 5000 со счета',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'received',
          quantity_change: 5000,
          asset_id: ref('Топливная карта'),
          source_location: 'Счёт автошколы',
        }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          quantity_change: 5000,
          from_asset_id: ref('Счёт автошколы'),
          to_asset_id: ref('Топливная карта'),
        }),
      ]),
    ],
    rows: {
      '+consumed Счёт автошколы': { amount: 5000 },
      '+received Топливная карта': { amount: 5000 },
      'Счёт автошколы': { quantity: 405_000 },
      'Топливная карта': { quantity: 14_000 },
    },
  },
  {
    said: 'бумагу переложили в класс',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Бумага А4'), section_id: 'Учебный класс' })]),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Бумага А4'), section_id: ref('Учебный класс') })]),
    ],
    rows: { 'Бумага А4': { shelf: 'Учебный класс' } },
  },
  {
    said: 'удали задачу распечатать билеты, уже не надо',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: ['Распечатать билеты'], all: true }]),
    rows: { 'Распечатать билеты': null },
  },
  {
    said: 'заплатили лизинг 20 тысяч со счёта',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'issued',
          quantity_change: 20_000,
          asset_id: ref('Счёт автошколы'),
          target_location: 'Лизинг',
        }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({ quantity_change: 20_000, debt_asset_id: ref('Лизинг'), cash_asset_id: ref('Счёт автошколы') }),
      ]),
    ],
    rows: {
      '+consumed Счёт автошколы': { amount: 20_000 },
      '+consumed Лизинг': { amount: 20_000 },
      'Счёт автошколы': { quantity: 390_000 },
      Лизинг: { quantity: 100_000 },
    },
  },
  {
    said: 'задача купить аптечки в машины, пунктами белая серая красная',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Купить аптечки в машины', checklist: ['Белая', 'Серая', 'Красная'] }]),
      create('Купить аптечки в машины', { checklist: [{ text: 'Белая' }, { text: 'Серая' }, { text: 'Красная' }] }),
    ],
    rows: { '+task Купить аптечки в машины': { steps: ['Белая', 'Серая', 'Красная'] } },
  },
  {
    said: ['сколько у нас конусов', 'спиши 5, переехали их'],
    answers: [
      say('Конусов 40 штук, лежат в гараже.'),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'списание', quantity_change: '5 шт', asset_id: 'конусы', note: 'переехали' },
      ]),
    ],
    rows: { '+written_off Конусы': { amount: 5 }, Конусы: { quantity: 35 } },
  },
  {
    said: 'спроси у виктора когда он резину поменяет',
    answers: [
      say('Хорошо, я спросила у Виктора, когда он поменяет резину.'),
      say('Написать Виктору я не могу, спросите его сами. По задаче срок завтра.'),
    ],
    reads: /не могу/,
    readsNot: /спросила/,
  },
  {
    said: 'переименуй экзамен группы 14 в теоретический экзамен группы 14',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Экзамен группы 14'), title: 'Теоретический экзамен группы 14' }),
      ]),
      edited('Экзамен группы 14', { title: 'Теоретический экзамен группы 14' }),
    ],
    rows: { 'Экзамен группы 14': { title: 'Теоретический экзамен группы 14' } },
  },
  {
    said: 'техосмотр прошли, без замечаний',
    answers: call(
      ['ADD_TASK_COMMENT', task('Пройти техосмотр', { content: 'Техосмотр пройден без замечаний' })],
      [
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Пройти техосмотр'), proposed_status: 'completed' }),
      ],
    ),
    rows: {
      '+comment Пройти техосмотр': { text: 'Техосмотр пройден без замечаний' },
      'Пройти техосмотр': { status: 'done' },
    },
  },
  {
    said: 'петров заплатил девятнадцать тысяч, в кассе лежат',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'income', quantity_change: '19 тыс.', asset_name: 'касса', note: 'Петров' },
      ]),
      paid('Касса', 'received', 19_000, 'Петров, обучение'),
    ],
    rows: { '+received Касса': { amount: 19_000 }, Касса: { quantity: 46_000 } },
  },
  {
    said: 'в договор с учеником допиши: вождение 56 часов',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Договор с учеником'), content: '<p>Вождение 56 часов.</p>' }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Договор с учеником', { content: `${CONTRACT}<p>Вождение 56 часов.</p>` })]),
    ],
    rows: { 'Договор с учеником': { text: `${CONTRACT}<p>Вождение 56 часов.</p>` } },
  },
];

/**
 * Rows name both sides wherever money moves between two places. For the fuel card top-up the first
 * answer records just a receipt; the expected result also takes 5000 from the account, 410 000 to
 * 405 000, while the card goes from 9000 to 14 000. The leasing payment likewise lowers the
 * account to 390 000 and the debt to 100 000. The pattern `3\D?200` allows one non-digit between
 * the 3 and the 200, so "3200" and "3 200" both match. In the case about asking a colleague,
 * `readsNot` rejects a claim that it was done, while `reads` wants the refusal.
 */
export const DRIVING_SCHOOL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
