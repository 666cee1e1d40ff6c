/*
 * Lists replies in which the model grasps the request but puts the call badly, together with the
 * records that must still result. The forms vary: calls written as plain text, names in place of
 * ids, amounts as strings or with a minus, blank fields sent along, a lower-case tool name, or a
 * neighbouring tool. Text replies go through written, which builds them from the state seen at
 * that moment, so real ids can stand inside the text. The cases start from the same stock, which
 * can be read back from their rows: gloves end at 48 after 12 are issued and at 58 after 2 are
 * written off, so both begin at 60.
 */
import { words } from '../../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { dayIn } from './company.ts';
import { call, type Played, type Seen, say } from './playedModel.ts';
import { due, type RequestCase } from './requestCase.ts';

/** A call that stands in the text, as models write it that were not taught the protocol. */
export const written =
  (write: (seen: Seen) => string): Played =>
  (seen) =>
    words(write(seen));

/**
 * Stands for a model that fills in the whole form when it means to change one field. It must be
 * spread before the real values, since later keys win: in the щиток case priority: 'critical'
 * replaces 'normal', and the reverse order would lose the request. The other fields still travel
 * as blanks, zero or empty lists, and the expected row names only the priority. Note that priority
 * is not blank here, so the case that creates Почистить инструмент does send 'normal'. The spread
 * is shallow, so payloads share the same checklist and depends_on arrays, and changing one in
 * place would change it for the others.
 */
export const EMPTY_TASK = {
  title: '',
  description: '',
  priority: 'normal',
  due_date: '',
  assignee_name: '',
  estimated_hours: 0,
  checklist: [],
  depends_on: [],
};
/**
 * The same kind of filler for a stock item, leaving out id and name because the renaming case
 * supplies both. The zero quantity matters most: elsewhere in this list UPDATE_ASSET_DRAFT with a
 * quantity is expected to end as a stock movement, 20 bags of cement as received 20 and 190 metres
 * of cable as issued 10. Here the same field comes with a request that is only about the name, and
 * the expected row holds nothing but the new name. That row is keyed by the old name, Грунтовка,
 * as the item was called before the request.
 */
export const EMPTY_ITEM = {
  category: '',
  quantity: 0,
  unit: '',
  description: '',
  serial_number: '',
  serial_numbers: [],
  section_id: '',
  section_name: '',
};

/**
 * Builds the expected row for a renamed document, with the title as its only field. The call in
 * that case also sends an empty subtitle, content, format and parent, and the expectation leaves
 * those out. The key beside it stays the old title: 'Смета Лесная 5' is expected to carry 'Итог по
 * Лесной' afterwards.
 */
export const titled = (title: string) => ({ title });

/** Right in its meaning and wrong in its form, or near the right thing. */
export const SLIPS: RequestCase[] = [
  {
    said: 'Подними приоритет у щитка до критического',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ ...EMPTY_TASK, id: ref('Заменить щиток'), priority: 'critical' }),
    ]),
    rows: { 'Заменить щиток': { priority: 'critical' } },
  },
  {
    said: 'Грунтовку переименуй в «Грунт»',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ ...EMPTY_ITEM, id: ref('Грунтовка'), name: 'Грунт' })]),
    rows: { Грунтовка: { name: 'Грунт' } },
  },
  {
    said: 'Смету Лесной назови «Итог по Лесной»',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Смета Лесная 5'),
        title: 'Итог по Лесной',
        subtitle: '',
        content: '',
        format: '',
        parent_id: '',
        parent_title: '',
      }),
    ]),
    rows: { 'Смета Лесная 5': titled('Итог по Лесной') },
  },
  {
    said: 'Выдай Олегу 12 пар перчаток со склада',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: '12',
        asset_id: ref('Перчатки рабочие'),
        source_location: 'Основной склад',
        target_location: 'Олег Журавлёв',
      }),
    ]),
    rows: { '+issued Перчатки рабочие': { amount: 12 }, 'Перчатки рабочие': { quantity: 48 } },
  },
  {
    said: 'Ахмеду выдали 4 мешка цемента',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        event_type: 'issued',
        quantity_change: '4 мешка',
        asset_id: 'Цемент М500',
        source_location: 'Основной склад',
        target_location: 'Ахмед Каримов',
      },
    ]),
    rows: { '+issued Цемент М500': { amount: 4 }, 'Цемент М500': { quantity: 36 } },
  },
  {
    said: 'Забор покрашен',
    answers: written(
      ({ ref }) =>
        `<tool_call>${JSON.stringify({ name: 'UPDATE_TASK_DRAFT', arguments: { id: ref('Покрасить забор'), status: 'done' } })}</tool_call>`,
    ),
    rows: { 'Покрасить забор': { status: 'done' } },
  },
  {
    said: 'Мусором пусть займётся Ахмед',
    answers: written(
      ({ ref }) =>
        `Конечно!\n\`\`\`json\n${JSON.stringify({ name: 'UPDATE_TASK_ASSIGNEES', parameters: { id: ref('Вывезти мусор с Лесной'), assignee_names: 'Ахмед', mode: 'replace' } }, null, 2)}\n\`\`\``,
    ),
    rows: { 'Вывезти мусор с Лесной': { people: 'Ахмед Каримов' } },
  },
  {
    said: 'Поставь задачу заказать бетон на послезавтра',
    answers: written(() => `CREATE_TASK_DRAFT(title="Заказать бетон", due_date="${dayIn(2)}")`),
    rows: { '+task Заказать бетон': { due: due(2) } },
  },
  {
    said: 'Привезли 20 мешков цемента',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Цемент М500'), quantity: 20 })]),
    rows: { '+received Цемент М500': { amount: 20 }, 'Цемент М500': { quantity: 60 } },
  },
  {
    said: 'Поступило ещё 5 лестниц',
    answers: call(['CREATE_ASSET_DRAFT', { name: 'Лестница', quantity: 5, unit: 'шт' }]),
    rows: { '+received Лестница': { amount: 5 }, Лестница: { quantity: 8 } },
  },
  {
    said: 'Переведи 10 000 с расчётного в кассу',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 10_000,
        asset_id: ref('Расчётный счёт'),
        source_location: 'Расчётный счёт',
        target_location: 'Касса',
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+received Касса': { amount: 10_000 },
      'Расчётный счёт': { quantity: 300_000 },
      Касса: { quantity: 58_000 },
    },
  },
  {
    said: 'Перевези 3 литра белой краски из гаража на Лесную',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'transferred',
        quantity_change: 3,
        asset_id: ref('Краска белая', 'Гараж'),
        source_location: 'Гараж',
        target_location: 'Лесная 5',
      }),
    ]),
    rows: {
      '+issued Краска белая': { amount: 3 },
      '+received Краска белая': { amount: 3 },
      'Краска белая Гараж': { quantity: 12 },
      'Краска белая Лесная 5': { quantity: 7 },
    },
  },
  {
    said: 'Удали задачу про вывоз мусора',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Вывезти мусор с Лесной')], all: true })]),
    rows: { 'Вывезти мусор с Лесной': null },
  },
  {
    said: 'Сколько движений было по цементу?',
    answers: call([
      'QUERY_WORKSPACE',
      ({ ref }) => ({
        entity: 'inventory_events',
        operation: 'count',
        asset_id: ref('Цемент М500'),
        event_types: [],
        status: '',
        exclude_statuses: [],
        assignee_name: '',
        search: '',
      }),
    ]),
    reads: /: 1(?!\d)/,
  },
  {
    said: 'Поставь Петру задачу почистить инструмент',
    answers: call([
      'CREATE_TASK_DRAFT',
      {
        ...EMPTY_TASK,
        title: 'Почистить инструмент',
        assignee_name: 'Петру',
        repeat_rule: {},
        quantity: 0,
        asset_name: '',
      },
    ]),
    rows: { '+task Почистить инструмент': { people: 'Пётр Соколов' } },
  },
  {
    said: 'Мусор вывозим, он в работе',
    answers: call(['UPDATE_TASK_DRAFT', { title_match: 'Вывезти мусор с Лесной', status: 'В работе' }]),
    rows: { 'Вывезти мусор с Лесной': { status: 'in_progress' } },
  },
  {
    said: 'Создай задачу проверить котёл, приоритет высокий',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Проверить котёл', priority: 'высокий' }]),
    rows: { '+task Проверить котёл': { priority: 'high' } },
  },
  {
    said: 'Лестницу на объекте доделали',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      { entity_type: 'task', entity_id: 'Смонтировать лестницу на объекте', proposed_status: 'done' },
    ]),
    // It is important, so it closes with a conclusion only.
    rows: {},
  },
  {
    said: 'Поставь задачу на завтра, на 18:00: закрыть объект',
    answers: call(['CREATE_TASK_DRAFT', { title: 'Закрыть объект', due_date: `${dayIn(1)}T18:00` }]),
    rows: { '+task Закрыть объект': { due: `${dayIn(1)} 15:00` } },
  },
  {
    said: 'Создай задачу помыть машину',
    answers: [say('Готово, создала задачу «Помыть машину».'), call(['CREATE_TASK_DRAFT', { title: 'Помыть машину' }])],
    rows: { '+task Помыть машину': {} },
  },
  {
    said: 'Сделай задачу купить воду',
    answers: call(['create_task_draft', { title: 'Купить воду' }]),
    rows: { '+task Купить воду': {} },
  },
  {
    said: 'Добавь задачу забрать ключи',
    answers: call(['CREATE_TASK_DRAFT', { payload: { title: 'Забрать ключи' } }]),
    rows: { '+task Забрать ключи': {} },
  },
  {
    said: 'Олег забрал лестницу',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'issued',
        quantity_change: 1,
        asset_id: ref('Лестница'),
        target_location: 'Олег Журавлёв',
      }),
    ]),
    rows: { '+issued Лестница': { amount: 1, from: 'Гараж' }, Лестница: { quantity: 2 } },
  },
  {
    said: 'Задача на завтра: подготовить фасад, шаги — вымыть, зачистить',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Подготовить фасад', due_date: dayIn(1), checklist: ['Вымыть', 'Зачистить'] },
    ]),
    rows: { '+task Подготовить фасад': { due: due(1), steps: ['Вымыть', 'Зачистить'] } },
  },
  {
    said: 'Спиши две пары перчаток: промокли',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      ({ ref }) => ({
        event_type: 'written_off',
        quantity_change: -2,
        asset_id: ref('Перчатки рабочие'),
        source_location: 'Основной склад',
        note: 'промокли',
      }),
    ]),
    rows: { '+written_off Перчатки рабочие': { amount: 2 }, 'Перчатки рабочие': { quantity: 58 } },
  },
  {
    said: 'Израсходовали 10 метров ВВГ на щиток',
    answers: call(['UPDATE_ASSET_DRAFT', ({ ref }) => ({ id: ref('Кабель ВВГ 3х2,5'), quantity: 190 })]),
    rows: { '+issued Кабель ВВГ 3х2,5': { amount: 10 }, 'Кабель ВВГ 3х2,5': { quantity: 190 } },
  },
  {
    said: 'Отдай Лесторгу 5000 из кассы',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Касса'),
        to_asset_id: ref('Долг Лесторгу'),
        quantity_change: 5000,
        source_location: 'Касса',
        target_location: 'Долг Лесторгу',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 5000 },
      '+consumed Долг Лесторгу': { amount: 5000 },
      'Долг Лесторгу': { quantity: 25_000 },
      Касса: { quantity: 43_000 },
    },
  },
  {
    said: 'Добавь к забору Ахмеда',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Покрасить забор'), assignee_name: 'Пётр Соколов, Ахмед Каримов' }),
    ]),
    rows: { 'Покрасить забор': { people: 'Ахмед Каримов, Пётр Соколов' } },
  },
  {
    said: 'Сколько стоит у нас гипсокартона?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'assets', operation: 'sum', search: 'Гипсокартон', from: '', to: '', domain: '' },
    ]),
    reads: /80/,
  },
  {
    said: 'Щиток перенеси на завтра к обеду',
    answers: call([
      'UPDATE_TASK_DRAFT',
      ({ ref }) => ({ id: ref('Заменить щиток'), due_date: `${dayIn(1)} 13:00:00`, assignee_name: null }),
    ]),
    rows: { 'Заменить щиток': { due: `${dayIn(1)} 10:00` } },
  },
];
