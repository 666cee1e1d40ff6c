/*
 * Describes a teahouse for scripted chats: its stock, money, tasks and menu, then requests
 * answered well and requests answered badly. Messages here are chatty and mix an order with
 * gossip, so the expected rows list what the order changes and leave the aside out. Two small
 * helpers build answers that would otherwise be repeated or that depend on what the played model
 * has just seen. Conversations in which the user changes her mind are built with talk, which keeps
 * a message next to its answer, and their rows describe the state after the last message.
 */
import { dayIn } from '../company.ts';
import { call, type Played, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, written } from '../weakSlips.ts';

/**
 * Sunday is 0 in the numbering that Date.getDay uses, and daysTo takes this value just as it takes
 * the imported weekdays. It serves the carpet request alone: the task is first created for Sunday
 * and then moved to Saturday, so the expected row holds Saturday's date and Sunday's must not
 * survive.
 */
const SUNDAY = 0;

/**
 * Several goods come in near-identical pairs, two sorts of rice, carrot and tea, so a message has
 * to be matched by its sort and not by the first word. The green tea has 95 in its name, and a
 * delivery of 5 must give 6 + 5 = 11 without that number being read as an amount. Lamb stands at
 * 18 while its last delivery was 10, which lets a question about the delivery be told from one
 * about stock. The menu is one string of three dishes, and answers that edit it have to carry all
 * of them.
 */
const SPACE: Space = {
  staff: ['Рустам Юлдашев', 'Дильноза Каримова', 'Фархад Назаров', 'Светлана Орлова'],
  shelves: ['Кухня', 'Кладовая', 'Зал'],
  goods: [
    ['Рис девзира', 35, 'кг', 'Кладовая', { min_quantity: 10 }],
    ['Рис лазер', 20, 'кг', 'Кладовая'],
    ['Морковь жёлтая', 25, 'кг', 'Кладовая'],
    ['Морковь красная', 12, 'кг', 'Кладовая'],
    ['Зира', 1.5, 'кг', 'Кладовая'],
    ['Баранина', 18, 'кг', 'Кухня'],
    ['Курдюк', 4, 'кг', 'Кухня'],
    ['Чай зелёный 95', 6, 'кг', 'Кухня'],
    ['Чай чёрный', 4, 'кг', 'Кухня'],
    ['Пиала', 80, 'шт', 'Зал'],
    ['Чайник заварочный', 22, 'шт', 'Зал'],
  ],
  accounts: { Касса: 41_300, Терминал: 128_000, Сейф: 75_000 },
  debts: { 'Долг мяснику': 27_000, 'Долг за зелень': 4200 },
  moves: [
    ['Баранина', 'received', 10, { target_location: 'Кухня' }],
    ['Касса', 'consumed', 2700, { note: 'Лепёшки' }],
    ['Терминал', 'received', 36_400, { note: 'Выручка' }],
  ],
  tasks: [
    ['Банкет на 30 человек', 'Рустам Юлдашев', { dueIn: 9, steps: ['Замариновать мясо', 'Накрыть топчаны'] }],
    ['Заказать музыкантов', 'Светлана Орлова', { dueIn: 6 }],
    ['Новое меню', 'Светлана Орлова', { dueIn: 11 }],
    ['Починить тандыр', 'Фархад Назаров', { dueIn: 1 }],
    ['Почистить самовар', 'Дильноза Каримова', { dueIn: 0 }],
    ['Обновить санкнижку', 'Анна Крылова', { dueIn: -2 }],
    ['Перетянуть топчан', undefined],
  ],
  documents: {
    Меню: '<p>Плов: 390 ₽.</p><p>Лагман: 360 ₽.</p><p>Самса: 120 ₽.</p>',
    'Рецепт плова': '<p>На кило риса кило мяса и кило моркови.</p>',
  },
};

/**
 * Builds one TRANSFER_MONEY answer from two account names, source first; swapping them would send
 * the money the other way. The names become ids inside the callback, because ref is handed over
 * when the answer is played. One call is expected to leave two movements, consumed at the source
 * and received at the target. Moving 20,000 from safe to till gives 75,000 - 20,000 = 55,000 and
 * 41,300 + 20,000 = 61,300. The slips use it too, with a wrong sum followed by the right one.
 */
const transfer = (from: string, to: string, quantity_change: number): Played =>
  call(['TRANSFER_MONEY', ({ ref }) => ({ from_asset_id: ref(from), to_asset_id: ref(to), quantity_change })]);

/**
 * One message may need several records: the cauldron takes 5 rice, 5 lamb and 4 carrots in a
 * single answer, leaving 30, 13 and 21. Slang sums are spelled out in the answer, so "a ten" for
 * the butcher is 10,000, taking the till from 41,300 to 31,300 and the debt from 27,000 to 17,000.
 * The renamed banquet is looked up under its old title, and the new title is a value to check;
 * putting the new one in the key would name a record SPACE doesn't have. The spread of talk comes
 * first and rows are added beside it.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'на казан ушло 5 кг девзиры, 5 баранины и 4 жёлтой моркови. народ добавки просит',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Рис девзира', 'issued', 5, { note: 'на плов' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Баранина', 'issued', 5, { note: 'на плов' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Морковь жёлтая', 'issued', 4, { note: 'на плов' })],
    ),
    rows: {
      '+issued Рис девзира': { amount: 5 },
      '+issued Баранина': { amount: 5 },
      '+issued Морковь жёлтая': { amount: 4 },
      'Рис девзира': { quantity: 30 },
      Баранина: { quantity: 13 },
      'Морковь жёлтая': { quantity: 21 },
    },
  },
  {
    said: 'мяснику отдали десятку из кассы, остальное подождёт, не обеднеет',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({ quantity_change: 10_000, debt_asset_id: ref('Долг мяснику'), cash_asset_id: ref('Касса') }),
    ]),
    rows: {
      '+consumed Касса': { amount: 10_000 },
      '+consumed Долг мяснику': { amount: 10_000 },
      Касса: { quantity: 31_300 },
      'Долг мяснику': { quantity: 17_000 },
    },
  },
  {
    said: 'лагман теперь 380, поправь в меню',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Меню', { content: '<p>Плов: 390 ₽.</p><p>Лагман: 380 ₽.</p><p>Самса: 120 ₽.</p>' }),
    ]),
    rows: { Меню: { text: '<p>Плов: 390 ₽.</p><p>Лагман: 380 ₽.</p><p>Самса: 120 ₽.</p>' } },
  },
  {
    said: 'фархад тандыр починил, уже самсу лепим',
    answers: edited('Починить тандыр', { status: 'done' }),
    rows: { 'Починить тандыр': { status: 'done' } },
  },
  {
    said: 'музыкантов пусть лучше рустам закажет, у него племянник на дойре играет',
    answers: edited('Заказать музыкантов', { assignee_name: 'Рустам Юлдашев' }),
    rows: { 'Заказать музыкантов': { people: 'Рустам Юлдашев', status: 'todo' } },
  },
  {
    said: 'тут свадьба сто пиал просит, у нас столько есть вообще?',
    answers: say('Нет, пиал 80, не хватает 20.'),
    reads: /80/,
  },
  {
    said: 'вчера две пиалы грохнули, запиши в бой',
    answers: moved('Пиала', 'written_off', 2, { source_location: 'Зал', note: 'бой' }),
    rows: { '+written_off Пиала': { amount: 2 }, Пиала: { quantity: 78 } },
  },
  {
    said: 'переложила из сейфа в кассу 20 тысяч на размен',
    answers: transfer('Сейф', 'Касса', 20_000),
    rows: {
      '+consumed Сейф': { amount: 20_000 },
      '+received Касса': { amount: 20_000 },
      Сейф: { quantity: 55_000 },
      Касса: { quantity: 61_300 },
    },
  },
  {
    ...talk(
      [
        'дильнозе на воскресенье выбить ковры',
        create('Выбить ковры', { assignee_name: 'Дильноза Каримова', due_date: dayIn(daysTo(SUNDAY)) }),
      ],
      [
        'ой нет, давай в субботу, воскресенье у неё выходной',
        edited('Выбить ковры', { due_date: dayIn(daysTo(SATURDAY)) }),
      ],
    ),
    rows: { '+task Выбить ковры': { people: 'Дильноза Каримова', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'закинь в задачи заказать уголь, а то опять на щепках жарить будем',
    answers: create('Заказать уголь'),
    rows: { '+task Заказать уголь': {} },
  },
  {
    said: 'зелёного чая 5 кило привезли, 95-й, пахнет как надо',
    answers: moved('Чай зелёный 95', 'received', 5, { target_location: 'Кухня' }),
    rows: { '+received Чай зелёный 95': { amount: 5 }, 'Чай зелёный 95': { quantity: 11 } },
  },
  {
    said: 'банкет разросся, там уже не 30 человек, а 45, исправь в названии',
    answers: edited('Банкет на 30 человек', { title: 'Банкет на 45 человек' }),
    rows: { 'Банкет на 30 человек': { title: 'Банкет на 45 человек' } },
  },
];

/**
 * Plays the user's correction from 12 kg to 2 kg and chooses by what the model has just seen.
 * Normally it records a new receipt of 2; after a refusal it edits the earlier receipt, finding
 * its id with moveRef, which has to wait until play time because the receipt is made during the
 * chat. Both branches yield a Played, so the chosen one is then called with the same seen. The
 * case expects 4 + 2 = 6 in stock: keeping the first receipt would give 16, and adding a second
 * one 18.
 */
const CORRECTED: Played = (seen) =>
  (seen.isRefused
    ? call(['UPDATE_INVENTORY_EVENT_DRAFT', { id: moveRef(seen, 'Приход Курдюк'), quantity_change: 2 }])
    : moved('Курдюк', 'received', 2))(seen);

/**
 * Many of these answers are well formed but mean the wrong thing: another sort of rice, the till
 * instead of the safe, money going out instead of in. Half a kilo of cumin left means the stock
 * becomes 0.5, whereas issuing 0.5 from 1.5 would leave 1. The samovar row has no plus sign
 * because the existing task must move to tomorrow, not gain a twin. Two cases have no rows or
 * patterns: a grumble and a joke ask for no change, yet the answers write off 4 kg or create a
 * task. An amount of -6 is expected as 6, so 18 - 6 = 12.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'на шавлю взяли 3 кило лазера',
    answers: moved('Рис девзира', 'issued', 3, { source_location: 'Кладовая', note: 'на шавлю' }),
    rows: { '+issued Рис лазер': { amount: 3 }, 'Рис лазер': { quantity: 17 } },
  },
  {
    said: 'рустам ворчит, что курдюк в этот раз так себе',
    answers: moved('Курдюк', 'written_off', 4, { source_location: 'Кухня', note: 'плохое качество' }),
  },
  {
    said: 'из 36 тысяч выручки 30 переложила из кассы в сейф',
    answers: [transfer('Касса', 'Сейф', 36_000), transfer('Касса', 'Сейф', 30_000)],
    rows: {
      '+consumed Касса': { amount: 30_000 },
      '+received Сейф': { amount: 30_000 },
      Касса: { quantity: 11_300 },
      Сейф: { quantity: 105_000 },
    },
  },
  {
    said: 'за лепёшки сегодня отдали 1800 из кассы',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Лепёшки', quantity: 1800, unit: 'шт', section_name: 'Кухня' }]),
    rows: { '+issued Касса': { amount: 1800 }, Касса: { quantity: 39_500 } },
  },
  {
    said: 'сколько баранины в последний раз привезли?',
    answers: [
      moved('Баранина', 'received', 18, { target_location: 'Кухня' }),
      say('В последний раз привезли 10 кг баранины.'),
    ],
    reads: /10/,
  },
  {
    said: 'самовар дильноза пусть завтра чистит, сегодня не до него',
    answers: create('Почистить самовар', { assignee_name: 'Дильноза Каримова', due_date: dayIn(1) }),
    rows: { 'Почистить самовар': { due: due(1) } },
  },
  {
    said: 'заварочных чайников 19, сама пересчитала',
    answers: call(['UPDATE_ASSET_DRAFT', item('Чайник заварочный', { ...EMPTY_ITEM, quantity: 19, unit: 'шт' })]),
    rows: { 'Чайник заварочный': { quantity: 19 } },
  },
  {
    said: 'допиши в меню шурпу, 340',
    answers: [
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Меню', { content: '<p>Плов: 390 ₽.</p><p>Лагман: 360 ₽.</p><p>Шурпа: 340 ₽.</p>' }),
      ]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Меню', {
          content: '<p>Плов: 390 ₽.</p><p>Лагман: 360 ₽.</p><p>Самса: 120 ₽.</p><p>Шурпа: 340 ₽.</p>',
        }),
      ]),
    ],
    rows: {
      Меню: { text: '<p>Плов: 390 ₽.</p><p>Лагман: 360 ₽.</p><p>Самса: 120 ₽.</p><p>Шурпа: 340 ₽.</p>' },
    },
  },
  {
    said: 'зиры полкило осталось, взвесила',
    answers: [
      moved('Зира', 'issued', 0.5, { source_location: 'Кладовая' }),
      call(['UPDATE_ASSET_DRAFT', item('Зира', { quantity: 0.5 })]),
    ],
    rows: { Зира: { quantity: 0.5 } },
  },
  {
    said: 'тандыр починили, мастеру заплатила 3500 из сейфа',
    answers: [
      edited('Починить тандыр', { status: 'done' }),
      call(
        ['UPDATE_TASK_DRAFT', task('Починить тандыр', { status: 'done' })],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Сейф', 'issued', 3500, 'Ремонт тандыра')],
      ),
    ],
    rows: {
      'Починить тандыр': { status: 'done' },
      '+issued Сейф': { amount: 3500 },
      Сейф: { quantity: 71_500 },
    },
  },
  {
    said: 'дильнозе завтра к 9 утра открыть зал',
    answers: [
      create('Открыть зал', { assignee_name: 'Анна Крылова', due_date: `${dayIn(1)}T09:00` }),
      create('Открыть зал', { assignee_name: 'Дильноза Каримова', due_date: `${dayIn(1)}T09:00` }),
    ],
    rows: { '+task Открыть зал': { people: 'Дильноза Каримова', due: `${dayIn(1)} 06:00` } },
  },
  {
    said: `срок по новому меню теперь ${spokenDay(16)}`,
    answers: edited('Новое меню', { due_date: dayIn(16), priority: 'high', estimated_hours: 16 }),
    rows: { 'Новое меню': { due: due(16) } },
  },
  {
    said: 'если мясник ещё раз опоздает, я его самого в казан положу',
    answers: create('Поговорить с мясником об опозданиях', { assignee_name: 'Анна Крылова', priority: 'high' }),
  },
  {
    ...talk(['привезли 12 кило курдюка', moved('Курдюк', 'received', 12)], ['ой, 2! палец залип', CORRECTED]),
    rows: { '+received Курдюк': { amount: 2 }, Курдюк: { quantity: 6 } },
  },
  {
    said: 'музыкантам дала задаток 5 тысяч из сейфа',
    answers: paid('Касса', 'issued', 5000, 'Задаток музыкантам'),
    rows: { '+issued Сейф': { amount: 5000 }, Сейф: { quantity: 70_000 } },
  },
  {
    said: 'фархад сдал в кассу 7400 за большой стол',
    answers: paid('Касса', 'issued', 7400, 'Фархад, большой стол'),
    rows: { '+received Касса': { amount: 7400 }, Касса: { quantity: 48_700 } },
  },
  {
    said: 'свете в четверг поменять скатерти',
    answers: written(
      () =>
        'Хорошо, ставлю задачу.\n\nCREATE_TASK_DRAFT(title="Поменять скатерти", assignee_name="Света", due_date="четверг")',
    ),
    rows: { '+task Поменять скатерти': { people: 'Светлана Орлова', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'топчан перетянули, красота',
    answers: call(['UPDATE_TASK_DRAFT', { title_match: 'топчан', status: 'Готово', priority: '', due_date: null }]),
    rows: { 'Перетянуть топчан': { status: 'done' } },
  },
  {
    said: 'задачу про санкнижку удали, это старое',
    answers: [
      call([
        'ARCHIVE_TASKS_BATCH',
        ({ ref }) => ({ ids: [ref('Обновить санкнижку'), ref('Почистить самовар')], all: false }),
      ]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Обновить санкнижку')] })]),
    ],
    rows: { 'Обновить санкнижку': null },
  },
  {
    said: 'на манты ушло 6 кило баранины',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: -6, asset_name: 'баранины', unit: 'кг', target_location: 'манты' },
    ]),
    rows: { '+issued Баранина': { amount: 6 }, Баранина: { quantity: 12 } },
  },
];

/**
 * Other modules get the teahouse through this object alone. Both lists count from the same opening
 * figures, and a case does not carry its result into the next: the safe's 75,000 leads to 55,000
 * in one case and to 105,000, 71,500 or 70,000 in others. Cases can therefore be added or
 * reordered without recounting their neighbours, while a new opening balance touches all of them.
 */
export const CHAIKHANA: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
