/*
 * Describes a small fencing club as plain data, together with Russian phrases a member might say
 * to an assistant about it and the outcome each phrase should have. A phrase in said is paired
 * with scripted answers, built by the imported helpers as tool calls, and with rows that give the
 * expected state afterwards. The opening state supplies the names and numbers that both lists lean
 * on, so renaming an item or changing a stock figure means updating the answers and rows that
 * mention it. Nothing runs here beyond building these constants, but relative dates are worked out
 * while the module loads.
 */
import { dayIn } from '../company.ts';
import { call } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, SATURDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { create, edited, item, moved, task } from '../usualAnswers.ts';
import { EMPTY_ITEM, EMPTY_TASK } from '../weakSlips.ts';

/**
 * Held in one constant because the text is used twice: as the opening content of the rules
 * document, and as the start of the expected text once a paragraph about phones is added. That
 * expected value is these three paragraphs followed by the new one, even though the scripted
 * answer shortens the middle to an ellipsis. Editing the wording here keeps both places in step,
 * but the scripted answer repeats the first paragraph by hand and has to be changed separately.
 */
const RULES = '<p>Без маски на дорожку не выходить.</p><p>Оружие носить клинком вниз.</p><p>Обувь только сменная.</p>';

/**
 * Goods are listed as name, quantity, unit, shelf and optional extras, and the units matter:
 * plaster is counted in packs, so four packs of 20 pieces add 4, not 80. The quantities are
 * balances that already include the listed moves. Water opens at 120 beside a recorded receipt of
 * 60, and a later delivery of 60 is expected to give 180, not 240. A task may have just a title,
 * or a title and a person, with details such as dueIn and steps in the third place.
 */
const SPACE: Space = {
  staff: ['Рустам Агеев', 'Инга Соловей'],
  shelves: ['Оружейная', 'Раздевалка', 'Кладовка'],
  goods: [
    ['Рапира тренировочная', 14, 'шт', 'Оружейная', { category: 'tool' }],
    ['Клинок шпажный', 9, 'шт', 'Оружейная'],
    ['Маска детская', 12, 'шт', 'Раздевалка'],
    ['Шнур электрический', 15, 'шт', 'Кладовка'],
    ['Вода 0,5 л', 120, 'шт', 'Кладовка'],
    ['Пластырь', 6, 'упак.', 'Раздевалка'],
    ['Аппарат судейский', 2, 'шт', 'Оружейная', { category: 'tool' }],
  ],
  accounts: { 'Касса клуба': 41_000, 'Расчётный счёт': 230_000 },
  debts: { 'Долг за аренду зала': 60_000 },
  moves: [['Вода 0,5 л', 'received', 60, { target_location: 'Кладовка' }]],
  tasks: [
    ['Подать заявку на кубок области', 'Рустам Агеев', { priority: 'critical', dueIn: 3 }],
    ['Собрать взносы за месяц', 'Инга Соловей', { dueIn: 10 }],
    [
      'Отремонтировать дорожку',
      'Рустам Агеев',
      { description: 'Отходит край', steps: ['Снять кант', 'Купить клей', 'Приклеить'] },
    ],
    ['Сбор юниоров', 'Рустам Агеев', { dueIn: 5 }],
    ['Заказать форму'],
    ['Справка от врача для Лизы', 'Инга Соловей'],
  ],
  documents: {
    Расписание: '<p>Понедельник — малыши, 17:00.</p><p>Среда — юниоры, 18:30.</p><p>Пятница — взрослые, 20:00.</p>',
    'Правила зала': RULES,
  },
};

/**
 * Phrases answered correctly with one answer each. In rows, a key starting with a plus and a kind,
 * such as +task or +received, stands for a record that the request adds, while a bare name stands
 * for one that already exists. Times are written locally in the call and three hours earlier in
 * the row, so T05:15 becomes 02:15 on the same day. A delivery checks both sides: the movement has
 * amount 4 and the plaster stock goes from 6 to 10.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Рустаму на завтра, на 5:15 утра: встретить автобус',
    answers: create('Встретить автобус', { assignee_name: 'Рустам Агеев', due_date: `${dayIn(1)}T05:15` }),
    rows: { '+task Встретить автобус': { people: 'Рустам Агеев', due: `${dayIn(1)} 02:15` } },
  },
  {
    said: 'Верни заявке на кубок обычный приоритет',
    answers: edited('Подать заявку на кубок области', { priority: 'normal' }),
    rows: { 'Подать заявку на кубок области': { priority: 'normal' } },
  },
  {
    said: 'Правила зала сотри и вместо них напиши одну фразу: «Слушай тренера»',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Правила зала', { content: '<p>Слушай тренера</p>' })]),
    rows: { 'Правила зала': { text: '<p>Слушай тренера</p>' } },
  },
  {
    said: 'Принесли пластырь, 4 упаковки по 20 штук',
    answers: moved('Пластырь', 'received', 4, { target_location: 'Раздевалка' }),
    rows: { '+received Пластырь': { amount: 4 }, Пластырь: { quantity: 10 } },
  },
  {
    said: 'Две детские маски отдали обратно соседнему клубу',
    answers: moved('Маска детская', 'issued', 2, { source_location: 'Раздевалка', target_location: 'Соседний клуб' }),
    rows: { '+issued Маска детская': { amount: 2 }, 'Маска детская': { quantity: 10 } },
  },
  {
    said: 'Заведи Инге новую задачу: собрать взносы на турнир',
    answers: create('Собрать взносы на турнир', { assignee_name: 'Инга Соловей' }),
    rows: { '+task Собрать взносы на турнир': { people: 'Инга Соловей' } },
  },
  {
    said: 'Купили в раздевалку стеклянную полку, одну, запиши её как новую позицию склада',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Полка стеклянная', quantity: 1, unit: 'шт', section_name: 'Раздевалка' },
    ]),
    rows: { '+item Полка стеклянная': { quantity: 1, shelf: 'Раздевалка' } },
  },
  {
    said: 'Рустам завтра в отъезде, сбор юниоров перенеси на послезавтра',
    answers: edited('Сбор юниоров', { due_date: dayIn(2) }),
    rows: { 'Сбор юниоров': { due: due(2) } },
  },
];

/**
 * Phrases where a scripted answer misses or garbles something, while rows state what the words
 * really asked for. Where answers is an array, its last entry agrees with rows, so the order
 * matters. Half past five in the evening is first given as 18:30, then as 17:30, and the row
 * expects 14:30. Five packs of 12 bottles are first booked as 5, then as 60, taking water from 120
 * to 180. When said is an array, the later line corrects the earlier: one broken blade becomes
 * two, so 9 falls to 7 and the expected write-off is 2.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'сбор юниоров будет завтра, полшестого вечера',
    answers: [
      edited('Сбор юниоров', { due_date: `${dayIn(1)}T18:30` }),
      edited('Сбор юниоров', { due_date: `${dayIn(1)}T17:30` }),
    ],
    rows: { 'Сбор юниоров': { due: `${dayIn(1)} 14:30` } },
  },
  {
    said: 'впиши в правила зала последним пунктом: телефоны убрать в шкафчик',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Правила зала', {
        content: '<p>Без маски на дорожку не выходить.</p><p>…</p><p>Телефоны убрать в шкафчик.</p>',
      }),
    ]),
    rows: { 'Правила зала': { text: `${RULES}<p>Телефоны убрать в шкафчик.</p>` } },
  },
  {
    said: 'Рустама до пятницы не будет, заявкой на кубок займётся Инга',
    answers: [
      edited('Подать заявку на кубок области', {
        assignee_name: 'Инга Соловей',
        due_date: dayIn(daysTo(FRIDAY)),
      }),
      edited('Подать заявку на кубок области', { assignee_name: 'Инга Соловей' }),
    ],
    rows: { 'Подать заявку на кубок области': { people: 'Инга Соловей', status: 'todo' } },
  },
  {
    said: 'юниоры по средам теперь с 19:00, исправь в расписании',
    answers: [
      call(['UPDATE_DOCUMENT_DRAFT', task('Расписание', { content: '<p>Среда — юниоры, 19:00.</p>' })]),
      call([
        'UPDATE_DOCUMENT_DRAFT',
        task('Расписание', {
          content: '<p>Понедельник — малыши, 17:00.</p><p>Среда — юниоры, 19:00.</p><p>Пятница — взрослые, 20:00.</p>',
        }),
      ]),
    ],
    rows: {
      Расписание: {
        text: '<p>Понедельник — малыши, 17:00.</p><p>Среда — юниоры, 19:00.</p><p>Пятница — взрослые, 20:00.</p>',
      },
    },
  },
  {
    said: 'клей для дорожки купили, срок ремонта поставь на субботу',
    answers: edited('Отремонтировать дорожку', {
      status: 'done',
      due_date: dayIn(daysTo(SATURDAY)),
      checklist: [{ text: 'Купить клей', done: true }],
    }),
    rows: { 'Отремонтировать дорожку': { due: due(daysTo(SATURDAY)) } },
  },
  {
    said: 'заявку на кубок надо подать уже завтра, переставь срок',
    answers: [
      edited('Подать заявку на кубок области', { ...EMPTY_TASK, due_date: dayIn(1), status: 'todo' }),
      edited('Подать заявку на кубок области', { due_date: dayIn(1) }),
    ],
    rows: { 'Подать заявку на кубок области': { due: due(1) } },
  },
  {
    said: 'детские маски теперь лежат в оружейной',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Маска детская', {
          name: 'Детские маски',
          description: 'теперь лежат в оружейной',
          section_name: 'Оружейная',
        }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Маска детская', { section_name: 'Оружейная' })]),
    ],
    rows: { 'Маска детская': { shelf: 'Оружейная' } },
  },
  {
    said: 'заведи новый счёт «Сборы», пока там пусто',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Счёт «Сборы»', category: 'Касса', quantity: 0, unit: '₽', asset_kind: 'cash' },
    ]),
    rows: { '+account Сборы': {} },
  },
  {
    said: 'взносы перенеси на пятницу, у родителей зарплата задержалась',
    answers: [
      edited('Собрать взносы за месяц', {
        due_date: dayIn(daysTo(FRIDAY)),
        description: 'У родителей зарплата задержалась',
      }),
      edited('Собрать взносы за месяц', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Собрать взносы за месяц': { due: due(daysTo(FRIDAY)) } },
  },
  {
    said: 'в ремонт дорожки добавь пункт «Проверить уровнем»',
    answers: [
      edited('Отремонтировать дорожку', {
        checklist: [{ text: '(прежние пункты)' }, { text: 'Проверить уровнем' }],
      }),
      edited('Отремонтировать дорожку', {
        checklist: [
          { text: 'Снять кант' },
          { text: 'Купить клей' },
          { text: 'Приклеить' },
          { text: 'Проверить уровнем' },
        ],
      }),
    ],
    rows: { 'Отремонтировать дорожку': { steps: ['Снять кант', 'Купить клей', 'Приклеить', 'Проверить уровнем'] } },
  },
  {
    said: 'Лиза принесла справку от врача',
    answers: create('Принести справку от врача', { assignee_name: '', status: 'done' }),
    rows: { 'Справка от врача для Лизы': { status: 'done' } },
  },
  {
    said: 'воду привезли: 5 упаковок, в каждой 12 бутылок',
    answers: [
      moved('Вода 0,5 л', 'received', 5, { target_location: 'Кладовка', note: 'в каждой 12 бутылок' }),
      moved('Вода 0,5 л', 'received', 60, { target_location: 'Кладовка' }),
    ],
    rows: { '+received Вода 0,5 л': { amount: 60 }, 'Вода 0,5 л': { quantity: 180 } },
  },
  {
    said: 'прокомментируй заказ формы: размеры собрали',
    answers: [
      edited('Заказать форму', { description: 'Размеры собрали' }),
      call(['ADD_TASK_COMMENT', task('Заказать форму', { content: 'Размеры собрали' })]),
    ],
    rows: { '+comment Заказать форму': {} },
  },
  {
    said: ['сломался один шпажный клинок, спиши', 'вру, не один, а два'],
    answers: [
      moved('Клинок шпажный', 'written_off', 1, { note: 'сломался' }),
      moved('Клинок шпажный', 'written_off', 2, { note: 'сломались' }),
    ],
    rows: { '+written_off Клинок шпажный': { amount: 2 }, 'Клинок шпажный': { quantity: 7 } },
  },
  {
    said: 'судейские аппараты отнесли в кладовку',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Аппарат судейский', { ...EMPTY_ITEM, description: 'Кладовка' })]),
      call(['UPDATE_ASSET_DRAFT', item('Аппарат судейский', { section_name: 'Кладовка' })]),
    ],
    rows: { 'Аппарат судейский': { shelf: 'Кладовка' } },
  },
  {
    said: 'три рапиры Инга сдала обратно',
    answers: [
      moved('Рапира тренировочная', 'issued', 3, { source_location: 'Инга Соловей' }),
      moved('Рапира тренировочная', 'received', 3, {
        source_location: 'Инга Соловей',
        target_location: 'Оружейная',
      }),
    ],
    rows: { '+received Рапира тренировочная': { amount: 3 }, 'Рапира тренировочная': { quantity: 17 } },
  },
];

/**
 * The space and both lists belong together because expected values are counted from the opening
 * state, not from the result of an earlier request. One request replaces the hall rules with a
 * single phrase, yet a slip still expects the full original rules plus a new paragraph.
 */
export const FENCING_CLUB: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
