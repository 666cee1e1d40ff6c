import { expect, test } from 'vitest';
import { converse } from '../testing/converse.ts';
import { card, section } from '../testing/shop.ts';
import type { IntentContext } from './intentTypes.ts';

const SHELVES = ['Двор', 'Омшаник', 'Гараж', 'Кладовая', 'Рамки', 'Инструмент'];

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
  ],
  events: [],
  people: ['Матвей Гусев', 'Ульяна Ким'],
};

/** «issued 3 Вермичай: Гараж → Дачнику», with a question mark where the user has to confirm it, or what is asked. */
function told(messages: string): string | undefined {
  const say = converse(APIARY);
  const result = messages.split(' | ').map(say).at(-1);
  const [action] = result?.actions ?? [];
  if (!action) return result?.say;
  const { event_type, quantity_change, asset_name, source_location, target_location, note } = action.payload;
  const isOffered = messages.split(' | ').length === 1 && action.payload._to_confirm;
  const route = [source_location, target_location].filter(Boolean).join(' → ');
  return `${event_type} ${quantity_change} ${asset_name}: ${route}${note && event_type === 'written_off' ? `, ${note}` : ''}${isOffered ? '?' : ''}`;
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
  ['выдай 3 коробки чая Матвею из кладовой', '«Чай» ведём в пачка. Сколько это в пачка?'],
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
  ['перемести в омшаник из гаража 5 л воды', 'transferred 5 Вода дистиллированная: Гараж → Омшаник'],
  ['выдай 2 дымаря | Матвею, омшаник', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря | омшаник, Матвею', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря | Дачнику с полки Омшаник', 'issued 2 Дымарь: Омшаник → Дачнику'],
  ['выдай 2 дымаря | Глеб, омшаник', 'issued 2 Дымарь: Омшаник → Глеб'],
  ['выдай 2 дымаря | Матвею | омшаник', 'issued 2 Дымарь: Омшаник → Матвею'],
  ['выдай 2 дымаря Матвею на пасеку из омшаника', expect.stringMatching(/^Поняла не всё/)],
])('%s', (messages, outcome) => expect(told(messages)).toEqual(outcome));
