/*
 * Holds a cleaning company's workspace and its played conversations, many of which hinge on vague
 * speech: amounts without units, nicknames, and requests that lack a detail. The outcome is either
 * a change in the rows or, when a needed fact is missing, a reply that asks for it and no change
 * at all. Answers are built from the shared helpers and resolve ids during play. One more step
 * runs at load time, after the slips are declared: it turns a message containing a spaced slash
 * into separate turns.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, money, moved, movement, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Tool name for a stock or money movement, used as the first element of a call tuple. It serves
 * answers that moved() does not cover, such as two movements in one reply, money with a note, or
 * deliberately raw arguments. The story where the model writes its call as plain text spells the
 * name out inside the string, so a rename has to be made there as well.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * The bracketed labels in the money notes are part of the data: the question about how much the
 * client paid searches for "Плаза" and expects 45 000, which comes from the December payment's
 * note. Opening figures already reflect the moves, so rags start at 200 even though 30 were
 * written off. The window task's two steps are also a baseline, since one slip adds a third after
 * them and another ticks both. The invoice task has no assignee and is one day overdue.
 */
const SPACE: Space = {
  staff: ['Оксана Литвин', 'Сергей Туманов', 'Наталья Бойко'],
  shelves: ['База', 'Машина'],
  goods: [
    ['Средство для стёкол', 24, 'л', 'База'],
    ['Средство для пола', 18, 'л', 'База', { min_quantity: 5 }],
    ['Тряпки', 200, 'шт', 'База'],
    ['Перчатки резиновые', 90, 'пар', 'База'],
    ['Мешки для мусора', 600, 'шт', 'База'],
    ['Губки', 150, 'шт', 'Машина'],
    ['Пылесос', 4, 'шт', 'База', { category: 'tool' }],
    ['Стремянка', 2, 'шт', 'Машина', { category: 'tool' }],
  ],
  accounts: { Наличные: 31_000, 'Счёт в банке': 205_000 },
  debts: { 'Долг за машину': 320_000 },
  moves: [
    ['Счёт в банке', 'received', 45_000, { note: '[Контрагент: Офис Плаза] уборка за декабрь' }],
    ['Наличные', 'issued', 2300, { note: '[Статья: Топливо] бензин' }],
    ['Тряпки', 'written_off', 30, { source_location: 'База', note: 'износились' }],
  ],
  tasks: [
    ['Помыть окна в Плазе', 'Оксана Литвин', { dueIn: 1, steps: ['Взять стремянку', 'Предупредить охрану'] }],
    ['Убрать склад Марины', 'Сергей Туманов', { dueIn: 3 }],
    ['Купить новый пылесос', 'Анна Крылова', { dueIn: 12 }],
    ['Отправить счёт Плазе', undefined, { dueIn: -1 }],
    ['Генеральная уборка школы', 'Наталья Бойко', { dueIn: 6, priority: 'high' }],
  ],
  documents: { 'Договор с Плазой': '<p>Уборка дважды в неделю, 45 000 ₽ в месяц.</p>' },
};

/**
 * Each message here gets one answer that is correct as played, though the wording needs working
 * out. "Сорок пять" means 45 000, taking the bank from 205 000 to 250 000. Ten pairs for each of
 * two people is one issue of 20, leaving 70 of 90. A hundred bags taken and half returned is
 * recorded as a net issue of 50, leaving 550. Writing off both stepladders expects a quantity of
 * 0, not null, because the item itself stays. Asking to order floor cleaner creates a task and
 * moves no stock.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Плаза перевела за январь сорок пять, на банк',
    answers: call([MOVE, money('Счёт в банке', 'received', 45_000, 'Плаза, январь')]),
    rows: { '+received Счёт в банке': { amount: 45_000 }, 'Счёт в банке': { quantity: 250_000 } },
  },
  {
    said: 'Сергей уволился, его задачи отдай Оксане',
    answers: edited('Убрать склад Марины', { assignee_name: 'Оксана Литвин' }),
    rows: { 'Убрать склад Марины': { people: 'Оксана Литвин', status: 'todo' } },
  },
  {
    said: 'Стремянка шатается, списываем обе',
    answers: moved('Стремянка', 'written_off', 2, { note: 'шатается' }),
    rows: { '+written_off Стремянка': { amount: 2 }, Стремянка: { quantity: 0 } },
  },
  {
    said: 'Девочкам выдали по 10 пар перчаток, обеим',
    answers: moved('Перчатки резиновые', 'issued', 20, { target_location: 'Оксана и Наталья' }),
    rows: { '+issued Перчатки резиновые': { amount: 20 }, 'Перчатки резиновые': { quantity: 70 } },
  },
  {
    said: 'В школу поедут Наташа с Сергеем',
    answers: edited('Генеральная уборка школы', { assignee_name: 'Наталья Бойко, Сергей Туманов' }),
    rows: { 'Генеральная уборка школы': { people: 'Наталья Бойко, Сергей Туманов' } },
  },
  {
    said: 'Химия для пола на исходе, закажи к понедельнику',
    answers: create('Заказать средство для пола', { due_date: dayIn(daysTo(MONDAY)) }),
    rows: { '+task Заказать средство для пола': { due: due(daysTo(MONDAY)) } },
  },
  {
    said: 'Окна перенесли, заказчик просит послезавтра',
    answers: edited('Помыть окна в Плазе', { due_date: dayIn(2) }),
    rows: { 'Помыть окна в Плазе': { due: due(2) } },
  },
  {
    said: 'Мешков взяли сотню, половину вернули',
    answers: moved('Мешки для мусора', 'issued', 50, { target_location: 'Выезд' }),
    rows: { '+issued Мешки для мусора': { amount: 50 }, 'Мешки для мусора': { quantity: 550 } },
  },
];

/**
 * An empty rows object with a reads pattern means nothing may be recorded and the reply must ask,
 * even though the scripted answer contains a call; "Купи губки" gives no quantity, so the played
 * 10 must not reach the stock. Elsewhere a single flawed answer has to end in the right change: 2
 * packs of 50 rags count as 100, bringing 200 to 300, and the unknown status "postponed" ends as
 * "blocked". Gloves for two people are two issues of 1, so the plus row shows 1 while the stock
 * drops from 90 to 88.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Счёт Плазе отправили',
    answers: call([MOVE, money('Счёт в банке', 'issued', 45_000, 'Счёт Плазе')]),
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Сергей забрал пылесос и стремянку',
    answers: [
      call([MOVE, movement('Пылесос', 'issued', 1, { target_location: 'Сергей Туманов' })]),
      call(
        [MOVE, movement('Пылесос', 'issued', 1, { target_location: 'Сергей Туманов' })],
        [MOVE, movement('Стремянка', 'issued', 1, { target_location: 'Сергей Туманов' })],
      ),
    ],
    rows: {
      '+issued Пылесос': { amount: 1 },
      Пылесос: { quantity: 3 },
      '+issued Стремянка': { amount: 1 },
      Стремянка: { quantity: 1 },
    },
  },
  {
    said: 'Школу перенесли на субботу',
    answers: edited('Генеральная уборка школы', {
      ...EMPTY_TASK,
      due_date: dayIn(daysTo(SATURDAY) + 7),
      title: 'Генеральная уборка школы',
    }),
    rows: { 'Генеральная уборка школы': { due: due(daysTo(SATURDAY) + 7) } },
  },
  {
    said: 'Плаза заплатила 45 тысяч',
    answers: call([
      MOVE,
      { event_type: 'received', quantity_change: 45_000, asset_id: 'Плаза', source_location: 'Плаза' },
    ]),
    reads: /На какой счёт|счёт/i,
    rows: {},
  },
  {
    said: 'Наташа берёт склад Марины',
    answers: edited('Убрать склад Марины', { assignee_name: 'Марина' }),
    rows: { 'Убрать склад Марины': { people: 'Наталья Бойко', status: 'todo' } },
  },
  {
    said: 'Мешков осталось штук сто',
    answers: call(['UPDATE_ASSET_DRAFT', item('Мешки для мусора', { ...EMPTY_ITEM, quantity: 100, unit: 'шт' })]),
    rows: { 'Мешки для мусора': { quantity: 100 } },
  },
  {
    said: 'Купи губки',
    answers: call([MOVE, movement('Губки', 'received', 10)]),
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Оксане и Наташе выдай по паре перчаток',
    answers: [
      call([MOVE, movement('Перчатки резиновые', 'issued', 1, { target_location: 'Оксана Литвин' })]),
      call(
        [MOVE, movement('Перчатки резиновые', 'issued', 1, { target_location: 'Оксана Литвин' })],
        [MOVE, movement('Перчатки резиновые', 'issued', 1, { target_location: 'Наталья Бойко' })],
      ),
    ],
    rows: { '+issued Перчатки резиновые': { amount: 1 }, 'Перчатки резиновые': { quantity: 88 } },
  },
  {
    said: 'Окна в Плазе помыли, стремянку вернули',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Помыть окна в Плазе', {
        status: 'done',
        checklist: [
          { text: 'Взять стремянку', done: true },
          { text: 'Предупредить охрану', done: true },
        ],
      }),
    ]),
    rows: { 'Помыть окна в Плазе': { status: 'done' } },
  },
  {
    said: 'Пролили литра два средства для пола',
    answers: call([
      MOVE,
      ({ ref }) => ({
        event_type: 'consumed',
        quantity_change: 2,
        asset_id: ref('Средство для стёкол'),
        note: 'пролили',
      }),
    ]),
    reads: /./,
    rows: { '+consumed Средство для пола': { amount: 2 }, 'Средство для пола': { quantity: 16 } },
  },
  {
    said: 'Заправились на 1800 наличными',
    answers: call([MOVE, money('Счёт в банке', 'issued', 1800, '[Статья: Топливо] заправка')]),
    rows: { '+issued Наличные': { amount: 1800 }, Наличные: { quantity: 29_200 } },
  },
  {
    said: 'Запиши на четверг выезд в Химки, поедет Сергей',
    answers: create('Выезд в Химки', {
      due_date: dayIn(daysTo(THURSDAY) + 1),
      assignee_name: 'Сергей Туманов',
      estimated_hours: 8,
      checklist: ['Собрать инвентарь', 'Проверить адрес'],
    }),
    rows: { '+task Выезд в Химки': { people: 'Сергей Туманов', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Сколько нам заплатила Плаза?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'inventory_events', operation: 'sum', event_type: 'income', search: 'Плаза', date_field: 'created_at' },
    ]),
    reads: /45\s?000/,
  },
  {
    said: 'Кто моет окна?',
    answers: say('Окна в Плазе моет Оксана Литвин.'),
    reads: /Оксана/,
  },
  {
    said: 'Добавь в окна: взять скребок',
    answers: edited('Помыть окна в Плазе', { checklist: 'взять скребок' }),
    rows: { 'Помыть окна в Плазе': { steps: ['Взять стремянку', 'Предупредить охрану', 'взять скребок'] } },
  },
  {
    said: 'За машину внесли 20 000',
    answers: call(['PAY_DEBT', ({ ref }) => ({ quantity_change: 20_000, debt_asset_id: ref('Долг за машину') })]),
    reads: /С какого счёта/,
    rows: {},
  },
  {
    said: 'Переложи двадцать тряпок в машину',
    answers: call(['UPDATE_ASSET_DRAFT', item('Тряпки', { quantity: 20, section_name: 'Машина' })]),
    reads: /\?/,
    rows: {},
  },
  {
    said: 'Напиши Плазе благодарность в ворде',
    answers: call([
      'GENERATE_DOCUMENT',
      { title: 'Благодарность', format: 'word', text: 'Уважаемые коллеги! Благодарим вас за сотрудничество.' },
    ]),
    rows: { '+document Благодарность': {} },
  },
  {
    said: 'Договор с Плазой теперь на 50 тысяч',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Договор с Плазой', { title: 'Договор с Плазой на 50 тысяч' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор с Плазой', { content: '<p>Уборка дважды в неделю, 50 000 ₽ в месяц.</p>' }),
      ]),
    ],
    rows: { 'Договор с Плазой': { text: '<p>Уборка дважды в неделю, 50 000 ₽ в месяц.</p>' } },
  },
  {
    said: 'Поставь Сереже задачу / забрать форму из химчистки',
    answers: [say('Какую задачу поставить Сергею?'), create('Забрать форму из химчистки', { assignee_name: 'Сергей' })],
    rows: { '+task Забрать форму из химчистки': { people: 'Сергей Туманов' } },
  },
  {
    said: 'Выдали Оксане 5 литров для стёкол',
    answers: written(
      ({ ref }) =>
        `Я запишу выдачу.\n\nCREATE_INVENTORY_EVENT_DRAFT\n- event_type: issued\n- quantity_change: 5\n- asset_id: ${ref('Средство для стёкол')}\n- target_location: Оксана Литвин`,
    ),
    rows: { '+issued Средство для стёкол': { amount: 5 }, 'Средство для стёкол': { quantity: 19 } },
  },
  {
    said: 'Склад Марины уберём позже, пока неясно когда',
    answers: edited('Убрать склад Марины', { due_date: 'позже', status: 'postponed' }),
    rows: { 'Убрать склад Марины': { status: 'blocked' } },
  },
  {
    said: 'Тряпок пришло 100, две пачки по 50',
    answers: moved('Тряпки', 'received', 2),
    rows: { '+received Тряпки': { amount: 100 }, Тряпки: { quantity: 300 } },
  },
];
// Splits a one-string message at " / " into successive user turns, changing the story objects in
// place. The uniform story becomes two turns, the request and then the task's name, which lines up
// with its two answers. Messages that are already arrays are skipped by the typeof check, and a
// slash without spaces on both sides is left alone. REQUESTS is not processed, so there a spaced
// slash would stay in the text.
for (const story of SLIPS)
  if (typeof story.said === 'string' && story.said.includes(' / ')) story.said = story.said.split(' / ');

/**
 * Holds the same SLIPS array the loop has just changed, so readers of slips see the split
 * messages. Importing the module runs that loop once; a second pass would change nothing, since
 * split messages are no longer strings.
 */
export const CLEANERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
