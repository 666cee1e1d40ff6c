/*
 * Sets up a tiler's workspace and the Russian messages sent to an assistant in it, each paired
 * with scripted model answers and the outcome expected afterwards. The opening stock, money,
 * debts, tasks and documents come first, and both case lists refer to them by exact name, so
 * renaming an entry means changing its cases too. Expected quantities are worked out by hand from
 * the opening figures, while dates come from day offsets, so the cases hold on whatever day they
 * run. One list plays sensible answers and the other plays mistaken ones, and a single exported
 * object joins them to the workspace.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, heard, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK } from '../weakSlips.ts';

/**
 * This markup serves as the stored document, as the text an answer searches for and as the start
 * of the expected result, so the three stay in step when a price changes. The answer that adds the
 * epoxy grout looks for this exact string in the text it is given. When it is there, the answer
 * sends both old paragraphs plus the new one; when it is not, it sends the new paragraph alone.
 * The comparison covers tags and punctuation too, so a reformatted copy of the same prices would
 * count as absent.
 */
const PRICES = '<p>Укладка плитки 1800 руб./м².</p><p>Затирка 200 руб./м².</p>';
/**
 * The wall line follows the price list: 26 m² at 1800 is 46 800. The grout line added by one of
 * the slips fits as well, since 26 + 5 gives 31 m², and 31 at 200 is 6200. In that slip the first
 * answer sends only the new line as bare text, and the second sends this whole estimate followed
 * by a new paragraph. The expected text is built from the same constant, so both old paragraphs
 * must still be there, unchanged and in front of the addition. Change an area here and the 31 and
 * 6200 need working out again.
 */
const ESTIMATE = '<p>Стены 26 м², 46 800 руб.</p><p>Пол 5 м², 10 000 руб.</p>';

/**
 * Quantities and balances are what remains after the listed moves: 4 bags of grey glue are already
 * issued, yet a case that takes 3 expects 22 - 3 = 19. The two fuel moves sit on different
 * accounts and spell the word with a different first letter case, so the expected 4300 (2400 +
 * 1900) needs both to be found. Near twins such as grey and white glue, or the two sizes of
 * crosses, make a loose name ambiguous. A negative dueIn puts the deadline in the past and 0 means
 * today. Some assignees are not in staff, so that list is not everyone a task can name.
 */
const SPACE: Space = {
  staff: ['Рустам Юлдашев'],
  shelves: ['Гараж', 'Машина', 'Квартира на Мира'],
  goods: [
    ['Клей плиточный серый', 22, 'мешок', 'Гараж', { min_quantity: 5 }],
    ['Клей плиточный белый', 14, 'мешок', 'Гараж'],
    ['Затирка белая 2 кг', 3, 'шт', 'Гараж'],
    ['Затирка бежевая 2 кг', 6, 'шт', 'Гараж'],
    ['Крестики 1,5 мм', 300, 'шт', 'Машина'],
    ['Крестики 2 мм', 800, 'шт', 'Машина'],
    ['Грунтовка', 30, 'л', 'Гараж'],
    ['Керамогранит 60х60 серый', 38, 'м²', 'Квартира на Мира'],
    ['Плитка кабанчик белая', 9, 'м²', 'Гараж'],
    ['Диск алмазный 125', 7, 'шт', 'Машина'],
    ['Плиткорез', 1, 'шт', 'Машина', { category: 'tool' }],
    ['Лазерный уровень', 2, 'шт', 'Машина', { category: 'tool' }],
  ],
  accounts: { Наличка: 36_500, Карта: 74_200 },
  debts: { 'Долг Рустаму': 7000, 'Долг Плиточному двору': 28_000 },
  moves: [
    ['Наличка', 'issued', 2400, { note: 'Бензин' }],
    ['Карта', 'issued', 1900, { note: 'Заправка, бензин 95' }],
    ['Клей плиточный серый', 'issued', 4, { source_location: 'Гараж', target_location: 'Квартира на Мира' }],
  ],
  tasks: [
    [
      'Санузел на Мира 14',
      'Анна Крылова',
      { steps: ['Грунт', 'Стены', 'Пол'], description: 'Пол класть по диагонали' },
    ],
    ['Фартук на кухне у Громовых', 'Рустам Юлдашев'],
    ['Купить диски на болгарку', 'Пётр Соколов', { dueIn: -1 }],
    ['Забрать остатки плитки с Лесной'],
    ['Замер у Ольги Павловны', 'Анна Крылова', { dueIn: 2 }],
    ['Сдать ванную Ивановым', 'Анна Крылова', { priority: 'high', dueIn: 0 }],
  ],
  documents: {
    Прайс: PRICES,
    'Смета Мира 14': ESTIMATE,
  },
};

/**
 * A plus in a row key marks something the conversation adds, such as an event, a comment or a
 * task; a plain key is an entry that was already there. One answer can hold several calls: buying
 * grout raises stock from 3 to 7 and lowers the card from 74 200 to 71 600, and the next message
 * then takes 1500 from cash. Repaying a debt is expected as a consumed event on both the card and
 * the debt, and the cleared debt stays as a row with quantity 0. A time said as 11:30 is expected
 * as 08:30, three hours earlier.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'рустам забрал из гаража 3 мешка серого клея',
    answers: moved('Клей плиточный серый', 'issued', 3, {
      source_location: 'Гараж',
      target_location: 'Рустам Юлдашев',
    }),
    rows: {
      '+issued Клей плиточный серый': { amount: 3, to: 'Рустам Юлдашев' },
      'Клей плиточный серый': { quantity: 19 },
    },
  },
  {
    said: 'фартук громовых отдай пете',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Фартук на кухне у Громовых', { assignee_names: 'Пётр Соколов', mode: 'replace' }),
    ]),
    rows: { 'Фартук на кухне у Громовых': { people: 'Пётр Соколов', status: 'todo' } },
  },
  {
    said: 'в прайс допиши эпоксидная затирка 450 за метр',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Прайс', ({ text }) => ({
        content: `${text.includes(PRICES) ? PRICES : ''}<p>Эпоксидная затирка 450 руб./м².</p>`,
      })),
    ]),
    rows: { Прайс: { text: `${PRICES}<p>Эпоксидная затирка 450 руб./м².</p>` } },
  },
  {
    said: 'серого клея хватит на 60 квадратов? мешка хватает на пять',
    answers: say('Хватит: нужно 12 мешков, а есть 22.'),
    reads: /Хватит: нужно 12/,
  },
  {
    ...talk(
      [
        'купила 4 белые затирки, 2600 с карты',
        call(
          ['CREATE_INVENTORY_EVENT_DRAFT', movement('Затирка белая 2 кг', 'received', 4, { target_location: 'Гараж' })],
          ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'issued', 2600, 'Затирка белая, 4 шт')],
        ),
      ],
      ['и бензин 1500 налом', paid('Наличка', 'issued', 1500, 'Бензин')],
    ),
    rows: {
      '+received Затирка белая 2 кг': { amount: 4 },
      'Затирка белая 2 кг': { quantity: 7 },
      '+issued Карта': { amount: 2600 },
      Карта: { quantity: 71_600 },
      '+issued Наличка': { amount: 1500 },
      Наличка: { quantity: 35_000 },
    },
  },
  {
    ...talk(
      ['сколько я рустаму должна', say('Рустаму вы должны 7000 рублей.')],
      [
        'отдала все, с карты',
        call([
          'PAY_DEBT',
          ({ ref }) => ({ quantity_change: 7000, debt_asset_id: ref('Долг Рустаму'), cash_asset_id: ref('Карта') }),
        ]),
      ],
    ),
    reads: /7\s?000/,
    rows: {
      '+consumed Карта': { amount: 7000 },
      '+consumed Долг Рустаму': { amount: 7000 },
      Карта: { quantity: 67_200 },
      'Долг Рустаму': { quantity: 0 },
    },
  },
  {
    said: 'замер у ольги павловны послезавтра в 11:30',
    answers: edited('Замер у Ольги Павловны', { due_date: `${dayIn(2)}T11:30` }),
    rows: { 'Замер у Ольги Павловны': { due: `${dayIn(2)} 08:30` } },
  },
  {
    said: 'запиши к фартуку что розетки надо переносить',
    answers: call(['ADD_TASK_COMMENT', task('Фартук на кухне у Громовых', { content: 'Розетки надо переносить' })]),
    rows: { '+comment Фартук на кухне у Громовых': { text: 'Розетки надо переносить' } },
  },
];

/**
 * Where answers is a list, an earlier entry is mistaken and a later one corrects it; a lone answer
 * gets no second try, so the expected rows must come from how its call is handled. The transfer
 * shows why a wrong call must leave no trace: run backwards and then forwards, it would end at the
 * opening 36 500 and 74 200 instead of 26 500 and 84 200. The fuel slip puts the same 1800 into
 * one answer twice, and the card must drop once, to 72 400. Setting beige grout to quantity 2 is
 * expected as an issue of 2, leaving 4.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'петя диски купил, задачу закрой',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Купить диски на болгарку')] })]),
      edited('Купить диски на болгарку', { status: 'done' }),
    ],
    rows: { 'Купить диски на болгарку': { status: 'done' } },
  },
  {
    said: 'рустаму на завтра увезти мусор с мира',
    answers: [
      call([
        'CREATE_TASK_DRAFT',
        ({ ref }) => ({
          title: 'Увезти мусор с Мира',
          assignee_name: ref('Рустам Юлдашев'),
          due_date: `${dayIn(1)}T00:00:00Z`,
        }),
      ]),
      create('Увезти мусор с Мира', { assignee_name: 'Рустам Юлдашев', due_date: dayIn(1) }),
    ],
    rows: { '+task Увезти мусор с Мира': { people: 'Рустам Юлдашев', due: due(1) } },
  },
  {
    said: 'взяла из гаража 2 бежевые затирки',
    answers: call(['UPDATE_ASSET_DRAFT', item('Затирка бежевая 2 кг', { quantity: 2, section_name: 'Гараж' })]),
    rows: { '+issued Затирка бежевая 2 кг': { amount: 2 }, 'Затирка бежевая 2 кг': { quantity: 4 } },
  },
  {
    said: 'с налички на карту 10 тыщ закинула',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Карта'), to_asset_id: ref('Наличка'), quantity_change: 10_000 }),
      ]),
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({ from_asset_id: ref('Наличка'), to_asset_id: ref('Карта'), quantity_change: 10_000 }),
      ]),
    ],
    rows: {
      '+consumed Наличка': { amount: 10_000 },
      '+received Карта': { amount: 10_000 },
      Наличка: { quantity: 26_500 },
      Карта: { quantity: 84_200 },
    },
  },
  {
    said: 'сколько на бензин ушло',
    answers: [
      call([
        'QUERY_WORKSPACE',
        { entity: 'inventory_events', operation: 'sum', event_type: 'issued', asset_name: 'Бензин' },
      ]),
      heard(
        /4\s?300/,
        'На бензин ушло 4300 рублей.',
        call(['QUERY_WORKSPACE', { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'бензин' }]),
      ),
    ],
    reads: /4\s?300/,
  },
  {
    said: 'серого клея привезли 10 мешков',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Клей серый', category: 'material', quantity: 10, unit: 'мешок', status: 'available' },
    ]),
    rows: { '+received Клей плиточный серый': { amount: 10 }, 'Клей плиточный серый': { quantity: 32 } },
  },
  {
    said: 'в санузле на мира стены готовы, остался пол',
    answers: [
      edited('Санузел на Мира 14', { status: 'done' }),
      edited('Санузел на Мира 14', {
        checklist: [{ text: 'Грунт' }, { text: 'Стены', done: true }, { text: 'Пол' }],
      }),
    ],
    rows: {},
  },
  {
    said: 'в смету мира 14 допиши затирка 31 м², 6200 руб',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Смета Мира 14', { content: 'Затирка 31 м², 6200 руб.' })]),
      call(['UPDATE_DOCUMENT_DRAFT', task('Смета Мира 14', { content: `${ESTIMATE}<p>Затирка 31 м², 6200 руб.</p>` })]),
    ],
    rows: { 'Смета Мира 14': { text: `${ESTIMATE}<p>Затирка 31 м², 6200 руб.</p>` } },
  },
  {
    said: 'отдала рустаму 2000 долга налом',
    answers: paid('Наличка', 'issued', 2000, 'Долг Рустаму'),
    rows: {
      '+consumed Наличка': { amount: 2000 },
      '+consumed Долг Рустаму': { amount: 2000 },
      Наличка: { quantity: 34_500 },
      'Долг Рустаму': { quantity: 5000 },
    },
  },
  {
    said: 'петя забрал один лазерный уровень',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Лазерный уровень', { status: 'in_use', section_name: 'Пётр Соколов', create_if_missing: true }),
      ]),
      moved('Лазерный уровень', 'issued', 1, { target_location: 'Пётр Соколов' }),
    ],
    rows: {
      '+issued Лазерный уровень': { amount: 1, to: 'Пётр Соколов' },
      'Лазерный уровень': { quantity: 1 },
    },
  },
  {
    said: 'остатки с лесной пусть рустам заберет',
    answers: [
      create('Забрать остатки с Лесной', { description: '', assignee_name: 'Рустам Юлдашев', priority: 'normal' }),
      call([
        'UPDATE_TASK_ASSIGNEES',
        task('Забрать остатки плитки с Лесной', { assignee_names: 'Рустам Юлдашев', mode: 'add' }),
      ]),
    ],
    rows: { 'Забрать остатки плитки с Лесной': { people: 'Рустам Юлдашев' } },
  },
  {
    said: 'метр кабанчика побили при разгрузке, спиши',
    answers: moved('Плитка кабанчик белая', 'issued', 1, { note: 'побили при разгрузке', source_location: 'Гараж' }),
    rows: { '+written_off Плитка кабанчик белая': { amount: 1 }, 'Плитка кабанчик белая': { quantity: 8 } },
  },
  {
    said: 'кабанчика хватит на фартук 3 метра?',
    answers: [
      moved('Плитка кабанчик белая', 'issued', 3, { target_location: 'Фартук' }),
      say('Да, хватит: в гараже 9 м².'),
    ],
    reads: /9 м²/,
    rows: {},
  },
  {
    said: 'в санузел на мира добавь пункт затирка',
    answers: [
      edited('Санузел на Мира 14', { checklist: [{ text: 'Затирка', done: false }] }),
      edited('Санузел на Мира 14', {
        checklist: [{ text: 'Грунт' }, { text: 'Стены' }, { text: 'Пол' }, { text: 'Затирка' }],
      }),
    ],
    rows: { 'Санузел на Мира 14': { steps: ['Грунт', 'Стены', 'Пол', 'Затирка'] } },
  },
  {
    said: 'сдачу ванной ивановым давай на завтра',
    answers: edited('Сдать ванную Ивановым', { ...EMPTY_TASK, due_date: dayIn(1), status: 'todo' }),
    rows: { 'Сдать ванную Ивановым': { due: due(1) } },
  },
  {
    said: 'надо купить серую затирку',
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        { event_type: 'received', quantity_change: 1, asset_name: 'Затирка серая', target_location: 'Гараж' },
      ]),
      create('Купить серую затирку'),
    ],
    rows: { '+task Купить серую затирку': {} },
  },
  {
    said: 'заправилась на 1800 с карты',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'issued', 1800, 'Заправка')],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Карта', 'issued', 1800, '[Статья: Топливо] Заправка')],
      ),
      paid('Карта', 'issued', 1800, 'Заправка'),
    ],
    rows: { '+issued Карта': { amount: 1800 }, Карта: { quantity: 72_400 } },
  },
  {
    said: 'грунтовки ушло 5 литров',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      // The letter of the number is a Latin one.
      ({ ref }) => ({
        ...EMPTY_ITEM,
        event_type: 'issued',
        quantity: '5 л',
        asset_id: ref('Грунтовка')?.replace('с', 'c'),
      }),
    ]),
    rows: { '+issued Грунтовка': { amount: 5 }, Грунтовка: { quantity: 25 } },
  },
  {
    said: 'ивановы ванную приняли без замечаний, закрывай',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({ entity_type: 'task', entity_id: ref('Сдать ванную Ивановым'), proposed_status: 'done' }),
      ]),
      call(
        ['ADD_TASK_COMMENT', task('Сдать ванную Ивановым', { content: 'Ивановы приняли ванную без замечаний' })],
        ['UPDATE_TASK_DRAFT', task('Сдать ванную Ивановым', { status: 'done' })],
      ),
    ],
    rows: { 'Сдать ванную Ивановым': { status: 'done' }, '+comment Сдать ванную Ивановым': {} },
  },
  {
    said: 'удали задачу с остатками плитки',
    answers: [
      call(['ARCHIVE_TASKS_BATCH', { all: true }]),
      call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Забрать остатки плитки с Лесной')] })]),
    ],
    rows: { 'Забрать остатки плитки с Лесной': null },
  },
];

/**
 * This is the only export, so the three constants can share their names with those of the other
 * places without clashing. Requests and slips must both run from the opening state, with nothing
 * carried over between cases: grey glue is expected at 19 in one list and at 32 in the other, and
 * both are counted from 22. The expected dates are plain strings built once, when the module
 * loads, whereas answers written as functions work out their values when they are called.
 */
export const TILE_LAYER: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
