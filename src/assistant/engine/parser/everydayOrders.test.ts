/*
 * Sends Russian orders for goods, money and tasks through a simulated conversation and checks what
 * the assistant proposes or asks in reply. Table rows pair the user's messages, joined by " | "
 * when there are several, with a one-line summary of the last reply. Two helpers produce that
 * summary, one for movements of goods and money and one for tasks; the last test instead compares
 * payload fields over every order of the parts. The cases share one fixed context but open a
 * conversation of their own, so no answer carries over from one row to the next. Goods, accounts
 * and the clock in that context decide the expected strings, so a change there can alter rows far
 * below.
 */
import { expect, test } from 'vitest';
import { readTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { converse } from '../testing/converse.ts';
import { card, section } from '../testing/shop.ts';
import type { IntentContext } from './intentTypes.ts';

/**
 * Each name serves as both arguments of section() and again as section_id on the cards, so a shelf
 * renamed here must be renamed in GOODS and in the separately added cards too. «Рамки» holds no
 * goods, but it shares its word with several items: «4 коробки для рамок … из инструмента» must
 * still leave from «Инструмент».
 */
const SHELVES = ['Двор', 'Омшаник', 'Гараж', 'Кладовая', 'Рамки', 'Инструмент'];

/**
 * The key is the shelf, and the names are split at ", ", so an item name can't contain a comma
 * followed by a space. One unit holds for the whole shelf: «Гараж» yields five cards, all counted
 * in «л». Goods that need another unit than their shelf's, such as «Чай» in «пачка», are added to
 * the context one by one. The shelf matters to outcomes as well: «перемести 2 дымаря в гараж»
 * names no source, yet expects «Омшаник», where «Дымарь» stands here.
 */
const GOODS: Record<string, [unit: string, names: string]> = {
  Двор: ['мешок', 'Торф верховой 50 л, Торф низинный, Навоз конский'],
  Омшаник: ['шт', 'Рамка магазинная, Рамка гнездовая, Дымарь, Ящик для инструмента, Маяк для улья'],
  Гараж: ['л', 'Бензин АИ-92, Масло 10W-40, Масло для цепи, Вода дистиллированная, Вермичай'],
  Кладовая: [
    'кг',
    'Сахар, Вощина, Мёд липовый, Чай Маяк, Маяк, Маяк молотый, Без кофеина Колумбия, Кофе Сантос, Эфиопия Иргачефф',
  ],
  Инструмент: ['шт', 'Лопата штыковая, Лопата совковая, Черенок для лопаты, Ведро, Комплект ключей, Коробка для рамок'],
};

/** A garden shop with an apiary, whose names have much in common. */
const APIARY: IntentContext = {
  workspaceId: 'ws',
  now: new Date('2026-03-09T07:00:00Z'),
  timeZone: 'Europe/Moscow',
  sections: SHELVES.map((name) => section(name, name)),
  assets: [
    ...Object.entries(GOODS).flatMap(([section_id, [unit, names]]) =>
      names.split(', ').map((name) => card(name, name, unit, { section_id })),
    ),
    card('Чай', 'Чай', 'пачка', { section_id: 'Кладовая' }),
    card('Гвозди', 'Гвозди 50 мм', 'ящик', { section_id: 'Инструмент' }),
    ...['Касса лавки', 'Касса ярмарки', 'Карта Мир'].map((name) => card(name, name, '₽')),
    card('Долг Ромашке', 'Долг Ромашке', '₽', { kind: 'debt' }),
  ],
  events: [],
  people: ['Матвей Гусев', 'Ульяна Ким'],
  tasks: [
    { id: 'rent', title: 'Оплатить аренду' },
    { id: 'paid', title: 'Оплатить аренду', status: 'done' },
    { id: 'hives', title: 'Покрасить ульи' },
  ],
};

/** «issued 3 Вермичай: Гараж → Дачнику», with a question mark where the user has to confirm it, or what is asked. */
function told(messages: string): string | undefined {
  // The messages go through the same conversation in order, since a later one may answer the
  // question that an earlier one raised; only the last result counts, and of that only its first
  // action. Without an action the reply's text is returned, or undefined when there was no result
  // at all, as after «медные». Empty parts are dropped, so income without a payer shows just the
  // account it goes to. A money transfer has no event_type and shows its action type. The question
  // mark is added for single messages only, so rows with a follow-up don't show whether
  // confirmation is wanted.
  const say = converse(APIARY);
  const result = messages.split(' | ').map(say).at(-1);
  const [action] = result?.actions ?? [];
  if (!action) return result?.say;
  const { event_type, quantity_change, asset_name, source_location, target_location, note } = action.payload;
  const isOffered = messages.split(' | ').length === 1 && action.shown_first;
  const route = [source_location, target_location].filter(Boolean).join(' → ');
  const moved = [event_type ?? action.type, quantity_change, asset_name].filter(Boolean).join(' ');
  return `${moved}: ${route}${note && event_type === 'written_off' ? `, ${note}` : ''}${isOffered ? '?' : ''}`;
}

test.each([
  // The item whose own name is said wins over those that share a word with it.
  ['спиши 3 кг кофе Маяк из кладовой, отсырел', 'written_off 3 Маяк: Кладовая, отсырел'],
  ['выдай 2 кг маяка Матвею из кладовой', 'issued 2 Маяк: Кладовая → Матвею'],
  ['выдай 2 кг кофе Матвею из кладовой', 'issued 2 Кофе Сантос: Кладовая → Матвею'],
  ['выдай 5 л воды Матвею из гаража', 'issued 5 Вода дистиллированная: Гараж → Матвею'],
  ['выдай 2 лопаты Матвею', 'Какая позиция: Лопата совковая, Лопата штыковая?'],
  ['выдай 2 лопаты Матвею | совковые', 'Откуда выдаём «Лопата совковая»?'],
  ['выдай 1 комплект ключей Матвею с полки Инструмент', 'issued 1 Комплект ключей: Инструмент → Матвею'],
  ['выдай 2 кг кофе Кения Матвею из кладовой', expect.stringContaining('«кофе Кения» пока нет')],
  ['выдай 2 кг кофе Эфиопия Матвею из кладовой', 'issued 2 Эфиопия Иргачефф: Кладовая → Матвею?'],

  // Units in any case are none of the name.
  ['спиши полкило сахара из кладовой, просыпали', 'written_off 0.5 Сахар: Кладовая, просыпали'],
  ['спиши 2 кило сахара из кладовой, просыпали', 'written_off 2 Сахар: Кладовая, просыпали'],
  ['выдай 2 ящика гвоздей Матвею из инструмента', 'issued 2 Гвозди 50 мм: Инструмент → Матвею'],
  ['выдай 3 пачки чая Матвею из кладовой', 'issued 3 Чай: Кладовая → Матвею'],
  ['выдай 3 коробки чая Матвею из кладовой', '«Чай» ведём в пачках. Сколько это в пачках?'],
  ['задача Матвею подготовить 3 коробки чая на выдачу', '«Чай» ведём в пачках. Сколько это в пачках?'],
  ['выдай 2 ведра Матвею из инструмента', 'issued 2 Ведро: Инструмент → Матвею'],
  ['выдай 4 коробки для рамок Матвею из инструмента', 'issued 4 Коробка для рамок: Инструмент → Матвею'],

  // Who gets something need not be a member.
  ['выдай 3 вермичая Дачнику', 'Откуда выдаём «Вермичай»?'],
  ['выдай 5 мешков низинного торфа Ромашке со двора', 'issued 5 Торф низинный: Двор → Ромашке'],
  ['выдай 2 дымаря тёте Вале из омшаника', 'issued 2 Дымарь: Омшаник → тёте Вале'],
  ['выдай соседу 2 дымаря из омшаника', 'issued 2 Дымарь: Омшаник → соседу'],
  ['выдай 2 дымаря кафе «Улей» из омшаника', 'issued 2 Дымарь: Омшаник → кафе Улей'],
  ['выдай 2 дымаря медных Матвею из омшаника', expect.stringContaining('«дымаря медных» пока нет')],

  // The parts stand in any order.
  ['выдай 30 литров бензина на патруль из гаража', 'issued 30 Бензин АИ-92: Гараж → патруль'],
  ['выдай из гаража 30 литров бензина на патруль', 'issued 30 Бензин АИ-92: Гараж → патруль'],
  ['выдай Ульяне из гаража 30 литров бензина', 'issued 30 Бензин АИ-92: Гараж → Ульяне'],
  ['выдай Ульяне со склада дымарь', 'Уточни количество для «Дымарь».'],
  ['Матвею выдай 2 дымаря из омшаника', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['2 дымаря из омшаника спиши, сломались', 'written_off 2 Дымарь: Омшаник, сломались'],
  ['выдай 2 дымаря из омшаника, Матвею', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря из омшаника, верну сам', expect.stringMatching(/^Поняла не всё/)],
  ['Добрый день! Спишите 2 дымаря, сломались, из омшаника', 'written_off 2 Дымарь: Омшаник, сломались'],
  ['спиши на омшанике 2 дымаря: прогорели', 'written_off 2 Дымарь: Омшаник, прогорели'],
  ['выдай бензин из гаража 30 литров Ульяне', 'issued 30 Бензин АИ-92: Гараж → Ульяне'],
  ['выдай ему 2 дымаря из омшаника', 'Куда или кому выдать «Дымарь»?'],
  ['перемести 2 дымаря в гараж', 'transferred 2 Дымарь: Омшаник → Гараж'],
  ['перемести в омшаник из гаража 5 л воды', 'transferred 5 Вода дистиллированная: Гараж → Омшаник'],
  ['выдай 2 дымаря | Матвею, омшаник', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря | омшаник, Матвею', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря | Дачнику с полки Омшаник', 'issued 2 Дымарь: Омшаник → Дачнику'],
  ['выдай 2 дымаря | Глеб, омшаник', 'issued 2 Дымарь: Омшаник → Глеб'],
  ['выдай 2 дымаря | Матвею | омшаник', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря | Марине Ивановне | омшаник', 'issued 2 Дымарь: Омшаник → Марине Ивановне'],
  ['спиши 2 дымаря | омшаник, сломались', 'written_off 2 Дымарь: Омшаник, сломались'],
  ['выдай 2 дымаря | семье Лапиных, омшаник', 'issued 2 Дымарь: Омшаник → семье Лапиных'],
  ['выдай 2 дымаря | школа №5, омшаник', 'issued 2 Дымарь: Омшаник → школа №5'],
  ['выдай 2 дымаря | омшаник → школа №5', 'issued 2 Дымарь: Омшаник → школа №5'],
  ['пришло 2 дымаря | в омшаник от Ромашки', 'received 2 Дымарь: Ромашки → Омшаник'],
  ['выдай 2 дымаря Матвею | медные', undefined],
  ['расход с кассы лавки 500 за корм', 'issued 500 Касса лавки: Касса лавки → расход'],
  ['расход 500 на корм с кассы лавки', 'issued 500 Касса лавки: Касса лавки → расход'],
  ['приход 3000 за мёд в кассу лавки', 'received 3000 Касса лавки: Касса лавки'],
  ['приход 3000 от Ромашки за мёд в кассу лавки', 'received 3000 Касса лавки: Ромашки → Касса лавки'],
  ['расход с карты Мир 500 за корм', 'issued 500 Карта Мир: Карта Мир → расход'],
  ['перекинь с кассы лавки 500 на карту Мир', 'TRANSFER_MONEY 500: Касса лавки → Карта Мир'],
  ['переведи 500 на карту Мир с кассы лавки', 'TRANSFER_MONEY 500: Касса лавки → Карта Мир'],
  ['погаси долг Ромашке 500', 'issued 500 Долг Ромашке: Долг Ромашке → погашение'],
  ['выдай 2 дымаря Матвею на пасеку из омшаника', expect.stringMatching(/^Поняла не всё/)],
])('%s', (messages, outcome) => expect(told(messages)).toEqual(outcome));

/** «Оплатить аренду: done», or what is asked. */
function toldOfTask(messages: string): string | undefined {
  // Assignees are supplied only here, so the goods and money rows run without them. A title in the
  // payload goes before title_match, the fallback for actions that carry no title of their own.
  // Materials are not a payload field: they are read back from the description, which therefore
  // has to stay in a form that readTaskResourceLines understands. assignee_name is printed as the
  // payload has it, so one row expects «Матвею» and another the full name.
  const say = converse({ ...APIARY, assignees: [{ id: 'm', label: 'Гусев М.', name: 'Матвей Гусев' }] });
  const result = messages.split(' | ').map(say).at(-1);
  const { title, title_match, due_date, status, assignee_name, description } = result?.actions[0]?.payload ?? {};
  const materials = readTaskResourceLines('', String(description ?? ''));
  const moved = materials.map((line) => `${line.qty} ${line.assetName} ${line.source} → ${line.target}`);
  const told = [status, due_date, assignee_name, ...moved].filter(Boolean).join(', ');
  return result?.actions.length ? `${title ?? title_match}: ${told}` : result?.say;
}

// Dates are expected in UTC while the user's clock is in Moscow, three hours ahead. The context's
// now is Monday 9 March 2026, 10:00 there, so «пятница 15:00» becomes 13 March 12:00Z, and a
// Friday without a time becomes 18:00 local, 15:00Z. Two tasks are titled «Оплатить аренду», one
// of them already done, and the rows about it expect an action rather than a question which one is
// meant. Materials with a card take its name, as «ведра» does; «хомута» has none and stays as
// said.
test.each([
  // What a task is called says that it is meant.
  ['оплатить аренду готово', 'Оплатить аренду: done'],
  ['закончил покрасить ульи', 'Покрасить ульи: done'],
  ['покрасить ульи сделали', 'Покрасить ульи: done'],
  ['покрасить ульи ещё не готово', undefined],
  ['покрасить ульи перенеси на пятницу', 'Покрасить ульи: 2026-03-13T15:00:00.000Z'],
  ['задача Матвею: закупить вощину, срок пятница', 'Закупить вощину: 2026-03-13T15:00:00.000Z, Матвею'],
  ['срок задачи аренду пятница 15:00', 'Оплатить аренду: 2026-03-13T12:00:00.000Z'],
  // The words that say when are no part of the title.
  ['создай задачу завтра в 10:00 встретить курьера', 'Встретить курьера: 2026-03-10T07:00:00.000Z'],
  [
    'Создай задачу инженеру: починить насос к пятнице. Материалы: 2 ведра и 4 хомута. Откуда → Куда: Инструмент → пасека. | Матвею',
    'Починить насос: 2026-03-13T15:00:00.000Z, Матвей Гусев, 2 Ведро Инструмент → пасека, 4 хомута Инструмент → пасека',
  ],
])('%s', (messages, outcome) => expect(toldOfTask(messages)).toEqual(outcome));

/** Every order in which a few parts can stand. */
const arranged = (parts: readonly string[]): string[] =>
  parts.length < 2
    ? [...parts]
    : parts.flatMap((part, at) => arranged(parts.toSpliced(at, 1)).map((rest) => `${part} ${rest}`));

// The verb stays first and each part stays whole; only the parts change places, which gives 24, 24
// and 6 orders for the three rows. The note must come out the same each time, with the person
// before the purpose even where the purpose was said first. «с карты» alone can mean «Карта Мир»
// because no other account here is called a card.
test.each([
  ['приход', ['12 000 руб', 'от Ромашки', 'на карту Мир', 'за мёд'], 'Карта Мир', 'Ромашки, мёд'],
  ['расход', ['500', 'с карты', 'на бензин', 'Матвею'], 'Карта Мир', 'Матвею, бензин'],
  ['оплатила', ['рекламу', '7000', 'с карты Мир'], 'Карта Мир', 'рекламу'],
])('The parts of «%s %j» may stand in any order', (verb, parts, asset_name, note) => {
  // arranged() takes each part in turn as the first and puts it before every arrangement of the
  // others; toSpliced returns a copy, so the row's own array stays intact for the next turn. A new
  // conversation for each order keeps an earlier sentence from influencing how the next is read.
  for (const order of arranged(parts)) {
    const [action] = converse(APIARY)(`${verb} ${order}`)?.actions ?? [];
    // A soft expectation lets the loop go on after a mismatch, so one run reports all the orders
    // that fail, each labelled with its wording. When no action came back, the payload is
    // undefined and the comparison fails for that order instead of throwing on a missing property.
    expect.soft(action?.payload, order).toMatchObject({ asset_name, note });
  }
});
