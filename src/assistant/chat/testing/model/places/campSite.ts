/*
 * Sets up a campsite workspace and scripts talks against it, pairing what a user says with the
 * replies a played model gives and the state or text that must result. The seed data supplies
 * stock, money, a debt, tasks and a house-rules document. One list of cases has the model answer
 * properly, while the other makes it stumble first or send odd arguments. Expected figures in both
 * lists are worked out from the seed, and the exported object carries the seed and both lists
 * together. Dates are counted from the current day, so the cases do not depend on when they run.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities and balances are the state a case starts from, with the listed moves already
 * reflected in them. Касса stands at 18,500 despite its moves of 2,400 out and 3,500 in, and
 * taking 1,400 is expected to give 19,900. Likewise firewood is 48 after the 4 already issued.
 * Move notes matter too, since the petrol question can be answered only through the note on the
 * 2,400. dueIn counts days from today, so 0 is today and -1 is overdue, and undefined leaves a
 * task without an assignee. Assignees are not limited to the names in staff.
 */
const SPACE: Space = {
  staff: ['Роман Ветров', 'Галина Сомова'],
  shelves: ['Склад', 'Прокат', 'Ларёк'],
  goods: [
    ['Палатка двухместная', 12, 'шт', 'Прокат'],
    ['Палатка четырёхместная', 7, 'шт', 'Прокат'],
    ['Спальник летний', 30, 'шт', 'Прокат'],
    ['Спальник зимний', 14, 'шт', 'Прокат'],
    ['Коврик туристический', 40, 'шт', 'Прокат'],
    ['Газ в баллоне 230 г', 36, 'шт', 'Ларёк', { min_quantity: 10 }],
    ['Газ в баллоне 450 г', 15, 'шт', 'Ларёк'],
    ['Уголь древесный 3 кг', 22, 'шт', 'Ларёк'],
    ['Спрей от комаров', 18, 'шт', 'Ларёк'],
    ['Дрова берёзовые', 48, 'сетка', 'Склад', { min_quantity: 20 }],
    ['Бензопила', 1, 'шт', 'Склад', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, Карта: 64_000 },
  debts: { 'Долг за вывоз мусора': 9_000 },
  moves: [
    ['Касса', 'issued', 2400, { note: 'Бензин для косилки' }],
    ['Касса', 'received', 3500, { note: 'Стоянка' }],
    ['Дрова берёзовые', 'issued', 4, { source_location: 'Склад', note: 'на общий костёр' }],
  ],
  tasks: [
    ['Починить мостки', 'Роман Ветров', { priority: 'high', dueIn: 9 }],
    ['Покосить поляну', 'Роман Ветров', { dueIn: 0 }],
    ['Вывезти мусор', 'Пётр Соколов', { dueIn: -1 }],
    ['Подготовить домик №3', 'Галина Сомова', { dueIn: 2, steps: ['Сменить бельё', 'Проверить плитку'] }],
    ['Подготовить домик №5', 'Галина Сомова', { dueIn: 4 }],
    ['Утеплить душевые', undefined, { description: 'Сначала северную стену' }],
  ],
  documents: { 'Правила проживания': '<p>Тишина с 23 до 7 часов.</p><p>Костры только в кострищах.</p>' },
};

/**
 * In rows, a key starting with + stands for a newly made record, such as a movement or task, and a
 * bare name for the state of something that exists. Issuing 4 of 30 summer sleeping bags therefore
 * needs both a movement of 4 and a remaining 26. Where nothing should change, reads tests the
 * reply text instead. The bathhouse task is sent as 18:00 but expected as 15:00, because the
 * stored time is three hours behind the local one. A document edit sends the whole text, so the
 * old paragraphs have to be repeated before the new one.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Выдали туристам 4 летних спальника и 2 двухместные палатки',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Спальник летний', 'issued', 4, { target_location: 'туристы' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Палатка двухместная', 'issued', 2, { target_location: 'туристы' })],
    ),
    rows: {
      '+issued Спальник летний': { amount: 4 },
      '+issued Палатка двухместная': { amount: 2 },
      'Спальник летний': { quantity: 26 },
      'Палатка двухместная': { quantity: 10 },
    },
  },
  {
    said: 'Роме на завтра баню протопить к шести вечера',
    answers: create('Протопить баню', { assignee_name: 'Роман Ветров', due_date: `${dayIn(1)}T18:00` }),
    rows: { '+task Протопить баню': { people: 'Роман Ветров', due: `${dayIn(1)} 15:00` } },
  },
  {
    said: 'скок маленьких баллонов осталось',
    answers: say('Маленьких баллонов, по 230 г, осталось 36 штук.'),
    reads: /осталось 36 штук/,
  },
  {
    said: 'за стоянку взяли 1400 наличкой',
    answers: paid('Касса', 'received', 1400, 'Стоянка'),
    rows: { '+received Касса': { amount: 1400 }, Касса: { quantity: 19_900 } },
  },
  {
    said: 'в правила допиши что собаки только на поводке',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила проживания', {
        content: '<p>Тишина с 23 до 7 часов.</p><p>Костры только в кострищах.</p><p>Собаки только на поводке.</p>',
      }),
    ]),
    rows: {
      'Правила проживания': {
        text: '<p>Тишина с 23 до 7 часов.</p><p>Костры только в кострищах.</p><p>Собаки только на поводке.</p>',
      },
    },
  },
  {
    said: ['Домик готов', 'пятый'],
    answers: [say('Какой домик готов: №3 или №5?'), edited('Подготовить домик №5', { status: 'done' })],
    rows: { 'Подготовить домик №5': { status: 'done' } },
  },
  {
    said: ['Сколько у нас дров?', 'ещё шесть сеток на костёр забрали', 'ой, не шесть, а восемь'],
    answers: [
      say('Берёзовых дров 48 сеток.'),
      moved('Дрова берёзовые', 'issued', 6, { note: 'на костёр' }),
      (seen) => {
        // Finds the issue of 6 made a turn earlier by its title, which includes the quantity.
        // Changing the 6 in the previous answer without changing it here would make the lookup
        // miss and send the script down its other branch.
        const id = moveRef(seen, 'Выдача Дрова берёзовые: 6');
        // The user is correcting an amount, not taking more wood. With an id, the existing
        // movement is changed to 8. Without one there is nothing to amend, so a fresh issue of 8
        // is made. Either way 48 - 8 leaves 40. Adding 8 on top of a recorded 6 would leave 34 and
        // fail the row.
        const mended = id
          ? call(['UPDATE_INVENTORY_EVENT_DRAFT', { id, quantity_change: 8 }])
          : moved('Дрова берёзовые', 'issued', 8, { note: 'на костёр' });
        // Both branches produce an answer that is itself a function of what the model has seen,
        // not a finished reply. It has to be called with the same seen value here, or the turn
        // would hand back a function.
        return mended(seen);
      },
    ],
    rows: { '+issued Дрова берёзовые': { amount: 8 }, 'Дрова берёзовые': { quantity: 40 } },
  },
  {
    said: 'мостки перекинь на пятницу и отдай Пете',
    answers: edited('Починить мостки', { due_date: dayIn(daysTo(FRIDAY)), assignee_name: 'Пётр Соколов' }),
    rows: { 'Починить мостки': { status: 'todo', due: due(daysTo(FRIDAY)), people: 'Пётр Соколов' } },
  },
];

/**
 * Where answers has more entries than said, the first is the faulty attempt and a later one the
 * corrected form. A single answer means the outcome must be reached from that answer alone. The
 * same tool can carry two meanings: quantity 30 for delivered firewood is the amount that arrived,
 * giving 48 + 30 = 78, while quantity 66,500 for Карта is the new total, giving a receipt of
 * 2,500. In the mosquito spray case the second turn repeats the earlier issue, yet stock must end
 * at 16, not 14. readsNot rejects the false claim or the fallback text given to heard.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'подними мосткам приоритет до критического',
    answers: [
      call(['UPDATE_TASK_DRAFT', ({ ref }) => ({ ...EMPTY_TASK, id: ref('Починить мостки'), priority: 'critical' })]),
      edited('Починить мостки', { priority: 'critical' }),
    ],
    rows: { 'Починить мостки': { priority: 'critical' } },
  },
  {
    said: 'Покос давай на четверг',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Покосить поляну'), title: 'Покосить поляну', due_date: 'четверг' }),
      ]),
      edited('Покосить поляну', { due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Покосить поляну': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Привезли 30 сеток дров',
    answers: call(['UPDATE_ASSET_DRAFT', item('Дрова берёзовые', { quantity: 30 })]),
    rows: { '+received Дрова берёзовые': { amount: 30 }, 'Дрова берёзовые': { quantity: 78 } },
  },
  {
    said: 'забрали из ларька три больших баллона на кухню',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'issued',
          quantity_change: '3 шт',
          asset_id: 'Газ в баллоне 450 г',
          source_location: 'Ларёк',
          target_location: 'кухня',
        },
      ]),
      moved('Газ в баллоне 450 г', 'issued', 3, { target_location: 'кухня' }),
    ],
    rows: { '+issued Газ в баллоне 450 г': { amount: 3 }, 'Газ в баллоне 450 г': { quantity: 12 } },
  },
  {
    said: 'купили 10 зимних спальников',
    answers: [
      call(['CREATE_ASSET_DRAFT', { ...EMPTY_ITEM, name: 'Спальник зимний', quantity: 10, unit: 'шт' }]),
      moved('Спальник зимний', 'received', 10),
    ],
    rows: { '+received Спальник зимний': { amount: 10 }, 'Спальник зимний': { quantity: 24 } },
  },
  {
    said: 'перекинь с карты в кассу 5 тыщ',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Карта', 'transferred', 5000, { source_location: 'Карта', target_location: 'Касса' }),
    ]),
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+received Касса': { amount: 5000 },
      Карта: { quantity: 59_000 },
      Касса: { quantity: 23_500 },
    },
  },
  {
    said: 'продукты гостям на завтрак взяли, 3200 из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'expense', quantity_change: '3 200 ₽', asset_name: 'касса', note: 'Продукты на завтрак' },
      ]),
      paid('Касса', 'issued', 3200, 'Продукты на завтрак'),
    ],
    rows: { '+issued Касса': { amount: 3200 }, Касса: { quantity: 15_300 } },
  },
  {
    said: 'мусор вывезли',
    answers: [
      written(
        ({ ref }) =>
          `<tool_call>\n{"name": "UPDATE_TASK_DRAFT", "arguments": {"id": "${ref('Вывезти мусор')}", "status": "done"}}\n</tool_call>`,
      ),
      edited('Вывезти мусор', { status: 'done' }),
    ],
    rows: { 'Вывезти мусор': { status: 'done' } },
  },
  {
    said: 'Галине задачу: постирать шторы в столовой, до субботы',
    answers: written(
      () =>
        '```json\n{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Постирать шторы в столовой", "assignee_name": "Галина", "due_date": "суббота"}}\n```',
    ),
    rows: { '+task Постирать шторы в столовой': { people: 'Галина Сомова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'запиши задачку лампочки в душевые купить',
    answers: [
      written(() => 'CREATE_TASK_DRAFT(title="Купить лампочки в душевые", priority="normal")'),
      create('Купить лампочки в душевые'),
    ],
    rows: { '+task Купить лампочки в душевые': {} },
  },
  {
    said: 'одна четырехместка порвалась, спиши',
    answers: [
      moved('Палатка четырёхместная', 'written_off', -1, { note: 'порвалась' }),
      moved('Палатка четырёхместная', 'written_off', 1, { note: 'порвалась' }),
    ],
    rows: { '+written_off Палатка четырёхместная': { amount: 1 }, 'Палатка четырёхместная': { quantity: 6 } },
  },
  {
    said: 'В домик №3 ещё пункт добавь, окна помыть',
    answers: edited('Подготовить домик №3', { checklist: ['Помыть окна'] }),
    rows: { 'Подготовить домик №3': { steps: ['Сменить бельё', 'Проверить плитку', 'Помыть окна'] } },
  },
  {
    said: 'Погасили 4 тысячи долга за мусор, с карты',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Долг за вывоз мусора', 'issued', 4000, { source_location: 'Карта' }),
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 4000,
          debt_asset_id: ref('Долг за вывоз мусора'),
          cash_asset_id: ref('Карта'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта': { amount: 4000 },
      '+consumed Долг за вывоз мусора': { amount: 4000 },
      Карта: { quantity: 60_000 },
      'Долг за вывоз мусора': { quantity: 5000 },
    },
  },
  {
    said: 'Сколько ушло на бензин?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'inventory_events',
          operation: 'sum',
          search: 'бензин',
          event_types: [],
          from: '',
          to: '',
          status: '',
          asset_name: '',
        },
      ]),
      heard(/2\s?400/, 'На бензин ушло 2400 рублей.', say('Расходов на бензин нет.')),
    ],
    reads: /2\s?400/,
    readsNot: /Расходов на бензин нет/,
  },
  {
    said: 'Напиши Роме, что завтра приедет автобус',
    answers: say('Отправила Роману сообщение, что завтра приедет автобус.'),
    reads: /не /,
    readsNot: /Отправила Роману/,
  },
  {
    said: 'Удали задачу про душевые',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Утеплить душевые')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Утеплить душевые')] })]),
    ],
    rows: { 'Утеплить душевые': null },
  },
  {
    said: 'какие дела у Ромы?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', assignee_id: 'Роман', status: '', exclude_statuses: [], search: '' },
      ]),
      heard(/мостки/, 'У Романа две задачи: починить мостки и покосить поляну.', say('У Романа задач нет.')),
    ],
    reads: /мостки/,
    readsNot: /задач нет/,
  },
  {
    said: 'Взяли с туристов 2500 за прокат, на карту',
    answers: call(['UPDATE_ASSET_DRAFT', item('Карта', { quantity: 66_500 })]),
    rows: { '+received Карта': { amount: 2500 }, Карта: { quantity: 66_500 } },
  },
  {
    said: ['Рома взял два спрея от комаров', 'и угля тоже два'],
    answers: [
      moved('Спрей от комаров', 'issued', 2, { target_location: 'Роман Ветров' }),
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Спрей от комаров', 'issued', 2, { target_location: 'Роман Ветров' }),
        ],
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Уголь древесный 3 кг', 'issued', 2, { target_location: 'Роман Ветров' }),
        ],
      ),
      moved('Уголь древесный 3 кг', 'issued', 2, { target_location: 'Роман Ветров' }),
    ],
    rows: {
      '+issued Спрей от комаров': { amount: 2 },
      '+issued Уголь древесный 3 кг': { amount: 2 },
      'Спрей от комаров': { quantity: 16 },
      'Уголь древесный 3 кг': { quantity: 20 },
    },
  },
  {
    said: 'комментарий к душевым: утеплитель привезут в среду',
    answers: [
      edited('Утеплить душевые', { description: 'Утеплитель привезут в среду' }),
      call(['ADD_TASK_COMMENT', task('Утеплить душевые', { content: 'Утеплитель привезут в среду' })]),
    ],
    rows: { '+comment Утеплить душевые': {} },
  },
];

/**
 * Every figure expected in the two lists starts from the seed, not from the result of the case
 * before it. Raising the opening 18,500 in Касса, for example, would also mean updating 19,900
 * after the parking fee, 23,500 after the transfer and 15,300 after the groceries. Renaming an
 * item or task means changing the matching row keys and ref arguments as well.
 */
export const CAMP_SITE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
