/*
 * Describes a small air-conditioning crew's workspace and the conversations to be played in it.
 * The starting records come first, then requests answered properly, then requests where the
 * model's answer is flawed in some way. Cases find records by exact name, so renaming an item,
 * account or task means changing the cases that mention it. Expected quantities are worked out
 * from the starting stock, with no case building on the result of another. The two lists and the
 * starting records leave together as one place.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, FRIDAY, type RequestCase, spokenDay, THURSDAY, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, money, moved, movement, task } from '../usualAnswers.ts';

/**
 * Quantities are the balances the cases start from, with the listed moves already counted: 34
 * brackets stay 34 despite the recorded issue of 2, which is why a return of 2 must give 36.
 * Changing a figure here shifts the totals expected below. Task deadlines are day offsets, so 0 is
 * today and the dates never go stale; a task with a title alone has neither a person nor a
 * deadline. The description of the first task holds two facts, floor and key, because a later case
 * corrects one and expects the other to survive.
 */
const SPACE: Space = {
  staff: ['Ринат Сафиуллин', 'Захар Бабкин', 'Эльвира Носкова'],
  shelves: ['Фургон', 'Бокс 7', 'Офис'],
  goods: [
    ['Фреон R32', 18, 'кг', 'Бокс 7', { min_quantity: 6 }],
    ['Труба медная', 90, 'м', 'Бокс 7'],
    ['Кронштейн', 34, 'шт', 'Фургон'],
    ['Дренажный шланг', 120, 'м', 'Бокс 7'],
    ['Сплит-система 09', 6, 'шт', 'Бокс 7'],
    ['Вакуумный насос', 2, 'шт', 'Фургон', { category: 'tool' }],
    ['Стремянка', 3, 'шт', 'Офис', { category: 'tool' }],
  ],
  accounts: { 'Касса бригады': 38_000, 'Счёт ИП': 412_000 },
  debts: { 'Долг за сплит-системы': 96_000 },
  moves: [['Кронштейн', 'issued', 2, { source_location: 'Фургон', note: 'в аптеку' }]],
  tasks: [
    ['Монтаж у Кравцовых', 'Ринат Сафиуллин', { dueIn: 9, description: 'Этаж 5, ключ у консьержа' }],
    ['Почистить фильтры в аптеке', 'Захар Бабкин', { dueIn: 0 }],
    [
      'Заправить кондиционер в кафе «Мята»',
      'Захар Бабкин',
      { dueIn: 10, steps: ['Проверить давление', 'Найти утечку'] },
    ],
    ['Получить допуск на крышу'],
    ['Забрать вышку из проката', 'Ринат Сафиуллин', { dueIn: 2 }],
    ['Поверить манометры', 'Эльвира Носкова', { dueIn: 30 }],
  ],
  documents: { 'Памятка монтажника': '<p>Вакуумировать не меньше 20 минут.</p>' },
};

/**
 * One answer settles each of these requests, and call takes several tool pairs when a sentence
 * holds two events: 2 brackets back gives 34 + 2 = 36, and 1500 paid gives 38 000 + 1500 = 39 500.
 * A checklist is sent whole, old steps before the new one, since the row expects three steps.
 * Adding a person uses mode 'add' so the present one stays, and the row lists names
 * alphabetically, not in order of joining. The deadline 400 days ahead is spoken with its year,
 * the first four characters of dayIn, because a day and month alone would point to an earlier
 * date.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'Заведи сплит-систему 12, 4 штуки, в бокс 7',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Сплит-система 12', quantity: 4, unit: 'шт', section_name: 'Бокс 7' },
    ]),
    rows: { '+item Сплит-система 12': { quantity: 4, shelf: 'Бокс 7' } },
  },
  {
    said: 'Захару завтра снять и увезти старый блок из школы',
    answers: create('Снять и увезти старый блок из школы', { assignee_name: 'Захар Бабкин', due_date: dayIn(1) }),
    rows: { '+task Снять и увезти старый блок из школы': { people: 'Захар Бабкин', due: due(1) } },
  },
  {
    said: 'Кравцовы вернули 2 кронштейна и доплатили 1500 в кассу',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кронштейн', 'received', 2)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса бригады', 'received', 1500, 'Доплата Кравцовых')],
    ),
    rows: {
      '+received Кронштейн': { amount: 2 },
      Кронштейн: { quantity: 36 },
      '+received Касса бригады': { amount: 1500 },
      'Касса бригады': { quantity: 39_500 },
    },
  },
  {
    said: 'Эльвире новая задача на среду: почистить фильтры в библиотеке',
    answers: create('Почистить фильтры в библиотеке', {
      assignee_name: 'Эльвира Носкова',
      due_date: dayIn(daysTo(WEDNESDAY)),
    }),
    rows: { '+task Почистить фильтры в библиотеке': { people: 'Эльвира Носкова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'К монтажу у Кравцовых подключи Захара, пусть работают с Ринатом вдвоём',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Монтаж у Кравцовых', { assignee_names: 'Захар Бабкин', mode: 'add' }),
    ]),
    rows: { 'Монтаж у Кравцовых': { people: 'Захар Бабкин, Ринат Сафиуллин' } },
  },
  {
    said: 'В заправке кафе «Мята» добавь пункт «Перенести столики»',
    answers: edited('Заправить кондиционер в кафе «Мята»', {
      checklist: [{ text: 'Проверить давление' }, { text: 'Найти утечку' }, { text: 'Перенести столики' }],
    }),
    rows: {
      'Заправить кондиционер в кафе «Мята»': { steps: ['Проверить давление', 'Найти утечку', 'Перенести столики'] },
    },
  },
  {
    said: `Срок поверки манометров теперь ${spokenDay(400)} ${dayIn(400).slice(0, 4)} года`,
    answers: edited('Поверить манометры', { due_date: dayIn(400) }),
    rows: { 'Поверить манометры': { due: due(400) } },
  },
  {
    said: 'Ринат взял вакуумный насос',
    answers: moved('Вакуумный насос', 'issued', 1, {
      source_location: 'Фургон',
      target_location: 'Ринат Сафиуллин',
    }),
    rows: { '+issued Вакуумный насос': { amount: 1 }, 'Вакуумный насос': { quantity: 1 } },
  },
];

/**
 * Where a case has two answers to one request, the first is the slip and the second the better
 * attempt, and the rows fit the second. With a single answer the call itself must be put right:
 * -4500 marked 'received' has to become an issue of 4500, leaving 33 500, and 'Этаж 6' must keep
 * the key from the old description. A date 365 days too early must land 16 days ahead. Empty rows
 * beside a question mean nothing may be written until the person supplies the detail. In the talk,
 * the callback picks its answer by seen.isRefused, and 10:00 is expected as 07:00, three hours
 * earlier.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'внеси на склад гофру, 50 метров, она в фургоне',
    answers: [
      call([
        'CREATE_ASSET_DRAFT',
        { name: 'Гофра 50 м', category: '', quantity: 0, unit: 'м', section_name: 'фургоне' },
      ]),
      call(['CREATE_ASSET_DRAFT', { name: 'Гофра', quantity: 50, unit: 'м', section_name: 'Фургон' }]),
    ],
    rows: { '+item Гофра': { quantity: 50, unit: 'м', shelf: 'Фургон' } },
  },
  {
    said: 'к кравцовым в четверг едет захар, не ринат',
    answers: [
      create('Поехать к Кравцовым', { assignee_name: 'Захар', due_date: 'четверг' }),
      edited('Монтаж у Кравцовых', { assignee_name: 'Захар Бабкин', due_date: dayIn(daysTo(THURSDAY)) }),
    ],
    rows: { 'Монтаж у Кравцовых': { people: 'Захар Бабкин', status: 'todo', due: due(daysTo(THURSDAY)) } },
  },
  {
    said: 'фильтры в аптеке почистили',
    answers: edited('Почистить фильтры в аптеке', {
      status: 'completed',
      description: 'Фильтры почистили',
      due_date: '',
    }),
    rows: { 'Почистить фильтры в аптеке': { status: 'done' } },
  },
  {
    ...talk(
      ['Захару задачу: отвезти старый блок на свалку', say('Когда нужно отвезти?')],
      [
        'завтра в 10',
        (seen) =>
          (seen.isRefused
            ? create('Отвезти старый блок на свалку', {
                assignee_name: 'Захар Бабкин',
                due_date: `${dayIn(1)}T10:00`,
              })
            : create('Завтра в 10', { due_date: `${dayIn(1)}T10:00` }))(seen),
      ],
    ),
    rows: { '+task Отвезти старый блок на свалку': { people: 'Захар Бабкин', due: `${dayIn(1)} 07:00` } },
  },
  {
    said: 'медную трубу докупили',
    answers: [moved('Труба медная', 'received', 1), say('Сколько метров трубы докупили?')],
    reads: /сколько|количество/i,
    rows: {},
  },
  {
    said: 'заправку в «Мяте» поставь на паузу',
    answers: edited('Заправить кондиционер в кафе «Мята»', {
      status: 'blocked',
      checklist: [
        { text: 'Проверить давление', done: false },
        { text: 'Найти утечку', done: false },
        { text: 'Поставить на паузу', done: false },
      ],
    }),
    rows: { 'Заправить кондиционер в кафе «Мята»': { status: 'blocked' } },
  },
  {
    said: 'Напиши жалобу поставщику',
    answers: [
      call(['GENERATE_DOCUMENT', { title: 'Жалоба поставщику', format: 'docx', content: 'Жалоба поставщику' }]),
      say('О чём жалоба: что случилось?'),
    ],
    reads: /о ч[её]м|что[^.]{0,30}(?:написать|сказать|сообщить|должно|в н[её][мй])|текст|содерж/i,
    rows: {},
  },
  {
    said: 'Эльвира пусть закажет Кравцовым пульт до среды',
    answers: [
      edited('Монтаж у Кравцовых', {
        title: 'Заказать Кравцовым пульт',
        assignee_name: 'Эльвира Носкова',
        due_date: dayIn(daysTo(WEDNESDAY)),
      }),
      create('Заказать Кравцовым пульт', {
        assignee_name: 'Эльвира Носкова',
        due_date: dayIn(daysTo(WEDNESDAY)),
      }),
    ],
    rows: { '+task Заказать Кравцовым пульт': { people: 'Эльвира Носкова', due: due(daysTo(WEDNESDAY)) } },
  },
  {
    said: 'Купили 10 кронштейнов, из кассы ушло 4500',
    answers: call(
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Кронштейн', 'received', 10)],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса бригады', 'received', -4500, 'Кронштейны')],
    ),
    rows: {
      '+received Кронштейн': { amount: 10 },
      Кронштейн: { quantity: 44 },
      '+issued Касса бригады': { amount: 4500 },
      'Касса бригады': { quantity: 33_500 },
    },
  },
  {
    said: 'Эльвире пересчитать пульты, дело терпит',
    answers: [
      create('Пересчитать пульты', { assignee_name: 'Эльвире', priority: 'низкая', due_date: 'нет' }),
      create('Пересчитать пульты', { assignee_name: 'Эльвира Носкова', priority: 'low' }),
    ],
    rows: { '+task Пересчитать пульты': { people: 'Эльвира Носкова', priority: 'low' } },
  },
  {
    said: 'монтаж у Кравцовых, добавь в комментарии: собака злая, звонить заранее',
    answers: [
      edited('Монтаж у Кравцовых', { description: 'Собака злая, звонить заранее' }),
      call(['ADD_TASK_COMMENT', task('Монтаж у Кравцовых', { content: 'Собака злая, звонить заранее' })]),
    ],
    rows: { '+comment Монтаж у Кравцовых': {} },
  },
  {
    said: 'у Кравцовых этаж 6, а не 5, исправь описание',
    answers: edited('Монтаж у Кравцовых', { description: 'Этаж 6' }),
    rows: { 'Монтаж у Кравцовых': { text: 'Этаж 6, ключ у консьержа' } },
  },
  {
    said: 'фильтры в аптеке готовы, а вышку из проката пусть заберёт Захар',
    answers: [
      edited('Почистить фильтры в аптеке', { status: 'done' }),
      call(
        ['UPDATE_TASK_DRAFT', task('Почистить фильтры в аптеке', { status: 'done' })],
        ['UPDATE_TASK_DRAFT', task('Забрать вышку из проката', { assignee_name: 'Захар Бабкин' })],
      ),
    ],
    rows: {
      'Почистить фильтры в аптеке': { status: 'done' },
      'Забрать вышку из проката': { people: 'Захар Бабкин', status: 'todo' },
    },
  },
  {
    said: 'стремянки записаны в офис ошибочно, все три лежат в боксе 7',
    answers: [
      moved('Стремянка', 'transferred', 3, { source_location: 'Офис', target_location: 'Бокс 7' }),
      call(['UPDATE_ASSET_DRAFT', item('Стремянка', { section_name: 'Бокс 7' })]),
    ],
    rows: { Стремянка: { shelf: 'Бокс 7' } },
  },
  {
    said: `манометры поверить к ${spokenDay(16)}`,
    answers: edited('Поверить манометры', { due_date: dayIn(16 - 365) }),
    rows: { 'Поверить манометры': { due: due(16) } },
  },
  {
    said: 'заправка кондиционера в кафе сдвигается на пятницу',
    answers: [
      create('Заправка кондиционера в кафе', { due_date: dayIn(daysTo(FRIDAY)), priority: 'normal' }),
      edited('Заправить кондиционер в кафе «Мята»', { due_date: dayIn(daysTo(FRIDAY)) }),
    ],
    rows: { 'Заправить кондиционер в кафе «Мята»': { due: due(daysTo(FRIDAY)) } },
  },
];

/**
 * Both lists have to stay tied to this one space: played against other records, their names would
 * find nothing and their totals would not add up. A new case that needs another item or task
 * should add it to the space without altering existing figures, and should avoid a name close to
 * one that a slip relies on, such as the café refill that is asked for in looser words.
 */
export const AIR_CONDITIONERS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
