/*
 * Describes a chimney sweep crew's workspace and the conversations played against it, with the
 * weight on wording that is easy to misread: kilograms against grams, two accounts in one
 * sentence, a correction to something just recorded. Each story runs from the user's words through
 * the scripted tool calls to the rows expected afterwards. Fixed arguments are built when the
 * module loads, but a callback that needs a movement's id runs during play, because that movement
 * may have been created a turn earlier. Expected totals are worked out by hand from the opening
 * stock.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';

/**
 * Sealant is kept in grams, which several expectations lean on: 900 plus 500 gives 1400, and a
 * spoken kilo has to be recorded as 1000 to reach 1900. Balances stand after the listed moves, so
 * 120 bags remain the starting point despite the 10 already issued. One task assignee is missing
 * from staff; she is the speaker, and requests saying "мне" resolve to her. The description with
 * gate code 45 and the two-paragraph garage list are starting texts that stories edit in part, so
 * rewording them changes the expected text too.
 */
const SPACE: Space = {
  staff: ['Роман Сажин', 'Ильдар Хакимов'],
  shelves: ['Гараж', 'Фургон'],
  goods: [
    ['Ёрш 200 мм', 6, 'шт', 'Фургон'],
    ['Герметик печной', 900, 'г', 'Гараж'],
    ['Мешки для сажи', 120, 'шт', 'Фургон', { min_quantity: 40 }],
    ['Дефлектор 150', 4, 'шт', 'Гараж'],
    ['Респираторы', 20, 'шт', 'Фургон'],
    ['Лента огнеупорная', 5, 'шт', 'Гараж'],
    ['Пылесос строительный', 2, 'шт', 'Фургон', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Карта бригады': 64_000 },
  debts: { 'Долг за фургон': 90_000 },
  moves: [
    ['Мешки для сажи', 'issued', 10, { source_location: 'Фургон', note: 'на Лесную' }],
    ['Респираторы', 'received', 10, { target_location: 'Фургон' }],
  ],
  tasks: [
    ['Забрать акт у пожарных', 'Анна Крылова'],
    ['Чистка труб у Ореховых', 'Роман Сажин', { dueIn: 12, description: 'Две трубы, код калитки 45' }],
    ['Осмотреть трубу в бане Лыткина', 'Роман Сажин', { description: 'Труба кирпичная' }],
    ['Поставить дефлектор Бергу', 'Ильдар Хакимов', { dueIn: 10 }],
    ['Обновить страховку фургона', undefined, { dueIn: 20 }],
  ],
  documents: { 'Список дел по гаражу': '<p>Починить лестницу.</p><p>Повесить полку для ершей.</p>' },
};

/**
 * Two-message stories add up within one conversation: 4 deflectors plus 5 received minus 2 given
 * away leaves 7. The parking and car wash story expects an empty object under its plus key,
 * because two issues of 400 and 250 share that key and no single amount fits both; the balance of
 * 17 850, which is 18 500 less 650, checks the sum instead. Moving the cleaning a day earlier
 * counts from its dueIn of 12, hence 11. Adding an assignee keeps the present one first, and the
 * expected people string follows that order.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Привезли 500 граммов печного герметика',
    answers: moved('Герметик печной', 'received', 500, { target_location: 'Гараж' }),
    rows: { '+received Герметик печной': { amount: 500 }, 'Герметик печной': { quantity: 1400 } },
  },
  {
    said: ['Привезли 5 дефлекторов', 'два сразу отдала соседу'],
    answers: [
      moved('Дефлектор 150', 'received', 5, { target_location: 'Гараж' }),
      moved('Дефлектор 150', 'issued', 2, { target_location: 'сосед' }),
    ],
    rows: {
      '+received Дефлектор 150': { amount: 5 },
      '+issued Дефлектор 150': { amount: 2 },
      'Дефлектор 150': { quantity: 7 },
    },
  },
  {
    said: 'Чистку у Ореховых сдвинь на день раньше',
    answers: edited('Чистка труб у Ореховых', { due_date: dayIn(11) }),
    rows: { 'Чистка труб у Ореховых': { due: due(11) } },
  },
  {
    said: 'Пусть Ильдар в субботу привезёт в гараж 3 рулона огнеупорной ленты',
    answers: create('Привезти в гараж 3 рулона огнеупорной ленты', {
      assignee_name: 'Ильдар Хакимов',
      due_date: dayIn(daysTo(SATURDAY)),
    }),
    rows: {
      '+task Привезти в гараж 3 рулона огнеупорной ленты': { people: 'Ильдар Хакимов', due: due(daysTo(SATURDAY)) },
    },
  },
  {
    said: ['400 за стоянку из кассы', 'и ещё 250 за мойку оттуда же'],
    answers: [paid('Касса', 'issued', 400, 'Стоянка'), paid('Касса', 'issued', 250, 'Мойка')],
    rows: { '+issued Касса': {}, Касса: { quantity: 17_850 } },
  },
  {
    said: 'Описание у Ореховых замени целиком: одна труба, ключ у соседа',
    answers: edited('Чистка труб у Ореховых', { description: 'Одна труба, ключ у соседа' }),
    rows: { 'Чистка труб у Ореховых': { text: 'Одна труба, ключ у соседа' } },
  },
  {
    said: 'К Бергу добавь ещё Романа, поедут вдвоём с Ильдаром',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Поставить дефлектор Бергу', { assignee_names: 'Роман Сажин', mode: 'add' }),
    ]),
    rows: { 'Поставить дефлектор Бергу': { people: 'Ильдар Хакимов, Роман Сажин' } },
  },
  {
    said: 'Поставь мне на сегодня позвонить Лыткину, это важно',
    answers: create('Позвонить Лыткину', { assignee_name: 'Анна Крылова', due_date: dayIn(0), priority: 'high' }),
    rows: { '+task Позвонить Лыткину': { people: 'Анна Крылова', due: due(0), priority: 'high' } },
  },
];

/**
 * Several slips turn on what happened earlier in the conversation. The refuelling correction first
 * plays a second issue of 2300, then an update of the recorded one; the balance must be 64 000
 * less 2300, so 61 700, whereas keeping both records would give 59 700. moveRef finds that record
 * by its title, which exists only after the first turn, so it has to stay inside the callback. The
 * Friday story swaps the leading digits of the date for 2024, giving a wrong year before the right
 * date. An empty rows object after the deletion means the arrival leaves nothing behind.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'акт у пожарных забрала',
    answers: [
      create('Акт у пожарных забран', { assignee_name: 'Анна Крылова' }),
      edited('Забрать акт у пожарных', { status: 'done' }),
    ],
    rows: { 'Забрать акт у пожарных': { status: 'done' } },
  },
  {
    said: 'герметика печного привезли кило',
    answers: [
      moved('Герметик печной', 'received', 1, { target_location: 'Гараж' }),
      moved('Герметик печной', 'received', 1000, { target_location: 'Гараж' }),
    ],
    rows: { '+received Герметик печной': { amount: 1000 }, 'Герметик печной': { quantity: 1900 } },
  },
  {
    said: 'хозяйке с Лесной отдала один респиратор',
    answers: moved('Респираторы', 'issued', 1, { target_location: 'Хозяйка с Лесной' }),
    rows: { '+issued Респираторы': { amount: 1 }, Респираторы: { quantity: 19 } },
  },
  {
    said: 'Ореховых переносим на послезавтра',
    answers: [
      edited('Чистка труб у Ореховых', { due_date: dayIn(1) }),
      edited('Чистка труб у Ореховых', { due_date: dayIn(2) }),
    ],
    rows: { 'Чистка труб у Ореховых': { due: due(2) } },
  },
  {
    said: ['Рома привёз 5 дефлекторов', 'убери запись, это он брату вёз'],
    answers: [
      moved('Дефлектор 150', 'received', 5, { target_location: 'Гараж' }),
      moved('Дефлектор 150', 'issued', 5, { target_location: 'брат' }),
      call(['DELETE_INVENTORY_EVENT_DRAFT', (seen) => ({ id: moveRef(seen, 'Приход Дефлектор') })]),
    ],
    rows: {},
  },
  {
    said: 'под баней Лыткина оставь комментарий: хозяин дома после шести',
    answers: edited('Осмотреть трубу в бане Лыткина', { description: 'Хозяин дома после шести' }),
    rows: { '+comment Осмотреть трубу в бане Лыткина': {} },
  },
  {
    said: 'Ильдар к Бергу едет в пятницу, не в среду',
    answers: [
      edited('Поставить дефлектор Бергу', { due_date: dayIn(daysTo(FRIDAY)).replace(/^\d+/, '2024') }),
      edited('Поставить дефлектор Бергу', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Поставить дефлектор Бергу': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'нужно заказать страховочный пояс, дело важное',
    answers: [
      create('Заказать страховочный пояс', {
        priority: 'важное',
        due_date: dayIn(0),
        assignee_name: 'Анна Крылова',
      }),
      create('Заказать страховочный пояс', { priority: 'high' }),
    ],
    rows: { '+task Заказать страховочный пояс': { priority: 'high' } },
  },
  {
    said: 'бензин 1800 с карты бригады, стоянка 400 из кассы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта бригады', 'issued', 1800, 'бензин')],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта бригады', 'issued', 400, 'стоянка')],
    ),
    rows: {
      '+issued Карта бригады': { amount: 1800 },
      'Карта бригады': { quantity: 62_200 },
      '+issued Касса': { amount: 400 },
      Касса: { quantity: 18_100 },
    },
  },
  {
    said: 'кофе ребятам взяли на 650 из кассы',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Кофе', category: 'material', quantity: 650, unit: 'г' }]),
      paid('Касса', 'issued', 650, 'Кофе'),
    ],
    rows: { '+issued Касса': { amount: 650 }, Касса: { quantity: 17_850 } },
  },
  {
    said: '10 мешков для сажи отдала соседней бригаде, ещё 4 порвались',
    answers: [
      moved('Мешки для сажи', 'issued', 14, { target_location: 'соседняя бригада' }),
      call(
        [
          'CREATE_INVENTORY_EVENT_DRAFT',
          movement('Мешки для сажи', 'issued', 10, { target_location: 'соседняя бригада' }),
        ],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Мешки для сажи', 'written_off', 4, { note: 'порвались' })],
      ),
    ],
    rows: {
      '+issued Мешки для сажи': { amount: 10 },
      '+written_off Мешки для сажи': { amount: 4 },
      'Мешки для сажи': { quantity: 106 },
    },
  },
  {
    said: 'Берга с Ильдара сними, пусть Роман ставит',
    answers: call(
      [
        'UPDATE_TASK_ASSIGNEES',
        task('Поставить дефлектор Бергу', { assignee_names: 'Ильдар Хакимов', mode: 'remove' }),
      ],
      ['CREATE_TASK_DRAFT', { title: 'Поставить дефлектор Бергу', assignee_name: 'Роман Сажин' }],
    ),
    rows: { 'Поставить дефлектор Бергу': { people: 'Роман Сажин', status: 'todo' } },
  },
  {
    said: ['заправились на 2000 с карты бригады', 'нет, вышло 2300'],
    answers: [
      paid('Карта бригады', 'issued', 2000, 'Заправка'),
      paid('Карта бригады', 'issued', 2300, 'Заправка'),
      call([
        'UPDATE_INVENTORY_EVENT_DRAFT',
        (seen) => ({ id: moveRef(seen, 'Выдача Карта бригады'), quantity_change: 2300 }),
      ]),
    ],
    rows: { '+issued Карта бригады': { amount: 2300 }, 'Карта бригады': { quantity: 61_700 } },
  },
  {
    said: 'у Ореховых код калитки 54, а не 45, поправь',
    answers: [
      edited('Чистка труб у Ореховых', { description: 'Код калитки 54' }),
      edited('Чистка труб у Ореховых', { description: 'Две трубы, код калитки 54' }),
    ],
    rows: { 'Чистка труб у Ореховых': { text: 'Две трубы, код калитки 54' } },
  },
  {
    said: 'лестницу починили, вычеркни из списка дел по гаражу',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({ id: ref('Список дел по гаражу'), content: 'Лестница починена' }),
    ]),
    rows: { 'Список дел по гаражу': { text: '<p>Повесить полку для ершей.</p>' } },
  },
  {
    said: 'Ильдар забрал один ёрш себе на субботу',
    answers: moved('Ёрш 200 мм', 'issued', 1, { target_location: 'Ильдар Хакимов' }),
    rows: { '+issued Ёрш 200 мм': { amount: 1 }, 'Ёрш 200 мм': { quantity: 5 } },
  },
  {
    said: 'привезла 3 рулона огнеупорной ленты в гараж',
    answers: moved('Лента огнеупорная', 'received', 3, { target_location: 'Гараж' }),
    rows: { '+received Лента огнеупорная': { amount: 3 }, 'Лента огнеупорная': { quantity: 8 } },
  },
];

/**
 * This is the module's only export, so the workspace and stories are reached through it. The space
 * has to hold every existing record that the stories name, down to the case and the letter ё,
 * because helpers and rows match on the text. Adding a story usually means checking three spots:
 * the record in the space, the name passed to the helper and the key in rows.
 */
export const CHIMNEY_SWEEP: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
