/*
 * Covers the pattern notation from compiling to use: what a pattern finds, which ones are refused,
 * and how the helpers and `AMOUNT` work on top of it.
 */
import { expect, test } from 'vitest';
import { AMOUNT, readAmount } from './amount.ts';
import { allMatches, replaceAllMatches, russian, textAfter } from './russianPattern.ts';

// "е" and "ё" find each other in both directions, and one blank in the pattern also takes a line
// break followed by a space.
test.each([
  ['Отчёт за март', russian`отчет за`, true],
  ['ОТЧЕТ\n за', russian`отчёт за`, true],
  ['контракт', russian`\<акт\>`, false],
  ['Составь акт, пожалуйста', russian`\<акт\>`, true],
  ['актив', russian`\<акт\>`, false],
  ['спиши   кабель', russian`спиши ${['провод', 'кабель']}`, true],
])('%s with %s: %s', (text, pattern, found) => expect(pattern.test(text)).toBe(found));

// The error comes when the pattern is built, before any text is tested.
test('what hangs or breaks a browser is refused where it is written', () => {
  expect(() => russian`(?<!под)отчет`).toThrow('lookbehind');
  expect(() => russian`с .+ на`).toThrow('upper limit');
  expect(() => russian`с .{2,} на`).toThrow('upper limit');
});

// `russian` sets no global flag, so the helpers rebuild the pattern with one to reach the second
// number.
test('matches can be listed, replaced and cut off', () => {
  const number = russian`\d{1,3}`;
  expect(allMatches('5 и 17', number).map(String)).toEqual(['5', '17']);
  expect(replaceAllMatches('5 и 17', number, '#')).toBe('# и #');
  expect(textAfter('спиши кабель'.match(russian`спиши `)!)).toBe('кабель');
});

// «1 000» is one number, but «5 100-мм труб» is 5, with the size left in the rest.
test.each([
  ['выдай 3 дрели', 3, 'дрели'],
  ['выдай 1 000 саморезов', 1000, 'саморезов'],
  ['выдай 1\u00a0250,5 кг', 1250.5, 'кг'],
  ['выдай 5 100-мм труб', 5, '100-мм труб'],
  ['выдай 2 5-литровых канистры', 2, '5-литровых канистры'],
  ['выдай 1 0000 саморезов', null, ''],
  ['выдай 12.03.2026', null, ''],
  ['выдай 2,5 тысячи саморезов', 2500, 'саморезов'],
  ['выдай 15к рублей', 15_000, 'рублей'],
  ['выдай 3 к утру', 3, 'к утру'],
  ['выдай 5 труб', 5, 'труб'],
  ['выдай 10-15 перчаток', null, ''],
])('the amount of «%s» is %s', (text, amount, rest) => {
  const match = text.match(russian`выдай ${AMOUNT} (?<rest>.{0,40})`);
  expect(match ? readAmount(match.groups?.amount) : null).toBe(amount);
  expect(match?.groups?.rest ?? '').toBe(rest);
});
