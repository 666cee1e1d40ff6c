/*
 * Supplies a small children's party business for playing out chats with an assistant: its opening
 * stock, money, tasks and documents, and two lists of exchanges over them. An exchange pairs the
 * user's words with scripted model answers and with what should hold afterwards, either as changed
 * rows or as a pattern the reply must match. Tool calls that need an id take it through a
 * callback, so the id is looked up when the answer is played. Names therefore tie the parts
 * together: a title in a call or an expectation has to agree with the one in the opening data.
 * Dates are offsets from today, which keeps the expectations valid on whatever day they run.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, heard, item, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Quantities and balances are the state after the listed moves, not before them. Карта starts at
 * 51,000 and a prepayment of 6000 is expected to give 57,000, so the earlier 12,000 is not added
 * again. The two taxi moves matter for their notes: a later question about taxi spending relies on
 * 900 + 650 = 1550. The description with 25 children feeds the balloon question in the same way.
 * `dueIn` counts days from today, and a task may have no date or assignee. The pirate quest
 * belongs to someone outside `staff`, the person whom "мне" stands for in a later request.
 */
const SPACE: Space = {
  staff: ['Жанна Рыбина', 'Денис Волков'],
  shelves: ['Кладовка', 'Багажник'],
  goods: [
    ['Шарики латексные', 400, 'шт', 'Кладовка', { min_quantity: 100 }],
    ['Шарики фольгированные', 35, 'шт', 'Кладовка'],
    ['Гелий', 2, 'баллон', 'Багажник'],
    ['Аквагрим', 9, 'набор', 'Кладовка'],
    ['Жидкость для пузырей', 6, 'л', 'Кладовка'],
    ['Бумажное шоу', 15, 'кг', 'Кладовка'],
    ['Призы мелкие', 120, 'шт', 'Кладовка'],
    ['Костюм Человека-паука', 1, 'шт', 'Кладовка', { category: 'tool' }],
    ['Костюм Эльзы', 2, 'шт', 'Кладовка', { category: 'tool' }],
    ['Колонка', 2, 'шт', 'Багажник', { category: 'tool' }],
  ],
  accounts: { Кошелёк: 9_400, Карта: 51_000 },
  debts: { 'Долг за колонку': 14_000 },
  moves: [
    ['Кошелёк', 'issued', 900, { note: 'Такси до садика' }],
    ['Кошелёк', 'issued', 650, { note: 'Такси с праздника' }],
    ['Карта', 'received', 12_000, { note: 'Праздник у Мироновых' }],
  ],
  tasks: [
    ['День рождения Артёма', 'Денис Волков', { dueIn: 3, priority: 'high', steps: ['Взять колонку', 'Надуть шары'] }],
    ['Выпускной в садике «Ромашка»', 'Жанна Рыбина', { dueIn: 8, description: '25 детей, начало в 10:00' }],
    ['Постирать костюм Эльзы', 'Жанна Рыбина', { dueIn: 0 }],
    ['Придумать квест про пиратов', 'Анна Крылова', { dueIn: 6 }],
    ['Заправить гелий'],
  ],
  documents: {
    'Сценарий Холодное сердце': '<p>1. Встреча гостей.</p><p>2. Игра в снежки.</p>',
    'Цены на праздники': '<p>Час с одним героем 5000 руб.</p>',
  },
};

/**
 * In `rows`, a key with a plus names a record the exchange must add, by kind and title, while a
 * bare key names a record from the opening data. Writing off 20 balloons thus needs both a
 * movement of 20 and a stock of 400 - 20 = 380. Correcting 1200 to 1300 edits the draft move found
 * by its label, so Кошелёк ends at 9400 - 1300 = 8100; a second move would leave 6900. The
 * checklist edit sends the old steps along with the new one. A task set for 11:00 is expected as
 * 08:00, three hours earlier than the spoken time.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Миронова скинула предоплату 6000 на карту',
    answers: paid('Карта:', 'received', 6000, '[Контрагент: Миронова] Предоплата'),
    rows: { '+received Карта': { amount: 6000 }, Карта: { quantity: 57_000 } },
  },
  {
    said: 'Жанне послезавтра провести мыльное шоу, на него нужно 2 литра жидкости для пузырей',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ ref }) => ({
        title: 'Провести мыльное шоу',
        assignee_name: 'Жанна Рыбина',
        due_date: dayIn(2),
        asset_id: ref('Жидкость для пузырей'),
        quantity: 2,
        event_type: 'issued',
      }),
    ]),
    rows: { '+task Провести мыльное шоу': { people: 'Жанна Рыбина', due: due(2), stock: true } },
  },
  {
    said: 'лопнуло 20 латексных',
    answers: moved('Шарики латексные', 'written_off', 20, { note: 'Лопнули' }),
    rows: { '+written_off Шарики латексные': { amount: 20 }, 'Шарики латексные': { quantity: 380 } },
  },
  {
    said: 'В день рождения Артёма добавь пункт взять аквагрим',
    answers: edited('День рождения Артёма', {
      checklist: [{ text: 'Взять колонку' }, { text: 'Надуть шары' }, { text: 'Взять аквагрим' }],
    }),
    rows: { 'День рождения Артёма': { steps: ['Взять колонку', 'Надуть шары', 'Взять аквагрим'] } },
  },
  {
    said: 'На выпускной в Ромашке хватит латексных шариков, если по 10 на ребёнка?',
    answers: conclude(/25 детей/, 'Хватит: на 25 детей нужно 250 шариков, а есть 400.'),
    reads: /нужно 250/,
  },
  {
    ...talk(
      ['Поставь задачу позвонить в садик', create('Позвонить в садик')],
      ['на завтра в 11', edited('Позвонить в садик', { due_date: `${dayIn(1)}T11:00` })],
    ),
    rows: { '+task Позвонить в садик': { due: `${dayIn(1)} 08:00` } },
  },
  {
    said: 'Запомни: у Мироновых аллергия на латекс',
    answers: call(['REMEMBER_FACT', { title: 'У Мироновых аллергия на латекс' }]),
    rows: { '+fact У Мироновых аллергия на латекс': {} },
  },
  {
    ...talk(
      ['Потратила 1200 на призы', say('С какого счёта: из кошелька или с карты?')],
      ['из кошелька', paid('Кошелёк', 'issued', 1200, 'Призы')],
      [
        'ой, не 1200 а 1300',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Кошелёк: 1200'), quantity_change: 1300 }),
        ]),
      ],
    ),
    rows: { '+issued Кошелёк': { amount: 1300 }, Кошелёк: { quantity: 8100 } },
  },
  {
    said: 'Жанна костюм Эльзы постирала',
    answers: edited('Постирать костюм Эльзы', { status: 'done' }),
    rows: { 'Постирать костюм Эльзы': { status: 'done' } },
  },
];

/**
 * Here the scripted model stumbles, yet `rows` still describes what the user wanted. With a list
 * of answers, the stumble usually comes first and a proper answer follows: recording 7 face paint
 * sets as received would make 9 + 7 = 16, so the next call sets the counted 7. A single faulty
 * answer has to lead to the right result without another try, as with the amount "5000 руб" or the
 * call typed as plain text. Spilling one litre is such a case: the proposal has no quantity, but
 * stock must go from 6 to 5. A bare "13:00" keeps the task's day, three days ahead, and is
 * expected as 10:00.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'жанна взяла 50 латексных в садик',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'issued', quantity_change: '50', asset_name: 'Шарики', target_location: 'Жанна' },
      ]),
      moved('Шарики латексные', 'issued', 50, { target_location: 'Жанна Рыбина' }),
    ],
    rows: { '+issued Шарики латексные': { amount: 50 }, 'Шарики латексные': { quantity: 350 } },
  },
  {
    said: 'привезли 2 баллона гелия',
    answers: [call(['UPDATE_ASSET_DRAFT', item('Гелий', { quantity: 2 })]), moved('Гелий', 'received', 2)],
    rows: { '+received Гелий': { amount: 2 }, Гелий: { quantity: 4 } },
  },
  {
    said: 'Перекинь 5000 с карты в кошелек',
    answers: call([
      'TRANSFER_MONEY',
      { from_asset_id: 'Карта', to_asset_id: 'Кошелек', quantity_change: '5000 руб', unit: 'руб' },
    ]),
    rows: {
      '+consumed Карта': { amount: 5000 },
      '+received Кошелёк': { amount: 5000 },
      Карта: { quantity: 46_000 },
      Кошелёк: { quantity: 14_400 },
    },
  },
  {
    said: 'др артема отменили, удали',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { ids: ['День рождения Артема'] }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('День рождения Артёма')] })]),
    ],
    rows: { 'День рождения Артёма': null },
  },
  {
    said: 'Денис заболел, день рождения артема пусть ведёт жанна',
    answers: [
      edited('День рождения Артёма', { ...EMPTY_TASK, assignee_name: 'Жанна' }),
      edited('День рождения Артёма', { assignee_name: 'Жанна Рыбина' }),
    ],
    rows: { 'День рождения Артёма': { people: 'Жанна Рыбина', status: 'todo' } },
  },
  {
    said: 'скока на такси ушло?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'consumed', search: 'такси' },
      ]),
      heard(/1\s?550/, 'На такси ушло 1550 ₽.', say('На такси ничего не потрачено.')),
    ],
    reads: /1\s?550/,
    readsNot: /ничего не потрачено/,
  },
  {
    said: 'на артема понадобится 5 кг бумажного шоу, прикрепи к задаче',
    answers: [
      call([
        'UPDATE_TASK_RESOURCES',
        task('День рождения Артёма', { items: [{ name: 'Бумажное шоу', quantity: '5 кг' }], mode: '' }),
      ]),
      call([
        'UPDATE_TASK_RESOURCES',
        task('День рождения Артёма', ({ ref }) => ({
          items: [{ asset_id: ref('Бумажное шоу'), quantity: 5 }],
          mode: 'add',
        })),
      ]),
    ],
    rows: { 'День рождения Артёма': { stock: true } },
  },
  {
    said: 'жанне на завтра погладить костюм паука',
    answers: [
      written(
        () =>
          '```json\n{"name": "CREATE_TASK_DRAFT", "parameters": {"title": "Погладить костюм паука", "assignee": "Жанна", "deadline": "завтра"}}\n```',
      ),
      create('Погладить костюм паука', { assignee_name: 'Жанна Рыбина', due_date: dayIn(1) }),
    ],
    rows: { '+task Погладить костюм паука': { people: 'Жанна Рыбина', due: due(1) } },
  },
  {
    said: 'запиши в задачи купить батарейки',
    answers: written(() => 'CREATE_TASK_DRAFT(title="Купить батарейки", priority="normal")'),
    rows: { '+task Купить батарейки': {} },
  },
  {
    said: 'отдала 4000 долга за колонку',
    answers: [
      call(['PAY_DEBT', { quantity_change: 4000, debt_name: 'колонка', cash_asset_id: '', cash_name: '' }]),
      say('С какого счёта: с карты или из кошелька?'),
    ],
    reads: /сч[её]т/i,
  },
  {
    said: 'в сценарий холодное сердце добавь третьим пунктом танец снежинок',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Сценарий Холодное сердце', { content: '<p>3. Танец снежинок.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Сценарий Холодное сердце', {
          content: '<p>1. Встреча гостей.</p><p>2. Игра в снежки.</p><p>3. Танец снежинок.</p>',
        }),
      ]),
    ],
    rows: {
      'Сценарий Холодное сердце': {
        text: '<p>1. Встреча гостей.</p><p>2. Игра в снежки.</p><p>3. Танец снежинок.</p>',
      },
    },
  },
  {
    ...talk(
      ['какие задачи у дениса', say('У Дениса одна задача: день рождения Артёма.')],
      ['поставь её на час дня', edited('День рождения Артёма', { due_date: '13:00' })],
    ),
    rows: { 'День рождения Артёма': { due: `${dayIn(3)} 10:00` } },
  },
  {
    said: 'раздали детям 30 призов',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', movement('Призы мелкие', 'issued', -30, { target_location: 'дети' })]),
      moved('Призы мелкие', 'issued', 30),
    ],
    rows: { '+issued Призы мелкие': { amount: 30 }, 'Призы мелкие': { quantity: 90 } },
  },
  {
    said: 'пересчитала аквагрим, там 7 наборов',
    answers: [
      call(['CREATE_INVENTORY_EVENT_DRAFT', movement('Аквагрим', 'received', 7)]),
      call(['UPDATE_ASSET_DRAFT', item('Аквагрим', { quantity: 7 })]),
    ],
    rows: { Аквагрим: { quantity: 7 } },
  },
  {
    said: 'полку багажник назови Машина',
    answers: call(['UPDATE_ASSET_SECTION_DRAFT', { id: 'Багажник', name: 'Машина', sort_order: 0 }]),
    rows: { Багажник: { name: 'Машина' }, Гелий: { shelf: 'Машина' }, Колонка: { shelf: 'Машина' } },
  },
  {
    said: 'выпускной в ромашке перенесли на день позже',
    answers: [
      create('Выпускной в садике «Ромашка»', { due_date: dayIn(9) }),
      edited('Выпускной в садике «Ромашка»', { due_date: dayIn(9) }),
    ],
    rows: { 'Выпускной в садике «Ромашка»': { due: due(9) } },
  },
  {
    said: 'напомни мне завтра забрать торт',
    answers: [
      create('Забрать торт', { assignee_name: 'мне', due_date: 'завтра' }),
      create('Забрать торт', { assignee_name: 'Анна Крылова', due_date: dayIn(1) }),
    ],
    rows: { '+task Забрать торт': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'спиши литр жидкости для пузырей, пролили',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({
        entity_type: 'asset',
        entity_id: ref('Жидкость для пузырей'),
        proposed_status: 'written_off',
      }),
    ]),
    rows: { '+written_off Жидкость для пузырей': { amount: 1 }, 'Жидкость для пузырей': { quantity: 5 } },
  },
  {
    said: 'спасибо, ты супер',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'list' }]),
      say('Пожалуйста! Хорошего праздника.'),
    ],
    reads: /Пожалуйста/,
    readsNot: /Заправить гелий/,
  },
  {
    said: 'в ценах на праздники час с героем теперь 5500',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Цены на праздники', {
          title: '',
          subtitle: '',
          content: '<p>Час с одним героем 5500 руб.</p>',
          format: '',
          parent_id: '',
          parent_title: '',
        }),
      ]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Цены на праздники', { content: '<p>Час с одним героем 5500 руб.</p>' })]),
    ],
    rows: { 'Цены на праздники': { text: '<p>Час с одним героем 5500 руб.</p>' } },
  },
];

/**
 * The expectations in both lists start from the same opening figures and do not build on each
 * other. Кошелёк begins at 9400 and ends at 8100 in the prize purchase but at 14,400 in the
 * transfer, so one exchange must not see another's changes. Changing a figure or title in the
 * opening data means recalculating each expectation that uses it, along with figures written
 * inside replies, such as the 400 balloons or the 1550 spent on taxis. A renamed record is still
 * looked up by its opening name: the shelf Багажник is expected under that key with the new name
 * Машина, and its goods must show the new shelf.
 */
export const PARTY_ANIMATOR: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
