/*
 * Holds a boat hire business as test data, with cases built almost wholly from awkward model
 * answers. Each case scripts one answer and no corrected second try, so the right rows, or a
 * sensible question or refusal, must come out of that one answer. Tool arguments are mostly
 * written out by hand, which keeps their odd values, such as a name in place of an id, exactly as
 * the model would send them. Expected numbers start from the opening state in every case.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, THURSDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { edited, moved } from '../usualAnswers.ts';

/**
 * Builds the options object for the third place of a task tuple when a description is all there is
 * to set. The pier painting task uses it, and its text matters later: the note about where the
 * paint is kept must be added on a new line below it, not replace it.
 */
const described = (text: string) => ({ description: text });

/**
 * Several entries exist to make a case decidable. The 4 oars already issued are what the later
 * correction from 4 to 6 is about, and the 40 in stock is the figure after that issue, since
 * hiring out 2 more must leave 38. One task is due today and another tomorrow, so a question about
 * today must name the first and not the second, even though the query's range ends on tomorrow's
 * date. The fuel note aside, stock and money use the same kind of movement.
 */
const SPACE: Space = {
  staff: ['Максим Орлов', 'Вера Сомова', 'Роман Ким'],
  shelves: ['Эллинг', 'Причал', 'Кладовка'],
  goods: [
    ['Байдарка двойка', 8, 'шт', 'Эллинг'],
    ['Байдарка тройка', 3, 'шт', 'Эллинг'],
    ['Сапборд', 12, 'шт', 'Причал'],
    ['Вёсла', 40, 'шт', 'Эллинг'],
    ['Спасательный жилет', 35, 'шт', 'Кладовка', { min_quantity: 20 }],
    ['Бензин АИ-92', 60, 'л', 'Кладовка'],
    ['Верёвка 10 мм', 150, 'м', 'Кладовка'],
    ['Клей для ПВХ', 6, 'шт', 'Кладовка'],
    ['Мотор Ямаха', 2, 'шт', 'Эллинг', { category: 'tool' }],
  ],
  accounts: { Касса: 18_400, Сбер: 92_000, Сейф: 50_000 },
  debts: { 'Долг за моторы': 120_000 },
  moves: [
    ['Вёсла', 'issued', 4, { source_location: 'Эллинг', target_location: 'Вера Сомова' }],
    ['Сбер', 'received', 15_000, { note: 'Предоплата, Лукин' }],
    ['Касса', 'consumed', 2400, { note: 'Обед' }],
  ],
  tasks: [
    ['Заклеить сапборд', 'Роман Ким', { dueIn: 2 }],
    ['Сплав для школы', 'Максим Орлов', { dueIn: 6, priority: 'high', steps: ['Проверить жилеты', 'Собрать аптечку'] }],
    ['Покрасить причал', undefined, described('Краска серая, два слоя')],
    ['Встретить группу', 'Вера Сомова', { dueIn: 1 }],
    ['Оплатить стоянку', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: { 'Правила проката': '<p>Жилет обязателен. Дети только со взрослыми.</p>' },
};

/**
 * Shared name of the tool that records a movement, used here for goods and money alike: cutting
 * rope and taking cash from the safe both go through it. The string has to match the tool's name
 * exactly, and the bicycle places spell the same name out literally, so a rename must reach them
 * too.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * The words said outweigh the arguments sent. Setting petrol to 50 must be recorded as 10 issued,
 * because 60 - 10 = 50. Writing off 33 life jackets after a count would leave 35 - 33 = 2, but the
 * count itself, 33, is expected. Jackets due on Saturday and oars merely needed must lead to a
 * question, not a movement. Money paid from the safe for the motors must also lower the debt:
 * 50_000 - 30_000 = 20_000 and 120_000 - 30_000 = 90_000. An id aimed at the wrong task must yield
 * to the title.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Роман забрал канистру, 10 литров бензина',
    answers: call(['UPDATE_ASSET_DRAFT', { id: 'Бензин', quantity: 50 }]),
    rows: { '+issued Бензин АИ-92': { amount: 10 }, 'Бензин АИ-92': { quantity: 50 } },
  },
  {
    said: 'Один сапборд утонул',
    answers: call([MOVE, { event_type: 'lost', quantity_change: 1, asset_id: 'Сапборд', note: '' }]),
    rows: { '+written_off Сапборд': { amount: 1 }, Сапборд: { quantity: 11 } },
  },
  {
    said: 'В субботу приедут 20 жилетов',
    answers: moved('Спасательный жилет', 'received', 20),
    reads: /\?/,
  },
  {
    said: 'Нужно ещё три весла',
    answers: moved('Вёсла', 'issued', 3, { target_location: 'Эллинг' }),
    reads: /\?/,
  },
  {
    said: 'Вера взяла не 4 весла, а 6',
    answers: moved('Вёсла', 'issued', 6, { target_location: 'Вера' }),
    rows: { Вёсла: { amount: 6 } },
  },
  {
    said: 'Инвентаризация: жилетов 33',
    answers: moved('Спасательный жилет', 'written_off', 33, { note: 'инвентаризация' }),
    rows: { 'Спасательный жилет': { quantity: 33 } },
  },
  {
    said: 'В сплав впиши: взять рацию',
    answers: edited('Сплав для школы', { checklist: 'взять рацию' }),
    rows: { 'Сплав для школы': { steps: ['Проверить жилеты', 'Собрать аптечку', 'взять рацию'] } },
  },
  {
    said: 'У причала пометь, что краска в эллинге',
    answers: edited('Покрасить причал', { description: 'Краска в эллинге' }),
    rows: { 'Покрасить причал': { text: 'Краска серая, два слоя\nКраска в эллинге' } },
  },
  {
    said: 'Добавь в правила: без алкоголя',
    answers: call(['UPDATE_DOCUMENT_DRAFT', { title_match: 'Правила', content: 'Без алкоголя.' }]),
    rows: { 'Правила проката': { text: '<p>Жилет обязателен. Дети только со взрослыми.</p><p>Без алкоголя.</p>' } },
  },
  {
    said: 'Стоянку оплатила, 6000 со Сбера',
    answers: call([MOVE, { event_type: 'payment', amount: '6000', account: 'Сбербанк', note: 'Стоянка' }]),
    rows: { '+issued Сбер': { amount: 6000 }, Сбер: { quantity: 86_000 } },
  },
  {
    said: 'Лукин доплатил 5 тысяч на Сбер',
    answers: call([
      MOVE,
      {
        event_type: 'received',
        quantity_change: '5 тысяч',
        asset_name: 'Сбер',
        asset_kind: '',
        source_location: 'Лукин',
      },
    ]),
    rows: { '+received Сбер': { amount: 5000 }, Сбер: { quantity: 97_000 } },
  },
  {
    said: 'Переложила 20 тысяч из сейфа в кассу',
    answers: call(
      [MOVE, { event_type: 'issued', quantity_change: 20_000, asset_name: 'Сейф', target_location: 'Касса' }],
      [MOVE, { event_type: 'received', quantity_change: 20_000, asset_name: 'Касса', source_location: 'Сейф' }],
    ),
    rows: {
      '+consumed Сейф': { amount: 20_000 },
      '+received Касса': { amount: 20_000 },
      Сейф: { quantity: 30_000 },
      Касса: { quantity: 38_400 },
    },
  },
  {
    said: 'За моторы отдали ещё 30 тысяч из сейфа',
    answers: call([MOVE, { event_type: 'issued', quantity_change: 30_000, asset_name: 'Сейф', note: 'за моторы' }]),
    rows: {
      '+consumed Сейф': { amount: 30_000 },
      '+consumed Долг за моторы': { amount: 30_000 },
      Сейф: { quantity: 20_000 },
      'Долг за моторы': { quantity: 90_000 },
    },
  },
  {
    said: 'Что мне сегодня делать?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'tasks', operation: 'list', assignee_id: 'me', date_field: 'due_date', from: dayIn(0), to: dayIn(1) },
    ]),
    reads: /стоянку/,
    readsNot: /группу/,
  },
  {
    said: 'Сколько осталось бензину?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'бензину', status: 'available' }]),
    reads: /60/,
  },
  {
    said: 'Сколько ушло на обеды?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'inventory_events', operation: 'sum', search: 'обеды', event_type: 'expense' },
    ]),
    reads: /2\s?400/,
  },
  {
    said: 'Встречу группы перекинь на Рому',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Сплав для школы'), assignee_name: ref('Роман Ким'), title: 'Встретить группу' }),
    ]),
    rows: { 'Встретить группу': { people: 'Роман Ким', status: 'todo' } },
  },
  {
    said: 'Максиму в четверг проверить мотор',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Проверить мотор', assignee_id: 'Максим', due_date: 'thursday', quantity: 1, asset_name: 'Мотор Ямаха' },
    ]),
    rows: { '+task Проверить мотор': { due: due(daysTo(THURSDAY)), people: 'Максим Орлов' } },
  },
  {
    said: 'Каждую пятницу Вере считать жилеты',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Считать жилеты', assignee_name: 'Вере', repeat_rule: { frequency: 'friday' } },
    ]),
    rows: { '+task Считать жилеты': { due: due(daysTo(FRIDAY)), people: 'Вера Сомова', repeat: 'weekly' } },
  },
  {
    said: 'Покраску причала в архив',
    answers: call(['ARCHIVE_TASKS_BATCH', { ids: 'Покрасить причал', all: 'false' }]),
    rows: { 'Покрасить причал': null },
  },
  {
    said: 'Сап заклеили',
    answers: call(['UPDATE_TASK_DRAFT', { task_id: 12, status: 'выполнено' }]),
    rows: { 'Заклеить сапборд': { status: 'done' } },
  },
  {
    said: 'Группа приедет во вторник',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Встретить группу', due_date: dayIn(daysTo(TUESDAY)) }]),
    reads: /уже есть/,
  },
  {
    said: 'Сдали двойку и два весла Петровым',
    answers: call(
      [MOVE, { event_type: 'rent', quantity_change: 1, asset_name: 'двойка', target_location: 'Петровы' }],
      [MOVE, { event_type: 'rent', quantity_change: 2, asset_name: 'вёсла', target_location: 'Петровы' }],
    ),
    rows: {
      '+issued Байдарка двойка': { amount: 1 },
      'Байдарка двойка': { quantity: 7 },
      '+issued Вёсла': { amount: 2 },
      Вёсла: { quantity: 38 },
    },
  },
  {
    said: 'Петровы вернули двойку',
    answers: call([
      MOVE,
      { event_type: 'return', quantity_change: 1, asset_name: 'Байдарка двойка', source_location: 'Петровы' },
    ]),
    rows: { '+received Байдарка двойка': { amount: 1 }, 'Байдарка двойка': { quantity: 9 } },
  },
  {
    said: 'Купили клей, две банки',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Клей', quantity: 2, unit: 'банка', section_name: '' }]),
    rows: { '+received Клей для ПВХ': { amount: 2 }, 'Клей для ПВХ': { quantity: 8 } },
  },
  {
    said: 'Сапборды переехали в эллинг',
    answers: call(['UPDATE_ASSET_DRAFT', { name_match: 'Сапборды', location: 'эллинг', quantity: 12 }]),
    rows: { Сапборд: { shelf: 'Эллинг' } },
  },
  {
    said: 'Мотор один сдох, отвезли в сервис',
    answers: call([
      MOVE,
      { event_type: 'maintenance', quantity_change: 1, asset_name: 'Мотор Ямаха', target_location: 'сервис' },
    ]),
    reads: /приход, выдача или списание/,
  },
  {
    said: 'Верёвки отрезали 12 метров на причал',
    answers: call([
      MOVE,
      { event_type: 'consumed', quantity_change: '12 м', asset_name: 'верёвка', target_location: 'причал' },
    ]),
    rows: { '+consumed Верёвка 10 мм': { amount: 12 }, 'Верёвка 10 мм': { quantity: 138 } },
  },
  {
    said: 'Привезли тент, 2 штуки, положили в кладовку',
    answers: call([
      MOVE,
      { event_type: 'received', quantity_change: 2, asset_name: 'Тент', target_location: 'Кладовка' },
    ]),
    rows: { '+item Тент': { quantity: 2 }, '+received Тент': { amount: 2 } },
  },
  {
    said: 'Сплав сделай срочным и на четверг',
    answers: edited('Сплав для школы', { priority: 'urgent', due_date: 'четверг', assignee_name: '', checklist: [] }),
    rows: { 'Сплав для школы': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Закрой сплав',
    answers: edited('Сплав для школы', { status: 'closed' }),
    reads: /Чем закончилась/,
  },
  {
    said: 'Вере напомни про группу вечером',
    answers: say('Хорошо, я напомню Вере вечером.'),
    readsNot: /я напомню/,
  },
];

/**
 * The requests list is empty, so this place contributes slips alone. No slip builds on another:
 * hiring out a double kayak expects 8 - 1 = 7, while the case where one is returned expects 8 + 1
 * = 9, which holds only if the state is set up anew in between. Reordering or removing cases
 * therefore leaves the other expected totals unchanged, but editing an opening quantity does not.
 */
export const BOAT_RENTAL: Place = { space: SPACE, requests: [], slips: SLIPS };
