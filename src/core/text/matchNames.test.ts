/*
 * Checks that a name still finds its record in another grammatical case or behind a unit word,
 * first word by word, then in lists of names, then by stems.
 */
import { expect, test } from 'vitest';
import { isFuzzyWordMatch, matchByName, nameStems } from './matchNames.ts';
import { stripLeadingUnitWord } from './unitWords.ts';

// «дрели» passes as one edit from «дрель», since their stem «дрл» is too short to count.
// «перфараторы» has a typo and an ending, two edits, so it fails.
test.each([
  ['болгарка', 'болгарку', true],
  ['дрель', 'дрели', true],
  ['кабель', 'кабели', true],
  ['болт', 'болты', false],
  ['м8', 'м10', false],
  ['молоток', 'мотолок', false],
  ['перфоратор', 'перфараторы', false],
])('%s and %s are one word: %s', (a, b, same) => expect(isFuzzyWordMatch(a, b)).toBe(same));

// An exact name shuts out longer ones; without one, every hit is returned. A query of punctuation
// alone normalises to nothing and must not match an equally empty name.
test.each([
  ['Дрель Bosch!', ['дрели bosch'], ['дрели bosch']],
  ['кабель', ['Кабель', 'Кабель ВВГ'], ['Кабель']],
  ['кабель', ['Кабель ВВГ', 'Кабель UTP'], ['Кабель ВВГ', 'Кабель UTP']],
  ['Семёнову', ['Пётр Семенов', 'Анна Орлова'], ['Пётр Семенов']],
  ['—', ['—'], []],
  ['штора 60x170', ['Штора 60×170', 'Штора 60×180'], ['Штора 60×170']],
])('«%s» among %j', (query, names, found) => expect(matchByName(names, query, String)).toEqual(found));

test('a unit word in front of a name is no part of it', () => {
  expect(stripLeadingUnitWord('штук гвоздей')).toBe('гвоздей');
  expect(stripLeadingUnitWord('мешка цемента')).toBe('цемента');
  expect(stripLeadingUnitWord('кило гвоздей')).toBe('гвоздей');
  expect(stripLeadingUnitWord('лопаты')).toBe('лопаты');
});

// Cases of one name must collapse to a single stem: «гайка» loses its "а", and «гаек» turns "е"
// back into "й", so both give «гайк».
test.each([
  ['противень', 'противня', 'противней'],
  ['молния', 'молнии', 'молнией', 'молний'],
  ['огурец', 'огурцов', 'огурцы'],
  ['перец', 'перца'],
  ['котёл', 'котла', 'котлов'],
  ['стекло', 'стёкол', 'стекла'],
  ['ведро', 'вёдер'],
  ['палец', 'пальцев'],
  ['молоток', 'молотков', 'молотка'],
  ['гайка', 'гаек'],
  ['ступень', 'ступени', 'ступеней'],
  ['бетон', 'бетона'],
  ['лён', 'льна', 'льном'],
  ['лёд', 'льда'],
  ['овёс', 'овса', 'овсом'],
  ['полотно', 'полотен'],
  ['замок навесной', 'замка навесного', 'замков навесных'],
  ['платье летнее', 'платья летнего', 'платью летнему'],
  ['жир рыбий', 'жира рыбьего'],
])('one name in its cases: %s, %s', (...cases) => expect(new Set(cases.map(nameStems)).size).toBe(1));
