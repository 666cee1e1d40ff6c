/*
 * Pairs requests spoken to the assistant with the answers a played model gives and the result
 * expected afterwards. An answer is either speech or tool calls, and call arguments may come from
 * a callback that looks up a record's id, the speaker or the text it was handed. The result is
 * checked through changed rows, through patterns the reply must or must not match, or both. Where
 * a request has several turns, the answers follow in the same order. Call arguments take dates
 * from dayIn while expected rows take them from due, so both sides of a case must keep the same
 * day offset.
 */
import { dayIn } from './company.ts';
import { call, say } from './playedModel.ts';
import { daysTo, due, type RequestCase, spokenDay } from './requestCase.ts';
import { item, money, movement, task, without } from './usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from './weakSlips.ts';

/** The same kinds in other words: these stayed aside while the assistant learnt the others. */
export const OTHER_WORDS: RequestCase[] = [
  {
    said: 'Пусть Олег в понедельник проверит проводку',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Проверить проводку', assignee_name: 'Олег Журавлёв', due_date: dayIn(daysTo(1)) },
    ]),
    rows: { '+task Проверить проводку': { people: 'Олег Журавлёв', due: due(daysTo(1)) } },
  },
  {
    said: 'Не забыть бы мне забрать чеки',
    answers: call(['CREATE_TASK_DRAFT', ({ speaker }) => ({ title: 'Забрать чеки', assignee_name: speaker })]),
    rows: { '+task Забрать чеки': { people: 'Анна Крылова' } },
  },
  {
    said: 'Чем сейчас занят Олег?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'tasks', operation: 'list', assignee_name: 'Олег Журавлёв', exclude_statuses: ['done'] },
    ]),
    reads: /Заменить щиток/,
    readsNot: /Сдать отчёт/,
  },
  {
    said: 'Отчёт в налоговую Мария сдала',
    answers: call(['UPDATE_TASK_DRAFT', task('Сдать отчёт в налоговую', { status: 'done' })]),
    rows: { 'Сдать отчёт в налоговую': { status: 'done' } },
  },
  {
    said: 'Закупка плитки больше не за мной, пусть будет ничья',
    answers: call(['UPDATE_TASK_DRAFT', task('Закупить плитку', without('UPDATE_TASK_DRAFT', 'assignee_name'))]),
    rows: { 'Закупить плитку': { people: null } },
  },
  {
    said: 'Образец плитки выбрали, отметь',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Закупить плитку', ({ text }) =>
        text.includes('Выбрать образец')
          ? {
              checklist: [
                { text: 'Замерить ванную', done: true },
                { text: 'Выбрать образец', done: true },
              ],
            }
          : { description: 'Образец выбран' },
      ),
    ]),
    reads: /обновлена/,
    rows: {},
  },
  {
    said: ['Когда сдавать смету?', 'А поставь мне её на завтра'],
    answers: [
      say('Срока у сметы нет. Поставить задачу?'),
      call([
        'CREATE_TASK_DRAFT',
        ({ speaker }) => ({ title: 'Сдать смету', due_date: dayIn(1), assignee_name: speaker }),
      ]),
    ],
    rows: { '+task Сдать смету': { due: due(1), people: 'Анна Крылова' } },
  },
  {
    said: ['Перенеси покраску', spokenDay(5)],
    answers: [say('На какой день?'), call(['UPDATE_TASK_DRAFT', task('Покрасить забор', { due_date: dayIn(5) })])],
    rows: { 'Покрасить забор': { due: due(5) } },
  },
  {
    said: ['Сколько чего выдать Ахмеду?', 'Цемента три'],
    answers: [
      say('Скажите, что и сколько выдать.'),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Цемент М500', 'issued', 3, { source_location: 'Основной склад', target_location: 'Ахмед Каримов' }),
      ]),
    ],
    rows: { '+issued Цемент М500': { amount: 3 }, 'Цемент М500': { quantity: 37 } },
  },
  {
    said: 'Приехала плитка, ещё 15 квадратов на Лесную',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Плитка серая', 'received', 15, { target_location: 'Лесная 5' }),
    ]),
    rows: { '+received Плитка серая': { amount: 15 }, 'Плитка серая': { quantity: 50 } },
  },
  {
    said: 'Есть у нас ещё белая краска?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Краска белая' }]),
    reads: /15/,
    readsNot: /на полках нет/,
  },
  {
    said: 'Гипсокартон положи в гараж',
    answers: call(['UPDATE_ASSET_DRAFT', item('Гипсокартон 12,5', { section_name: 'Гараж' })]),
    rows: { 'Гипсокартон 12,5': { shelf: 'Гараж' } },
  },
  {
    said: 'Списываем одну лестницу, сломалась ступенька',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Лестница', 'written_off', 1, { source_location: 'Гараж', note: 'сломалась ступенька' }),
    ]),
    rows: { '+written_off Лестница': { amount: 1 }, Лестница: { quantity: 2 } },
  },
  {
    said: 'Что у нас на карте?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', domain: 'money', search: 'Карта Анны' }]),
    reads: /12[\s,]?500/,
    readsNot: /370/,
  },
  {
    said: 'Аванс от Петровых 80 тысяч в кассу',
    answers: call(['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 80_000, '[Контрагент: Петровы] Аванс')]),
    rows: { '+received Касса': { amount: 80_000 }, Касса: { quantity: 128_000 } },
  },
  {
    said: 'Сколько ушло на бензин?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'бензин' },
    ]),
    reads: /1[\s,]?200/,
  },
  {
    said: 'Если отдать весь долг с карты, что останется?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', domain: 'money' }]),
      say('Не хватит: на карте 12 500, а долг 30 000.'),
    ],
    reads: /Не хватит/,
  },
  {
    said: 'В смете поменяй итог на 495 000',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Смета Лесная 5', ({ text }) => ({
        content: text.includes('Итого 480') ? '<p>Итого 495 000 руб.</p>' : '<p>495 000</p>',
      })),
    ]),
    rows: { 'Смета Лесная 5': { text: '<p>Итого 495 000 руб.</p>' } },
  },
  {
    said: 'Заведи папку Акты',
    answers: say('Папку я завести не могу: создайте её в разделе «Документы».'),
    reads: /создайте её в разделе/,
  },
  {
    said: 'Напиши Олегу, чтобы перезвонил',
    answers: say('Писать людям я не могу. Поставить Олегу задачу перезвонить вам?'),
    reads: /Поставить Олегу задачу/,
  },
  {
    said: 'Кто у нас в команде?',
    answers: say('Анна Крылова, Пётр Соколов, Мария Белова, Олег Журавлёв и Ахмед Каримов.'),
    reads: /Ахмед Каримов/,
  },
  { said: 'Хорошего вечера!', answers: say('И вам!'), reads: /И вам/ },
  {
    said: 'Смета готова?',
    answers: say('Смета по Лесной готова, итог 480 000 руб.'),
    reads: /готова, итог/,
  },
];

/**
 * Calls here arrive in a clumsy shape, yet the rows show the intended result. A batch quantity of
 * 300 counts as a delivery, giving 1800 screws, not a new balance of 300. One issue of 2000 from
 * card to cash becomes two movements: 12 500 falls to 10 500 and 48 000 rises to 50 000. Amounts
 * may be strings such as '7 000', ids may be titles, and a call may be buried in plain text.
 * EMPTY_TASK and EMPTY_ITEM are spread first because later keys win; spread last, they could
 * overwrite the id or the date.
 */
export const OTHER_SLIPS: RequestCase[] = [
  {
    said: 'Забор: срок не раньше чем через шесть дней',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: ref('Покрасить забор'), priority: '', due_date: dayIn(6) }),
    ]),
    rows: { 'Покрасить забор': { due: due(6) } },
  },
  {
    said: 'Плитку переложи в гараж',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Плитка серая'), name: '', section_name: 'Гараж' }),
    ]),
    rows: { 'Плитка серая': { shelf: 'Гараж' } },
  },
  {
    said: 'Подвезли 300 саморезов',
    answers: call(['UPDATE_ASSETS_BATCH', ({ ref }) => ({ items: [{ id: ref('Саморезы 4,2х75'), quantity: 300 }] })]),
    rows: { '+received Саморезы 4,2х75': { amount: 300 }, 'Саморезы 4,2х75': { quantity: 1800 } },
  },
  {
    said: 'Получили 10 литров грунтовки, поставили в гараж',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'грунтовка', quantity: '10', unit: 'л', section_name: 'Гараж' }]),
    rows: { '+received Грунтовка': { amount: 10 }, Грунтовка: { quantity: 30 } },
  },
  {
    said: 'Закинь с карты 2 тысячи в кассу',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: 2000,
        asset_id: ref('Карта Анны'),
        source_location: 'Карта Анны',
        target_location: 'Касса',
      }),
    ]),
    rows: {
      '+consumed Карта Анны': { amount: 2000 },
      '+received Касса': { amount: 2000 },
      'Карта Анны': { quantity: 10_500 },
      Касса: { quantity: 50_000 },
    },
  },
  {
    said: 'Поставь Ахмеду задачу вымыть окна',
    answers: written(
      () =>
        '```\n{"name": "CREATE_TASK_DRAFT", "arguments": "{\\"title\\": \\"Вымыть окна\\", \\"assignee_name\\": \\"Ахмед\\"}"}\n```',
    ),
    rows: { '+task Вымыть окна': { people: 'Ахмед Каримов' } },
  },
  {
    said: 'Закрой задачу с мусором',
    answers: written(
      () =>
        'Хорошо. PROPOSE_STATUS_CHANGE(entity_type="task", entity_id="Вывезти мусор с Лесной", proposed_status="done")',
    ),
    rows: { 'Вывезти мусор с Лесной': { status: 'done' } },
  },
  {
    said: 'Убери задачу сдать отчёт, она лишняя',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: ['Сдать отчёт в налоговую'], all: false }]),
    rows: { 'Сдать отчёт в налоговую': null },
  },
  {
    said: 'Сколько у нас лестниц',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'assets', operation: 'sum', search: 'лестниц', date_field: '', event_type: '', status: '' },
    ]),
    reads: /3/,
  },
  {
    said: 'Дай Марии задачу сверить кассу, часа на два',
    answers: call([
      'CREATE_TASK_DRAFT',
      { ...EMPTY_TASK, title: 'Сверить кассу', assignee_name: 'Мария', estimated_hours: '2' },
    ]),
    rows: { '+task Сверить кассу': { people: 'Мария Белова', hours: 2 } },
  },
  {
    said: 'Комментарий к забору: краска приедет в среду',
    answers: call(['ADD_TASK_COMMENT', { id: 'Покрасить забор', content: 'Краска приедет в среду' }]),
    rows: { '+comment Покрасить забор': { text: 'Краска приедет в среду' } },
  },
  {
    said: 'Верни Лесторгу 7 тысяч с карты',
    answers: call(['PAY_DEBT', { quantity_change: '7 000', debt_name: 'Лесторг', cash_name: 'Карта' }]),
    rows: {
      '+consumed Карта Анны': { amount: 7000 },
      '+consumed Долг Лесторгу': { amount: 7000 },
      'Долг Лесторгу': { quantity: 23_000 },
      'Карта Анны': { quantity: 5500 },
    },
  },
  {
    said: 'Перфоратор верните в строй',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Перфоратор'), status: 'available' })]),
    rows: {},
  },
];
