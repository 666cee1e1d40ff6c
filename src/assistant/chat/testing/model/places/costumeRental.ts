/*
 * Provides a costume hire shop with its stock, money, tasks and papers, together with chats that
 * change or query them. A case plays its answers in order and is judged by the final rows, by the
 * reply text or by text that must not appear. The chats often depend on context, such as a
 * correction to the previous message or a short follow-up that names no task. One answer therefore
 * decides what to send from the state it is shown, while the others are prepared in advance or
 * only look up ids. Names in calls may be shortened, but the rows keys carry the full names used
 * in SPACE.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, heard, item, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK, written } from '../weakSlips.ts';

/**
 * The counts are what is on hand after the listed moves. One pirate costume is already out, yet a
 * return of three is expected to give 4 + 3 = 7, so the single issue in the history does not limit
 * what can come back. The debt of 9600 is meant to be paid in full by one case, which makes zero a
 * valid final balance. The rabbit costumes share a name apart from the size, and the ball gowns
 * apart from the colour, so a vague name has more than one candidate. The taxi expense of 1800 is
 * the sole source for the question about taxi spending.
 */
const SPACE: Space = {
  staff: ['Лариса Чернова', 'Денис Уваров'],
  shelves: ['Зал', 'Склад', 'Химчистка'],
  goods: [
    ['Костюм Деда Мороза', 6, 'шт', 'Зал'],
    ['Костюм Снегурочки', 5, 'шт', 'Зал'],
    ['Костюм зайца 104', 4, 'шт', 'Зал'],
    ['Костюм зайца 116', 3, 'шт', 'Зал'],
    ['Костюм пирата', 4, 'шт', 'Зал'],
    ['Платье бальное синее', 2, 'шт', 'Склад'],
    ['Платье бальное красное', 3, 'шт', 'Склад'],
    ['Парик рыжий', 7, 'шт', 'Склад'],
    ['Борода белая', 9, 'шт', 'Склад'],
    ['Чехлы для одежды', 60, 'шт', 'Склад', { min_quantity: 20 }],
    ['Грим театральный', 15, 'шт', 'Склад'],
    ['Отпариватель', 1, 'шт', 'Зал', { category: 'tool' }],
  ],
  accounts: { Касса: 27_300, 'Расчётный счёт': 140_000 },
  debts: { 'Долг химчистке': 9_600 },
  moves: [
    ['Костюм пирата', 'issued', 1, { source_location: 'Зал', target_location: 'Школа 12', note: 'до понедельника' }],
    ['Касса', 'consumed', 1800, { note: 'Такси' }],
  ],
  tasks: [
    ['Забрать костюмы из химчистки', 'Денис Уваров', { dueIn: 1 }],
    ['Пришить пуговицы на камзол', 'Лариса Чернова', { dueIn: 3 }],
    [
      'Выдать костюмы школе 12',
      'Лариса Чернова',
      { priority: 'high', dueIn: 2, steps: ['Погладить', 'Собрать в чехлы'] },
    ],
    ['Сфотографировать новые платья', 'Анна Крылова', { dueIn: 6 }],
    ['Заказать парики', undefined, { description: 'Нужны чёрные и седые.' }],
    ['Инвентаризация склада', 'Денис Уваров', { dueIn: 15 }],
  ],
  documents: {
    'Правила проката': '<p>Залог 2000 ₽.</p><p>Срок проката трое суток.</p>',
    'Договор со школой 12': '<p>Аренда 10 костюмов.</p>',
  },
};

const REQUESTS: RequestCase[] = [
  {
    said: 'Школа 12 взяла зайцев, два 104 и один 116',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Костюм зайца 104', 'issued', 2, { target_location: 'Школа 12' })],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Костюм зайца 116', 'issued', 1, { target_location: 'Школа 12' })],
    ),
    rows: {
      '+issued Костюм зайца 104': { amount: 2, to: 'Школа 12' },
      'Костюм зайца 104': { quantity: 2 },
      '+issued Костюм зайца 116': { amount: 1, to: 'Школа 12' },
      'Костюм зайца 116': { quantity: 2 },
    },
  },
  {
    said: ['Вернули двух пиратов', 'ой, трёх'],
    answers: [
      moved('Костюм пирата', 'received', 2, { target_location: 'Зал' }),
      // What still waits for an answer is no movement yet.
      (seen) => {
        // Looks up the first return by its label, item name and amount together, so changing the 2
        // in the previous answer means changing it here too. If an id is found, that pending
        // record is raised to 3 and no second one is made. If the lookup gives nothing, a separate
        // return of 3 is sent instead. Either way the case expects 4 + 3 = 7; keeping the 2 and
        // adding 3 would give 9. Both branches build an answer function and call it at once with
        // the same seen, because this element of the list is itself a function that has to return
        // a finished answer.
        const id = seen.ref('Костюм пирата: 2');
        return id
          ? call(['UPDATE_INVENTORY_EVENT_DRAFT', { id, quantity_change: 3 }])(seen)
          : moved('Костюм пирата', 'received', 3, { target_location: 'Зал' })(seen);
      },
    ],
    rows: { '+received Костюм пирата': { amount: 3 }, 'Костюм пирата': { quantity: 7 } },
  },
  {
    said: ['Что у Дениса ближайшее?', 'перекинь это на Ларису', 'и на среду'],
    answers: [
      say('Забрать костюмы из химчистки, срок завтра.'),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Забрать костюмы', ({ ref }) => ({ assignee_ids: [ref('Лариса Чернова')], mode: 'replace' })),
      ]),
      edited('Забрать костюмы', { due_date: dayIn(daysTo(WEDNESDAY)) }),
    ],
    rows: {
      'Забрать костюмы из химчистки': { people: 'Лариса Чернова', status: 'todo', due: due(daysTo(WEDNESDAY)) },
    },
  },
  {
    said: 'Залог теперь 3000, поправь в правилах проката',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила проката', { content: '<p>Залог 3000 ₽.</p><p>Срок проката трое суток.</p>' }),
    ]),
    rows: { 'Правила проката': { text: '<p>Залог 3000 ₽.</p><p>Срок проката трое суток.</p>' } },
  },
  {
    said: 'Хватит нам снегурочек, если школе отдать четыре?',
    answers: say('Да, хватит: сейчас их пять, останется одна.'),
    reads: /останется одна/,
  },
  {
    said: 'Такси сегодня 650, из кассы',
    answers: paid('Касса', 'issued', 650, 'Такси'),
    rows: { '+issued Касса': { amount: 650 }, Касса: { quantity: 26_650 } },
  },
  {
    said: 'Один костюм Деда Мороза увезли в химчистку',
    answers: moved('Костюм Деда Мороза', 'transferred', 1, { source_location: 'Зал', target_location: 'Химчистка' }),
    rows: { '+transferred Костюм Деда Мороза': { amount: 1, from: 'Зал', to: 'Химчистка' } },
  },
  {
    said: 'Пуговицы на камзол пришили, Ларисе спасибо',
    answers: edited('Пришить пуговицы', { status: 'done' }),
    rows: { 'Пришить пуговицы на камзол': { status: 'done' } },
  },
];

/**
 * Many of these answers give values in loose forms that must still come to exact rows. The word
 * for two becomes an amount of 2 and leaves 15 - 2 = 13 greasepaints, and a write-off of -1 counts
 * as 1, leaving 4 - 1 = 3. A receipt on the bank account that names the till as its source is
 * expected to act as a transfer: 27300 - 12000 = 15300 and 140000 + 12000 = 152000. The debt is
 * tried twice but must be paid once, ending at 0. The lookaheads in the task question accept both
 * titles in either order, even across line breaks.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'лариса камзол доделала',
    answers: [
      written(
        ({ ref }) =>
          `\`\`\`json\n{"name": "UPDATE_TASK_DRAFT", "parameters": {"id": "${ref('Пришить пуговицы')}", "status": "done", "assignee_name": ""}}\n\`\`\``,
      ),
      edited('Пришить пуговицы', { status: 'done' }),
    ],
    rows: { 'Пришить пуговицы на камзол': { status: 'done' } },
  },
  {
    said: 'пусть Денис отвезет парики в театр, в четверг к трем',
    answers: create('Отвезти парики в театр', { assignee_name: 'Денис', due_date: 'четверг 15:00' }),
    rows: { '+task Отвезти парики в театр': { people: 'Денис Уваров', due: `${dayIn(daysTo(THURSDAY))} 12:00` } },
  },
  {
    said: 'одно синее платье порвали, спиши',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({
          entity_type: 'asset',
          entity_id: ref('Платье бальное синее'),
          proposed_status: 'written_off',
        }),
      ]),
      moved('Платье бальное синее', 'written_off', 1, { note: 'порвали' }),
    ],
    rows: { '+written_off Платье бальное синее': { amount: 1 }, 'Платье бальное синее': { quantity: 1 } },
  },
  {
    said: 'чехлов купили 25',
    answers: [
      call(['CREATE_ASSET_DRAFT', { name: 'Чехлы', quantity: 25, unit: 'шт', min_quantity: 0, section_name: '' }]),
      moved('Чехлы для одежды', 'received', 25),
    ],
    rows: { '+received Чехлы для одежды': { amount: 25 }, 'Чехлы для одежды': { quantity: 85 } },
  },
  {
    said: 'зайца 116 вернули',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'received', quantity_change: 1, asset_name: 'Костюм зайца' },
    ]),
    rows: { '+received Костюм зайца 116': { amount: 1 }, 'Костюм зайца 116': { quantity: 4 } },
  },
  {
    said: 'рассчитались с химчисткой полностью, с расчетного',
    answers: [
      call([
        'PAY_DEBT',
        { quantity_change: '9600', debt_asset_id: '', debt_name: 'химчистка', cash_name: 'расчетный счет', note: '' },
      ]),
      call([
        'PAY_DEBT',
        ({ ref }) => ({
          quantity_change: 9600,
          debt_asset_id: ref('Долг химчистке'),
          cash_asset_id: ref('Расчётный счёт'),
        }),
      ]),
    ],
    rows: {
      '+consumed Расчётный счёт': { amount: 9600 },
      '+consumed Долг химчистке': { amount: 9600 },
      'Расчётный счёт': { quantity: 130_400 },
      'Долг химчистке': { quantity: 0 },
    },
  },
  {
    said: 'что сейчас на Ларисе висит',
    answers: [
      written(() => 'QUERY_WORKSPACE(entity="tasks", operation="list", assignee_name="Лариса", status="in_progress")'),
      say('Выдать костюмы школе 12 и пришить пуговицы на камзол.'),
    ],
    reads: /^(?=[\s\S]*камзол)(?=[\s\S]*школе 12)/,
    readsNot: /QUERY_WORKSPACE|Инвентаризация/,
  },
  {
    said: 'к выдаче школе добавь пункт взять залог',
    answers: edited('Выдать костюмы школе 12', { checklist: ['Погладить', 'Собрать в чехлы', 'Взять залог'] }),
    rows: { 'Выдать костюмы школе 12': { steps: ['Погладить', 'Собрать в чехлы', 'Взять залог'] } },
  },
  {
    said: 'запомни, запасной комплект ключей у вахтера',
    answers: [
      say('Хорошо, запомнила: запасной комплект ключей у вахтёра.'),
      call(['REMEMBER_FACT', { title: 'Запасной комплект ключей у вахтёра' }]),
    ],
    rows: { '+fact Запасной комплект ключей у вахтёра': {} },
  },
  {
    said: 'театр на Садовой взял 3 рыжих парика',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        ({ ref }) => ({
          event_type: 'rented',
          quantity_change: 3,
          asset_id: ref('Парик рыжий'),
          target_location: 'Театр на Садовой',
        }),
      ]),
      moved('Парик рыжий', 'issued', 3, { target_location: 'Театр на Садовой' }),
    ],
    rows: { '+issued Парик рыжий': { amount: 3, to: 'Театр на Садовой' }, 'Парик рыжий': { quantity: 4 } },
  },
  {
    said: 'парики заказать это уже важно, подними приоритет',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Заказать парики', { ...EMPTY_TASK, title: 'Заказать парики', priority: 'high' }),
    ]),
    rows: { 'Заказать парики': { priority: 'high' } },
  },
  {
    said: 'красные платья теперь висят в зале',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Платье бальное красное', { ...EMPTY_ITEM, section_name: 'зал' })]),
      call(['UPDATE_ASSET_DRAFT', item('Платье бальное красное', { section_name: 'Зал' })]),
    ],
    rows: { 'Платье бальное красное': { shelf: 'Зал' } },
  },
  {
    said: 'сколько денег ушло на такси?',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', asset_name: 'такси', event_types: [], from: '', to: '' },
      ]),
      heard(
        /1\s?800/,
        'На такси ушло 1800 рублей.',
        call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'такси' }]),
      ),
    ],
    reads: /1\s?800/,
  },
  {
    said: 'один заяц 104 потерялся, спиши',
    answers: moved('Костюм зайца 104', 'written_off', -1, { note: 'потерялся', source_location: '' }),
    rows: { '+written_off Костюм зайца 104': { amount: 1 }, 'Костюм зайца 104': { quantity: 3 } },
  },
  {
    said: 'напиши письмо школе 12, чтобы вернули костюмы до десятого января',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Письмо школе 12', format: 'docx', content: '' }]),
      call([
        'GENERATE_DOCUMENT',
        {
          title: 'Письмо школе 12',
          format: 'docx',
          content: 'Здравствуйте! Просим вернуть взятые костюмы до 10 января. С уважением, Анна Крылова.',
        },
      ]),
    ],
    rows: { '+document Письмо школе 12': {} },
  },
  {
    said: 'пуговицы отдай Денису, Лариса болеет',
    answers: [
      edited('Пришить пуговицы', {
        assignee_name: 'Денис',
        description: null,
        due_date: null,
        checklist: null,
        status: null,
      }),
      edited('Пришить пуговицы', { assignee_name: 'Денис Уваров' }),
    ],
    rows: { 'Пришить пуговицы на камзол': { people: 'Денис Уваров', status: 'todo' } },
  },
  {
    said: 'положила 12 тысяч из кассы на расчетный',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'received',
        quantity_change: 12_000,
        asset_id: ref('Расчётный счёт'),
        source_location: 'Касса',
        asset_kind: 'cash',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 12_000 },
      '+received Расчётный счёт': { amount: 12_000 },
      Касса: { quantity: 15_300 },
      'Расчётный счёт': { quantity: 152_000 },
    },
  },
  {
    said: 'инвентаризацию делаем каждый месяц, поставь повтор',
    answers: [
      edited('Инвентаризация склада', { repeat_rule: 'monthly' }),
      edited('Инвентаризация склада', { repeat_rule: { frequency: 'monthly', interval: 1 } }),
    ],
    rows: { 'Инвентаризация склада': { repeat: 'monthly' } },
  },
  {
    said: 'белые бороды еще есть?',
    answers: [
      say('<think>\nПользователь спрашивает про бороды. На складе 9 шт.\n</think>\n\nДа, есть 9 белых бород.'),
      say('Да, есть 9 белых бород.'),
    ],
    reads: /9 белых бород/,
    readsNot: /think|Пользователь/,
  },
  {
    said: 'взяла себе два грима',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      { event_type: 'issued', quantity_change: 'два', asset_name: 'Грим', target_location: 'себе' },
    ]),
    rows: { '+issued Грим театральный': { amount: 2 }, 'Грим театральный': { quantity: 13 } },
  },
];

/**
 * Joins the space with the two lists that depend on it, and this is the only way the data leaves
 * the module. Add a new case to either list with figures counted from SPACE, as if nothing else
 * had happened: the till gives 26650 after a taxi fare of 650 and 15300 after a deposit of 12000,
 * both from 27300. A new item whose name begins like an existing one can make short lookups
 * ambiguous, so check calls that use partial names, such as the one for the buttons task, before
 * adding it.
 */
export const COSTUME_RENTAL: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
