/*
 * Checks edits by quotation on plain text and on HTML pages. A passage is found by what a reader
 * sees but cut out of the source, and an addition takes the form of the text it joins.
 */
import { expect, test } from 'vitest';
import { addText, replacePassage, replacePassages } from './editText.ts';

// Null means that nothing was replaced. A missing or empty replacement takes the passage out,
// along with the line or list item it leaves empty.
test.each([
  ['Лак 600, краска 500', 'лак 600', 'Лак 650', 'Лак 650, краска 500'],
  // Whoever quotes minds neither blanks nor dashes nor quotation marks.
  ['Приём «Анна» –\nдо 12', 'приём "Анна" - до 12', 'Закрыто', 'Закрыто'],
  ['<p>Лак: 600&nbsp;₽</p><p>Краска</p>', 'Лак: 600 ₽', 'Лак < 650', '<p>Лак &lt; 650</p><p>Краска</p>'],
  ['<ul><li>Лак</li><li>Краска</li></ul>', 'Лак', undefined, '<ul><li>Краска</li></ul>'],
  ['<p>Лак <b>белый</b>, 2 банки</p>', 'белый', 'синий', '<p>Лак <b>синий</b>, 2 банки</p>'],
  ['Лак\nКраска\nКисть', 'Краска', '', 'Лак\nКисть'],
  ['Купить лак и краску', 'и краску', '', 'Купить лак'],
  // Not there, there twice, or only inside a longer word.
  ['Лак 600', 'Лак 500', 'Лак', null],
  ['Лак, ещё лак', 'лак', 'Краска', null],
  ['Лакировка 1600', '600', '700', null],
])('«%s» with «%s» replaced by «%s»', (text, old, next, edited) =>
  expect(replacePassage(text, { old, new: next })).toBe(edited),
);

test('one passage that is missing loses none of the others', () => {
  // The second edit runs on the result of the first. «воск» isn't there, so its words are reported
  // while «Масло» stays.
  const edits = [{ old: 'лак', new: 'Масло' }, { old: 'воск' }];
  expect(replacePassages('Лак и краска', edits)).toEqual({ text: 'Масло и краска', missing: ['воск'] });
});

// Rows and items go in before the closing tag of a table or list that ends the page.
test.each([
  ['Лак', 'Краска', 'Лак\nКраска'],
  ['<p>Лак</p>', 'Краска\nКисть', '<p>Лак</p><p>Краска</p><p>Кисть</p>'],
  ['<ol><li>Лак</li></ol>', 'Краска', '<ol><li>Лак</li><li>Краска</li></ol>'],
  ['<p>Лак</p>', '<p>Краска</p>', '<p>Лак</p><p>Краска</p>'],
  [
    '<table><tr><td>Лак</td></tr></table>',
    '<tr><td>Мел</td></tr>',
    '<table><tr><td>Лак</td></tr><tr><td>Мел</td></tr></table>',
  ],
  ['<p>Лак</p><ul><li>600</li></ul>', '<li>700</li>', '<p>Лак</p><ul><li>600</li><li>700</li></ul>'],
])('«%s» with «%s» behind it', (text, added, whole) => expect(addText(text, added)).toBe(whole));
