/*
 * Sets up a played workspace for a music school, with instruments, sheet music, two money
 * accounts, a debt, tasks and documents, and scripts the conversations held over it. Each case
 * gives the user's words, the model answers to play and the state or wording that should result.
 * The first list is answered correctly at once; the second plays blank fields, inflected names,
 * partial lists and calls written as text, often followed by a corrected answer. Helpers build
 * most of the tool arguments from an item's name, so the names in the cases must match the seed
 * letter for letter.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The hall rent task is assigned to someone who isn't in `staff`; that same name is expected later
 * when a request says "мне", so it has to stay identical in both places. The chair task is a bare
 * title, which leaves it with neither assignee nor deadline. The two cash expenses differ in note
 * and amount, so a question about posters can be answered with 3200 and not with the 1400 or the
 * total of 4600. One assignee holds exactly two tasks, the piano and the ukulele covers, and a
 * scripted reply states that count, so a third task for him would make it untrue.
 */
const SPACE: Space = {
  staff: ['Лидия Чернова', 'Артём Зуев'],
  shelves: ['Инструментальная', 'Нотная библиотека', 'Сцена'],
  goods: [
    ['Струны нейлоновые', 14, 'компл', 'Инструментальная', { min_quantity: 5 }],
    ['Струны металлические', 9, 'компл', 'Инструментальная'],
    ['Канифоль', 7, 'шт', 'Инструментальная'],
    ['Медиаторы', 60, 'шт', 'Инструментальная'],
    ['Укулеле', 6, 'шт', 'Инструментальная', { category: 'tool' }],
    ['Сборник этюдов', 25, 'шт', 'Нотная библиотека'],
    ['Нотные тетради', 40, 'шт', 'Нотная библиотека', { min_quantity: 10 }],
    ['Пюпитры', 18, 'шт', 'Сцена'],
    ['Микрофоны', 5, 'шт', 'Сцена', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Счёт школы': 240_000 },
  debts: { 'Долг настройщику': 9000 },
  moves: [
    ['Касса', 'consumed', 1400, { note: 'вода и стаканчики на концерт' }],
    ['Касса', 'consumed', 3200, { note: 'афиши' }],
  ],
  tasks: [
    ['Настроить рояль', 'Артём Зуев', { dueIn: 6 }],
    [
      'Отчётный концерт',
      'Лидия Чернова',
      { priority: 'critical', dueIn: 12, steps: ['Составить программу', 'Разослать приглашения'] },
    ],
    ['Обзвонить родителей', 'Лидия Чернова', { dueIn: 0 }],
    ['Купить чехлы для укулеле', 'Артём Зуев', { dueIn: 3, description: 'Шесть штук, чёрные' }],
    ['Починить стул в классе скрипки'],
    ['Оплатить аренду зала', 'Анна Крылова', { dueIn: 2 }],
  ],
  documents: {
    'Расписание занятий': '<p>Понедельник — гитара, среда — скрипка.</p>',
    'Правила школы': '<p>Приходить за пять минут до урока.</p>',
  },
};

/**
 * Results follow from the seed alone: 25 - 3 = 22 study books, 18 500 + 4500 = 23 000 in the cash
 * desk. The concert is due in 12 days, so "a week later" is written as 12 + 7 = 19 and must move
 * with the seeded `dueIn`. Paying the debt is one call but two expected movements of 9000, one on
 * the account, leaving 231 000, and one on the debt, leaving 0. The `task` helper also supplies
 * arguments for a document update, whose content repeats the old paragraph because the expected
 * text is the full body.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Артёму на четверг поменять струны на укулеле',
    answers: create('Поменять струны на укулеле', {
      assignee_name: 'Артём Зуев',
      due_date: dayIn(daysTo(THURSDAY)),
    }),
    rows: { '+task Поменять струны на укулеле': { people: 'Артём Зуев', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'взяла 3 сборника этюдов для младшей группы',
    answers: moved('Сборник этюдов', 'issued', 3, {
      source_location: 'Нотная библиотека',
      target_location: 'младшая группа',
    }),
    rows: { '+issued Сборник этюдов': { amount: 3 }, 'Сборник этюдов': { quantity: 22 } },
  },
  { said: 'медиаторов много ещё?', answers: say('Медиаторов 60 штук.'), reads: /60/ },
  {
    said: 'Савельевы заплатили 4500 наличкой за январь',
    answers: paid('Касса', 'received', 4500, '[Контрагент: Савельевы] за январь'),
    rows: { '+received Касса': { amount: 4500 }, Касса: { quantity: 23_000 } },
  },
  {
    said: 'концерт переносится, будет на неделю позже',
    answers: edited('Отчётный концерт', { due_date: dayIn(19) }),
    rows: { 'Отчётный концерт': { due: due(19) } },
  },
  {
    said: 'допиши в правила что сменка обязательна',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила школы', {
        content: '<p>Приходить за пять минут до урока.</p><p>Сменная обувь обязательна.</p>',
      }),
    ]),
    rows: {
      'Правила школы': { text: '<p>Приходить за пять минут до урока.</p><p>Сменная обувь обязательна.</p>' },
    },
  },
  {
    said: 'отдай настройщику весь долг со счёта школы',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 9000,
        debt_asset_id: ref('Долг настройщику'),
        cash_asset_id: ref('Счёт школы'),
      }),
    ]),
    rows: {
      '+consumed Счёт школы': { amount: 9000 },
      '+consumed Долг настройщику': { amount: 9000 },
      'Счёт школы': { quantity: 231_000 },
      'Долг настройщику': { quantity: 0 },
    },
  },
  {
    said: 'родителей обзвонили всех',
    answers: edited('Обзвонить родителей', { status: 'done' }),
    rows: { 'Обзвонить родителей': { status: 'done' } },
  },
];

/**
 * Blank templates are spread first so that the real fields after them win; in the other order the
 * blanks would overwrite the new priority or name. Creating notebooks that already exist must end
 * as a receipt, 40 + 20 = 60. The stands get both a write-off of 2 and a quantity of 16, which
 * must stay 18 - 2 = 16 and not drop to 14. The concert checklist is resent whole, since the first
 * answer holds just the new step. Reversing the parts of the Friday date turns year-month-day into
 * day.month.year. The renamed rosin is still looked up by its seeded name.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'рояль поважнее сделай, а то забудут',
    answers: [
      edited('Настроить рояль', { ...EMPTY_TASK, priority: 'high' }),
      edited('Настроить рояль', { priority: 'high' }),
    ],
    rows: { 'Настроить рояль': { priority: 'high' } },
  },
  {
    said: 'пришли нейлоновые струны, 10 комплектов',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Струны нейлоновые', { quantity: 10 })]),
      moved('Струны нейлоновые', 'received', 10, { target_location: 'Инструментальная' }),
    ],
    rows: { '+received Струны нейлоновые': { amount: 10 }, 'Струны нейлоновые': { quantity: 24 } },
  },
  {
    said: 'привезли ещё 20 тетрадок нотных',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { ...EMPTY_ITEM, name: 'Нотные тетради', quantity: 20, unit: 'шт', section_name: 'Нотная библиотека' },
    ]),
    rows: { '+received Нотные тетради': { amount: 20 }, 'Нотные тетради': { quantity: 60 } },
  },
  {
    said: 'переложи пять тысяч из кассы на счет школы',
    answers: [
      moved('Касса', 'transferred', 5000, { source_location: 'Касса', target_location: 'Счёт школы' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Счёт школы'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Счёт школы': { amount: 5000 },
      Касса: { quantity: 13_500 },
      'Счёт школы': { quantity: 245_000 },
    },
  },
  {
    said: 'запиши купить метроном',
    answers: [written(() => 'CREATE_TASK_DRAFT(title="Купить метроном")'), create('Купить метроном')],
    rows: { '+task Купить метроном': {} },
  },
  {
    said: 'лиде завтра распечатать программки',
    answers: create('Распечатать программки', { assignee_name: 'Лида', due_date: 'завтра' }),
    rows: { '+task Распечатать программки': { people: 'Лидия Чернова', due: due(1) } },
  },
  {
    said: 'сколько денег ушло на афиши?',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'money', search: 'афиши' }]),
      heard(/3.?200/, 'На афиши ушло 3200 ₽.', say('На афиши ничего не потратили.')),
    ],
    reads: /3.?200/,
  },
  {
    said: 'стул в классе скрипки починили',
    answers: [say('Отлично, стул починен!'), edited('Починить стул в классе скрипки', { status: 'done' })],
    rows: { 'Починить стул в классе скрипки': { status: 'done' } },
  },
  {
    said: 'убери срок у рояля',
    answers: edited('Настроить рояль', { due_date: '' }),
    rows: { 'Настроить рояль': { due: null } },
  },
  {
    said: 'артем забрал 2 комплекта металлических струн',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        {
          event_type: 'выдача',
          quantity_change: '2 комплекта',
          asset_name: 'металлические струны',
          target_location: 'Артем',
        },
      ]),
      moved('Струны металлические', 'issued', 2, { target_location: 'Артём Зуев' }),
    ],
    rows: { '+issued Струны металлические': { amount: 2 }, 'Струны металлические': { quantity: 7 } },
  },
  {
    said: 'добавь в концерт пункт найти ведущего',
    answers: [
      edited('Отчётный концерт', { checklist: [{ text: 'Найти ведущего' }] }),
      edited('Отчётный концерт', {
        checklist: [{ text: 'Составить программу' }, { text: 'Разослать приглашения' }, { text: 'Найти ведущего' }],
      }),
    ],
    rows: { 'Отчётный концерт': { steps: ['Составить программу', 'Разослать приглашения', 'Найти ведущего'] } },
  },
  {
    said: 'напомни мне в среду позвонить в филармонию',
    answers: create('Позвонить в филармонию', { assignee_name: 'мне', due_date: dayIn(daysTo(WEDNESDAY)) }),
    rows: { '+task Позвонить в филармонию': { people: 'Анна Крылова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'в расписание добавь: вторник — вокал',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Расписание занятий', { content: '<p>Вторник — вокал.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Расписание занятий', {
          content: '<p>Понедельник — гитара, среда — скрипка.</p><p>Вторник — вокал.</p>',
        }),
      ]),
    ],
    rows: {
      'Расписание занятий': { text: '<p>Понедельник — гитара, среда — скрипка.</p><p>Вторник — вокал.</p>' },
    },
  },
  {
    said: 'удали задачу про чехлы',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Купить чехлы для укулеле')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Купить чехлы для укулеле')] })]),
    ],
    rows: { 'Купить чехлы для укулеле': null },
  },
  {
    said: 'два пюпитра сломались, выкидываем',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Пюпитры', 'written_off', 2, { note: 'сломались' })],
      ['UPDATE_ASSET_DRAFT', item('Пюпитры', { quantity: 16 })],
    ),
    rows: { '+written_off Пюпитры': { amount: 2 }, Пюпитры: { quantity: 16 } },
  },
  {
    said: 'батарейки для микрофонов купили, 800 из кассы',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'consumed', quantity_change: -800, asset_name: 'касса', note: 'батарейки' },
      ]),
      paid('Касса', 'consumed', 800, 'батарейки для микрофонов'),
    ],
    rows: { '+consumed Касса': { amount: 800 }, Касса: { quantity: 17_700 } },
  },
  {
    said: 'какие задачи у артёма',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'tasks', operation: 'list', assignee_id: 'Артём', from: '', to: '', event_types: [], search: '' },
      ]),
      heard(/рояль/i, 'У Артёма две задачи: настроить рояль и купить чехлы.', say('У Артёма задач нет.')),
    ],
    reads: /рояль/i,
  },
  {
    said: 'аренду зала сдвинь на пятницу',
    answers: edited('Оплатить аренду зала', {
      due_date: dayIn(daysTo(FRIDAY)).split('-').reverse().join('.'),
    }),
    rows: { 'Оплатить аренду зала': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'канифоль переименуй в канифоль светлая',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Канифоль', { ...EMPTY_ITEM, name: 'Канифоль светлая' })]),
      call(['UPDATE_ASSET_DRAFT', item('Канифоль', { name: 'Канифоль светлая' })]),
    ],
    rows: { Канифоль: { name: 'Канифоль светлая' } },
  },
  {
    said: 'напиши письмо родителям',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо родителям', format: 'docx', content: '' }]),
      say('О чём написать родителям?'),
    ],
    reads: /о ч[её]м|текст|содерж|что написать/i,
    rows: {},
  },
];

/**
 * Some cases rest on how little they expect. An empty row object for the metronome names no field
 * to compare, while `due: null` on the piano asks for a cleared deadline and a bare `null` on the
 * covers task for the whole entry to be gone. The letter to parents lists no rows and is judged by
 * its reply, where the pattern takes "о чём" with either spelling of the vowel. Keep these forms
 * apart when adding cases here, and work out new amounts from the seeded balances, as each case
 * does: 18 500 - 5000 = 13 500 for the transfer, 18 500 - 800 = 17 700 for the batteries.
 */
export const MUSIC_SCHOOL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
