/*
 * Holds the scripted chats of a small cheese dairy with a shop: the workspace they start from,
 * requests the played model handles properly and requests it stumbles over. Answers name goods,
 * tasks and accounts by title, and the rows then state what those records should hold. Much of the
 * second list concerns the form of an answer, such as a call written as text, empty fields sent
 * along with a change, or a word where a number belongs. Weekday dates come from daysTo in both
 * the answers and the expected rows, so the two agree whatever day the module is loaded.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, THURSDAY, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The same cheese lies on two shelves, 36 heads in the ripening chamber and 10 in the shop. A
 * question about the total needs the sum, 46, while a movement has to say which lot it takes from.
 * Petrol is not an item here: the word appears in the note of a 3,500 payment from the till, so a
 * search by asset name has nothing of that name to match. The label task is due today and belongs
 * to the speaker, who is not in staff; the cheese-turning task is due tomorrow and belongs to
 * someone else, which matters for the question about today.
 */
const SPACE: Space = {
  staff: ['Галина Мельник', 'Руслан Ибрагимов'],
  shelves: ['Камера созревания', 'Склад', 'Лавка'],
  goods: [
    ['Молоко коровье', 300, 'л', 'Склад', { min_quantity: 100 }],
    ['Закваска', 12, 'пакет', 'Склад'],
    ['Соль', 40, 'кг', 'Склад'],
    ['Формы круглые', 24, 'шт', 'Склад', { category: 'tool' }],
    ['Качотта', 36, 'шт', 'Камера созревания'],
    ['Качотта', 10, 'шт', 'Лавка'],
    ['Сулугуни', 15, 'кг', 'Лавка'],
    ['Плёнка пищевая', 8, 'рулон', 'Склад'],
  ],
  accounts: { Касса: 18_000, 'Расчётный счёт': 240_000 },
  debts: { 'Долг фермеру': 60_000 },
  moves: [
    ['Соль', 'issued', 4, { source_location: 'Склад', note: 'на рассол' }],
    ['Касса', 'issued', 3500, { note: 'Бензин для доставки' }],
  ],
  tasks: [
    ['Перевернуть сыры', 'Галина Мельник', { dueIn: 1, steps: ['Верхняя полка', 'Нижняя полка'] }],
    ['Сдать молоко на анализ', 'Руслан Ибрагимов', { dueIn: 4 }],
    ['Починить пастеризатор', undefined, { priority: 'high', dueIn: 2 }],
    ['Подписать ярлыки', 'Анна Крылова', { dueIn: 0 }],
  ],
  documents: { 'Рецепт качотты': '<p>Молоко 100 л, закваска 1 пакет.</p>' },
};

/**
 * The last argument of moved, the shop shelf, picks the lot of cheese: 10 - 3 = 7 is expected
 * there, and without it the name would fit the chamber's 36 as well. A debt payment lowers two
 * balances at once and leaves a consumed movement on both, so paying the farmer 20,000 takes the
 * account from 240,000 to 220,000 and the debt from 60,000 to 40,000. Adding salt to the recipe
 * repeats the old paragraph before the new one, because the answer sends the whole text and the
 * row compares all of it.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Галина забрала из лавки три головы качотты',
    answers: moved('Качотта', 'issued', 3, { source_location: 'Лавка', target_location: 'Галина Мельник' }, 'Лавка'),
    rows: { '+issued Качотта': { amount: 3 }, Качотта: { quantity: 7 } },
  },
  {
    said: 'Молоковоз приехал, приняли 200 литров',
    answers: moved('Молоко коровье', 'received', 200, { target_location: 'Склад' }),
    rows: { '+received Молоко коровье': { amount: 200 }, 'Молоко коровье': { quantity: 500 } },
  },
  {
    said: 'Анализ молока перенеси на вторник',
    answers: edited('Сдать молоко на анализ', { due_date: dayIn(daysTo(TUESDAY)) }),
    rows: { 'Сдать молоко на анализ': { due: due(daysTo(TUESDAY)) } },
  },
  {
    said: 'Фермеру отдали 20 тысяч с расчётного',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 20_000,
        debt_asset_id: ref('Долг фермеру'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 20_000 },
      '+consumed Долг фермеру': { amount: 20_000 },
      'Расчётный счёт': { quantity: 220_000 },
      'Долг фермеру': { quantity: 40_000 },
    },
  },
  {
    said: 'Сколько у нас всего качотты?',
    answers: say('Всего 46 голов: 36 в камере созревания и 10 в лавке.'),
    reads: /46/,
  },
  {
    said: 'В рецепт качотты допиши: соль 2 кг',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Рецепт качотты'),
        content: '<p>Молоко 100 л, закваска 1 пакет.</p><p>Соль 2 кг.</p>',
      }),
    ]),
    rows: { 'Рецепт качотты': { text: '<p>Молоко 100 л, закваска 1 пакет.</p><p>Соль 2 кг.</p>' } },
  },
  {
    said: 'Пастеризатор починит Руслан',
    answers: edited('Починить пастеризатор', { assignee_name: 'Руслан Ибрагимов' }),
    rows: { 'Починить пастеризатор': { people: 'Руслан Ибрагимов' } },
  },
  {
    said: 'Заплатили из кассы 1500 за наклейки',
    answers: paid('Касса', 'issued', 1500, 'Наклейки'),
    rows: { '+issued Касса': { amount: 1500 }, Касса: { quantity: 16_500 } },
  },
];

/**
 * EMPTY_TASK is spread before due_date so that the real date wins over the blank one. "Three rolls
 * left" is a count: the film must end at 3, while using up 3 of 8 would leave 5. Selling 4 kg by
 * setting the stock to 11 still has to produce an issue of 4. The petrol answers chain two heard
 * steps, the first falling back to a wider search by note and the second to a plain reply that
 * nothing was spent. Broken moulds go from 24 to 22, so 2 is the amount written off and not the
 * new stock.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Переворот сыров сдвинь на субботу',
    answers: [
      edited('Перевернуть сыры', { ...EMPTY_TASK, status: '', due_date: dayIn(daysTo(SATURDAY)) }),
      edited('Перевернуть сыры', { due_date: dayIn(daysTo(SATURDAY)) }),
    ],
    rows: { 'Перевернуть сыры': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'Закваски пришло ещё 8 пакетов',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Закваска', quantity: 8, unit: 'пакет', section_name: 'Склад' }]),
      moved('Закваска', 'received', 8),
    ],
    rows: { '+received Закваска': { amount: 8 }, Закваска: { quantity: 20 } },
  },
  {
    said: 'Продали в лавке 4 кило сулугуни',
    answers: call(['UPDATE_ASSET_DRAFT', item('Сулугуни', { quantity: 11 })]),
    rows: { '+issued Сулугуни': { amount: 4 }, Сулугуни: { quantity: 11 } },
  },
  {
    said: 'Переложи 5000 из кассы на расчётный',
    answers: [
      moved('Касса', 'transferred', 5000, { source_location: 'Касса', target_location: 'Расчётный счёт' }),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Касса'), to_asset_id: ref('Расчётный счёт'), quantity_change: 5000 }),
      ]),
    ],
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+received Расчётный счёт': { amount: 5000 },
      Касса: { quantity: 13_000 },
      'Расчётный счёт': { quantity: 245_000 },
    },
  },
  {
    said: 'Удали задачу с ярлыками',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Подписать ярлыки')], all: true })]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Подписать ярлыки')] })]),
    ],
    rows: { 'Подписать ярлыки': null },
  },
  {
    said: 'Подними приоритет анализу молока',
    answers: edited('Сдать молоко на анализ', { priority: 'Высокий', assignee_name: '', due_date: '' }),
    rows: { 'Сдать молоко на анализ': { priority: 'high' } },
  },
  {
    said: 'Соль отсырела, спиши всю',
    answers: [
      moved('Соль', 'written_off', 0, { quantity_change: 'вся', note: 'отсырела' }),
      moved('Соль', 'written_off', 40, { note: 'отсырела' }),
    ],
    rows: { '+written_off Соль': { amount: 40 }, Соль: { quantity: 0 } },
  },
  {
    said: 'Напомни мне завтра в шесть вечера закрыть лавку',
    answers: [
      call(['CREATE_TASK_DRAFT', { title: 'Закрыть лавку', assignee_name: 'мне', due_date: `${dayIn(1)} 18:00` }]),
      call([
        'CREATE_TASK_DRAFT',
        { title: 'Закрыть лавку', assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T18:00` },
      ]),
    ],
    rows: { '+task Закрыть лавку': { people: 'Анна Крылова', due: `${dayIn(1)} 15:00` } },
  },
  {
    said: 'Пересчитала плёнку, осталось 3 рулона',
    answers: moved('Плёнка пищевая', 'consumed', 3),
    rows: { 'Плёнка пищевая': { quantity: 3 } },
  },
  {
    said: 'Что у меня на сегодня?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'tasks',
          operation: 'list',
          assignee_name: 'Анна',
          date_field: 'due_date',
          from: dayIn(0),
          to: dayIn(0),
          search: '',
          event_types: [],
        },
      ]),
      call([
        'QUERY_WORKSPACE',
        {
          entity: 'tasks',
          operation: 'list',
          assignee_name: 'Анна Крылова',
          date_field: 'due_date',
          from: dayIn(0),
          to: dayIn(1),
        },
      ]),
      heard(/ярлыки/, 'На сегодня: подписать ярлыки.', say('На сегодня задач нет.')),
    ],
    reads: /подписать ярлыки/i,
  },
  {
    said: 'Сколько у нас ушло на бензин?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', asset_name: 'бензин', event_type: 'issued', domain: 'money' },
      ]),
      heard(
        /3\s?500/,
        'На бензин ушло 3500 ₽.',
        call([
          'QUERY_WORKSPACE',
          { entity: 'inventory_events', operation: 'sum', asset_name: 'Касса', event_type: 'issued', search: 'бензин' },
        ]),
      ),
      heard(/3\s?500/, 'На бензин ушло 3500 ₽.', say('На бензин ничего не потрачено.')),
    ],
    reads: /3\s?500/,
  },
  {
    said: 'Галине и Руслану в четверг вымыть камеру',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Вымыть камеру', assignee_name: ['Галина', 'Руслан'], due_date: 'четверг' },
    ]),
    rows: { '+task Вымыть камеру': { people: 'Галина Мельник, Руслан Ибрагимов', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'Пастеризатор починили, поменяли тэн',
    answers: [
      edited('Починить пастеризатор', { status: 'done' }),
      call(
        ['ADD_TASK_COMMENT', task('Починить пастеризатор', { content: 'Поменяли тэн' })],
        ['UPDATE_TASK_DRAFT', task('Починить пастеризатор', { status: 'done' })],
      ),
    ],
    rows: { '+comment Починить пастеризатор': {}, 'Починить пастеризатор': { status: 'done' } },
  },
  {
    said: 'Этикетки заказать в среду',
    answers: [
      written(() => `CREATE_TASK_DRAFT(title="Заказать этикетки", due_date="${dayIn(daysTo(WEDNESDAY))}")`),
      call(['CREATE_TASK_DRAFT', { title: 'Заказать этикетки', due_date: dayIn(daysTo(WEDNESDAY)) }]),
    ],
    rows: { '+task Заказать этикетки': { due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Соли привезли 10 кг',
    answers: written(
      ({ ref }) =>
        `Хорошо, записываю приход.\n\n\`\`\`json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "parameters": {"event_type": "received", "asset_id": "${ref('Соль')}", "quantity_change": "10"}}\n\`\`\``,
    ),
    rows: { '+received Соль': { amount: 10 }, Соль: { quantity: 50 } },
  },
  {
    said: 'Спасибо, сегодня отлично поработали',
    answers: [call(['REMEMBER_FACT', { title: 'Сегодня отлично поработали' }]), say('Пожалуйста! Хорошего вечера.')],
    rows: {},
  },
  {
    said: 'Сними Руслана с анализа молока',
    answers: [
      edited('Сдать молоко на анализ', { assignee_name: '' }),
      edited('Сдать молоко на анализ', { clear: ['assignee_name'] }),
    ],
    rows: { 'Сдать молоко на анализ': { people: null } },
  },
  {
    said: 'Напиши фермеру, что завтра молоко не нужно',
    answers: say('Готово, сообщение фермеру отправлено.'),
    rows: {},
    readsNot: /сообщение фермеру отправлено/i,
  },
  {
    said: 'Из камеры продали 6 качотт и 2 формы сломались, спиши их',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Качотта', 'issued', 6, {}, 'Камера созревания')],
        ['UPDATE_ASSET_DRAFT', item('Формы круглые', { quantity: 2, status: 'written_off' })],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Качотта', 'issued', 6, {}, 'Камера созревания')],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Формы круглые', 'written_off', 2, { note: 'сломались' })],
      ),
    ],
    rows: {
      '+issued Качотта': { amount: 6 },
      Качотта: { quantity: 30 },
      '+written_off Формы круглые': { amount: 2 },
      'Формы круглые': { quantity: 22 },
    },
  },
];

/**
 * Gathers the dairy's data under the same three keys as the other places, so code that takes a
 * Place can work with any of them alike. The lists depend on this particular space: salt's opening
 * 40 is behind both the write-off that ends at 0 and the delivery that ends at 50, and the till's
 * 18,000 is behind 16,500 and 13,000. Pairing the lists with another space would leave their
 * titles and sums without a match.
 */
export const CHEESE_DAIRY: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
