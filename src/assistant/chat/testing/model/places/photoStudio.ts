/*
 * Sets up a photo studio as test data and pairs it with phrases, scripted answers and the results
 * they should lead to. The seed deliberately has many near-identical goods, and several phrases
 * turn on telling them apart by size, colour or type. Some cases are conversations: talk joins
 * several turns, a later turn leans on an earlier one through words like "it", and the expected
 * rows describe the state after the last turn. Other cases check a spoken figure by pattern. Task
 * offsets, weekday helpers and spoken dates are relative to the current day, so the phrases keep
 * agreeing with the seed whenever the module is loaded.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Shared by the seeded price list and by the case that adds a photo book, whose final answer and
 * expected text are both this string plus one paragraph. The document update carries the whole
 * text, so the earlier attempt there, which sends the new paragraph alone, does not match the
 * expected result. The case that drops the on-site shoot does not build on this constant: it
 * spells out the first and third paragraphs by hand, in its answer and again in its rows. A
 * changed price or dash here therefore has to be repeated in both of those literals.
 */
const PRICES = '<p>Портрет — 3000 ₽</p><p>Выездная съёмка — 8000 ₽</p><p>Фото на документы — 500 ₽</p>';

/**
 * Several goods differ by one detail: two paper backgrounds, two frame sizes, two flash drives,
 * and batteries АА and ААА, where the first name is also the beginning of the second. Cases depend
 * on these pairs, so renaming one can make a phrase ambiguous or pointless. Day offsets carry
 * meaning too. The camera task has dueIn -2 and is the one overdue entry, which a spoken reply
 * states outright; the school prints have dueIn 1 because a user asks about tomorrow. Giving
 * another task a negative offset would make the "one task overdue" reply untrue. The fabric
 * background task has neither assignee nor date.
 */
const SPACE: Space = {
  staff: ['Лидия Чернышова', 'Артём Быков', 'Софья Зимина'],
  shelves: ['Студия', 'Реквизиторская', 'Шкаф с техникой'],
  goods: [
    ['Фон бумажный белый', 4, 'шт', 'Студия'],
    ['Фон бумажный серый', 3, 'шт', 'Студия'],
    ['Фотобумага 10х15 глянец', 600, 'шт', 'Реквизиторская', { min_quantity: 200 }],
    ['Фотобумага А4 матовая', 120, 'шт', 'Реквизиторская'],
    ['Рамка 10х15', 35, 'шт', 'Реквизиторская'],
    ['Рамка 21х30', 18, 'шт', 'Реквизиторская'],
    ['Флешка 16 ГБ', 22, 'шт', 'Шкаф с техникой'],
    ['Флешка 32 ГБ', 9, 'шт', 'Шкаф с техникой'],
    ['Батарейки АА', 48, 'шт', 'Шкаф с техникой'],
    ['Батарейки ААА', 20, 'шт', 'Шкаф с техникой'],
    ['Вспышка Норд 600', 2, 'шт', 'Шкаф с техникой', { category: 'tool' }],
    ['Штатив', 3, 'шт', 'Шкаф с техникой', { category: 'tool' }],
  ],
  accounts: { Касса: 21_000, 'Карта студии': 64_000 },
  debts: { 'Долг за аренду студии': 45_000 },
  moves: [
    ['Касса', 'issued', 1400, { note: 'Цветы для съёмки' }],
    ['Рамка 10х15', 'issued', 5, { source_location: 'Реквизиторская', note: 'подарки выпускникам' }],
  ],
  tasks: [
    ['Обработать свадьбу Ивановых', 'Лидия Чернышова', { priority: 'high', dueIn: 3 }],
    ['Напечатать фото для школы 12', 'Артём Быков', { dueIn: 1 }],
    ['Съёмка каталога обуви', 'Софья Зимина', { dueIn: 9 }],
    ['Сдать камеру в сервис', 'Анна Крылова', { dueIn: -2 }],
    ['Постирать тканевый фон'],
  ],
  documents: {
    'Прайс на съёмку': PRICES,
    'Договор со школой 12': '<p>Съёмка выпускных классов 20 мая.</p>',
  },
};

/**
 * Spreading talk fills in the conversation, and rows is added beside it. In the white background
 * conversation the first turn creates the task, the second assigns it and the third dates it, so a
 * single new task must end up with both the person and the Wednesday date. Times in rows are three
 * hours earlier than in the answer: T10:00 on Thursday is expected as 07:00. The money question is
 * checked against 85 000, the sum of 21 000 and 64 000, so changing either account means changing
 * the reply and its pattern. Handing the prints over uses mode replace, leaving one name in
 * people.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Клиентка оплатила портрет, 3000 на карту',
    answers: paid('Карта студии', 'received', 3000, '[Статья: Съёмка] Портрет'),
    rows: { '+received Карта студии': { amount: 3000 }, 'Карта студии': { quantity: 67_000 } },
  },
  {
    said: 'Две флешки на 32 отдали Ивановым',
    answers: moved('Флешка 32 ГБ', 'issued', 2, { target_location: 'Ивановы' }),
    rows: { '+issued Флешка 32 ГБ': { amount: 2 }, 'Флешка 32 ГБ': { quantity: 7 } },
  },
  {
    said: 'Один штатив сломался, спиши',
    answers: moved('Штатив', 'written_off', 1, { note: 'сломался' }),
    rows: { '+written_off Штатив': { amount: 1 }, Штатив: { quantity: 2 } },
  },
  {
    ...talk(
      ['Что у Артёма на завтра?', say('Артёму завтра напечатать фото для школы 12.')],
      [
        'Отдай это Софье',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Напечатать фото для школы 12', { assignee_names: 'Софья Зимина', mode: 'replace' }),
        ]),
      ],
    ),
    rows: { 'Напечатать фото для школы 12': { people: 'Софья Зимина', status: 'todo' } },
  },
  {
    said: 'Каталог обуви переносим на четверг, к десяти утра',
    answers: edited('Съёмка каталога обуви', { due_date: `${dayIn(daysTo(THURSDAY))}T10:00` }),
    rows: { 'Съёмка каталога обуви': { due: `${dayIn(daysTo(THURSDAY))} 07:00` } },
  },
  {
    ...talk(
      ['Поставь задачу купить белый фон', create('Купить белый фон')],
      ['Поручи Лидии', edited('Купить белый фон', { assignee_name: 'Лидия Чернышова' })],
      ['и срок до среды', edited('Купить белый фон', { due_date: dayIn(daysTo(WEDNESDAY)) })],
    ),
    rows: { '+task Купить белый фон': { people: 'Лидия Чернышова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Сколько у нас всего денег, касса и карта?',
    answers: say('Всего 85 000 ₽: в кассе 21 000, на карте 64 000.'),
    reads: /85 000/,
  },
  {
    said: 'Из прайса убери выездную съёмку',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс на съёмку', { content: '<p>Портрет — 3000 ₽</p><p>Фото на документы — 500 ₽</p>' }),
    ]),
    rows: { 'Прайс на съёмку': { text: '<p>Портрет — 3000 ₽</p><p>Фото на документы — 500 ₽</p>' } },
  },
];

/**
 * Many first attempts confuse a new total with a change. Twelve АА batteries arriving means 48 +
 * 12 = 60, while "14 left" for ААА is a total, and issuing 14 would leave 6. The taxi case goes
 * the other way: its one answer sets Касса to 20 360, and the rows still expect an issue of 21 000
 * - 20 360 = 640. The colon in ref('Батарейки АА:') closes the name, since without it the text
 * also begins Батарейки ААА. With spokenDay(12) in both the phrase and the answer, the wording and
 * the expected dayIn(12) stay on the same day.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'батарейки пальчиковые 12 штук пришли',
    answers: [
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Батарейки АА:'), quantity: 12 })]),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 12, asset_id: ref('Батарейки АА:') }),
      ]),
    ],
    rows: { '+received Батарейки АА': { amount: 12 }, 'Батарейки АА': { quantity: 60 } },
  },
  {
    said: 'Пересчитала батарейки ААА, осталось 14',
    answers: [
      moved('Батарейки ААА', 'issued', 14),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Батарейки ААА'), quantity: 14 })]),
    ],
    rows: { 'Батарейки ААА': { quantity: 14 } },
  },
  {
    said: 'Положи 3 тысячи из кассы на карту',
    answers: call([
      'TRANSFER_MONEY',
      { from_asset_id: 'Касса', to_asset_id: 'карта', quantity_change: '3 000 ₽', unit: '', source_location: '' },
    ]),
    rows: {
      '+consumed Касса': { amount: 3000 },
      '+received Карта студии': { amount: 3000 },
      Касса: { quantity: 18_000 },
      'Карта студии': { quantity: 67_000 },
    },
  },
  {
    said: 'Свадьбу Ивановых сдали, клиенты довольны',
    answers: [
      edited('Обработать свадьбу Ивановых', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Обработать свадьбу Ивановых', { content: 'Сдали, клиенты довольны' })],
        ['UPDATE_TASK_DRAFT', task('Обработать свадьбу Ивановых', { status: 'done' })],
      ),
    ],
    rows: { 'Обработать свадьбу Ивановых': { status: 'done' }, '+comment Обработать свадьбу Ивановых': {} },
  },
  {
    said: 'тканевый фон постирали',
    answers: [
      written(
        ({ ref }) =>
          `<tool_call>\n{"name": "PROPOSE_STATUS_CHANGE", "arguments": {"entity_type": "task", "entity_id": "${ref('Постирать тканевый фон')}", "proposed_status": "completed"}}\n</tool_call>`,
      ),
      edited('Постирать тканевый фон', { status: 'done' }),
    ],
    rows: { 'Постирать тканевый фон': { status: 'done' } },
  },
  {
    said: 'Софья взяла одну вспышку на выезд',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 1,
        asset_id: ref('Вспышка Норд 600'),
        source_location: 'Шкаф с техникой',
        target_location: 'Софья Зимина',
      }),
    ]),
    rows: { '+issued Вспышка Норд 600': { amount: 1, to: 'Софья Зимина' }, 'Вспышка Норд 600': { quantity: 1 } },
  },
  {
    said: 'Напомни мне завтра в 9 зарядить аккумуляторы',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        { ...EMPTY_TASK, title: 'Зарядить аккумуляторы', due_date: 'завтра 9:00', assignee_name: 'мне' },
      ]),
      create('Зарядить аккумуляторы', { due_date: `${dayIn(1)}T09:00`, assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Зарядить аккумуляторы': { people: 'Анна Крылова', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: 'Рамок 21х30 привезли десяток',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({ event_type: 'received', quantity_change: 'десяток', asset_id: ref('Рамка 21х30') }),
      ]),
      moved('Рамка 21х30', 'received', 10),
    ],
    rows: { '+received Рамка 21х30': { amount: 10 }, 'Рамка 21х30': { quantity: 28 } },
  },
  {
    said: 'Школьные фотки напечатали',
    answers: written(
      ({ ref }) =>
        `\`\`\`json\n{"name": "UPDATE_TASK_DRAFT", "parameters": {"id": "${ref('Напечатать фото для школы 12')}", "status": "done"}}\n\`\`\``,
    ),
    rows: { 'Напечатать фото для школы 12': { status: 'done' } },
  },
  {
    said: 'Договор со школой назови «Школа 12, выпуск»',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Договор со школой 12', {
          title: 'Школа 12, выпуск',
          subtitle: '',
          content: '',
          format: '',
          parent_id: '',
        }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Договор со школой 12', { title: 'Школа 12, выпуск' })]),
    ],
    rows: { 'Договор со школой 12': { title: 'Школа 12, выпуск' } },
  },
  {
    said: 'В прайс добавь: фотокнига 4500',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на съёмку', { content: '<p>Фотокнига — 4500 ₽</p>' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Прайс на съёмку', { content: `${PRICES}<p>Фотокнига — 4500 ₽</p>` })]),
    ],
    rows: { 'Прайс на съёмку': { text: `${PRICES}<p>Фотокнига — 4500 ₽</p>` } },
  },
  {
    said: 'Порвали серый фон, спиши рулон',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'written_off', quantity_change: 1, asset_name: 'Фон бумажный', note: 'порвали' },
    ]),
    rows: { '+written_off Фон бумажный серый': { amount: 1 }, 'Фон бумажный серый': { quantity: 2 } },
  },
  {
    said: 'Лидия заболела, свадьбу Ивановых отдай Софье',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Обработать свадьбу Ивановых', { assignee_names: 'Софья', mode: 'add' })]),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Обработать свадьбу Ивановых', { assignee_names: 'Софья Зимина', mode: 'replace' }),
      ]),
    ],
    rows: { 'Обработать свадьбу Ивановых': { people: 'Софья Зимина', status: 'todo' } },
  },
  {
    said: 'Лидии и Артёму в субботу убрать студию',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Убрать студию', assignee_name: 'Лидии и Артёму', due_date: 'в субботу' }]),
      create('Убрать студию', {
        assignee_name: 'Лидия Чернышова, Артём Быков',
        due_date: dayIn(daysTo(SATURDAY)),
      }),
    ],
    rows: { '+task Убрать студию': { people: 'Артём Быков, Лидия Чернышова', due: due(daysTo(SATURDAY)) } },
  },
  {
    ...talk(
      ['Что у нас просрочено?', say('Просрочена одна задача: сдать камеру в сервис.')],
      [
        'Сдала уже, закрой',
        call(['UPDATE_TASK_DRAFT', { ...EMPTY_TASK, title_match: 'Сдать камеру', status: 'done' }]),
      ],
    ),
    rows: { 'Сдать камеру в сервис': { status: 'done' } },
  },
  {
    said: 'За студию ещё 15000 задолжали',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Долг за аренду студии'), quantity: 15_000, unit: '₽' }),
      ]),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'received',
          quantity_change: 15_000,
          asset_id: ref('Долг за аренду студии'),
          asset_kind: 'debt',
        }),
      ]),
    ],
    rows: {
      '+received Долг за аренду студии': { amount: 15_000 },
      'Долг за аренду студии': { quantity: 60_000 },
    },
  },
  {
    said: 'Сколько глянцевой бумаги?',
    answers: heard(
      /600/,
      'Глянцевой бумаги 600 листов.',
      call([
        'QUERY_WORKSPACE',
        { entity: 'assets', operation: 'sum', search: 'глянцевая бумага', event_types: [], status: '' },
      ]),
    ),
    reads: /600/,
  },
  {
    said: 'Такси до клиента 640, из кассы',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Касса'), quantity: 20_360 })]),
    rows: { '+issued Касса': { amount: 640 }, Касса: { quantity: 20_360 } },
  },
  {
    said: 'У съёмки каталога убери срок',
    answers: [
      edited('Съёмка каталога обуви', { due_date: '' }),
      edited('Съёмка каталога обуви', { clear: ['due_date'] }),
    ],
    rows: { 'Съёмка каталога обуви': { due: null } },
  },
  {
    said: `Запиши съёмку в детском саду, ${spokenDay(12)} в 9 утра`,
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Съёмка в детском саду', due_date: `${spokenDay(12)} 9:00` }]),
      create('Съёмка в детском саду', { due_date: `${dayIn(12)}T09:00` }),
    ],
    rows: { '+task Съёмка в детском саду': { due: `${dayIn(12)} 06:00` } },
  },
];

/**
 * Seeded moves are history and are not applied to the opening figures again. Касса starts at 21
 * 000 although 1400 was already issued for flowers, and the taxi case confirms it by expecting 21
 * 000 - 640 = 20 360. Add a past movement without adjusting balances, but change an opening
 * balance and every total derived from it must follow. Karta студии, for instance, is expected at
 * 67 000 in both lists, once from a 3000 payment and once from a 3000 transfer, each counted from
 * 64 000. State carries over between the turns of one conversation, but not from one case to the
 * next.
 */
export const PHOTO_STUDIO: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
