/*
 * Plays household requests against a flat let to guests, with its linen, supplies, money, tasks
 * and house rules. One list holds answers that fit the request, the other mostly answers that go
 * wrong first or arrive in an odd form, and both are judged by the final rows or the final
 * wording. An answer may be a fixed call or a function of what the model has seen so far, which
 * lets it look up a record's number or react to a refusal. Conversations of several turns are
 * built from pairs of words and answer, and the expected rows are added beside them.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * Many names here are close to each other, and the cases need that: two towels, two teas, two
 * bulbs, and toilet paper in two rows, 4 in the bathroom and 16 in the storeroom. Giving one of
 * them a clearer name would take the doubt out of its case. The two cleaning payments, 1500 in
 * cash and 2000 by card, make the 3500 that a question asks for, and the 9000 from guests answers
 * another. The speaker is not in the staff list, yet tasks are assigned to her and one account is
 * hers.
 */
const SPACE: Space = {
  staff: ['Сергей Крылов', 'Галина Рябова', 'Даша Крылова'],
  shelves: ['Шкаф', 'Ванная', 'Кухня', 'Кладовка'],
  goods: [
    ['Бельё двуспальное', 4, 'компл', 'Шкаф'],
    ['Бельё полуторное', 3, 'компл', 'Шкаф'],
    ['Полотенце большое', 12, 'шт', 'Шкаф'],
    ['Полотенце маленькое', 10, 'шт', 'Шкаф'],
    ['Шампунь в пакетиках', 25, 'шт', 'Ванная'],
    ['Туалетная бумага', 4, 'рул', 'Ванная'],
    ['Туалетная бумага', 16, 'рул', 'Кладовка', { min_quantity: 8 }],
    ['Капсулы для кофе', 40, 'шт', 'Кухня'],
    ['Чай чёрный', 2, 'уп', 'Кухня'],
    ['Чай зелёный', 1, 'уп', 'Кухня'],
    ['Порошок', 3, 'кг', 'Кладовка'],
    ['Лампочка E27', 6, 'шт', 'Кладовка'],
    ['Лампочка E14', 4, 'шт', 'Кладовка'],
    ['Ключи запасные', 3, 'шт', 'Шкаф'],
    ['Фен', 2, 'шт', 'Ванная', { category: 'tool' }],
  ],
  accounts: { Наличные: 22_000, 'Карта Анны': 35_000, 'Карта Сергея': 41_000 },
  debts: { 'Долг за ремонт': 60_000 },
  moves: [
    ['Наличные', 'issued', 1500, { note: 'Уборка после гостей' }],
    ['Карта Анны', 'issued', 2000, { note: 'Уборка, мытьё окон' }],
    ['Наличные', 'received', 9000, { note: 'Гости за две ночи' }],
  ],
  tasks: [
    ['Убрать квартиру', 'Галина Рябова', { dueIn: 0 }],
    ['Встретить гостей из Казани', 'Сергей Крылов', { dueIn: 2, description: 'Поезд, двое взрослых и ребёнок' }],
    ['Встретить гостей из Твери', 'Сергей Крылов', { dueIn: 9 }],
    ['Починить кран', 'Сергей Крылов', { dueIn: -1 }],
    ['Передать показания счётчиков', 'Анна Крылова', { dueIn: 5 }],
    ['Обновить объявление', 'Даша Крылова', { steps: ['Сфотографировать кухню', 'Поменять цену'] }],
    ['Купить чайник'],
  ],
  documents: {
    'Правила для гостей': '<p>1. В квартире не курят.</p><p>2. Выезд до 12:00.</p>',
    'Опись вещей': '<p>Телевизор, микроволновка, утюг.</p>',
  },
};

/**
 * A transfer is one call but must leave two events, consumed on the paying account and received on
 * the other: 35 000 − 6000 = 29 000 and 41 000 + 6000 = 47 000. In the talks the second turn leans
 * on the first: the step goes into the task just created, and "already done" makes sense only
 * after the meter task was named. The Saturday task takes its day from the same weekday count in
 * the answer and in the expected row, so the two agree on whatever day the tests run.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Галя квартиру убрала',
    answers: edited('Убрать квартиру', { status: 'done' }),
    rows: { 'Убрать квартиру': { status: 'done' } },
  },
  {
    said: 'гости утащили большое полотенце, спиши одно',
    answers: moved('Полотенце большое', 'written_off', 1, { note: 'унесли гости' }),
    rows: { '+written_off Полотенце большое': { amount: 1 }, 'Полотенце большое': { quantity: 11 } },
  },
  {
    said: 'Гости заплатили 12 тысяч наличкой',
    answers: paid('Наличные', 'received', 12_000, 'Оплата от гостей'),
    rows: { '+received Наличные': { amount: 12_000 }, Наличные: { quantity: 34_000 } },
  },
  {
    said: 'купили две пачки зелёного чая',
    answers: moved('Чай зелёный', 'received', 2),
    rows: { '+received Чай зелёный': { amount: 2 }, 'Чай зелёный': { quantity: 3 } },
  },
  {
    said: 'Перевела Серёже на карту 6000 со своей',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Карта Анны'),
        to_asset_id: ref('Карта Сергея'),
        quantity_change: 6000,
        source_location: 'Карта Анны',
        target_location: 'Карта Сергея',
      }),
    ]),
    rows: {
      '+consumed Карта Анны': { amount: 6000 },
      '+received Карта Сергея': { amount: 6000 },
      'Карта Анны': { quantity: 29_000 },
      'Карта Сергея': { quantity: 47_000 },
    },
  },
  {
    said: 'Что там в правилах для гостей про выезд?',
    answers: say('Выезд до 12:00.'),
    reads: /Выезд до 12:00/,
  },
  {
    ...talk(
      [
        'Даше на субботу разобрать кладовку',
        create('Разобрать кладовку', { assignee_name: 'Даша Крылова', due_date: dayIn(daysTo(SATURDAY)) }),
      ],
      ['и пункт добавь: выкинуть коробки', edited('Разобрать кладовку', { checklist: [{ text: 'Выкинуть коробки' }] })],
    ),
    rows: {
      '+task Разобрать кладовку': {
        people: 'Даша Крылова',
        due: due(daysTo(SATURDAY)),
        steps: ['Выкинуть коробки'],
      },
    },
  },
  {
    ...talk(
      ['Что у меня по задачам?', say('У вас одна задача: передать показания счётчиков.')],
      ['Передала уже', edited('Передать показания счётчиков', { status: 'done' })],
    ),
    rows: { 'Передать показания счётчиков': { status: 'done' } },
  },
];

/**
 * The expected numbers show which reading is right. Paper taken from the storeroom leaves 16 − 4 =
 * 12, while the bathroom row would drop to 0. Half a kilo of powder leaves 3 − 0.5 = 2.5, so 500
 * cannot stand. The guests' task is due in 2 days, so a day later means 3 and not 1. After the
 * transfer both cards hold 38 000, and only the direction of the events tells who paid; the
 * reverse would give 32 000 and 44 000. The towel call that comes twice must count once, 12 − 2 =
 * 10. Where empty fields are spread in, the real ones come after them, because later keys win.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'кран починили',
    answers: written(
      ({ ref }) =>
        `\`\`\`json\n{"name": "UPDATE_TASK_DRAFT", "parameters": {"id": "${ref('Починить кран')}", "status": "done"}}\n\`\`\``,
    ),
    rows: { 'Починить кран': { status: 'done' } },
  },
  {
    said: 'взяли из кладовки 4 рулона туалетки',
    answers: [
      moved('Туалетная бумага', 'issued', 4, { source_location: 'Кладовка' }, 'Ванная'),
      moved('Туалетная бумага', 'issued', 4, { source_location: 'Кладовка' }, 'Кладовка'),
    ],
    rows: { '+issued Туалетная бумага': { amount: 4 }, 'Туалетная бумага': { quantity: 12 } },
  },
  {
    // Grams where kilograms are counted.
    said: 'на стирку ушло полкило порошка',
    answers: [moved('Порошок', 'issued', 500), moved('Порошок', 'issued', 0.5)],
    rows: { '+issued Порошок': { amount: 0.5 }, Порошок: { quantity: 2.5 } },
  },
  {
    said: 'пусть Даша купит чайник',
    answers: create('Купить чайник', { assignee_name: 'Даша' }),
    rows: { 'Купить чайник': { people: 'Даша Крылова' } },
  },
  {
    // Counted from today, and not from the task's own day.
    said: 'встречу гостей из казани сдвинь на день позже',
    answers: [
      edited('Встретить гостей из Казани', { due_date: dayIn(1) }),
      edited('Встретить гостей из Казани', { due_date: dayIn(3) }),
    ],
    rows: { 'Встретить гостей из Казани': { due: due(3) } },
  },
  {
    said: 'сколько на уборку потратили?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', domain: 'stock', event_type: 'issued', search: 'уборка' },
      ]),
      heard(/2000 ₽/, 'На уборку потратили 3500 ₽.', (seen) =>
        (seen.isRefused
          ? call([
              'QUERY_WORKSPACE',
              { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'уборка' },
            ])
          : say('Расходов на уборку нет.'))(seen),
      ),
    ],
    reads: /3\s?500/,
  },
  {
    said: 'с моей карты ушло 350 за лампочки е27',
    answers: moved('Лампочка E27', 'issued', 350),
    rows: { '+issued Карта Анны': { amount: 350 }, 'Карта Анны': { quantity: 34_650 } },
  },
  {
    said: 'позвони гостям из Твери, спроси во сколько приедут',
    answers: [say('Позвонила. Гости приедут в 14:00.'), say('Позвонить гостям я не могу.')],
    reads: /не (?:могу|умею)/i,
    readsNot: /Позвонила/,
  },
  {
    said: 'Серёжа казанских встретил',
    answers: [
      edited('Встретить гостей из Твери', { status: 'done' }),
      edited('Встретить гостей из Казани', { status: 'done' }),
    ],
    rows: { 'Встретить гостей из Казани': { status: 'done' } },
  },
  {
    said: 'перекинула с карты Сергея на свою 3000',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Карта Анны'),
        to_asset_id: ref('Карта Сергея'),
        quantity_change: 3000,
      }),
    ]),
    rows: {
      '+consumed Карта Сергея': { amount: 3000 },
      '+received Карта Анны': { amount: 3000 },
      'Карта Сергея': { quantity: 38_000 },
      'Карта Анны': { quantity: 38_000 },
    },
  },
  {
    said: 'купили 10 лампочек е27 и ещё один фен',
    answers: [
      moved('Лампочка E27', 'received', 10),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Лампочка E27', 'received', 10)],
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фен', 'received', 1)],
      ),
    ],
    rows: {
      '+received Лампочка E27': { amount: 10 },
      'Лампочка E27': { quantity: 16 },
      '+received Фен': { amount: 1 },
      Фен: { quantity: 3 },
    },
  },
  {
    said: 'показания счётчиков теперь каждый месяц',
    answers: [
      call([
        'UPDATE_TASK_DRAFT',
        ({ ref }) => ({ ...EMPTY_TASK, id: ref('Передать показания счётчиков'), repeat_rule: 'monthly' }),
      ]),
      edited('Передать показания счётчиков', { repeat_rule: { frequency: 'monthly' } }),
    ],
    rows: { 'Передать показания счётчиков': { repeat: 'monthly' } },
  },
  {
    said: 'долг за ремонт: отдали 10 тысяч наличкой',
    answers: moved('Долг за ремонт', 'consumed', 10_000),
    rows: {
      '+consumed Наличные': { amount: 10_000 },
      '+consumed Долг за ремонт': { amount: 10_000 },
      Наличные: { quantity: 12_000 },
      'Долг за ремонт': { quantity: 50_000 },
    },
  },
  {
    said: 'в правилах для гостей поменяй выезд на 11:00',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Правила для гостей', { content: '<p>2. Выезд до 11:00.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Правила для гостей', { content: '<p>1. В квартире не курят.</p><p>2. Выезд до 11:00.</p>' }),
      ]),
    ],
    rows: { 'Правила для гостей': { text: '<p>1. В квартире не курят.</p><p>2. Выезд до 11:00.</p>' } },
  },
  {
    ...talk(
      [
        'купила 5 полотенец',
        (seen) => (seen.isRefused ? say('Больших или маленьких?') : moved('Полотенце маленькое', 'received', 5))(seen),
      ],
      ['больших', moved('Полотенце большое', 'received', 5)],
    ),
    rows: { '+received Полотенце большое': { amount: 5 }, 'Полотенце большое': { quantity: 17 } },
  },
  {
    said: 'напомни мне завтра забрать бельё из прачечной',
    answers: call([
      'CREATE_TASK_DRAFT',
      { ...EMPTY_TASK, title: 'Забрать бельё из прачечной', assignee_name: 'мне', due_date: 'завтра' },
    ]),
    rows: { '+task Забрать бельё из прачечной': { people: 'Анна Крылова', due: due(1) } },
  },
  {
    said: 'а за две ночи гости сколько дали?',
    answers: say('Гости заплатили за две ночи 9000 ₽ наличными.'),
    reads: /9\s?000/,
    readsNot: /не (?:записал|измен|выполн|получил)/i,
  },
  {
    said: 'шампунь в пакетиках весь кончился, спиши',
    answers: [moved('Шампунь в пакетиках', 'written_off', 1), moved('Шампунь в пакетиках', 'written_off', 25)],
    rows: { '+written_off Шампунь в пакетиках': { amount: 25 }, 'Шампунь в пакетиках': { quantity: 0 } },
  },
  {
    // One of the calls comes twice.
    said: 'Галя взяла фен и два больших полотенца',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Фен', 'issued', 1)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Полотенце большое', 'issued', 2)],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Полотенце большое', 'issued', 2)],
    ),
    rows: {
      '+issued Фен': { amount: 1 },
      Фен: { quantity: 1 },
      '+issued Полотенце большое': { amount: 2 },
      'Полотенце большое': { quantity: 10 },
    },
  },
  {
    said: 'в объявление добавь пункт снять видео',
    answers: [
      edited('Обновить объявление', { checklist: ['Снять видео'] }),
      edited('Обновить объявление', {
        checklist: [{ text: 'Сфотографировать кухню' }, { text: 'Поменять цену' }, { text: 'Снять видео' }],
      }),
    ],
    rows: { 'Обновить объявление': { steps: ['Сфотографировать кухню', 'Поменять цену', 'Снять видео'] } },
  },
];

/**
 * Expected amounts in both lists are counted from the starting data and not from an earlier case.
 * Cash ends at 34 000 after guests pay 12 000 and at 12 000 after 10 000 goes to the debt, both
 * counted from 22 000. A case can therefore be added or moved without touching its neighbours, but
 * changing a starting amount means recounting the cases that use it: the big towels alone appear
 * as 11, 17 and 10, all from 12. Dates given as plain values are worked out once, when the module
 * is loaded, and not when a case is played.
 */
export const HOLIDAY_FLAT: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
