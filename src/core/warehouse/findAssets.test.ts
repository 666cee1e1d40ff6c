/*
 * Pins down which cards and sections a Russian phrase means, in whatever case or number it is
 * said. One shared stock list serves the tables of phrases, so a card added to it can change the
 * answer of rows that seem unrelated. The later tests add shelves and movements, where the place
 * decides between cards of similar names.
 */
import { expect, test } from 'vitest';
import {
  findAssetCandidates,
  findAssets,
  findMoved,
  findSection,
  findUniqueAsset,
  findUniqueAssetByName,
} from './findAssets.ts';

const named = (names: string[]) => names.map((name, index) => ({ id: String(index), name }));
const STOCK = named([
  'Кабель ВВГ',
  'Кабель UTP',
  'Цемент М500',
  'Гвозди',
  'Болт М8',
  'Дрель',
  'Дрель ударная',
  'Перчатки',
  'Гайка М8',
  'Лом',
  'Дипломат',
  'Комплект ключей',
  'Стул',
  'Улей',
  'Гипсокартон',
  'Клеевая бязь',
  'Маяк',
  'Маяк фильтр',
  'Без кофеина Колумбия',
  'Кофе Бразилия',
  'Вода 19 л',
  'Фильтр для воды',
  'Бутылка для воды',
  'Диван',
  'Эфиопия Иргачефф',
  'Сироп карамель',
  'Сироп клубника',
]);

// An empty list means that nothing may be guessed. «кофе Эфиопия» drops its first word and finds
// the card that begins with the second, while «белый диван» stays empty because an adjective in
// front ends that search.
test.each([
  ['кабел', ['Кабель ВВГ', 'Кабель UTP']],
  ['кабели', ['Кабель ВВГ', 'Кабель UTP']],
  ['кабеля ввг', ['Кабель ВВГ']],
  ['мешка цемента', ['Цемент М500']],
  ['штук гвоздей', ['Гвозди']],
  ['болтов', ['Болт М8']],
  ['болтов м10', []],
  ['дрели', ['Дрель']],
  ['дрель на объект', ['Дрель']],
  ['дрель Bosch', []],
  ['пар перчаток', ['Перчатки']],
  ['перчаток', ['Перчатки']],
  ['гаек', ['Гайка М8']],
  ['лом', ['Лом']],
  ['комплект ключей', ['Комплект ключей']],
  ['стульев', ['Стул']],
  ['ульев', ['Улей']],
  ['д', []],
  ['гипс', []],
  ['клея', []],
  ['карамельного сиропа', ['Сироп карамель']],
  ['клубничный сироп', ['Сироп клубника']],
  ['лимонного сиропа', []],
  ['кофе Маяк', ['Маяк']],
  ['маяка', ['Маяк']],
  ['кофе', ['Кофе Бразилия']],
  ['кофе Кения', []],
  ['кофе Эфиопия', ['Эфиопия Иргачефф']],
  ['кофе Колумбия', ['Без кофеина Колумбия']],
  ['воды', ['Вода 19 л']],
  ['бутылки воды', ['Вода 19 л']],
  ['бутылки для воды', ['Бутылка для воды']],
  ['чехла для дивана', []],
  ['белый диван', []],
])('«%s» means %j', (hint, names) => expect(findAssets(STOCK, hint).map((card) => card.name)).toEqual(names));

test('an ambiguous name finds no single card or section', () => {
  expect(findUniqueAsset(STOCK, 'кабель')).toBeNull();
  expect(findUniqueAssetByName(STOCK, 'кабель')).toBeNull();
  expect(findUniqueAssetByName(STOCK, 'цемент')?.name).toBe('Цемент М500');
  expect(findAssetCandidates(STOCK, 'дрель').map((card) => card.name)).toEqual(['Дрель']);
  // Two shelves fit «полка», so the answer is null and not the first of them.
  expect(findSection(named(['Полка А', 'Полка Б']), 'полка')).toBeNull();
  expect(findSection(named(['Инструменты', 'Расходники']), 'инструмент')?.name).toBe('Инструменты');
  expect(findSection(named(['Зал', 'Залив']), 'зала')?.name).toBe('Зал');
  expect(findSection(named(['Зал', 'На продажу']), 'в зал')?.name).toBe('Зал');
  expect(findSection(named(['Зал', 'На продажу']), 'на полку на продажу')?.name).toBe('На продажу');
  expect(findSection(named(['Шкаф с тканью', 'Зал']), 'шкафа')?.name).toBe('Шкаф с тканью');
  expect(findSection(named(['1', '2', 'Ящик 3']), 'полка 2')?.name).toBe('2');
  // Without its shelf word this is «3», and a bare number must equal the whole section name, so
  // «Ящик 3» does not fit.
  expect(findSection(named(['Стеллаж', 'Ящик 3']), 'стеллаж 3')).toBeNull();
});

const SHELVES = named(['Кухня', 'Кладовая', 'Склад', 'Бар']);
/**
 * The section ids are positions in SHELVES: «Масло» stands in «Кухня», the olive oil in
 * «Кладовая», the sesame oil in «Склад», and «Бар» has none.
 */
const OILS = [
  { id: 'a', name: 'Масло', section_id: '0' },
  { id: 'b', name: 'Масло оливковое', section_id: '1' },
  { id: 'c', name: 'Масло кунжутное', section_id: '2' },
];

// Order counts too: cards found by name come before those added from a shelf. «склада» can mean
// the whole stock, so it adds c to a instead of replacing it; «бара» has no oil, so the oils of
// all shelves are offered. Goods received are judged by their target, which is why a source alone
// leaves just a.
test.each([
  [{ event_type: 'written_off', source_location: 'Кладовая' }, ['b']],
  [{ event_type: 'issued', source_location: 'кухни' }, ['a']],
  [{ event_type: 'issued', source_location: 'склада' }, ['a', 'c']],
  [{ event_type: 'issued', source_location: 'бара' }, ['a', 'b', 'c']],
  [{ event_type: 'received', target_location: 'Кладовая' }, ['a', 'b']],
  [{ event_type: 'received', source_location: 'Кладовая' }, ['a']],
])('of %j «масло» means %j', (movement, ids) =>
  expect(findMoved(OILS, 'масло', movement, SHELVES).map(({ id }) => id)).toEqual(ids),
);

test('a renamed card is found by its new name', () => {
  const card = { id: '1', name: 'Пила' };
  expect(findUniqueAsset([card], 'пилу')).toBe(card);
  // The copy keeps its id, so an answer remembered by id would still find it under the old name.
  const renamed = { ...card, name: 'Лобзик' };
  expect(findUniqueAsset([renamed], 'пилу')).toBeNull();
  expect(findUniqueAsset([renamed], 'лобзики')).toBe(renamed);
});
