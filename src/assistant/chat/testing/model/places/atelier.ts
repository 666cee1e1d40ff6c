/*
 * Sets up a sewing workshop as the opening state for scripted talks with a played model, with
 * requests answered properly and slips answered wrongly or in an odd form. Some answers first
 * query the workspace and then conclude from a pattern, so the order inside their arrays matters.
 * The wedding dress steps and the repeated zip issue are shared constants used by the cases.
 * Expected rows start from the same opening figures in each case and check no due dates.
 */
import { call, say } from '../playedModel.ts';
import type { RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, edited, moved, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Two past moves serve as answers to later questions: the issue of 4 zips explains where the last
 * ones went, and the 1200 for the iron is what the sum query should find. Changing their notes or
 * amounts breaks those cases. The stock of 60 zips already allows for the 4 issued.
 */
const SPACE: Space = {
  staff: ['Вера Кузьмина', 'Нина Орехова'],
  shelves: ['Раскройная', 'Стеллаж', 'Примерочная'],
  goods: [
    ['Шёлк синий', 14, 'м', 'Раскройная'],
    ['Шерсть костюмная', 32, 'м', 'Раскройная', { min_quantity: 10 }],
    ['Подкладка вискозная', 45, 'м', 'Раскройная'],
    ['Флизелин', 20, 'м', 'Раскройная'],
    ['Молния потайная', 60, 'шт', 'Стеллаж'],
    ['Пуговицы костюмные', 240, 'шт', 'Стеллаж'],
    ['Нитки чёрные', 18, 'шт', 'Стеллаж'],
    ['Оверлок', 1, 'шт', 'Раскройная', { category: 'tool' }],
    ['Манекен', 3, 'шт', 'Примерочная', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Расчётный счёт': 96_000 },
  debts: { 'Долг фабрике': 27_000 },
  moves: [
    ['Молния потайная', 'issued', 4, { source_location: 'Стеллаж', note: 'платье Ларионовой' }],
    ['Касса', 'consumed', 1200, { note: '[Статья: Ремонт] починка утюга' }],
  ],
  tasks: [
    ['Подшить брюки', 'Вера Кузьмина', { dueIn: 8 }],
    [
      'Сшить свадебное платье',
      'Нина Орехова',
      {
        priority: 'critical',
        dueIn: 12,
        estimated_hours: 30,
        steps: ['Снять мерки', 'Раскроить', 'Первая примерка'],
      },
    ],
    ['Заказать молнии'],
    ['Отдать пальто заказчице', 'Вера Кузьмина', { priority: 'high', dueIn: 0 }],
    ['Поменять иглы в оверлоке', 'Нина Орехова'],
  ],
  documents: { Прайс: '<p>Подшить брюки — 600 ₽. Заменить молнию — 900 ₽.</p>' },
};

/**
 * These must match the wedding dress steps in SPACE, text for text and in the same order, because
 * the rows expect this list with one new step at its end. Changing one copy alone would make the
 * expected list disagree with the opening state.
 */
const STEPS = ['Снять мерки', 'Раскроить', 'Первая примерка'];
/**
 * Wraps each text in an object with a text field, the shape the checklist edit takes:
 * steps('Раскроить') gives { checklist: [{ text: 'Раскроить' }] }. Order is kept, and a call
 * without arguments gives an empty checklist.
 */
const steps = (...texts: string[]) => ({ checklist: texts.map((text) => ({ text })) });

/**
 * The lining question needs 12 × 1.5 = 18 m against 45 in stock; its closing answer looks for the
 * card name followed by 45 on the same line, so both must change with SPACE. The factory payment
 * lowers two balances, 96 000 to 86 000 and 27 000 to 17 000. The coat case expects both a comment
 * and a closed task from one answer.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Пришла шерсть, 25 метров',
    answers: moved('Шерсть костюмная', 'received', 25, { target_location: 'Раскройная' }),
    rows: { '+received Шерсть костюмная': { amount: 25 }, 'Шерсть костюмная': { quantity: 57 } },
  },
  {
    said: 'Хватит ли подкладки на 12 пиджаков, если на каждый уходит полтора метра?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Подкладка' }]),
      conclude(/Подкладка вискозная.*45/, 'Хватит: нужно 18 м, а есть 45.'),
    ],
    reads: /нужно 18/,
  },
  {
    said: 'К свадебному платью добавь пункт «Вторая примерка»',
    answers: edited('Сшить свадебное платье', steps(...STEPS, 'Вторая примерка')),
    rows: { 'Сшить свадебное платье': { steps: [...STEPS, 'Вторая примерка'] } },
  },
  {
    said: 'Погаси фабрике десять тысяч с расчётного счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг фабрике'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг фабрике': { amount: 10_000 },
      'Расчётный счёт': { quantity: 86_000 },
      'Долг фабрике': { quantity: 17_000 },
    },
  },
  {
    said: 'Пальто заказчице отдали, она довольна',
    answers: call(
      ['ADD_TASK_COMMENT', task('Отдать пальто заказчице', { content: 'Пальто отдали, заказчица довольна' })],
      ['UPDATE_TASK_DRAFT', task('Отдать пальто заказчице', { status: 'done' })],
    ),
    rows: {
      'Отдать пальто заказчице': { status: 'done' },
      '+comment Отдать пальто заказчице': { text: 'Пальто отдали, заказчица довольна' },
    },
  },
];

/**
 * Used twice within a single answer, so the two calls are identical in every field. One issue is
 * expected from them: 60 - 6 = 54, where counting both would give 48.
 */
const SIX_ZIPS = {
  event_type: 'issued',
  quantity_change: 6,
  asset_name: 'Молния потайная',
  target_location: 'Нина Орехова',
};

/**
 * Cash handed over for the debt is played as a plain expense, yet the rows want both sides
 * lowered: 18 500 - 5000 = 13 500 and 27 000 - 5000 = 22 000. A null row means the task should be
 * gone; that answer gives a bare id in place of a list and adds all: true, though one task was
 * named. The steaming step is sent alone as a plain string, but the three old steps are expected
 * to stay ahead of it.
 */
const SLIPS: RequestCase[] = [
  {
    // The new card holds what its receipt brings.
    said: 'Привезли 20 метров бархата, положили в раскройную',
    answers: call(
      ['CREATE_ASSET_DRAFT', { name: 'Бархат', quantity: 20, unit: 'м', section_name: 'Раскройная' }],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 20, asset_name: 'Бархат', target_location: 'Раскройная' },
      ],
    ),
    rows: {
      '+item Бархат': { quantity: 20, unit: 'м', shelf: 'Раскройная' },
      '+received Бархат': { amount: 20, to: 'Раскройная' },
    },
  },
  {
    said: 'Отдали из кассы пять тысяч долга фабрике',
    answers: paid('Касса', 'issued', 5000, 'долг фабрике'),
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+consumed Долг фабрике': { amount: 5000 },
      Касса: { quantity: 13_500 },
      'Долг фабрике': { quantity: 22_000 },
    },
  },
  {
    said: 'Пальто отдали, заказчица довольна',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Отдать пальто заказчице', { status: 'done' })],
      ['ADD_TASK_COMMENT', task('Отдать пальто заказчице', { content: 'Заказчица довольна' })],
    ),
    rows: {
      'Отдать пальто заказчице': { status: 'done' },
      '+comment Отдать пальто заказчице': { text: 'Заказчица довольна' },
    },
  },
  {
    said: 'Выдай Нине четыре метра синего шёлка',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issue', quantity_change: '4 м', asset_name: 'синий шёлк', target_location: 'Нина' },
      ]),
      moved('Шёлк синий', 'issued', 4, { target_location: 'Нина Орехова' }),
    ],
    rows: { '+issued Шёлк синий': { amount: 4 }, 'Шёлк синий': { quantity: 10 } },
  },
  {
    said: 'Иглы в оверлоке пусть поменяет Вера',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Поменять иглы', { assignee_ids: ['Вера'], mode: 'set' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Поменять иглы', { assignee_names: 'Вера Кузьмина', mode: 'replace' })]),
    ],
    rows: { 'Поменять иглы в оверлоке': { people: 'Вера Кузьмина', status: 'todo' } },
  },
  {
    said: 'Удали задачу про молнии',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: ref('Заказать молнии'), all: true })]),
    rows: { 'Заказать молнии': null },
  },
  {
    said: 'Сколько мы отдали за починку утюга?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          search: 'починка утюга',
          event_type: '',
          event_types: [],
          from: '',
          to: '',
          asset_id: '',
          domain: 'money',
        },
      ]),
      conclude(/1\s?200/, 'За починку утюга отдали 1200 рублей.'),
    ],
    reads: /1\s?200/,
  },
  {
    said: 'Вера закончила с брюками',
    answers: [
      written(
        ({ ref }) =>
          `<think>\nЗадача «Подшить брюки» выполнена, надо сменить состояние.\n</think>\n\n{"name": "PROPOSE_STATUS_CHANGE", "parameters": {"entity_type": "task", "entity_id": "${ref('Подшить брюки')}", "proposed_status": "completed"}}`,
      ),
      edited('Подшить брюки', { status: 'done' }),
    ],
    rows: { 'Подшить брюки': { status: 'done' } },
  },
  {
    said: 'В свадебное платье добавь пункт «Отпарить»',
    answers: edited('Сшить свадебное платье', { checklist: ['Отпарить'] }),
    rows: { 'Сшить свадебное платье': { steps: [...STEPS, 'Отпарить'] } },
  },
  {
    said: 'Молнии я уже заказала',
    answers: [
      call(['UPDATE_TASK_DRAFT', { title_match: 'Молнии', status: 'выполнена' }]),
      edited('Заказать молнии', { status: 'done' }),
    ],
    rows: { 'Заказать молнии': { status: 'done' } },
  },
  {
    said: 'Нина забрала шесть молний',
    answers: call(['CREATE_INVENTORY_EVENT_DRAFT', SIX_ZIPS], ['CREATE_INVENTORY_EVENT_DRAFT', SIX_ZIPS]),
    rows: { '+issued Молния потайная': { amount: 6, to: 'Нина Орехова' }, 'Молния потайная': { quantity: 54 } },
  },
  {
    said: 'На что ушли последние молнии?',
    answers: say('Последние четыре молнии выданы на платье Ларионовой.'),
    reads: /Ларионовой/,
  },
];

/**
 * Both lists start from this one space, so a changed opening number has to be followed through
 * requests and slips alike; 'Долг фабрике', for example, ends at 17 000 in one and 22 000 in the
 * other.
 */
export const ATELIER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
