/*
 * Sets up a sample puppet theatre and checks ordinary requests against it, first as single phrases
 * and then as short dialogues. The replies carry out what the phrase asks, so the expected rows or
 * the pattern for the answer text can be worked out directly from the starting data. Dialogue
 * cases get their phrases and replies from talk, and rows or reads is added beside them to
 * describe the state after the last turn. Dates in replies and expectations are computed from the
 * same day offsets, which keeps the two in step whatever day the cases run.
 */
import { dayIn } from '../company.ts';
import { call, say, sayAndCall } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, spokenDay, TUESDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, moveRef, paid, task } from '../usualAnswers.ts';

/**
 * The till and the theatre account are quoted in spoken answers as well as in rows: 18,400 +
 * 96,000 gives the 114,400 that one reply states, so a changed balance also means a changed
 * sentence and pattern. Both entries in moves are already counted in the till, since a sale of
 * 13,600 is expected to bring it to exactly 32,000. One task belongs to a person who is not in
 * staff; the request where the speaker takes glue home in the first person names that same person
 * as the receiver. The two velvets differ only by colour, so phrases must name it.
 */
const SPACE: Space = {
  staff: ['Вера Ясенева', 'Семён Гордеев', 'Лидия Шапиро'],
  shelves: ['Мастерская', 'Костюмерная', 'Буфет'],
  goods: [
    ['Поролон', 14, 'лист', 'Мастерская', { min_quantity: 5 }],
    ['Клей ПВА', 9, 'л', 'Мастерская'],
    ['Нитки капроновые', 30, 'кат', 'Мастерская'],
    ['Бархат синий', 22, 'м', 'Костюмерная'],
    ['Бархат красный', 16, 'м', 'Костюмерная'],
    ['Кукла Лиса', 2, 'шт', 'Костюмерная', { category: 'tool' }],
    ['Кукла Волк', 1, 'шт', 'Костюмерная', { category: 'tool' }],
    ['Батарейки АА', 48, 'шт', 'Мастерская', { min_quantity: 20 }],
    ['Программки', 350, 'шт', 'Буфет'],
    ['Сок яблочный', 60, 'шт', 'Буфет'],
  ],
  accounts: { Касса: 18_400, 'Счёт театра': 96_000 },
  debts: { 'Долг за аренду зала': 35_000 },
  moves: [
    ['Касса', 'received', 12_600, { note: 'Билеты' }],
    ['Касса', 'issued', 2300, { note: 'Ткань на занавес' }],
  ],
  tasks: [
    ['Сшить костюм Лисы', 'Лидия Шапиро', { dueIn: 6, steps: ['Раскроить', 'Сшить хвост'] }],
    ['Починить софит', 'Семён Гордеев', { dueIn: 2 }],
    ['Премьера «Колобка»', 'Вера Ясенева', { priority: 'critical', dueIn: 15 }],
    ['Напечатать афиши', undefined, { dueIn: 5, description: 'Формат А3, 50 штук' }],
    ['Договориться со школой № 12', 'Анна Крылова', { dueIn: -1 }],
    ['Записать фонограмму', 'Семён Гордеев', { status: 'in_progress' }],
  ],
  documents: {
    'Афиша «Колобок»': '<p>«Колобок»</p><p>Суббота, 11:00. Билет 400 руб.</p>',
    'Список реквизита': '<p>Печка, лавка, корзина.</p>',
  },
};

/**
 * In dialogues a later turn amends the earlier one instead of adding to it. Eight batteries
 * corrected to nine must leave one issue of 9 and 48 - 9 = 39 in stock, not 31; moveRef finds that
 * issue by a label containing the first amount, so the 8 there must match the first turn. A
 * premiere due in 15 days and moved a week later is due in 22. Creating a task and then archiving
 * it expects an empty rows object. A task set for 10:00 is expected as 07:00 in its row, three
 * hours earlier.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Лисе в костюм допиши пункт: пришить пуговицы',
    answers: edited('Сшить костюм Лисы', {
      checklist: [{ text: 'Раскроить' }, { text: 'Сшить хвост' }, { text: 'Пришить пуговицы' }],
    }),
    rows: { 'Сшить костюм Лисы': { steps: ['Раскроить', 'Сшить хвост', 'Пришить пуговицы'] } },
  },
  {
    said: 'Софит светит, Сёма молодец, закрывай',
    answers: edited('Починить софит', { status: 'done' }),
    rows: { 'Починить софит': { status: 'done' } },
  },
  {
    said: 'Продали 34 билета по 400, всё в кассе',
    answers: paid('Касса', 'received', 13_600, 'Билеты, 34 по 400 ₽'),
    rows: { '+received Касса': { amount: 13_600 }, Касса: { quantity: 32_000 } },
  },
  {
    said: 'На занавес ушло четыре с половиной метра синего бархата',
    answers: moved('Бархат синий', 'issued', 4.5, { note: 'на занавес' }),
    rows: { '+issued Бархат синий': { amount: 4.5 }, 'Бархат синий': { quantity: 17.5 } },
  },
  {
    said: 'Афиши на среду перенеси и отдай Вере',
    answers: edited('Напечатать афиши', { due_date: dayIn(daysTo(WEDNESDAY)), assignee_name: 'Вера Ясенева' }),
    rows: { 'Напечатать афиши': { due: due(daysTo(WEDNESDAY)), people: 'Вера Ясенева' } },
  },
  {
    said: 'Когда там у нас премьера?',
    answers: say(`Премьера «Колобка» ${spokenDay(15)}.`),
    reads: new RegExp(spokenDay(15)),
  },
  {
    said: 'Придумай коротенький пост про Колобка для соцсетей',
    answers: say('Колобок катится к вам! В субботу в 11:00 ждём малышей и родителей в нашем театре кукол.'),
    reads: /Колобок катится к вам/,
  },
  {
    said: 'Нужно объявление в ворде: ищем осветителя, зарплата 45 тысяч',
    answers: call([
      'GENERATE_DOCUMENT',
      {
        title: 'Объявление о работе осветителем',
        format: 'docx',
        content: '<h1>Ищем осветителя</h1><p>Театр кукол приглашает осветителя. Зарплата 45 000 ₽.</p>',
      },
    ]),
    rows: { '+document Объявление о работе осветителем': {} },
  },
  {
    said: 'Кукла волка сломалась, отдали в ремонт',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Кукла Волк'), proposed_status: 'maintenance' }),
    ]),
    rows: { 'Кукла Волк': { status: 'maintenance' } },
  },
  {
    said: 'Сёме завтра к десяти прийти настроить звук',
    answers: create('Настроить звук', { assignee_name: 'Семён Гордеев', due_date: `${dayIn(1)}T10:00` }),
    rows: { '+task Настроить звук': { people: 'Семён Гордеев', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: 'Каждую пятницу Лида должна проверять костюмы',
    answers: create('Проверить костюмы', {
      assignee_name: 'Лидия Шапиро',
      due_date: dayIn(daysTo(FRIDAY)),
      repeat_rule: { frequency: 'weekly', interval: 1 },
    }),
    rows: { '+task Проверить костюмы': { people: 'Лидия Шапиро', due: due(daysTo(FRIDAY)), repeat: 'weekly' } },
  },
  {
    said: 'Кинули пятнашку за аренду со счёта',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 15_000,
        debt_asset_id: ref('Долг за аренду зала'),
        cash_asset_id: ref('Счёт театра'),
      }),
    ]),
    rows: {
      '+consumed Счёт театра': { amount: 15_000 },
      '+consumed Долг за аренду зала': { amount: 15_000 },
      'Счёт театра': { quantity: 81_000 },
      'Долг за аренду зала': { quantity: 20_000 },
    },
  },
  {
    said: 'Сколько у нас всего денег?',
    answers: say('Всего 114 400 ₽: в кассе 18 400, на счёте 96 000.'),
    reads: /114\s?400/,
  },
  {
    said: 'Чем занят Семён?',
    answers: say('Семён чинит софит и записывает фонограмму.'),
    reads: /софит.*фонограмму/s,
  },
  {
    said: 'Со школой договорились, можно вычёркивать',
    answers: edited('Договориться со школой № 12', { status: 'done' }),
    rows: { 'Договориться со школой № 12': { status: 'done' } },
  },
  {
    said: 'Купили десять метров красного бархата, отдали 6 тысяч из кассы',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бархат красный', 'received', 10)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 6000, 'Бархат красный, 10 м')],
    ),
    rows: {
      '+received Бархат красный': { amount: 10 },
      'Бархат красный': { quantity: 26 },
      '+issued Касса': { amount: 6000 },
      Касса: { quantity: 12_400 },
    },
  },
  {
    said: 'На входе раздали полторы сотни программок',
    answers: moved('Программки', 'issued', 150, { note: 'раздали на входе' }),
    rows: { '+issued Программки': { amount: 150 }, Программки: { quantity: 200 } },
  },
  {
    said: 'я взяла литр клея домой',
    answers: moved('Клей ПВА', 'issued', 1, { target_location: 'Анна Крылова' }),
    rows: { '+issued Клей ПВА': { amount: 1 }, 'Клей ПВА': { quantity: 8 } },
  },
  {
    said: 'Если продадим все 60 мест по 400 рублей, сколько выйдет?',
    answers: say('Выйдет 24 000 ₽.'),
    reads: /24\s?000/,
  },
  {
    said: 'Надо бы батареек докупить, штук сто',
    answers: create('Докупить 100 батареек АА'),
    rows: { '+task Докупить 100 батареек АА': {} },
  },
  {
    said: 'Посчитала сок в буфете, осталось 52',
    answers: call(['UPDATE_ASSET_DRAFT', item('Сок яблочный', { quantity: 52 })]),
    rows: { 'Сок яблочный': { quantity: 52 } },
  },
  {
    said: 'Что у нас в списке реквизита?',
    answers: say('В списке печка, лавка и корзина.'),
    reads: /печка, лавка и корзина/,
  },
  {
    ...talk(
      [
        'Напомни завтра позвонить в типографию',
        create('Позвонить в типографию', { assignee_name: 'Анна Крылова', due_date: dayIn(1) }),
      ],
      ['нет, послезавтра', edited('Позвонить в типографию', { due_date: dayIn(2) })],
    ),
    rows: { '+task Позвонить в типографию': { people: 'Анна Крылова', due: due(2) } },
  },
  {
    ...talk(
      ['Сколько в кассе?', say('В кассе 18 400 ₽.')],
      ['положи туда ещё 2500 за буфет', paid('Касса', 'received', 2500, 'Буфет')],
    ),
    rows: { '+received Касса': { amount: 2500 }, Касса: { quantity: 20_900 } },
  },
  {
    ...talk(
      [
        'Выдали Лиде три метра красного бархата',
        moved('Бархат красный', 'issued', 3, { target_location: 'Лидия Шапиро' }),
      ],
      ['и синего столько же', moved('Бархат синий', 'issued', 3, { target_location: 'Лидия Шапиро' })],
    ),
    rows: {
      '+issued Бархат красный': { amount: 3, to: 'Лидия Шапиро' },
      'Бархат красный': { quantity: 13 },
      '+issued Бархат синий': { amount: 3, to: 'Лидия Шапиро' },
      'Бархат синий': { quantity: 19 },
    },
  },
  {
    ...talk(
      ['Какая цена на афише Колобка?', say('На афише билет стоит 400 рублей.')],
      [
        'исправь на 450',
        call([
          'UPDATE_DOCUMENT_DRAFT',
          ({ ref }) => ({
            id: ref('Афиша «Колобок»'),
            content: '<p>«Колобок»</p><p>Суббота, 11:00. Билет 450 руб.</p>',
          }),
        ]),
      ],
    ),
    rows: { 'Афиша «Колобок»': { text: '<p>«Колобок»</p><p>Суббота, 11:00. Билет 450 руб.</p>' } },
  },
  {
    ...talk(
      ['Создай задачу купить ленты', create('Купить ленты')],
      ['отмени', call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Купить ленты')] })])],
    ),
    rows: {},
  },
  {
    ...talk(
      ['Спасибо, ты супер', say('Спасибо, мне приятно!')],
      ['расскажи шутку про театр', say('Кукла спрашивает куклу: «Ты почему молчишь?» — «Актёр в отпуске».')],
    ),
    reads: /приятно.*Актёр в отпуске/s,
  },
  {
    ...talk(
      ['Переведи со счёта в кассу', say('Сколько перевести?')],
      [
        'двадцать тысяч',
        call([
          'TRANSFER_MONEY',
          ({ ref }) => ({
            from_asset_id: ref('Счёт театра'),
            to_asset_id: ref('Касса'),
            quantity_change: 20_000,
            source_location: 'Счёт театра',
            target_location: 'Касса',
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Счёт театра': { amount: 20_000 },
      '+received Касса': { amount: 20_000 },
      'Счёт театра': { quantity: 76_000 },
      Касса: { quantity: 38_400 },
    },
  },
  {
    ...talk(
      ['Премьеру сдвинь на неделю позже', edited('Премьера «Колобка»', { due_date: dayIn(22) })],
      [
        'и Сёму туда добавь',
        call(['UPDATE_TASK_ASSIGNEES', task('Премьера «Колобка»', { assignee_names: 'Семён Гордеев', mode: 'add' })]),
      ],
    ),
    rows: { 'Премьера «Колобка»': { due: due(22), people: 'Вера Ясенева, Семён Гордеев' } },
  },
  {
    ...talk(
      ['Семён взял восемь батареек', moved('Батарейки АА', 'issued', 8, { target_location: 'Семён Гордеев' })],
      [
        'ой, девять',
        call([
          'UPDATE_INVENTORY_EVENT_DRAFT',
          (seen) => ({ id: moveRef(seen, 'Выдача Батарейки АА: 8'), quantity_change: 9 }),
        ]),
      ],
    ),
    rows: { '+issued Батарейки АА': { amount: 9, to: 'Семён Гордеев' }, 'Батарейки АА': { quantity: 39 } },
  },
  {
    ...talk(
      ['Сколько у нас яблочного сока?', say('60 штук.')],
      ['отдай Вере дюжину для детей', moved('Сок яблочный', 'issued', 12, { target_location: 'Вера Ясенева' })],
    ),
    rows: { '+issued Сок яблочный': { amount: 12, to: 'Вера Ясенева' }, 'Сок яблочный': { quantity: 48 } },
  },
  {
    ...talk(
      ['Поставь задачу заказать парики', sayAndCall('Поставила.', ['CREATE_TASK_DRAFT', { title: 'Заказать парики' }])],
      ['это Лиде', edited('Заказать парики', { assignee_name: 'Лидия Шапиро' })],
      ['срок вторник', edited('Заказать парики', { due_date: dayIn(daysTo(TUESDAY)) })],
    ),
    rows: { '+task Заказать парики': { people: 'Лидия Шапиро', due: due(daysTo(TUESDAY)) } },
  },
];

/**
 * Every case here belongs to requests, and slips is an empty array. A case whose reply departs
 * from the phrase would not fit this list, since the rows here rely on the replies doing what was
 * asked, such as a document edit that sends back the full text with 450 in place of 400 and
 * expects exactly that text.
 */
export const PUPPET_THEATRE: Place = { space: SPACE, requests: REQUESTS, slips: [] };
