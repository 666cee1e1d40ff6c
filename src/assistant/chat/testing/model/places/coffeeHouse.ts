/*
 * Describes a small coffee shop as a starting state and a set of scripted chats played against it.
 * Each case pairs what a person types with the answers the played model gives, then states the
 * result through rows, reply patterns or both. The arrays are built when the module loads, so the
 * date helpers run then, while callbacks that take ref look up ids only when an answer is played.
 * Cases find goods, tasks and accounts by the names written in SPACE. Expected figures are worked
 * from SPACE and not from an earlier case: milk at 36 becomes 60 in one case and 34 in another.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, moved, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Every quantity here is the base for sums written out in the cases below, so a changed number has
 * to be carried into them by hand. The listed moves are history and are already reflected in the
 * balances: paying 5000 out of a till of 18500 is expected to leave 13500, with the three earlier
 * expenses not taken off again. Two of those expenses mention taxis, with different capitals, and
 * add up to 1400 + 900 = 2300, while the 650 for bulbs must stay out of that sum. Two tasks are
 * due today but belong to different people, which lets a case check filtering by person.
 */
const SPACE: Space = {
  staff: ['Алина Сафина', 'Егор Мельник'],
  shelves: ['Бар', 'Подсобка', 'Холодильник'],
  goods: [
    ['Кофе Бразилия', 14, 'кг', 'Подсобка', { min_quantity: 5 }],
    ['Кофе Эфиопия', 6, 'кг', 'Подсобка'],
    ['Молоко', 36, 'л', 'Холодильник', { min_quantity: 12 }],
    ['Овсяное молоко', 9, 'л', 'Холодильник'],
    ['Стаканы 250 мл', 800, 'шт', 'Подсобка'],
    ['Стаканы 350 мл', 450, 'шт', 'Подсобка'],
    ['Крышки', 1000, 'шт', 'Подсобка'],
    ['Сироп карамельный', 7, 'шт', 'Бар'],
    ['Сироп ванильный', 4, 'шт', 'Бар'],
    ['Чизкейк', 12, 'шт', 'Холодильник'],
    ['Кофемолка', 2, 'шт', 'Бар', { category: 'tool' }],
  ],
  accounts: { Касса: 18_500, 'Расчётный счёт': 240_000 },
  debts: { 'Долг обжарщику': 56_000, 'Долг кондитерской': 12_000 },
  moves: [
    ['Касса', 'consumed', 1400, { note: 'Такси для ночной смены' }],
    ['Касса', 'consumed', 900, { note: 'такси, везли чизкейки' }],
    ['Касса', 'consumed', 650, { note: 'Лампочки' }],
  ],
  tasks: [
    ['Почистить кофемашину', 'Егор Мельник', { dueIn: 0 }],
    ['Заказать зерно', 'Алина Сафина', { dueIn: 2, description: 'Бразилия и Эфиопия, по 10 кг' }],
    ['Продлить аренду', 'Анна Крылова', { priority: 'high', dueIn: 6 }],
    ['Повесить гирлянду', undefined, { dueIn: 9 }],
    ['Провести инвентаризацию', 'Алина Сафина', { dueIn: 4, steps: ['Бар', 'Подсобка'] }],
    ['Оплатить интернет', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: {
    'Техкарта рафа': '<p>Эспрессо 30 мл, сливки 150 мл, ванильный сахар 10 г.</p>',
    'График смен': '<p>Пн–Ср Алина, Чт–Вс Егор.</p>',
  },
};

/**
 * These cases play one answer each. A rows key with a plus names a record the chat should add, and
 * a plain key names something whose final state is checked, so a delivery needs both: 24 litres
 * received and 36 + 24 = 60 in stock. A transfer is one call but two movements, 5000 consumed and
 * 5000 received, leaving 13500 and 245000. Weekday cases feed the same offset to dayIn and due, so
 * the answer and the expectation agree whatever day the module loads. The recipe edit sends the
 * old paragraph along with the new one because the expected text is the whole document.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'кофе бразилия сколько осталось',
    answers: say('Бразилии осталось 14 кг.'),
    reads: /14/,
  },
  {
    said: 'привезли молоко 24 литра',
    answers: moved('Молоко', 'received', 24),
    rows: { '+received Молоко': { amount: 24 }, Молоко: { quantity: 60 } },
  },
  {
    said: 'Алине на пятницу: сверить чеки за неделю',
    answers: create('Сверить чеки за неделю', { assignee_name: 'Алина Сафина', due_date: dayIn(daysTo(FRIDAY)) }),
    rows: { '+task Сверить чеки за неделю': { people: 'Алина Сафина', due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'егор помыл кофемашину, закрывай',
    answers: edited('Почистить кофемашину', { status: 'done' }),
    rows: { 'Почистить кофемашину': { status: 'done' } },
  },
  {
    said: 'закинь 5 тысяч из кассы на расчетный',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 5000 }),
    ]),
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Расчётный счёт': { amount: 5000 },
      Касса: { quantity: 13_500 },
      'Расчётный счёт': { quantity: 245_000 },
    },
  },
  {
    said: 'хватит молока на 150 капучино? в каждый 200 мл',
    answers: say('Хватит: нужно 30 л, а есть 36.'),
    reads: /нужно 30 л/,
  },
  {
    said: 'допиши в техкарту рафа, что подаём в стакане 350',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Техкарта рафа', {
        content: '<p>Эспрессо 30 мл, сливки 150 мл, ванильный сахар 10 г.</p><p>Подавать в стакане 350 мл.</p>',
      }),
    ]),
    rows: {
      'Техкарта рафа': {
        text: '<p>Эспрессо 30 мл, сливки 150 мл, ванильный сахар 10 г.</p><p>Подавать в стакане 350 мл.</p>',
      },
    },
  },
  {
    said: 'гирлянду давай на субботу',
    answers: edited('Повесить гирлянду', { due_date: dayIn(daysTo(SATURDAY)) }),
    rows: { 'Повесить гирлянду': { due: due(daysTo(SATURDAY)) } },
  },
];

/**
 * Here the played answers go astray, and the expected rows show the state that must still be
 * reached. Where several answers are listed for one message, the later one is usually the
 * corrected attempt, as with spilled milk sent as -2 and then 2, ending at 36 - 2 = 34. A lone
 * answer has to work as it stands, even with empty fields or a call typed as plain text. The
 * cheesecake chat repeats its delivery after a thank you, yet expects 12 + 10 = 22 and not 32.
 * EMPTY_TASK is spread before priority because the later key wins; the other order could overwrite
 * the new value.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'пролили два литра молока',
    answers: [
      moved('Молоко', 'written_off', -2, { note: 'пролили' }),
      moved('Молоко', 'written_off', 2, { note: 'пролили' }),
    ],
    rows: { '+written_off Молоко': { amount: 2 }, Молоко: { quantity: 34 } },
  },
  {
    said: 'карамельного сиропа привезли 6 бутылок',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Сироп карамельный', category: 'material', quantity: 6, unit: 'шт', section_name: 'Бар' },
      ]),
      moved('Сироп карамельный', 'received', 6),
    ],
    rows: { '+received Сироп карамельный': { amount: 6 }, 'Сироп карамельный': { quantity: 13 } },
  },
  {
    said: 'заказ зерна теперь срочный',
    answers: edited('Заказать зерно', { ...EMPTY_TASK, priority: 'high' }),
    rows: { 'Заказать зерно': { priority: 'high' } },
  },
  {
    said: 'напомни завтра позвонить обжарщику',
    answers: [
      create('Позвонить обжарщику', { due_date: 'завтра', assignee_name: 'мне' }),
      create('Позвонить обжарщику', { due_date: dayIn(1), assignee_name: 'Анна Крылова' }),
    ],
    rows: { '+task Позвонить обжарщику': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'сколько ушло на такси',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', domain: 'money', search: 'такси' },
      ]),
      heard(/2[\s,]?300/, 'На такси ушло 2300 ₽.', say('На такси ничего не тратили.')),
    ],
    reads: /2[\s,]?300/,
  },
  {
    said: 'скинь в кассу 3000 с расчётного',
    answers: moved('Касса', 'transferred', 3000, { source_location: 'Расчётный счёт', target_location: 'Касса' }),
    rows: {
      '+consumed Расчётный счёт': { amount: 3000 },
      '+received Касса': { amount: 3000 },
      'Расчётный счёт': { quantity: 237_000 },
      Касса: { quantity: 21_500 },
    },
  },
  {
    said: 'вернули кондитерке 4000 долга из кассы',
    answers: [
      moved('Касса', 'issued', 4000, {
        target_location: 'Кондитерская',
        note: '[Контрагент: Кондитерская] Возврат долга',
      }),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 4000,
          debt_asset_id: ref('Долг кондитерской'),
          cash_asset_id: ref('Касса'),
        }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 4000 },
      '+consumed Долг кондитерской': { amount: 4000 },
      Касса: { quantity: 14_500 },
      'Долг кондитерской': { quantity: 8000 },
    },
  },
  {
    said: 'инвентаризацию пусть Егор сделает',
    answers: [
      call(['UPDATE_TASK_DRAFT', { id: 'Провести инвентаризацию', assignee_name: 'Егор' }]),
      edited('Провести инвентаризацию', { assignee_name: 'Егор Мельник' }),
    ],
    rows: { 'Провести инвентаризацию': { people: 'Егор Мельник', status: 'todo' } },
  },
  {
    said: 'удали гирлянду из задач',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Повесить гирлянду')], all: true })]),
    rows: { 'Повесить гирлянду': null },
  },
  {
    said: 'добавь в инвентаризацию пункт холодильник',
    answers: [
      edited('Провести инвентаризацию', { checklist: ['Холодильник'] }),
      edited('Провести инвентаризацию', {
        checklist: [{ text: 'Бар' }, { text: 'Подсобка' }, { text: 'Холодильник' }],
      }),
    ],
    rows: { 'Провести инвентаризацию': { steps: ['Бар', 'Подсобка', 'Холодильник'] } },
  },
  {
    said: 'крышек купили ещё 500',
    answers: [
      written(
        () =>
          'Записываю приход.\n```json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "received", "quantity_change": "500", "asset_name": "Крышки"}}\n```',
      ),
      moved('Крышки', 'received', 500),
    ],
    rows: { '+received Крышки': { amount: 500 }, Крышки: { quantity: 1500 } },
  },
  {
    said: 'чизкейков 3 штуки списать, срок вышел',
    answers: written(
      ({ ref }) =>
        `CREATE_INVENTORY_EVENT_DRAFT(event_type="written_off", quantity_change=3, asset_id="${ref('Чизкейк')}", note="срок вышел")`,
    ),
    rows: { '+written_off Чизкейк': { amount: 3 }, Чизкейк: { quantity: 9 } },
  },
  {
    said: ['чизкейков привезли 10', 'ага спасибо'],
    answers: [moved('Чизкейк', 'received', 10), moved('Чизкейк', 'received', 10), say('Пожалуйста!')],
    rows: { '+received Чизкейк': { amount: 10 }, Чизкейк: { quantity: 22 } },
  },
  {
    said: 'интернет оплатила',
    answers: [
      call(['PROPOSE_STATUS_CHANGE', { entity_id: 'Оплатить интернет', proposed_status: 'done' }]),
      edited('Оплатить интернет', { status: 'done' }),
    ],
    rows: { 'Оплатить интернет': { status: 'done' } },
  },
  {
    said: 'какие у меня дела на сегодня?',
    answers: call([
      'QUERY_WORKSPACE',
      ({ ref }) => ({
        entity: 'tasks',
        operation: 'list',
        assignee_id: ref('Анна Крылова'),
        date_field: 'due_date',
        from: dayIn(0),
        to: dayIn(0),
      }),
    ]),
    reads: /оплатить интернет/i,
    readsNot: /кофемашину/,
  },
  {
    said: 'стаканы 250 пересчитала, их 740',
    answers: [
      moved('Стаканы 250 мл', 'received', 740),
      call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Стаканы 250 мл'), quantity: 740 })]),
    ],
    rows: { 'Стаканы 250 мл': { quantity: 740 } },
  },
  {
    said: 'запиши в аренду: хозяин просит плюс десять процентов',
    answers: [
      call(['ADD_TASK_COMMENT', task('Продлить аренду', { comment: 'Хозяин просит плюс десять процентов' })]),
      call(['ADD_TASK_COMMENT', task('Продлить аренду', { content: 'Хозяин просит плюс десять процентов' })]),
    ],
    rows: { '+comment Продлить аренду': { text: 'Хозяин просит плюс десять процентов' } },
  },
  {
    said: 'лампочки покупали уже?',
    answers: say('Да, лампочки уже куплены, за них заплатили 650 ₽ из кассы.'),
    reads: /заплатили 650/,
  },
  {
    said: 'напиши обжарщику письмо что заплатим в пятницу',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо обжарщику', format: 'docx', content: '' }]),
      say('Здравствуйте! Долг за зерно погасим в эту пятницу. С уважением, Анна Крылова.'),
    ],
    reads: /погасим в эту пятницу/,
  },
  {
    said: 'поставь задачу заказать салфетки',
    answers: [say('Задача «Заказать салфетки» создана.'), create('Заказать салфетки')],
    rows: { '+task Заказать салфетки': {} },
  },
];

/**
 * Both lists rely on this one space object, so a change to it reaches well beyond a single case.
 * Raising milk from 36 to 40, for instance, would mean expecting 64 after the delivery and 38
 * after the spill, and rewording the cappuccino reply that quotes 36. Renaming an item also means
 * changing the ref lookups, the rows keys and any reply pattern that mentions it. The garland task
 * is given a new date in one list and archived in the other, which works only while each case
 * begins from the untouched space.
 */
export const COFFEE_HOUSE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
