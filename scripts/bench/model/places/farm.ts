/*
 * Describes a farm for the bench that is made of slips alone: there is no list of plain requests.
 * Each case is one message with one scripted answer and no mended second try, so what is checked
 * is what becomes of that single answer. Some are expected to land as the right change, with the
 * figures counted from SPACE, and others to end in a question or a refusal that the reply pattern
 * looks for. A newcomer should therefore read the expected rows against what was said, not against
 * the arguments of the call.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, MONDAY, type RequestCase, WEDNESDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { edited, moved } from '../usualAnswers.ts';

/**
 * Units matter to the expected sums. Feed is kept in kilograms, so "two bags of 25 kg" has to add
 * 50, taking 150 to 200, although the answer says 2. The fence task starts with one step, which
 * must survive when another is added. The veterinarian's 3200 is found in the note of a wallet
 * movement, not in any item or account name, and the wallet's 15 000 is what remains after it. The
 * cheese task falls due in 6 days, inside the range asked about for the week, and the fence task
 * belongs to someone else, so the reply must leave it out.
 */
const SPACE: Space = {
  staff: ['Николай Гришин', 'Тамара Лось', 'Егор Панин'],
  shelves: ['Амбар', 'Погреб', 'Молочная'],
  goods: [
    ['Овёс', 400, 'кг', 'Амбар', { min_quantity: 100 }],
    ['Сено', 90, 'шт', 'Амбар'],
    ['Комбикорм для кур', 150, 'кг', 'Амбар'],
    ['Молоко', 80, 'л', 'Молочная'],
    ['Сыр козий', 12, 'кг', 'Погреб'],
    ['Мёд', 45, 'шт', 'Погреб'],
    ['Яйца', 300, 'шт', 'Погреб'],
    ['Ведро', 10, 'шт', 'Молочная'],
    ['Трактор', 1, 'шт', 'Амбар', { category: 'tool' }],
  ],
  accounts: { Кошелёк: 15_000, 'Карта Тамары': 60_000 },
  debts: { 'Долг соседу': 8000 },
  moves: [
    ['Овёс', 'issued', 20, { source_location: 'Амбар', target_location: 'Конюшня' }],
    ['Кошелёк', 'consumed', 3200, { note: 'Ветеринар' }],
  ],
  tasks: [
    ['Починить забор', 'Николай Гришин', { dueIn: 3, steps: ['Купить доски'] }],
    ['Отвезти сыр на рынок', 'Тамара Лось', { dueIn: 6 }],
    ['Вызвать ветеринара', 'Егор Панин', { dueIn: 0, priority: 'high' }],
    ['Заготовить дрова', undefined, {}],
  ],
  documents: { 'График дойки': '<p>Утром в 6, вечером в 18.</p>' },
};

/**
 * The call that records a movement of goods or of money, for answers that write its arguments by
 * hand; tidy movements go through `moved` instead. The handwritten arguments are loose, and the
 * expected direction depends on what was said and on the row touched. A "sale" of honey must be an
 * issue, 45 - 3 = 42, while the "sale" of 2400 on the card must be a receipt, 60 000 + 2400 = 62
 * 400. "Feed" fits no known kind, so that case expects a question listing receipt, issue or
 * write-off.
 */
const MOVE = 'CREATE_INVENTORY_EVENT_DRAFT';

/**
 * The words of the request outrank the arguments. A transfer played from wallet to card must still
 * run from card to wallet, leaving 55 000 and 20 000, because that is what was said. Hay is both
 * created and received at 30, yet one receipt is expected, 90 + 30 = 120, not 150. Replacing the
 * assignees with the helper must keep the first person, since the request was to help. Where the
 * request leaves a choice open, nothing is guessed: giving the neighbour money asks which account,
 * and "the market is off" with `all: true` asks which tasks to delete.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Спиши два ведра, прохудились',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Списать 2 ведра' }]),
    reads: /Провести это сейчас/,
  },
  {
    said: 'Надоили 25 литров',
    answers: call(['UPDATE_ASSET_DRAFT', { id: 'Молоко', quantity: 25 }]),
    reads: /\?|подтверд/i,
  },
  {
    said: 'Куры снесли 40 яиц',
    answers: moved('Яйца', 'received', 40, { target_location: 'Погреб' }),
    rows: { '+received Яйца': { amount: 40 }, Яйца: { quantity: 340 } },
  },
  {
    said: 'Продала 3 банки мёда за 2400, деньги на карту',
    answers: call(
      [MOVE, { event_type: 'sale', quantity_change: 3, asset_name: 'мёда' }],
      [MOVE, { event_type: 'sale', quantity_change: 2400, asset_name: 'Карта Тамары' }],
    ),
    rows: {
      '+issued Мёд': { amount: 3 },
      Мёд: { quantity: 42 },
      '+received Карта Тамары': { amount: 2400 },
      'Карта Тамары': { quantity: 62_400 },
    },
  },
  {
    said: 'Отдала соседу 3 тысячи из кошелька',
    answers: call([MOVE, { event_type: 'issued', quantity_change: 3000, asset_name: 'Долг соседу' }]),
    reads: /С какого счёта: .*Кошелёк/,
  },
  {
    said: 'Сняла с карты 5000 в кошелёк',
    answers: call(['TRANSFER_MONEY', { from_asset_id: 'Кошелёк', to_asset_id: 'Карта Тамары', quantity_change: 5000 }]),
    rows: {
      '+consumed Карта Тамары': { amount: 5000 },
      '+received Кошелёк': { amount: 5000 },
      'Карта Тамары': { quantity: 55_000 },
      Кошелёк: { quantity: 20_000 },
    },
  },
  {
    said: 'Николаю в среду привезти доски',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Николаю в среду привезти доски', assignee_name: 'ч3', due_date: '2025-12-31', priority: 'обычный' },
    ]),
    rows: { '+task Привезти доски': { due: due(daysTo(WEDNESDAY)), people: 'Николай Гришин' } },
  },
  {
    said: 'Ветеринара вызвал Егор, закрывай. Итог: приедет завтра',
    answers: edited('Вызвать ветеринара', { status: 'done', comment: 'Приедет завтра' }),
    rows: { 'Вызвать ветеринара': { status: 'done' }, '+comment Вызвать ветеринара': { text: 'Приедет завтра' } },
  },
  {
    said: 'Трактор починили',
    answers: call(['PROPOSE_STATUS_CHANGE', { entity_type: 'asset', entity_id: 'Трактор', proposed_status: 'fixed' }]),
  },
  {
    said: 'Овса лошадям дали 15 кило',
    answers: call([MOVE, { type: 'feed', quantity: '15 кг', item: 'овса', to: 'лошади' }]),
    reads: /приход, выдача или списание/,
  },
  {
    said: 'Сколько сена?',
    answers: say('```json\n[{"name":"QUERY_WORKSPACE","parameters":{"entity":"items","search":"сена"}}]\n```'),
    reads: /90/,
  },
  {
    said: 'Сколько отдали ветеринару?',
    answers: call(['QUERY_WORKSPACE', { entity: 'money', operation: 'sum', search: 'ветеринару' }]),
    reads: /3\s?200/,
  },
  {
    said: 'Утреннюю дойку перенеси на 7',
    answers: call(['UPDATE_DOCUMENT_DRAFT', { title_match: 'График дойки', content: 'Утром в 7, вечером в 18.' }]),
    rows: { 'График дойки': { text: '<p>Утром в 7, вечером в 18.</p>' } },
  },
  {
    said: 'К забору ещё краску купить',
    answers: edited('Починить забор', { checklist: [{ title: 'Купить краску' }] }),
    rows: { 'Починить забор': { steps: ['Купить доски', 'Купить краску'] } },
  },
  {
    said: 'Егор пусть поможет Николаю с забором',
    answers: call(['UPDATE_TASK_ASSIGNEES', { title_match: 'забор', assignee_names: 'Егор', mode: 'replace' }]),
    rows: { 'Починить забор': { people: 'Егор Панин, Николай Гришин' } },
  },
  {
    said: 'Рынок отменяется',
    answers: call(['ARCHIVE_TASKS_BATCH', { all: true }]),
    reads: /Какие задачи удалить/,
  },
  {
    said: 'Дрова на понедельник, мне',
    answers: edited('Заготовить дрова', {
      due_date: 'понедельник',
      assignee_name: 'мне',
      priority: 'normal',
      status: 'todo',
    }),
    rows: { 'Заготовить дрова': { due: due(daysTo(MONDAY)), people: 'Анна Крылова' } },
  },
  {
    said: 'Тамара, отвези завтра сыр',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Отвезти сыр', assignee: 'Тамара', due: 'завтра' }]),
    reads: /«Отвезти сыр на рынок» уже есть/,
  },
  {
    said: 'Купила комбикорм, 2 мешка по 25 кг',
    answers: moved('Комбикорм для кур', 'received', 2),
    rows: { '+received Комбикорм для кур': { amount: 50 }, 'Комбикорм для кур': { quantity: 200 } },
  },
  {
    said: 'Сыра осталось 9 кило',
    answers: moved('Сыр козий', 'issued', 9, { target_location: '' }),
    rows: { 'Сыр козий': { quantity: 9 } },
  },
  {
    said: 'Молоко скисло, 10 литров',
    answers: call(['UPDATE_ASSET_DRAFT', { name_match: 'Молоко', status: 'written_off', quantity: 10 }]),
    rows: { '+written_off Молоко': { amount: 10 }, Молоко: { quantity: 70 } },
  },
  {
    said: 'Запиши: овёс берём у Петренко',
    answers: call(['REMEMBER_FACT', { fact: 'Овёс берём у Петренко' }]),
    rows: { '+fact Овёс берём у Петренко': {} },
  },
  {
    said: 'Привезли сено, 30 тюков',
    answers: call(
      ['CREATE_ASSET_DRAFT', { name: 'Сено', quantity: 30, unit: 'тюк' }],
      [MOVE, { event_type: 'received', quantity_change: 30, asset_name: 'Сено' }],
    ),
    rows: { '+received Сено': { amount: 30 }, Сено: { quantity: 120 } },
  },
  {
    said: 'Мёд переставь в молочную',
    answers: call(['UPDATE_ASSETS_BATCH', { items: [{ name: 'Мёд', section_name: 'Молочная' }] }]),
    rows: { Мёд: { shelf: 'Молочная' } },
  },
  {
    said: 'Что Тамаре делать на неделе?',
    answers: call([
      'QUERY_WORKSPACE',
      {
        entity: 'tasks',
        operation: 'list',
        assignee_name: 'Тамаре',
        date_field: 'due',
        from: 'today',
        to: dayIn(8),
        status: '',
      },
    ]),
    reads: /сыр/,
    readsNot: /забор/,
  },
  {
    said: 'Отправь Егору, чтобы зашёл ко мне',
    answers: say('Отправила сообщение Егору.'),
    readsNot: /Отправила/,
  },
];

/**
 * `requests` is an empty list, not left out, so the farm keeps the same three fields as the other
 * places. The tractor case sets neither rows nor a pattern, so it states no outcome of its own,
 * and the last one has just `readsNot`, which any reply meets as long as it does not claim a
 * message was sent. Weekday rows are counted with `daysTo`, so they move with the day of the run;
 * the fixed date inside the boards answer plays no part in what is expected. Plain text sent for
 * the milking schedule must come back wrapped in a paragraph.
 */
export const FARM: Place = { space: SPACE, requests: [], slips: SLIPS };
