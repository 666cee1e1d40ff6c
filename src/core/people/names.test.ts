/*
 * Pins how names typed in varying word order are shortened to a surname with initials, and which
 * word is used to greet or call the person. Both tables rest on the same split into surname and
 * given names, so a changed ending or first-name list can move rows in each. The last test covers
 * what takes precedence over that split and what fills in for an empty name.
 */
import { expect, test } from 'vitest';
import { formatDisplayName, formatFirstName, personCallName, personDisplayName } from './names.ts';

// «О. Ким» shows the initial deciding: the whole word becomes the surname, giving «Ким О.», yet it
// is also the only whole word left to greet with.
test.each([
  ['Петров Сергей Иванович', 'Петров С. И.', 'Сергей'],
  ['Сергей Иванович Петров', 'Петров С. И.', 'Сергей'],
  ['Сергей Петров Иванович', 'Петров С. И.', 'Сергей'],
  ['Сергей Петров', 'Петров С.', 'Сергей'],
  ['Кузнецова Ольга', 'Кузнецова О.', 'Ольга'],
  ['ольга', 'ольга', 'Ольга'],
  ['sergey.petrov@example.com', 'sergey P.', 'Sergey'],
  ['olga@example.com', 'Olga', 'Olga'],
  ['  Сергей   Петров ', 'Петров С.', 'Сергей'],
  ['Рустам Гарипов', 'Гарипов Р.', 'Рустам'],
  ['Гарипов Рустам', 'Гарипов Р.', 'Рустам'],
  ['Гульнара Каримова', 'Каримова Г.', 'Гульнара'],
  ['Карина Белова', 'Белова К.', 'Карина'],
  ['Панкратов Лев', 'Панкратов Л.', 'Лев'],
  ['Армен Саркисян', 'Саркисян А.', 'Армен'],
  ['Рустам Гарипов Маратович', 'Гарипов Р. М.', 'Рустам'],
  ['Лидия Черных', 'Черных Л.', 'Лидия'],
  ['Руслан Белый', 'Белый Р.', 'Руслан'],
  ['Тамара Петровна', 'Тамара П.', 'Тамара'],
  ['John Smith', 'John S.', 'John'],
  ['Жанна Бойко', 'Бойко Ж.', 'Жанна'],
  ['Лейла Ким', 'Ким Л.', 'Лейла'],
  ['Ким Лейла', 'Ким Л.', 'Лейла'],
  ['Мороз Карина Игоревна', 'Мороз К. И.', 'Карина'],
  ['Карина Мороз', 'Мороз К.', 'Карина'],
  ['Гончар Марьяна', 'Гончар М.', 'Марьяна'],
  ['Сорока Весенина Львовна', 'Сорока В. Л.', 'Весенина'],
  ['Белая Анна', 'Белая А.', 'Анна'],
  ['Анна К.', 'Анна К.', 'Анна'],
  ['О. Ким', 'Ким О.', 'Ким'],
  ['', '', ''],
])('%s is written %s and greeted as %s', (name, display, first) => {
  expect([formatDisplayName(name), formatFirstName(name)]).toEqual([display, first]);
  // A name goes through many hands, and some of them shorten it again.
  expect(formatDisplayName(display)).toBe(display);
});

// «Лука Фомич Жуков» needs the wider patronymic endings: the split misses «Фомич» and takes «Лука»
// for the surname, but "-ич" in second place brings the first word back.
test.each([
  ['Петров Сергей', 'Сергей'],
  ['Сергей Петров', 'Сергей'],
  ['Анна Кузнецова', 'Анна'],
  ['Петров Сергей Иванович', 'Сергей'],
  ['Сергей Иванович Петров', 'Сергей'],
  ['Сергей', 'Сергей'],
  ['Петров Эльдар', 'Эльдар'],
  ['Эльдар Петров', 'Эльдар'],
  ['Гульнара Каримова', 'Гульнара'],
  ['Петров Эльдар Иванович', 'Эльдар'],
  ['Тарас Григорьевич Мельник', 'Тарас'],
  ['Лука Фомич Жуков', 'Лука'],
  ['Тамара Петровна', 'Тамара'],
  ['Emma Brown', 'Emma'],
  ['John Paul Smith', 'John'],
])('%s is called %s', (full_name, called) => expect(personCallName({ full_name })).toBe(called));

test('A chosen nickname replaces the name; an empty one does not', () => {
  expect(personDisplayName({ full_name: 'Сергей Петров', nickname: ' Серый ', use_nickname: true })).toBe('Серый');
  expect(personDisplayName({ full_name: 'Сергей Петров', nickname: 'Серый', use_nickname: false })).toBe('Петров С.');
  // A nickname of spaces trims to nothing, so the full name is used despite the flag.
  expect(personDisplayName({ full_name: 'Сергей Петров', nickname: ' ', use_nickname: true })).toBe('Петров С.');
  // The company form keeps the name whole; two ordinary words would be cut to a surname and an
  // initial.
  expect(personDisplayName({ full_name: 'ИП Зайцева' })).toBe('ИП Зайцева');
  expect(personDisplayName({ full_name: ' ', nickname: '' })).toBe('Участник');
  expect(personDisplayName(null, 'Без имени')).toBe('Без имени');
});
