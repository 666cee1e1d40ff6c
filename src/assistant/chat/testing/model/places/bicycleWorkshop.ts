/*
 * Describes a repair shop as test data and plays chats against it, first with answers that are
 * right at once, then with answers that go wrong in wording, arguments or choice of tool. The
 * opening state feeds both lists: the played answers point at its goods, accounts and tasks by
 * name, and the expected rows are its numbers after a single case. Cases are therefore
 * independent, and the cash desk counts from 14_800 in each one that touches it. Relative days are
 * computed when the module loads and are used on both the answering and the expecting side, so
 * they agree with each other.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { conclude, create, edited, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The helmet is listed twice on purpose of the sale case: 6 on the display shelf and 17 in the
 * basement, so a name alone does not settle which row is meant. Selling 2 from the display must
 * leave 6 - 2 = 4 there. Two debts exist as well, so a payment has to pick the rent and not the
 * parts. The unassigned basement task keeps an explicit undefined because the options must stay
 * third in the tuple. Stock already reflects the listed moves: 2 chains were issued earlier, and
 * taking one more is expected to leave 12 - 1 = 11.
 */
const SPACE: Space = {
  staff: ['Артур Назаров', 'Леонид Шубин', 'Вера Котова'],
  shelves: ['Мастерская', 'Подвал', 'Витрина'],
  goods: [
    ['Камера 26', 24, 'шт', 'Мастерская', { min_quantity: 10 }],
    ['Камера 28', 15, 'шт', 'Мастерская'],
    ['Покрышка 28', 8, 'шт', 'Подвал'],
    ['Цепь', 12, 'шт', 'Мастерская', { min_quantity: 4 }],
    ['Тормозные колодки', 40, 'шт', 'Мастерская'],
    ['Смазка', 3, 'л', 'Мастерская'],
    ['Спицы', 300, 'шт', 'Подвал'],
    ['Шлем', 6, 'шт', 'Витрина'],
    ['Шлем', 17, 'шт', 'Подвал'],
    ['Детский велосипед', 4, 'шт', 'Витрина'],
    ['Насос', 3, 'шт', 'Мастерская', { category: 'tool' }],
  ],
  accounts: { Касса: 14_800, Счёт: 73_000 },
  debts: { 'Долг за запчасти': 26_000, 'Долг за аренду': 18_000 },
  moves: [
    ['Цепь', 'issued', 2, { source_location: 'Мастерская', target_location: 'Артур Назаров' }],
    ['Счёт', 'consumed', 4700, { note: 'Реклама в газете' }],
    ['Касса', 'received', 2600, { note: 'Ремонт тандема' }],
  ],
  tasks: [
    ['Перебрать вилку Савельеву', 'Артур Назаров', { dueIn: 1 }],
    ['Собрать детские велосипеды', 'Леонид Шубин', { dueIn: 4, steps: ['Распаковать', 'Поставить колёса'] }],
    ['Заменить тормоза на тандеме', 'Артур Назаров', { priority: 'critical', status: 'in_progress', dueIn: 0 }],
    ['Заказать камеры', 'Вера Котова', { dueIn: 3, description: 'У старого поставщика' }],
    ['Разобрать подвал', undefined, { dueIn: -2 }],
    ['Продлить аренду', 'Анна Крылова', { dueIn: 12 }],
  ],
  documents: {
    'Цены на ремонт': '<p>Замена камеры 400 ₽. Правка колеса 900 ₽.</p>',
    Гарантия: '<p>На ремонт даём три месяца.</p>',
  },
};

/**
 * Every case here has a single scripted answer and should pass without a retry. The tandem case
 * records the outcome as a comment before setting the task to done, and that order matters: in the
 * list below, closing the same task with no outcome must end in a question about the result. The
 * parcel case sends 10:00 with no zone and expects 07:00 in the row, so the row's clock runs three
 * hours behind the spoken time. The tube question changes nothing and is judged by the reply,
 * where 30 bicycles against 24 tubes leaves six short.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'пришли камеры 28, двадцать штук',
    answers: moved('Камера 28', 'received', 20, { target_location: 'Мастерская' }),
    rows: { '+received Камера 28': { amount: 20 }, 'Камера 28': { quantity: 35 } },
  },
  {
    said: 'Артур взял одну цепь',
    answers: moved('Цепь', 'issued', 1, { target_location: 'Артур Назаров' }),
    rows: { '+issued Цепь': { amount: 1, to: 'Артур Назаров' }, Цепь: { quantity: 11 } },
  },
  {
    said: 'что у Артура на сегодня?',
    answers: say('У Артура на сегодня замена тормозов на тандеме.'),
    reads: /тормоз/i,
    readsNot: /Заказать камеры/,
  },
  {
    said: 'на тандеме тормоза готовы, поставили новые колодки. закрывай',
    answers: call(
      ['ADD_TASK_COMMENT', task('Заменить тормоза на тандеме', { content: 'Поставили новые колодки' })],
      ['UPDATE_TASK_DRAFT', task('Заменить тормоза на тандеме', { status: 'done' })],
    ),
    rows: {
      '+comment Заменить тормоза на тандеме': { text: 'Поставили новые колодки' },
      'Заменить тормоза на тандеме': { status: 'done' },
    },
  },
  {
    said: 'за ремонт сегодня взяли 3400, положили в кассу',
    answers: paid('Касса', 'received', 3400, 'За ремонт'),
    rows: { '+received Касса': { amount: 3400 }, Касса: { quantity: 18_200 } },
  },
  {
    said: 'в гарантии поправь, не три месяца а четыре',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Гарантия', { content: '<p>На ремонт даём четыре месяца.</p>' })]),
    rows: { Гарантия: { text: '<p>На ремонт даём четыре месяца.</p>' } },
  },
  {
    said: 'хватит камер 26 на 30 велосипедов, если по одной?',
    answers: say('Не хватит: камер 26 на складе 24, не хватает шести.'),
    reads: /24/,
  },
  {
    said: 'Вере завтра к 10 забрать посылку на почте',
    answers: create('Забрать посылку на почте', { assignee_name: 'Вера Котова', due_date: `${dayIn(1)}T10:00` }),
    rows: { '+task Забрать посылку на почте': { people: 'Вера Котова', due: `${dayIn(1)} 07:00` } },
  },
];

/**
 * Bad first tries must neither stick nor count twice. In the bicycle sale the first try sets cash
 * to 18_000, which would lose the opening 14_800; the end must be 32_800, with 4 - 2 = 2 bicycles
 * although both tries issue 2. Blank fields and a zero quantity sent with a rename are not wishes
 * to clear anything. The basement deadline is turned round by split, reverse and join, so
 * 2030-01-05 would arrive as 05.01.2030 and still has to be understood. A thank-you after the 2000
 * payment must not book it again: 14_800 + 2000 = 16_800.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'вилку савельева перенеси на среду',
    answers: edited('Перебрать вилку Савельеву', { ...EMPTY_TASK, due_date: 'среда' }),
    rows: { 'Перебрать вилку Савельеву': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'колодок привезли 30 штук',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 30, asset_id: '', asset_name: 'колодки', note: '' },
      ]),
      moved('Тормозные колодки', 'received', 30),
    ],
    rows: { '+received Тормозные колодки': { amount: 30 }, 'Тормозные колодки': { quantity: 70 } },
  },
  {
    said: 'продали два детских велосипеда за 18 тысяч, деньги в кассе',
    answers: [
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Детский велосипед', 'issued', 2, { target_location: 'Покупатель', note: 'Продажа' }),
        ],
        ['UPDATE_ASSET_DRAFT', item('Касса', { quantity: 18_000 })],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Детский велосипед', 'issued', 2, { target_location: 'Покупатель' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 18_000, 'Продажа велосипедов')],
      ),
    ],
    rows: {
      '+issued Детский велосипед': { amount: 2 },
      'Детский велосипед': { quantity: 2 },
      '+received Касса': { amount: 18_000 },
      Касса: { quantity: 32_800 },
    },
  },
  {
    said: 'спиши одну покрышку, порезана',
    answers: written(
      ({ ref }) =>
        `\`\`\`json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "written_off", "quantity_change": "1 шт", "asset_id": "${ref('Покрышка 28')}", "note": "порезана"}}\n\`\`\``,
    ),
    rows: { '+written_off Покрышка 28': { amount: 1 }, 'Покрышка 28': { quantity: 7 } },
  },
  {
    said: 'с витрины продали 2 шлема',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: 2, asset_name: 'Шлем', source_location: 'Витрина' },
      ]),
      moved('Шлем', 'issued', 2, { source_location: 'Витрина' }, 'Витрина'),
    ],
    rows: { '+issued Шлем': { amount: 2 }, Шлем: { quantity: 4 } },
  },
  {
    said: 'за рекламу сколько отдали?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money', search: 'реклама' }]),
      conclude(/за рекламу сколько.*4\s?700/s, 'За рекламу отдали 4700 рублей.'),
    ],
    reads: /4\s?700/,
  },
  {
    said: 'детские велосипеды пусть Вера соберёт, Лёня заболел',
    answers: edited('Собрать детские велосипеды', { ...EMPTY_TASK, assignee_name: 'Вера' }),
    rows: { 'Собрать детские велосипеды': { people: 'Вера Котова', status: 'todo' } },
  },
  {
    said: 'к заказу камер допиши в описание: спросить скидку',
    answers: [
      edited('Заказать камеры', { description: 'Спросить скидку' }),
      edited('Заказать камеры', { description: 'У старого поставщика\nСпросить скидку' }),
    ],
    rows: { 'Заказать камеры': { text: 'У старого поставщика\nСпросить скидку' } },
  },
  {
    said: 'цепи артуру уже выдавали?',
    answers: say('Да, Артуру Назарову выдано 2 цепи.'),
    reads: /выдано 2 цепи/,
  },
  {
    said: 'переведи 5000 с кассы на счет',
    answers: call([
      'TRANSFER_MONEY',
      { from_asset_id: 'касса', to_asset_id: 'счет', quantity_change: '5000', unit: '' },
    ]),
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Счёт': { amount: 5000 },
      Касса: { quantity: 9800 },
      Счёт: { quantity: 78_000 },
    },
  },
  {
    said: 'камеру 26 переименуй в Камера 26 усиленная',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Камера 26', {
          name: 'Камера 26 усиленная',
          category: '',
          quantity: 0,
          unit: '',
          description: '',
          serial_number: '',
          serial_numbers: [],
          section_id: '',
          clear: [],
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Камера 26', { name: 'Камера 26 усиленная' })]),
    ],
    rows: { 'Камера 26': { name: 'Камера 26 усиленная' } },
  },
  {
    said: 'погасили долг за аренду со счёта, все 18 тысяч',
    answers: [
      call(['PAY_DEBT', { quantity_change: '18 тысяч', debt_name: 'аренда', cash_name: 'счет' }]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({ quantity_change: 18_000, debt_asset_id: ref('Долг за аренду'), cash_asset_id: ref('Счёт') }),
      ]),
    ],
    rows: {
      '+consumed Счёт': { amount: 18_000 },
      '+consumed Долг за аренду': { amount: 18_000 },
      Счёт: { quantity: 55_000 },
      'Долг за аренду': { quantity: 0 },
    },
  },
  {
    said: 'покажи задачи Веры',
    answers: call([
      'QUERY_WORKSPACE',
      {
        entity: 'tasks',
        operation: 'list',
        date_field: '',
        from: '',
        to: '',
        status: '',
        exclude_statuses: [],
        assignee_id: '',
        assignee_name: 'Веры',
        search: '',
      },
    ]),
    reads: /Заказать камеры/,
    readsNot: /Разобрать подвал/,
  },
  {
    said: 'закрой тормоза на тандеме',
    answers: [
      edited('Заменить тормоза на тандеме', { status: 'done' }),
      say('Какой итог записать под задачей о тормозах?'),
    ],
    reads: /итог|решени|что сделали/i,
  },
  {
    said: 'каждую пятницу проверять насосы, это Лёне. Леониду то есть',
    answers: [
      create('Проверять насосы', {
        assignee_name: 'Леонид',
        due_date: dayIn(daysTo(FRIDAY)),
        repeat_rule: 'weekly',
      }),
      create('Проверять насосы', {
        assignee_name: 'Леонид Шубин',
        due_date: dayIn(daysTo(FRIDAY)),
        repeat_rule: { frequency: 'weekly', interval: 1 },
      }),
    ],
    rows: { '+task Проверять насосы': { people: 'Леонид Шубин', due: due(daysTo(FRIDAY)), repeat: 'weekly' } },
  },
  {
    said: 'разобрать подвал поручи Леониду, до четверга',
    answers: call([
      'UPDATE_TASK_DRAFT',
      {
        title_match: 'подвал',
        assignee_name: 'Леониду',
        due_date: dayIn(daysTo(THURSDAY)).split('-').reverse().join('.'),
      },
    ]),
    rows: { 'Разобрать подвал': { people: 'Леонид Шубин', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'смазки остался один литр',
    answers: [
      moved('Смазка', 'written_off', 1, { note: 'остаток' }),
      call(['UPDATE_ASSET_DRAFT', item('Смазка', { quantity: 1 })]),
    ],
    rows: { Смазка: { quantity: 1 } },
  },
  {
    said: 'сделай на складе новую полку Прокат',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Прокат', category: 'полка', quantity: 1, unit: 'шт' }]),
      call(['CREATE_ASSET_SECTION_DRAFT', { name: 'Прокат' }]),
    ],
    rows: { '+shelf Прокат': {} },
  },
  {
    said: ['в кассу 2000 за ремонт', 'супер, спасибо'],
    answers: paid('Касса', 'received', 2000, 'За ремонт'),
    rows: { '+received Касса': { amount: 2000 }, Касса: { quantity: 16_800 } },
  },
  {
    said: 'напиши письмо поставщику',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо поставщику', format: 'docx', content: '', filename: '' }]),
      say('О чём написать поставщику?'),
    ],
    reads: /о ч[её]м|что (?:в |на)|текст/i,
  },
];

/**
 * The two lists stay separate fields, so plain requests and slips can be told apart by whoever
 * reads the object, while both lean on the same opening state. Changing the cash desk's 14_800
 * means recomputing 18_200, 32_800, 9800 and 16_800; changing the bank account's 73_000 means
 * recomputing 78_000 after the transfer and 55_000 after the rent debt is paid. A debt holds what
 * is still owed, so paying all 18_000 lowers both the account and the debt and leaves the debt at
 * 0. Renaming an item here also means renaming it in answers, row keys and reply patterns.
 */
export const BICYCLE_WORKSHOP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
