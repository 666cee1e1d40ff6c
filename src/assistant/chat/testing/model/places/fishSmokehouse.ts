/*
 * Describes a fish smokehouse as plain data, with phrases said to an assistant, the scripted
 * answers to them and the results expected. Besides requests that change records, it has questions
 * that change nothing: those give a reads pattern for the reply instead of rows, and one
 * conversation uses both. Answers range from spoken replies and tool calls to raw text that
 * contains a call. Names, balances and due dates in the opening state feed both lists, so a change
 * there can invalidate a reply's wording as well as a row's number.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Several goods differ by a single word or size: two kinds of wood chips, two bag sizes, cold and
 * hot smoked mackerel. That is what makes a bare request for chips need a follow-up question.
 * Balances already reflect the listed moves: alder chips stay at 12 after the recorded issue of 2,
 * and one more bag taken leaves 11. A negative dueIn lies in the past and 0 is today, so the lease
 * renewal at -2 is the single overdue task. Giving another task a negative value would make the
 * scripted reply about one overdue task untrue.
 */
const SPACE: Space = {
  staff: ['Роман Дёмин', 'Галина Сомова'],
  shelves: ['Морозилка', 'Склад', 'Прилавок'],
  goods: [
    ['Скумбрия мороженая', 60, 'кг', 'Морозилка', { min_quantity: 20 }],
    ['Горбуша мороженая', 35, 'кг', 'Морозилка'],
    ['Скумбрия х/к', 18, 'кг', 'Прилавок'],
    ['Скумбрия г/к', 12, 'кг', 'Прилавок'],
    ['Лещ вяленый', 40, 'шт', 'Прилавок'],
    ['Икра щучья 100 г', 14, 'банка', 'Прилавок'],
    ['Щепа ольховая', 12, 'мешок', 'Склад', { min_quantity: 5 }],
    ['Щепа буковая', 4, 'мешок', 'Склад'],
    ['Соль крупная', 75, 'кг', 'Склад'],
    ['Пакеты вакуумные 20х30', 500, 'шт', 'Склад'],
    ['Пакеты вакуумные 30х40', 250, 'шт', 'Склад'],
    ['Термометр-щуп', 2, 'шт', 'Склад', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Счёт ИП': 140_000 },
  debts: { 'Долг Северрыбе': 46_000, 'Долг за аренду': 25_000 },
  moves: [
    ['Щепа ольховая', 'issued', 2, { source_location: 'Склад', target_location: 'Роман Дёмин' }],
    ['Касса', 'consumed', 1_800, { note: 'Бензин для генератора' }],
  ],
  tasks: [
    ['Почистить дымогенератор', 'Роман Дёмин', { dueIn: 2, steps: ['Снять трубу', 'Выскоблить смолу'] }],
    ['Заказать скумбрию', 'Галина Сомова', { dueIn: 4 }],
    ['Сдать пробы в лабораторию', 'Анна Крылова', { priority: 'high', dueIn: 6 }],
    ['Отвезти рыбу в ресторан', 'Роман Дёмин', { dueIn: 0 }],
    ['Заточить ножи'],
    ['Продлить аренду коптильни', 'Анна Крылова', { priority: 'critical', dueIn: -2 }],
  ],
  documents: {
    'Рецепт рассола': '<p>На 10 л воды 800 г соли и 200 г сахара.</p>',
    'Прайс для ресторанов': '<p>Скумбрия х/к 890 ₽ за кг.</p>',
  },
};

/**
 * A conversation in several lines has one answer per line. When Roma takes a bag of chips, the
 * first answer only asks which kind, and the movement comes after the reply, so one issue is
 * expected and alder chips go from 12 to 11. The function form of a call's arguments uses ref to
 * turn a record's name into the identifier the call needs. Paying 15 000 to the supplier lowers
 * both sides: the account from 140 000 to 125 000 and the debt from 46 000 to 31 000. The chips
 * pattern depends on the reply's exact wording and on both balances.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'скумбрии мороженой пришло 40 кило, уже в морозилке',
    answers: moved('Скумбрия мороженая', 'received', 40, { target_location: 'Морозилка' }),
    rows: { '+received Скумбрия мороженая': { amount: 40 }, 'Скумбрия мороженая': { quantity: 100 } },
  },
  {
    said: 'щепы сколько осталось?',
    answers: say('Ольховой 12 мешков, буковой 4.'),
    reads: /12 мешков, буковой 4/,
  },
  {
    said: ['Рома забрал мешок щепы', 'ольховой'],
    answers: [
      say('Какой щепы: ольховой или буковой?'),
      moved('Щепа ольховая', 'issued', 1, { source_location: 'Склад', target_location: 'Роман Дёмин' }),
    ],
    rows: { '+issued Щепа ольховая': { amount: 1, to: 'Роман Дёмин' }, 'Щепа ольховая': { quantity: 11 } },
  },
  {
    said: 'чистку дымогенератора перенеси на субботу',
    answers: edited('Почистить дымогенератор', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Почистить дымогенератор': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'отдала Северрыбе 15 тысяч со счета',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 15_000,
        debt_asset_id: ref('Долг Северрыбе'),
        cash_asset_id: ref('Счёт ИП'),
      }),
    ]),
    rows: {
      '+consumed Счёт ИП': { amount: 15_000 },
      '+consumed Долг Северрыбе': { amount: 15_000 },
      'Счёт ИП': { quantity: 125_000 },
      'Долг Северрыбе': { quantity: 31_000 },
    },
  },
  {
    said: 'в рецепт рассола допиши лавровый лист, 5 штук',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Рецепт рассола'),
        content: '<p>На 10 л воды 800 г соли и 200 г сахара.</p><p>Лавровый лист, 5 штук.</p>',
      }),
    ]),
    rows: {
      'Рецепт рассола': { text: '<p>На 10 л воды 800 г соли и 200 г сахара.</p><p>Лавровый лист, 5 штук.</p>' },
    },
  },
  {
    said: 'Гале на завтра к 10 утра принять машину с горбушей',
    answers: create('Принять машину с горбушей', { assignee_name: 'Галина Сомова', due_date: `${dayIn(1)}T10:00` }),
    rows: { '+task Принять машину с горбушей': { people: 'Галина Сомова', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: ['что у меня просрочено?', 'перенеси на пятницу'],
    answers: [
      say('Просрочена одна задача: «Продлить аренду коптильни».'),
      edited('Продлить аренду коптильни', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Продлить аренду коптильни': { due: due(daysTo(FRIDAY)) } },
    reads: /Продлить аренду коптильни/,
  },
];

/**
 * Slips include wrong tools, bad values and calls written as text. Delivered salmon is first set
 * to 25, then received, giving 35 plus 25, or 60. For chips, 7 is the balance after delivery, not
 * the amount: 4 plus 3. Three jars at 600 bring 1800, so the till goes from 18 500 to 20 300.
 * Splitting, reversing and joining a date turns 2030-01-05 into 05.01.2030. For the new oily fish,
 * the client_ref and asset_ref share one label, tying the receipt to the item created beside it;
 * its stock is 15, not 30.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пришла горбуша 25 кг',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Горбуша мороженая', { quantity: 25, unit: 'кг' })]),
      moved('Горбуша мороженая', 'received', 25),
    ],
    rows: { '+received Горбуша мороженая': { amount: 25 }, 'Горбуша мороженая': { quantity: 60 } },
  },
  {
    said: 'Галя взяла 50 пакетов 20 на 30',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'issued',
          quantity_change: '50 шт',
          asset_name: 'пакеты вакуумные 20x30',
          target_location: 'Галя',
        },
      ]),
      moved('Пакеты вакуумные 20х30', 'issued', 50, { target_location: 'Галина Сомова' }),
    ],
    rows: { '+issued Пакеты вакуумные 20х30': { amount: 50 }, 'Пакеты вакуумные 20х30': { quantity: 450 } },
  },
  {
    said: 'ножи заточили',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Заточить ножи', status: 'done' }]),
    rows: { 'Заточить ножи': { status: 'done' } },
  },
  {
    said: 'лабораторию подвинь на завтра',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        task('Сдать пробы в лабораторию', {
          ...EMPTY_TASK,
          title: 'Сдать пробы в лабораторию',
          due_date: dayIn(1).split('-').reverse().join('.'),
        }),
      ]),
      edited('Сдать пробы в лабораторию', { due_date: dayIn(1) }),
    ],
    rows: { 'Сдать пробы в лабораторию': { due: due(1) } },
  },
  {
    said: 'продали 3 банки икры по 600, деньги в кассу',
    answers: [
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Икра щучья 100 г', 'issued', 3, { target_location: 'покупатель', note: '', unit: 'банка' }),
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          { event_type: 'received', quantity_change: '1 800 ₽', asset_name: 'касса', note: 'икра' },
        ],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Икра щучья 100 г', 'issued', 3, { target_location: 'покупатель' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Касса', 'received', 1800, { note: 'икра' })],
      ),
    ],
    rows: {
      '+issued Икра щучья 100 г': { amount: 3 },
      'Икра щучья 100 г': { quantity: 11 },
      '+received Касса': { amount: 1800 },
      Касса: { quantity: 20_300 },
    },
  },
  {
    said: 'закрыли долг за аренду, 25 тыщ со счёта',
    answers: paid('Счёт ИП', 'issued', 25_000, 'Долг за аренду'),
    rows: {
      '+consumed Счёт ИП': { amount: 25_000 },
      '+consumed Долг за аренду': { amount: 25_000 },
      'Счёт ИП': { quantity: 115_000 },
      'Долг за аренду': { quantity: 0 },
    },
  },
  {
    said: 'сняла 10 тысяч со счёта, положила в кассу',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Счёт ИП', 'transferred', 10_000, { source_location: 'Счёт ИП', target_location: 'Касса' }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Счёт ИП'), to_asset_id: ref('Касса'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Счёт ИП': { amount: 10_000 },
      '+received Касса': { amount: 10_000 },
      'Счёт ИП': { quantity: 130_000 },
      Касса: { quantity: 28_500 },
    },
  },
  {
    said: 'напомни мне завтра купить лампочку в коптильню',
    answers: [
      call(['REMEMBER_FACT', { title: 'Купить лампочку в коптильню' }]),
      create('Купить лампочку в коптильню', { due_date: dayIn(1), assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Купить лампочку в коптильню': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'соли сколько',
    answers: heard(
      /75/,
      'Соли 75 кг.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'assets', operation: 'sum', search: 'соль', status: 'todo', event_types: [], from: '', to: '' },
      ]),
    ),
    reads: /75/,
  },
  {
    said: 'рыбу в ресторан отвезли',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        { entity_type: 'tasks', entity_id: 'Отвезти рыбу в ресторан', proposed_status: 'выполнена' },
      ]),
      edited('Отвезти рыбу в ресторан', { status: 'done' }),
    ],
    rows: { 'Отвезти рыбу в ресторан': { status: 'done' } },
  },
  {
    said: 'спиши 2 кг скумбрии холодного копчения, заветрилась',
    answers: [
      // The letter before the number is a Latin one.
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'written_off',
          quantity_change: 2,
          asset_id: ref('Скумбрия х/к')?.replace('с', 'c'),
          reason: 'заветрилась',
        }),
      ]),
      moved('Скумбрия х/к', 'written_off', 2, { note: 'заветрилась' }),
    ],
    rows: { '+written_off Скумбрия х/к': { amount: 2 }, 'Скумбрия х/к': { quantity: 16 } },
  },
  {
    said: 'соль крупную назови соль морская',
    answers: call(['UPDATE_ASSET_DRAFT', item('Соль крупная', { ...EMPTY_ITEM, name: 'Соль морская', clear: [] })]),
    rows: { 'Соль крупная': { name: 'Соль морская' } },
  },
  {
    said: 'заведи щепу яблоневую, 6 мешков',
    answers: [
      written(
        () =>
          '```json\n{"name": "CREATE_ASSET_DRAFT", "parameters": {"name": "Щепа яблоневая", "quantity": "6", "unit": "мешков"}}\n```',
      ),
      call(['CREATE_ASSET_DRAFT', { name: 'Щепа яблоневая', quantity: 6, unit: 'мешок' }]),
    ],
    rows: { '+item Щепа яблоневая': { quantity: 6 } },
  },
  {
    said: 'привезли новую позицию, масляная рыба 15 кг, положили в морозилку',
    answers: [
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Масляная рыба', unit: 'кг', section_name: 'морозилка', quantity: 0 }],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          {
            event_type: 'received',
            quantity_change: 15,
            asset_name: 'масляная рыба',
            asset_ref: '',
            target_location: 'Морозилка',
          },
        ],
      ),
      call(
        ['CREATE_ASSET_DRAFT', { name: 'Масляная рыба', unit: 'кг', section_name: 'Морозилка', client_ref: 'fish' }],
        ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 15, asset_ref: 'fish' }],
      ),
    ],
    rows: {
      '+item Масляная рыба': { quantity: 15, shelf: 'Морозилка' },
      '+received Масляная рыба': { amount: 15 },
    },
  },
  {
    said: 'рыбу в ресторан пусть Галя везёт',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Отвезти рыбу в ресторан', { assignee_name: 'Галя', due_date: '', status: 'todo' }),
    ]),
    rows: { 'Отвезти рыбу в ресторан': { people: 'Галина Сомова', status: 'todo' } },
  },
  {
    said: ['привезли 3 мешка щепы', 'буковой'],
    answers: [
      say('Какой щепы?'),
      moved('Щепа буковая', 'received', 7, { target_location: 'Склад' }),
      moved('Щепа буковая', 'received', 3, { target_location: 'Склад' }),
    ],
    rows: { '+received Щепа буковая': { amount: 3 }, 'Щепа буковая': { quantity: 7 } },
  },
  {
    said: 'надо сделать рассол, Рома пусть завтра',
    answers: [
      written(
        () =>
          '<tool_call>\n{"name": "CREATE_TASK_DRAFT", "arguments": {"title": "Сделать рассол", "assignee_name": "Рома", "due_date": "завтра", "priority": ""}}\n</tool_call>',
      ),
      create('Сделать рассол', { assignee_name: 'Роман Дёмин', due_date: dayIn(1) }),
    ],
    rows: { '+task Сделать рассол': { people: 'Роман Дёмин', due: due(1) } },
  },
  {
    said: 'сколько мы должны северрыбе',
    answers: heard(
      /46\s?000/,
      'Северрыбе должны 46 000 ₽.',
      call(['QUERY_WORKSPACE', { entity: 'debts', operation: 'sum', search: 'северрыбе' }]),
    ),
    reads: /46\s?000/,
  },
  {
    said: 'удали задачу про ножи',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['Заточить ножи'], all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Заточить ножи')] })]),
    ],
    rows: { 'Заточить ножи': null },
  },
  {
    said: 'в прайс для ресторанов добавь скумбрию г/к по 750',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({ id: ref('Прайс для ресторанов'), content: 'Скумбрия г/к 750 ₽ за кг.' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        ({ ref }) => ({
          id: ref('Прайс для ресторанов'),
          content: '<p>Скумбрия х/к 890 ₽ за кг.</p><p>Скумбрия г/к 750 ₽ за кг.</p>',
        }),
      ]),
    ],
    rows: { 'Прайс для ресторанов': { text: '<p>Скумбрия х/к 890 ₽ за кг.</p><p>Скумбрия г/к 750 ₽ за кг.</p>' } },
  },
];

/**
 * Expected balances start afresh from the opening state: the account's 140 000 becomes 125 000,
 * 115 000 or 130 000 depending on the request, never a running total. Some rows mark special
 * endings. A debt paid in full keeps its row with quantity 0, whereas the deleted knife task is
 * expected as null. A renamed item is still looked up under its old name, with the new one given
 * as a field. In the supplier debt pattern, the optional whitespace accepts both 46 000 and 46000,
 * so the reply's number formatting may vary that much.
 */
export const FISH_SMOKEHOUSE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
