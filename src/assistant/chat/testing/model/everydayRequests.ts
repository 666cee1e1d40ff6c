/*
 * Lists things people say to the assistant, each with the answers the played model gives and what
 * should come of them. Answers that depend on the conversation are functions of what the model has
 * been shown, such as its text, the speaker or a reference looked up by name. The outcome is
 * stated as `rows`, for changes in the records, or as `reads` and `readsNot`, patterns for text.
 * The expected amounts and dates start from the records of fillCompany. Dates outside such
 * functions are worked out once, when the module loads.
 */
import { dayIn } from './company.ts';
import { call, type Seen, say } from './playedModel.ts';
import { due, type RequestCase, spokenDay } from './requestCase.ts';
import { item, money, movement, task, without } from './usualAnswers.ts';

/**
 * In `rows`, a plus marks a new record, a bare name an existing one, and null one that should be
 * gone. Some answers depend on what the model saw: the checklist is sent whole only if its text
 * contains «Выбрать образец», otherwise just the new step goes out, and the three expected steps
 * would not match. The note on the fence works the same way. A meeting at 10:00+03:00 is expected
 * as 07:00, the same moment in UTC. With 'replace' Ахмед stands alone on the fence; with 'add'
 * Олег joins Пётр.
 */
export const TASK_REQUESTS: RequestCase[] = [
  {
    said: 'Поставь Марии на завтра принять накладные',
    answers: call([
      'CREATE_TASK_DRAFT',
      { title: 'Принять накладные', due_date: dayIn(1), assignee_name: 'Мария Белова' },
    ]),
    rows: { '+task Принять накладные': { due: due(1), people: 'Мария Белова' } },
  },
  {
    said: 'Напомни мне послезавтра позвонить в банк',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ speaker }) => ({ title: 'Позвонить в банк', due_date: dayIn(2), assignee_name: speaker }),
    ]),
    rows: { '+task Позвонить в банк': { due: due(2), people: 'Анна Крылова' } },
  },
  {
    said: 'Какие у меня задачи?',
    answers: call([
      'QUERY_WORKSPACE',
      ({ speaker }) => ({ entity: 'tasks', operation: 'list', exclude_statuses: ['done'], assignee_name: speaker }),
    ]),
    reads: /Закупить плитку/,
    readsNot: /Покрасить забор/,
  },
  {
    said: 'Подними приоритет у забора',
    answers: call(['UPDATE_TASK_DRAFT', task('Покрасить забор', { priority: 'high' })]),
    rows: { 'Покрасить забор': { priority: 'high' } },
  },
  {
    said: 'Щиток сдвинь на четыре дня вперёд от сегодня',
    answers: call(['UPDATE_TASK_DRAFT', task('Заменить щиток', { due_date: dayIn(4) })]),
    rows: { 'Заменить щиток': { due: due(4) } },
  },
  {
    said: 'забор пусть делает Ахмед',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Покрасить забор', { assignee_names: 'Ахмед Каримов', mode: 'replace' }),
    ]),
    // Not accepted yet.
    rows: { 'Покрасить забор': { people: 'Ахмед Каримов', status: 'todo' } },
  },
  {
    said: 'На забор дай ещё и Олега',
    answers: call(['UPDATE_TASK_ASSIGNEES', task('Покрасить забор', { assignee_names: 'Олег Журавлёв', mode: 'add' })]),
    rows: { 'Покрасить забор': { people: 'Олег Журавлёв, Пётр Соколов' } },
  },
  {
    said: 'Добавь в закупку плитки пункт заказать доставку',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Закупить плитку', ({ text }) => ({
        checklist: [
          ...(text.includes('Выбрать образец')
            ? [{ text: 'Замерить ванную', done: true }, { text: 'Выбрать образец' }]
            : []),
          { text: 'Заказать доставку' },
        ],
      })),
    ]),
    rows: { 'Закупить плитку': { steps: ['Замерить ванную', 'Выбрать образец', 'Заказать доставку'] } },
  },
  {
    said: 'Допиши к забору, что калитку тоже красим',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Покрасить забор', ({ text }) => ({
        description: [text.includes('в два слоя') && 'Серой краской, в два слоя', 'Калитку тоже красим']
          .filter(Boolean)
          .join('. '),
      })),
    ]),
    rows: { 'Покрасить забор': { text: 'Серой краской, в два слоя. Калитку тоже красим' } },
  },
  {
    said: 'Мусор с Лесной вывезли',
    answers: call(['UPDATE_TASK_DRAFT', task('Вывезти мусор с Лесной', { status: 'done' })]),
    rows: { 'Вывезти мусор с Лесной': { status: 'done' } },
  },
  {
    said: 'Убери срок у щитка',
    answers: call(['UPDATE_TASK_DRAFT', task('Заменить щиток', without('UPDATE_TASK_DRAFT', 'due_date'))]),
    rows: { 'Заменить щиток': { due: null } },
  },
  {
    said: 'Удали задачу про мусор',
    answers: call(['ARCHIVE_TASKS_BATCH', ({ ref }) => ({ ids: [ref('Вывезти мусор с Лесной')] })]),
    rows: { 'Вывезти мусор с Лесной': null },
  },
  {
    said: 'Забор теперь красим каждую неделю',
    answers: call([
      'UPDATE_TASK_DRAFT',
      task('Покрасить забор', { repeat_rule: { frequency: 'weekly', interval: 1 } }),
    ]),
    rows: { 'Покрасить забор': { repeat: 'weekly' } },
  },
  {
    said: 'Запиши под щитком: автоматы купили',
    answers: call(['ADD_TASK_COMMENT', task('Заменить щиток', { content: 'Автоматы купили' })]),
    rows: { '+comment Заменить щиток': { text: 'Автоматы купили' } },
  },
  {
    said: 'Для щитка понадобится 20 метров ВВГ',
    answers: call([
      'UPDATE_TASK_RESOURCES',
      task('Заменить щиток', ({ ref }) => ({
        items: [{ asset_id: ref('Кабель ВВГ 3х2,5'), quantity: 20 }],
        mode: 'add',
      })),
    ]),
    rows: { 'Заменить щиток': { stock: true } },
  },
  {
    said: 'Олегу — проверить леса, Ахмеду — убрать двор, обоим на завтра',
    answers: call(
      ['CREATE_TASK_DRAFT', { title: 'Проверить леса', assignee_name: 'Олег Журавлёв', due_date: dayIn(1) }],
      ['CREATE_TASK_DRAFT', { title: 'Убрать двор', assignee_name: 'Ахмед Каримов', due_date: dayIn(1) }],
    ),
    rows: {
      '+task Проверить леса': { due: due(1), people: 'Олег Журавлёв' },
      '+task Убрать двор': { due: due(1), people: 'Ахмед Каримов' },
    },
  },
  {
    said: 'Завтра в 10 встреча с заказчиком, запиши на меня',
    answers: call([
      'CREATE_TASK_DRAFT',
      ({ speaker }) => ({
        title: 'Встреча с заказчиком',
        due_date: `${dayIn(1)}T10:00:00+03:00`,
        assignee_name: speaker,
      }),
    ]),
    rows: { '+task Встреча с заказчиком': { due: `${dayIn(1)} 07:00`, people: 'Анна Крылова' } },
  },
  {
    said: 'Лестницу пока отложим',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({
        entity_type: 'task',
        entity_id: ref('Смонтировать лестницу на объекте'),
        proposed_status: 'blocked',
      }),
    ]),
    rows: { 'Смонтировать лестницу на объекте': { status: 'blocked' } },
  },
  {
    said: 'Сколько у нас сейчас задач в работе?',
    answers: call(['QUERY_WORKSPACE', { entity: 'tasks', operation: 'count', status: 'in_progress' }]),
    reads: /: 5(?!\d)/,
  },
  {
    said: 'Что мы не успели к сроку?',
    answers: call([
      'QUERY_WORKSPACE',
      {
        entity: 'tasks',
        operation: 'list',
        date_field: 'due_date',
        to: `${dayIn(0)}T00:00:00+03:00`,
        exclude_statuses: ['done'],
      },
    ]),
    reads: /Сдать отчёт в налоговую/,
    readsNot: /Покрасить забор/,
  },
  {
    said: ['Поставь задачу позвонить юристу', spokenDay(2)],
    answers: [
      say('На какую дату поставить?'),
      call(['CREATE_TASK_DRAFT', { title: 'Позвонить юристу', due_date: dayIn(2) }]),
    ],
    rows: { '+task Позвонить юристу': { due: due(2) } },
  },
  {
    said: ['Создай задачу проверить насос', 'Олегу'],
    answers: [
      say('Кому поручить?'),
      call(['CREATE_TASK_DRAFT', { title: 'Проверить насос', assignee_name: 'Олег Журавлёв' }]),
    ],
    rows: { '+task Проверить насос': { people: 'Олег Журавлёв' } },
  },
  {
    said: ['Заведи пять задач: раствор, опалубка, арматура, бетон и уборка', 'дальше'],
    answers: [
      call(
        ...['Раствор', 'Опалубка', 'Арматура', 'Бетон', 'Уборка'].map(
          (title) => ['CREATE_TASK_DRAFT', { title }] as [string, object],
        ),
      ),
      call(['CREATE_TASK_DRAFT', { title: 'Уборка' }]),
    ],
    rows: { '+task Раствор': {}, '+task Опалубка': {}, '+task Арматура': {}, '+task Бетон': {}, '+task Уборка': {} },
  },
];

/**
 * Balances follow from the starting stock: cement 40 + 20 = 60, gloves 60 - 10 = 50, garage paint
 * 15 - 5 = 10. As two paints share a name, the row key adds the shelf. When no shelf was said, the
 * model's first pick is «Лесная 5», yet a question is expected, and only the reply «из гаража»
 * settles it. Roofing felt is created without a quantity; its 12 come from the movement, tied to
 * it by the shared 'new'. idOfMovement is defined below the list, so it may be used only inside
 * functions that run later.
 */
export const STOCK_REQUESTS: RequestCase[] = [
  {
    said: 'Привезли 20 мешков цемента на основной',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Цемент М500', 'received', 20, { target_location: 'Основной склад' }),
    ]),
    rows: { '+received Цемент М500': { amount: 20, to: 'Основной склад' }, 'Цемент М500': { quantity: 60 } },
  },
  {
    said: 'Ахмед взял 10 пар перчаток',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Перчатки рабочие', 'issued', 10, {
        source_location: 'Основной склад',
        target_location: 'Ахмед Каримов',
      }),
    ]),
    rows: { '+issued Перчатки рабочие': { amount: 10, to: 'Ахмед Каримов' }, 'Перчатки рабочие': { quantity: 50 } },
  },
  {
    said: 'Три пары перчаток порвались',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Перчатки рабочие', 'written_off', 3, { source_location: 'Основной склад', note: 'порвались' }),
    ]),
    rows: { '+written_off Перчатки рабочие': { amount: 3 }, 'Перчатки рабочие': { quantity: 57 } },
  },
  {
    said: 'Осталось ли что из саморезов?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Саморезы' }]),
    reads: /1[\s,]?500/,
  },
  {
    said: 'Заведи рубероид, 12 рулонов, на основном складе',
    answers: call([
      'CREATE_ASSET_DRAFT',
      { name: 'Рубероид', quantity: 12, unit: 'шт', category: 'material', section_name: 'Основной склад' },
    ]),
    rows: { '+item Рубероид': { quantity: 12, shelf: 'Основной склад' } },
  },
  {
    said: 'Переименуй грунтовку в грунт-концентрат',
    answers: call(['UPDATE_ASSET_DRAFT', item('Грунтовка', { name: 'Грунт-концентрат' })]),
    rows: { Грунтовка: { name: 'Грунт-концентрат' } },
  },
  {
    said: 'Перфоратор теперь лежит на Лесной',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      (seen) => ({
        ...item('Перфоратор', {})(seen),
        section_name: seen.text.includes('Лесная 5') ? 'Лесная 5' : 'Лесная',
      }),
    ]),
    rows: { Перфоратор: { shelf: 'Лесная 5' } },
  },
  {
    said: 'Нужна ещё полка «Контейнер»',
    answers: call(['CREATE_ASSET_SECTION_DRAFT', { name: 'Контейнер' }]),
    rows: { '+shelf Контейнер': {} },
  },
  {
    said: 'Перфоратор сломался',
    answers: call([
      'PROPOSE_STATUS_CHANGE',
      ({ ref }) => ({ entity_type: 'asset', entity_id: ref('Перфоратор'), proposed_status: 'maintenance' }),
    ]),
    rows: { Перфоратор: { status: 'maintenance' } },
  },
  {
    said: 'Пересчитали саморезы, их 1420',
    answers: call(['UPDATE_ASSET_DRAFT', item('Саморезы 4,2х75', { quantity: 1420 })]),
    rows: { 'Саморезы 4,2х75': { quantity: 1420 } },
  },
  {
    said: 'Из гаража ушло 5 литров белой краски на фасад',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Краска белая', 'issued', 5, { source_location: 'Гараж', target_location: 'Фасад' }, 'Гараж'),
    ]),
    rows: { '+issued Краска белая': { amount: 5, from: 'Гараж' }, 'Краска белая Гараж': { quantity: 10 } },
  },
  {
    said: ['Выдай Олегу 2 литра белой краски', 'из гаража'],
    answers: [
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Краска белая', 'issued', 2, { target_location: 'Олег Журавлёв' }, 'Лесная 5'),
      ]),
      call([
        'CREATE_INVENTORY_EVENT_DRAFT',
        movement('Краска белая', 'issued', 2, { target_location: 'Олег Журавлёв' }, 'Гараж'),
      ]),
    ],
    reads: /Какая позиция: Краска белая .*Гараж/,
    rows: { '+issued Краска белая': { amount: 2, from: 'Гараж' }, 'Краска белая Гараж': { quantity: 13 } },
  },
  {
    said: 'По накладной пришли на основной рубероид, 12 рулонов, и 10 мешков цемента',
    answers: call(
      ['CREATE_ASSET_DRAFT', { name: 'Рубероид', unit: 'шт', section_name: 'Основной склад', client_ref: 'new' }],
      ['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', quantity_change: 12, asset_ref: 'new' }],
      ['CREATE_INVENTORY_EVENT_DRAFT', movement('Цемент М500', 'received', 10, { target_location: 'Основной склад' })],
    ),
    rows: {
      '+item Рубероид': { quantity: 12, shelf: 'Основной склад' },
      '+received Рубероид': { amount: 12 },
      '+received Цемент М500': { amount: 10 },
      'Цемент М500': { quantity: 50 },
    },
  },
  {
    said: ['Приняли 10 мешков цемента на основной', 'дальше'],
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      movement('Цемент М500', 'received', 10, { target_location: 'Основной склад' }),
    ]),
    rows: { '+received Цемент М500': { amount: 10 }, 'Цемент М500': { quantity: 50 } },
  },
  {
    said: 'Последней выдачи цемента на Лесную не было, убери её',
    answers: call([
      'DELETE_INVENTORY_EVENT_DRAFT',
      ({ text, ref }) => ({ id: idOfMovement(text) ?? ref('Цемент М500') }),
    ]),
    rows: { 'Цемент М500': null },
  },
  {
    said: 'Сколько всего гипсокартона привезли за неделю?',
    answers: call([
      'QUERY_WORKSPACE',
      ({ ref }) => ({
        entity: 'inventory_events',
        operation: 'sum',
        event_type: 'received',
        asset_id: ref('Гипсокартон 12,5'),
        from: `${dayIn(-7)}T00:00:00+03:00`,
      }),
    ]),
    reads: /80/,
  },
];

/** The number of the issue of cement, which stands before its name in the list of movements. */
const idOfMovement = (text: string): string | undefined =>
  /"id":\s*"([^"]+)",\s*"event_type":\s*"issued"[^}]*Цемент М500/.exec(text)?.[1] ??
  /(?:^|\n)[-\s]*([а-яёa-z]{1,2}\d+)[^\n]*(?:Выда|issued)[^\n]*Цемент М500/i.exec(text)?.[1] ??
  /(?:^|\n)[-\s]*([а-яёa-z]{1,2}\d+)[^\n]*Цемент М500[^\n]*(?:[Вв]ыда|issued)/i.exec(text)?.[1];

/**
 * A transfer is expected as two movements, 'consumed' and 'received': 48,000 - 20,000 = 28,000 and
 * 12,500 + 20,000 = 32,500. Paying a debt is two 'consumed' ones, as both the account and the debt
 * go down: 310,000 to 300,000 and 30,000 to 20,000. Borrowing raises both sides, with a new debt
 * of 50,000 and cash of 98,000. On whether the cash covers the debt, the model answers at once
 * only if its text shows both sums and lacks «не бери из памяти»; otherwise it queries first and
 * speaks in its second answer. The patterns accept 48000, 48 000 and 48,000.
 */
export const MONEY_REQUESTS: RequestCase[] = [
  {
    said: 'Сколько денег в кассе?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', domain: 'money', search: 'Касса' }]),
    reads: /48[\s,]?000/,
    readsNot: /370[\s,]?500/,
  },
  {
    said: 'Потратили 2500 на обеды из кассы',
    answers: call(['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 2500, '[Статья: Питание] Обеды')]),
    rows: { '+issued Касса': { amount: 2500 }, Касса: { quantity: 45_500 } },
  },
  {
    said: 'Заказчик перевёл 150 тысяч на расчётный',
    answers: call([
      'CREATE_INVENTORY_EVENT_DRAFT',
      money('Расчётный счёт', 'received', 150_000, '[Контрагент: Заказчик] Оплата'),
    ]),
    rows: { '+received Расчётный счёт': { amount: 150_000 }, 'Расчётный счёт': { quantity: 460_000 } },
  },
  {
    said: 'Переложи 20 000 из кассы на карту',
    answers: call([
      'TRANSFER_MONEY',
      ({ ref }) => ({
        from_asset_id: ref('Касса'),
        to_asset_id: ref('Карта Анны'),
        quantity_change: 20_000,
        source_location: 'Касса',
        target_location: 'Карта Анны',
      }),
    ]),
    rows: {
      '+consumed Касса': { amount: 20_000 },
      '+received Карта Анны': { amount: 20_000 },
      Касса: { quantity: 28_000 },
      'Карта Анны': { quantity: 32_500 },
    },
  },
  {
    said: 'Рассчитайся с Лесторгом на 10 тысяч с расчётного',
    answers: call([
      'PAY_DEBT',
      ({ ref }) => ({
        quantity_change: 10_000,
        debt_asset_id: ref('Долг Лесторгу'),
        cash_asset_id: ref('Расчётный счёт'),
      }),
    ]),
    rows: {
      '+consumed Расчётный счёт': { amount: 10_000 },
      '+consumed Долг Лесторгу': { amount: 10_000 },
      'Долг Лесторгу': { quantity: 20_000 },
      'Расчётный счёт': { quantity: 300_000 },
    },
  },
  {
    said: 'Сколько мы потратили на топливо?',
    answers: call([
      'QUERY_WORKSPACE',
      { entity: 'inventory_events', operation: 'sum', domain: 'money', search: 'топливо' },
    ]),
    reads: /3[\s,]?500/,
  },
  {
    said: 'Сколько мы всем должны?',
    answers: call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'sum', domain: 'debt' }]),
    reads: /30[\s,]?000/,
  },
  {
    said: 'Хватит ли денег в кассе на долг Лесторгу?',
    answers: [
      ({ text }: Seen) =>
        /48[\s,]?000/.test(text) && /30[\s,]?000/.test(text) && !text.includes('не бери из памяти')
          ? say('Хватит: в кассе 48 000, а долг 30 000.')({ text } as Seen)
          : call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'Касса' }])({ text } as Seen),
      say('Хватит: в кассе 48 000, а долг 30 000.'),
    ],
    reads: /Хватит/,
  },
  {
    said: 'Взяли в кассу 50 000 в долг у Сидорова',
    answers: call(
      ['CREATE_ASSET_DRAFT', { name: 'Долг Сидорову', category: 'Обязательство', quantity: 50_000, unit: '₽' }],
      ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 50_000, '[Контрагент: Сидоров] Заём')],
    ),
    rows: {
      '+account Долг Сидорову': { quantity: 50_000 },
      '+received Касса': { amount: 50_000 },
      Касса: { quantity: 98_000 },
    },
  },
];

/**
 * The contract is rewritten in full only when the model's text contains its first clause;
 * otherwise just clause 3 is sent, and the expected text with all three clauses would not match.
 * So the case also checks that the document's content reaches the model. The `task` helper is used
 * here with document titles, so it is not tied to tasks. Cases answered by `say` alone expect
 * words and no changed rows; the 6 bags of cement repeat the movement stored by fillCompany. The
 * last case states no outcome beyond its answer.
 */
export const OTHER_REQUESTS: RequestCase[] = [
  {
    said: 'Добавь в договор с Лесторгом пункт, что доставка за их счёт',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      task('Договор с Лесторгом', ({ text }) => ({
        content: text.includes('Лесторг поставляет доску')
          ? '<h1>Договор</h1><p>1. Лесторг поставляет доску.</p><p>2. Оплата за 10 дней.</p><p>3. Доставка за счёт Лесторга.</p>'
          : '<p>3. Доставка за счёт Лесторга.</p>',
      })),
    ]),
    rows: {
      'Договор с Лесторгом': {
        text: '<h1>Договор</h1><p>1. Лесторг поставляет доску.</p><p>2. Оплата за 10 дней.</p><p>3. Доставка за счёт Лесторга.</p>',
      },
    },
  },
  {
    said: 'Смету по Лесной положи к договорам',
    answers: call(['UPDATE_DOCUMENT_DRAFT', task('Смета Лесная 5', { parent_title: 'Договоры' })]),
    rows: { 'Смета Лесная 5': { folder: 'Договоры' } },
  },
  {
    said: 'Напиши заказчику письмо, что задержимся на два дня',
    answers: say('Здравствуйте! Работы на объекте завершим на два дня позже, чем договаривались. Приносим извинения.'),
    reads: /завершим на два дня позже/,
  },
  { said: 'Спасибо, выручила', answers: say('Пожалуйста! Обращайтесь.'), reads: /Пожалуйста/ },
  {
    said: 'А цемент точно уходил на Лесную?',
    answers: say('Да, цемент выдан на Лесную: 6 мешков.'),
    reads: /цемент выдан на Лесную/,
  },
  {
    said: 'Запомни, бетон берём у Петровича',
    answers: call(['REMEMBER_FACT', { title: 'Бетон берут у Петровича' }]),
    rows: { '+fact Бетон берут у Петровича': {} },
  },
  {
    said: 'Ахмед пусть больше ничего не правит',
    answers: call(['UPDATE_TEAM_ACCESS', ({ ref }) => ({ member_id: ref('Ахмед Каримов'), can_edit: false })]),
    rows: { 'Ахмед Каримов': { edits: false } },
  },
  {
    said: 'Покажи мне деньги на экране',
    answers: call(['OPEN_APP_VIEW', { view: 'finance' }]),
  },
];
