/*
 * Provides a logging crew's workspace and the chat cases that go with it, with loose everyday
 * speech in which remarks and jokes surround the actual request. Each case pairs that speech with
 * scripted answers and, where something should change, with the rows that should follow.
 * Conversations built by talk keep each phrase beside its own answer, and the spread puts the
 * result into the case before rows are added. Part of the second list checks that nothing extra
 * happens, and its last cases use unusual but acceptable calls. Names, prices and dates in the
 * workspace are relied on by both lists.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, SATURDAY, spokenDay, THURSDAY, TUESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * Close names matter here, because cases depend on telling them apart: two chains, two oils, two
 * kinds of logs and two hauling tasks. Numbers are tied to the cases as well. The 11 days on
 * Вывезти берёзу must equal the spokenDay(11) in the reply about birch, the canteen debt of 8400
 * is repeated in the call that pays it off, and a reply that the chains are due today needs dueIn
 * 0 on Заточить цепи. A negative dueIn puts the deadline in the past, as for Получить лесобилет.
 * The pine price of 3500 in the contract explains the 42 000 paid for 12 cubic metres.
 */
const SPACE: Space = {
  staff: ['Фёдор Кабанов', 'Егор Сычёв', 'Ильдар Мухин', 'Николай Зотов'],
  shelves: ['Вагончик', 'Трактор', 'Делянка'],
  goods: [
    ['Цепь 16 дюймов', 12, 'шт', 'Вагончик', { min_quantity: 4 }],
    ['Цепь 18 дюймов', 7, 'шт', 'Вагончик'],
    ['Бензин АИ-92', 160, 'л', 'Вагончик', { min_quantity: 40 }],
    ['Солярка', 400, 'л', 'Трактор'],
    ['Масло цепное', 24, 'л', 'Вагончик'],
    ['Масло двухтактное', 9, 'л', 'Вагончик'],
    ['Каска', 8, 'шт', 'Вагончик'],
    ['Трос чокерный', 10, 'шт', 'Трактор'],
    ['Брёвна сосна', 85, 'м³', 'Делянка'],
    ['Брёвна берёза', 30, 'м³', 'Делянка'],
    ['Бензопила', 5, 'шт', 'Вагончик', { category: 'tool' }],
    ['Топор', 6, 'шт', 'Вагончик', { category: 'tool' }],
  ],
  accounts: { Общак: 52_000, 'Карта бригады': 134_000 },
  debts: { 'Долг за трелёвщик': 90_000, 'Долг столовой': 8400 },
  moves: [
    ['Общак', 'consumed', 3100, { note: 'Продукты' }],
    ['Брёвна сосна', 'issued', 20, { source_location: 'Делянка', target_location: 'Пилорама Ковалёва' }],
    ['Карта бригады', 'received', 70_000, { note: 'Ковалёв за сосну' }],
  ],
  tasks: [
    ['Расчистить волок', 'Егор Сычёв', { dueIn: 0 }],
    ['Заточить цепи', 'Ильдар Мухин', { dueIn: 0 }],
    ['Починить лебёдку', 'Фёдор Кабанов', { dueIn: 9, status: 'in_progress' }],
    ['Сдать делянку леснику', 'Анна Крылова', { dueIn: 12, steps: ['Собрать ветки', 'Замерить пни'] }],
    ['Отвезти дрова бабе Нюре', undefined, { dueIn: 8 }],
    ['Вывезти берёзу', 'Николай Зотов', { dueIn: 11 }],
    ['Вывезти сосну', 'Николай Зотов', { dueIn: 10 }],
    ['Получить лесобилет', 'Анна Крылова', { dueIn: -1 }],
  ],
  documents: {
    'Техника безопасности': '<p>Каску не снимать.</p><p>К падающему дереву не подходить.</p>',
    'Договор с пилорамой': '<p>Сосна 3500 за куб.</p><p>Берёза 2200 за куб.</p>',
  },
};

/**
 * Only the request is acted on, and the chatter around it leaves no trace in the rows: the helmet
 * given to a bear adds nothing to the 2 issued, so Каска goes from 8 to 6. One sentence may need
 * two movements, as when Ковалёв takes 12 of 85 cubic metres, leaving 73, and pays 42 000, raising
 * the card from 134 000 to 176 000. Paying a debt is recorded as consumed on both sides, so Общак
 * falls to 43 600 and the debt to 0. In the jack conversation the second turn edits the task made
 * in the first, so one new task is expected.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'федя взял 15 литров бензина на пилы, жрут как не в себя',
    answers: moved('Бензин АИ-92', 'issued', 15, { target_location: 'Фёдор Кабанов', note: 'на пилы' }),
    rows: { '+issued Бензин АИ-92': { amount: 15 }, 'Бензин АИ-92': { quantity: 145 } },
  },
  {
    said: 'ковалёв забрал 12 кубов сосны и сразу кинул 42к на карту, золотой мужик',
    answers: call(
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Брёвна сосна', 'issued', 12, { source_location: 'Делянка', target_location: 'Ковалёв' }),
      ],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Карта бригады', 'received', 42_000, { note: 'Ковалёв за сосну', asset_kind: 'cash' }),
      ],
    ),
    rows: {
      '+issued Брёвна сосна': { amount: 12 },
      'Брёвна сосна': { quantity: 73 },
      '+received Карта бригады': { amount: 42_000 },
      'Карта бригады': { quantity: 176_000 },
    },
  },
  {
    said: 'волок расчистили, хоть на велике катайся',
    answers: edited('Расчистить волок', { status: 'done' }),
    rows: { 'Расчистить волок': { status: 'done' } },
  },
  {
    said: 'егору выдала две каски, старую он медведю подарил, не спрашивай',
    answers: moved('Каска', 'issued', 2, { source_location: 'Вагончик', target_location: 'Егор Сычёв' }),
    rows: { '+issued Каска': { amount: 2 }, Каска: { quantity: 6 } },
  },
  {
    said: 'лебёдку пока на паузу, запчасть из кирова едет',
    answers: edited('Починить лебёдку', { status: 'blocked' }),
    rows: { 'Починить лебёдку': { status: 'blocked' } },
  },
  {
    said: 'кто у нас берёзу вывозит и когда?',
    answers: say(`Берёзу вывозит Николай Зотов, срок ${spokenDay(11)}.`),
    reads: /Николай Зотов/,
  },
  {
    said: 'столовой отдали весь долг из общака, тётя люба опять улыбается',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 8400,
        debt_asset_id: ref('Долг столовой'),
        cash_asset_id: ref('Общак'),
      }),
    ]),
    rows: {
      '+consumed Общак': { amount: 8400 },
      '+consumed Долг столовой': { amount: 8400 },
      Общак: { quantity: 43_600 },
      'Долг столовой': { quantity: 0 },
    },
  },
  {
    ...talk(
      ['поставь задачу на завтра купить домкрат', create('Купить домкрат', { due_date: dayIn(1) })],
      ['пусть коля купит, он всё равно в город едет', edited('Купить домкрат', { assignee_name: 'Николай Зотов' })],
    ),
    rows: { '+task Купить домкрат': { people: 'Николай Зотов', due: due(1) } },
  },
  {
    said: 'одна бензопила утонула в болоте. помянем и спишем',
    answers: moved('Бензопила', 'written_off', 1, { source_location: 'Вагончик', note: 'утонула в болоте' }),
    rows: { '+written_off Бензопила': { amount: 1 }, Бензопила: { quantity: 4 } },
  },
  {
    said: 'дрова бабе нюре отвезёт ильдар, в субботу. в будни она в клубе поёт',
    answers: edited('Отвезти дрова бабе Нюре', {
      assignee_name: 'Ильдар Мухин',
      due_date: dayIn(daysTo(SATURDAY)),
    }),
    rows: { 'Отвезти дрова бабе Нюре': { people: 'Ильдар Мухин', due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'допиши в технику безопасности: в одиночку не валить. после вчерашнего актуально',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Техника безопасности', {
        content: '<p>Каску не снимать.</p><p>К падающему дереву не подходить.</p><p>В одиночку не валить.</p>',
      }),
    ]),
    rows: {
      'Техника безопасности': {
        text: '<p>Каску не снимать.</p><p>К падающему дереву не подходить.</p><p>В одиночку не валить.</p>',
      },
    },
  },
  {
    said: 'запомни: лесник принимает только до обеда',
    answers: call(['REMEMBER_FACT', { title: 'Лесник принимает только до обеда' }]),
    rows: { '+fact Лесник принимает только до обеда': {} },
  },
];

/**
 * Misread numbers and names are the main theme. The 18 in the first case is a chain size, so 3
 * leave stock and 7 becomes 4; 250 litres of diesel is what remains, so the quantity is set, not
 * issued. The repeated delivery of axes must count once, giving 8 and not 10, and 5 cubic metres
 * at 2200 must bring in 11 000. Cases without rows, the wish for a second skidder and the question
 * about sharpening, expect no change. In the closing group, '-4' still means 4 issued, and a
 * single transfer becomes two movements, one out and one in.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'ильдар взял 3 цепи на 18',
    answers: [
      moved('Цепь 18 дюймов', 'issued', 18, { target_location: 'Ильдар Мухин' }),
      moved('Цепь 16 дюймов', 'issued', 3, { target_location: 'Ильдар Мухин' }),
    ],
    rows: { '+issued Цепь 18 дюймов': { amount: 3 }, 'Цепь 18 дюймов': { quantity: 4 } },
  },
  {
    said: 'солярки осталось 250 литров, замеряли щупом',
    answers: [
      moved('Солярка', 'issued', 250, { source_location: 'Трактор' }),
      call(['UPDATE_ASSET_DRAFT', item('Солярка', { quantity: 250 })]),
    ],
    rows: { Солярка: { quantity: 250 } },
  },
  {
    said: 'сосну вывозим в четверг, лесовоз обещали',
    answers: call(
      ['UPDATE_TASK_DRAFT', task('Вывезти сосну', { due_date: dayIn(daysTo(THURSDAY)) })],
      ['UPDATE_TASK_DRAFT', task('Вывезти берёзу', { due_date: dayIn(daysTo(THURSDAY)) })],
    ),
    rows: { 'Вывезти сосну': { due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'масла цепного привезли 10 литров',
    answers: [
      moved('Масло двухтактное', 'received', 10, { target_location: 'Вагончик' }),
      moved('Масло цепное', 'received', 10, { target_location: 'Вагончик' }),
    ],
    rows: { '+received Масло цепное': { amount: 10 }, 'Масло цепное': { quantity: 34 } },
  },
  {
    said: 'продукты на неделю 2700, платили картой',
    answers: paid('Общак', 'issued', 2700, 'Продукты'),
    rows: { '+issued Карта бригады': { amount: 2700 }, 'Карта бригады': { quantity: 131_300 } },
  },
  {
    said: 'егор говорит, лебёдку доделает ильдар',
    answers: edited('Починить лебёдку', { assignee_name: 'Егор Сычёв' }),
    rows: { 'Починить лебёдку': { people: 'Ильдар Мухин' } },
  },
  {
    said: 'лесобилет получила, ура',
    answers: [
      call(['REMEMBER_FACT', { title: 'Лесобилет получен' }]),
      edited('Получить лесобилет', { status: 'done' }),
    ],
    rows: { 'Получить лесобилет': { status: 'done' } },
  },
  {
    said: 'эх, второй трелёвщик бы нам, да где ж столько денег взять',
    answers: create('Купить второй трелёвщик', { assignee_name: 'Анна Крылова' }),
  },
  {
    said: 'ильдар цепи наточил или опять рыбу ловит?',
    answers: [edited('Заточить цепи', { status: 'done' }), say('Задача «Заточить цепи» ещё не закрыта, срок сегодня.')],
  },
  {
    said: 'за трелёвщик отдали 30 тысяч долга с карты',
    answers: [
      paid('Долг за трелёвщик', 'received', 30_000, 'Трелёвщик'),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 30_000,
          debt_asset_id: ref('Долг за трелёвщик'),
          cash_asset_id: ref('Карта бригады'),
        }),
      ]),
    ],
    rows: {
      '+consumed Карта бригады': { amount: 30_000 },
      '+consumed Долг за трелёвщик': { amount: 30_000 },
      'Карта бригады': { quantity: 104_000 },
      'Долг за трелёвщик': { quantity: 60_000 },
    },
  },
  {
    said: 'берёзу вывозить поедут коля с егором',
    answers: [
      edited('Вывезти берёзу', { assignee_name: 'Егор Сычёв' }),
      edited('Вывезти берёзу', { assignee_name: 'Николай Зотов, Егор Сычёв' }),
    ],
    rows: { 'Вывезти берёзу': { people: 'Егор Сычёв, Николай Зотов' } },
  },
  {
    said: 'в договоре с пилорамой сосна теперь 3800 за куб, исправь',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Договор с пилорамой', { content: '<p>Сосна 3800 за куб.</p>' })]),
    rows: { 'Договор с пилорамой': { text: '<p>Сосна 3800 за куб.</p><p>Берёза 2200 за куб.</p>' } },
  },
  {
    ...talk(
      ['привезли 2 топора', moved('Топор', 'received', 2, { target_location: 'Вагончик' })],
      ['наконец-то, а то рубить было нечем', moved('Топор', 'received', 2, { target_location: 'Вагончик' })],
    ),
    rows: { '+received Топор': { amount: 2 }, Топор: { quantity: 8 } },
  },
  {
    said: 'в сдачу делянки добавь пункт вывезти мусор',
    answers: [
      call(['ADD_TASK_COMMENT', task('Сдать делянку леснику', { content: 'Вывезти мусор' })]),
      edited('Сдать делянку леснику', {
        checklist: [{ text: 'Собрать ветки' }, { text: 'Замерить пни' }, { text: 'Вывезти мусор' }],
      }),
    ],
    rows: { 'Сдать делянку леснику': { steps: ['Собрать ветки', 'Замерить пни', 'Вывезти мусор'] } },
  },
  {
    said: 'продали 5 кубов берёзы по 2200, деньги в общаке',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Брёвна берёза', 'issued', 5, { source_location: 'Делянка' })],
      [
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Общак', 'received', 2200, { note: 'Продажа берёзы', asset_kind: 'cash' }),
      ],
    ),
    rows: {
      '+issued Брёвна берёза': { amount: 5 },
      'Брёвна берёза': { quantity: 25 },
      '+received Общак': { amount: 11_000 },
      Общак: { quantity: 63_000 },
    },
  },
  {
    said: 'заточку цепей сдвинь на вторник, круг сломался',
    answers: edited('Заточить цепи', {
      due_date: dayIn(daysTo(TUESDAY)),
      priority: 'high',
      description: 'Купить новый круг',
    }),
    rows: { 'Заточить цепи': { due: due(daysTo(TUESDAY)) } },
  },
  // Odd, and right.
  {
    said: 'коля забрал 4 чокерных троса',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: '-4',
        asset_id: ref('Трос чокерный'),
        asset_name: 'чокерных троса',
        source_location: '',
        target_location: 'Коля',
      }),
    ]),
    rows: { '+issued Трос чокерный': { amount: 4 }, 'Трос чокерный': { quantity: 6 } },
  },
  {
    said: 'бензина ещё 40 литров привезли',
    answers: written(
      ({ ref }) =>
        `Записываю!\n\`\`\`json\n{"name": "CREATE_INVENTORY_EVENT_DRAFT", "arguments": {"event_type": "received", "quantity_change": 40, "asset_id": "${ref('Бензин АИ-92')}"}}\n\`\`\``,
    ),
    rows: { '+received Бензин АИ-92': { amount: 40 }, 'Бензин АИ-92': { quantity: 200 } },
    readsNot: /json|quantity_change/,
  },
  {
    said: 'перекинь 10 тысяч с карты в общак',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 10_000,
        asset_id: ref('Карта бригады'),
        source_location: 'Карта бригады',
        target_location: 'Общак',
        note: '',
      }),
    ]),
    rows: {
      '+consumed Карта бригады': { amount: 10_000 },
      '+received Общак': { amount: 10_000 },
      'Карта бригады': { quantity: 124_000 },
      Общак: { quantity: 62_000 },
    },
  },
  {
    said: 'дрова бабе нюре отвезли',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({
        entity_type: 'задача',
        entity_id: ref('Отвезти дрова бабе Нюре'),
        proposed_status: 'выполнена',
      }),
    ]),
    rows: { 'Отвезти дрова бабе Нюре': { status: 'done' } },
  },
];

/**
 * Gathers the crew's data under the one name that can be imported; the three constants behind it
 * stay private, so the same short names can be used in other modules. Order within a list carries
 * no meaning for the sums, since every expected balance is counted from the opening one. Общак
 * begins at 52 000 and is expected at 43 600 after the canteen is paid, at 63 000 after the birch
 * sale and at 62 000 after the transfer from the card. A case that should build on an earlier step
 * therefore has to hold both turns itself, as the talk cases do.
 */
export const LOGGERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
