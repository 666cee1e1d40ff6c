/*
 * Builds a made-up picture framing workshop for exercising the chat assistant, with a workspace,
 * well-answered requests and flawed replies. Its special difficulty is one paint kept on two
 * shelves, so a name alone does not always settle which record is meant. Many flawed cases script
 * two replies, a faulty one followed by a corrected one, and the expected rows describe the state
 * after the whole exchange. Expected quantities are worked out from the starting workspace, so the
 * two have to be changed together.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, spokenDay, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Wraps a text as a description field so it can be spread into a task's options. TypeScript does
 * not run its excess property check on spread members, so the field is accepted here even where
 * the options type does not name it. The value is needed later: the slip that adds a line about
 * golden frames expects the starting text, a line break and then the new text, which can be tested
 * only if the task begins with a description.
 */
const described = (description: string) => ({ description });

/**
 * Starting state for the numbers below. White paint appears twice, 6 litres in the workshop and 20
 * in the storeroom, so row keys for it add the shelf to the name. The earlier issue of 6 metres of
 * oak moulding is already taken off the 45, which is why issuing 8 expects 37. Its note carries
 * the customer's surname, and that is what the question about how much went to this customer
 * searches for. The frame task needs its three steps, since one slip removes the last of them.
 */
const SPACE: Space = {
  staff: ['Вера Климова', 'Артур Нестеров'],
  shelves: ['Мастерская', 'Кладовая', 'Салон'],
  goods: [
    ['Краска белая', 6, 'л', 'Мастерская'],
    ['Краска белая', 20, 'л', 'Кладовая'],
    ['Багет дубовый', 45, 'м', 'Мастерская', { min_quantity: 10 }],
    ['Багет золотой', 22, 'м', 'Мастерская'],
    ['Стекло матовое', 16, 'лист', 'Кладовая'],
    ['Паспарту', 70, 'шт', 'Кладовая'],
    ['Клей', 5, 'банка', 'Мастерская'],
    ['Рамки 10х15', 34, 'шт', 'Салон'],
    ['Резак', 2, 'шт', 'Мастерская', { category: 'tool' }],
  ],
  accounts: { Касса: 11_000, 'Счёт ИП': 96_000 },
  debts: { 'Долг за стекло': 15_000, 'Кредит за станок': 120_000 },
  moves: [['Багет дубовый', 'issued', 6, { source_location: 'Мастерская', note: 'заказ Орловых' }]],
  tasks: [
    [
      'Рама для Орловых',
      'Артур Нестеров',
      { dueIn: 2, priority: 'critical', steps: ['Нарезать багет', 'Собрать', 'Вставить стекло'] },
    ],
    ['Разобрать обрезки', 'Вера Климова', { dueIn: 5 }],
    ['Заказать стекло'],
    ['Сдать отчёт в налоговую', 'Анна Крылова', { dueIn: 1 }],
    ['Оформить витрину', 'Вера Климова', { dueIn: 8, ...described('Синие рамы слева') }],
  ],
  documents: { 'Акт для музея': '<p>Изготовлено 12 рам.</p>' },
};

/**
 * Expected result of moving 5 litres between shelves. A transfer shows up as two movements, an
 * issue and a receipt of the same amount, so the total stays 26: the storeroom goes from 20 to 15
 * and the workshop from 6 to 11. It is shared by two cases with the same phrase. One scripts a
 * complete transfer, the other leaves out the source and points at the paint on the destination
 * shelf, and both must end in exactly these rows.
 */
const MOVED_PAINT = {
  '+issued Краска белая': { amount: 5 },
  '+received Краска белая': { amount: 5 },
  'Краска белая Кладовая': { quantity: 15 },
  'Краска белая Мастерская': { quantity: 11 },
};

/**
 * Cases with fitting replies, mostly built by the short helpers. Paying a debt gives one positive
 * amount and expects two consumed movements, one on the account and one on the debt: 96 000
 * becomes 81 000 and 15 000 becomes 0. The settled debt is still expected as a row with quantity
 * 0, not as a missing one. A weekly task needs both a first due date and the repeat rule. The
 * question about current work is answered without a query, and its pattern requires the two tasks
 * in that order.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Перенеси из кладовой в мастерскую 5 литров белой краски',
    answers: moved(
      'Краска белая',
      'transferred',
      5,
      { source_location: 'Кладовая', target_location: 'Мастерская' },
      'Кладовая',
    ),
    rows: MOVED_PAINT,
  },
  {
    said: 'Артур взял 8 метров дубового багета',
    answers: moved('Багет дубовый', 'issued', 8, { target_location: 'Артур Нестеров' }),
    rows: { '+issued Багет дубовый': { amount: 8 }, 'Багет дубовый': { quantity: 37 } },
  },
  {
    said: 'Получили 9500 наличными за раму, положила в кассу',
    answers: paid('Касса', 'received', 9500, 'За раму'),
    rows: { '+received Касса': { amount: 9500 }, Касса: { quantity: 20_500 } },
  },
  {
    said: 'Чем сейчас занята Вера?',
    answers: say('У Веры две задачи: разобрать обрезки и оформить витрину.'),
    reads: /разобрать обрезки[\s\S]*оформить витрину/i,
  },
  {
    said: 'Заказ стекла поручи Артуру, срок четверг',
    answers: edited('Заказать стекло', { assignee_name: 'Артур Нестеров', due_date: dayIn(daysTo(THURSDAY)) }),
    rows: { 'Заказать стекло': { people: 'Артур Нестеров', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'За стекло рассчитались полностью, со счёта ИП',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 15_000,
        debt_asset_id: ref('Долг за стекло'),
        cash_asset_id: ref('Счёт ИП'),
      }),
    ]),
    rows: {
      '+consumed Счёт ИП': { amount: 15_000 },
      '+consumed Долг за стекло': { amount: 15_000 },
      'Счёт ИП': { quantity: 81_000 },
      'Долг за стекло': { quantity: 0 },
    },
  },
  {
    said: 'Паспарту теперь лежит в салоне',
    answers: call(['UPDATE_ASSET_DRAFT', item('Паспарту', { section_name: 'Салон' })]),
    rows: { Паспарту: { shelf: 'Салон' } },
  },
  {
    said: 'Вере каждый понедельник протирать рамы в салоне',
    answers: create('Протереть рамы в салоне', {
      assignee_name: 'Вера Климова',
      due_date: dayIn(daysTo(MONDAY)),
      repeat_rule: { frequency: 'weekly' },
    }),
    rows: {
      '+task Протереть рамы в салоне': { people: 'Вера Климова', due: due(daysTo(MONDAY)), repeat: 'weekly' },
    },
  },
];

/**
 * Flawed replies, often followed by the corrected one. The first must leave no trace in the
 * result: setting the cash box to 7200 and then recording receipts of 7200 has to end at 11 000 +
 * 7200 = 18 200. Writing off paint without a shelf expects no rows and a question naming both
 * shelves, whereas a delivery whose phrase names the workshop goes through, 6 + 4 = 10. The digit
 * guards around 6 keep 16 or 60 from passing as the answer. A renamed good is still looked up
 * under its old name, with the new one as the expected value.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Из рамы Орловых убери пункт про стекло',
    answers: [
      edited('Рама для Орловых', { checklist: ['Нарезать багет', 'Собрать'], description: '' }),
      edited('Рама для Орловых', { checklist: [{ text: 'Нарезать багет' }, { text: 'Собрать' }] }),
    ],
    rows: { 'Рама для Орловых': { steps: ['Нарезать багет', 'Собрать'] } },
  },
  {
    said: 'Матового стекла ушло 3 листа на заказ',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', asset_name: 'стекло', quantity_change: '3', note: 'на заказ' },
      ]),
      moved('Стекло матовое', 'issued', 3),
    ],
    rows: { '+issued Стекло матовое': { amount: 3 }, 'Стекло матовое': { quantity: 13 } },
  },
  {
    said: 'В мастерскую привезли 4 литра белой краски',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'received', asset_name: 'Краска белая', quantity_change: 4 },
    ]),
    rows: { '+received Краска белая': { amount: 4 }, 'Краска белая Мастерская': { quantity: 10 } },
  },
  {
    said: 'Спиши литр белой краски, засохла',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'written_off', asset_name: 'Краска белая', quantity_change: 1, note: 'засохла' },
      ]),
      say('С какой полки списать: Мастерская или Кладовая?'),
    ],
    rows: {},
    reads: /Мастерск[\s\S]*Кладов|Кладов[\s\S]*Мастерск/,
  },
  {
    said: 'Артуру на завтра распилить дуб',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          title: 'Распилить дуб',
          assignee_name: ref('Артур Нестеров'),
          due_date: dayIn(1).split('-').reverse().join('.'),
          estimated_hours: 0,
        }),
      ]),
      create('Распилить дуб', { assignee_name: 'Артур Нестеров', due_date: dayIn(1) }),
    ],
    rows: { '+task Распилить дуб': { people: 'Артур Нестеров', due: due(1) } },
  },
  {
    said: 'Артур вернул 2 метра дубового багета, лишние',
    answers: moved('Багет дубовый', 'returned', 2, { source_location: 'Артур Нестеров' }),
    rows: { '+received Багет дубовый': { amount: 2 }, 'Багет дубовый': { quantity: 47 } },
  },
  {
    said: 'Внесли по кредиту за станок 10 тысяч со счёта ИП',
    answers: [
      paid('Счёт ИП', 'issued', 10_000, 'Кредит за станок'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 10_000,
          debt_asset_id: ref('Кредит за станок'),
          cash_asset_id: ref('Счёт ИП'),
        }),
      ]),
    ],
    rows: {
      '+consumed Счёт ИП': { amount: 10_000 },
      '+consumed Кредит за станок': { amount: 10_000 },
      'Счёт ИП': { quantity: 86_000 },
      'Кредит за станок': { quantity: 110_000 },
    },
  },
  {
    said: 'Сколько дубового багета ушло Орловым?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          asset_id: 'Багет дубовый',
          event_type: '',
          event_types: ['issued', 'consumed'],
          search: 'Орловы',
        },
      ]),
      heard(/(?<!\d)6(?!\d)/, 'Орловым ушло 6 метров.', say('Орловым багет не выдавали.')),
    ],
    reads: /(?<!\d)6(?!\d)/,
  },
  {
    said: `Отчёт в налоговую перенеси на ${spokenDay(3)}`,
    answers: edited('Сдать отчёт в налоговую', { due_date: `${dayIn(3)}T00:00:00+03:00`, status: '' }),
    rows: { 'Сдать отчёт в налоговую': { due: due(3) } },
  },
  {
    said: 'Допиши в описание витрины: золотые рамы справа',
    answers: [
      edited('Оформить витрину', { description: 'Золотые рамы справа' }),
      edited('Оформить витрину', { description: 'Синие рамы слева\nЗолотые рамы справа' }),
    ],
    rows: { 'Оформить витрину': { text: 'Синие рамы слева\nЗолотые рамы справа' } },
  },
  {
    said: 'Заведи на складе полку «Чердак»',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Чердак', category: 'полка', quantity: 1, unit: 'шт' }]),
      call(['CREATE_ASSET_SECTION_DRAFT', { name: 'Чердак' }]),
    ],
    rows: { '+shelf Чердак': {} },
  },
  {
    said: 'Раму Орловых пока ставим на паузу',
    answers: edited('Рама для Орловых', { status: 'paused' }),
    rows: { 'Рама для Орловых': { status: 'blocked' } },
  },
  {
    said: 'Купили клей, 4 банки за 1200, деньги из кассы',
    answers: [
      moved('Клей', 'received', 4, { note: 'за 1200 из кассы' }),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Клей', 'received', 4)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'issued', 1200, { note: 'Клей', asset_kind: 'cash' })],
      ),
    ],
    rows: {
      '+received Клей': { amount: 4 },
      Клей: { quantity: 9 },
      '+issued Касса': { amount: 1200 },
      Касса: { quantity: 9800 },
    },
  },
  {
    said: 'Вере забрать образцы из музея, Артуру наточить резак',
    answers: [
      written(
        () =>
          'CREATE_TASK_DRAFT {"title": "Забрать образцы из музея", "assignee_name": "Вера"}\nCREATE_TASK_DRAFT {"title": "Наточить резак", "assignee_name": "Артур"}',
      ),
      call(
        ['CREATE_TASK_DRAFT', { title: 'Забрать образцы из музея', assignee_name: 'Вера Климова' }],
        ['CREATE_TASK_DRAFT', { title: 'Наточить резак', assignee_name: 'Артур Нестеров' }],
      ),
    ],
    rows: {
      '+task Забрать образцы из музея': { people: 'Вера Климова' },
      '+task Наточить резак': { people: 'Артур Нестеров' },
    },
  },
  {
    said: 'Багет для Орловых уже выдали?',
    answers: say('Да, 6 метров дубового багета выдано сегодня.'),
    reads: /6 метров дубового багета выдано сегодня/,
  },
  {
    said: 'Переименуй паспарту в «Паспарту белое»',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Паспарту', {
          name: 'Паспарту белое',
          category: '',
          quantity: 0,
          unit: '',
          status: 'available',
          section_id: '',
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Паспарту', { name: 'Паспарту белое' })]),
    ],
    rows: { Паспарту: { name: 'Паспарту белое' } },
  },
  {
    said: 'Выручка за день 7200, в кассу',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Касса', { quantity: 7200 })]),
      paid('Касса', 'received', 7200, 'Выручка'),
    ],
    rows: { '+received Касса': { amount: 7200 }, Касса: { quantity: 18_200 } },
  },
  {
    said: 'Перенеси из кладовой в мастерскую 5 литров белой краски',
    answers: moved('Краска белая', 'transferred', 5, { target_location: 'Мастерская' }, 'Мастерская'),
    rows: MOVED_PAINT,
  },
  {
    said: 'К обрезкам добавь ещё Артура, пусть поможет Вере',
    answers: [
      edited('Разобрать обрезки', { assignee_name: 'Артур Нестеров' }),
      call(['UPDATE_TASK_ASSIGNEES', task('Разобрать обрезки', { assignee_names: 'Артур Нестеров', mode: 'add' })]),
    ],
    rows: { 'Разобрать обрезки': { people: 'Артур Нестеров, Вера Климова' } },
  },
  {
    said: 'В акте для музея исправь: рам было 14',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        { title_match: 'акт музей', title: '', subtitle: '', content: '<p>Изготовлено 14 рам.</p>', parent_title: '' },
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Акт для музея'), content: '<p>Изготовлено 14 рам.</p>' }),
      ]),
    ],
    rows: { 'Акт для музея': { text: '<p>Изготовлено 14 рам.</p>' } },
  },
];

/**
 * Hands out the workspace and both lists as one place. The two lists lean on the same starting
 * numbers, so a new paint quantity affects the shared transfer result as well as the slip that
 * receives 4 litres. The cash box behaves alike: its 11 000 leads to 20 500, 9800 and 18 200 in
 * different cases. Adding another good with an existing name would make that name ambiguous, as
 * the paint already is, and row keys without a shelf might no longer point at one record.
 */
export const FRAMING_WORKSHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
