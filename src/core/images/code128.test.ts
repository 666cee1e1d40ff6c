/*
 * Checks the symbol table by its arithmetic, then one encoded value by cutting its bars back into
 * symbols.
 */
import { expect, test } from 'vitest';
import { CODE128_PATTERNS, code128Svg, encodeCode128 } from './code128.ts';

const widthOf = (pattern: string, from: number, step: number) =>
  [...pattern]
    .filter((_, index) => index >= from && (index - from) % step === 0)
    .reduce((sum, width) => sum + Number(width), 0);

test('every symbol of the table is one that a scanner knows', () => {
  expect(new Set(CODE128_PATTERNS).size).toBe(107);
  for (const pattern of CODE128_PATTERNS.slice(0, -1)) {
    // Widths add up to 11 modules, those of the bars alone to an even number. The pattern stands
    // on both sides so that a failure names it.
    expect([pattern, widthOf(pattern, 0, 1), widthOf(pattern, 0, 2) % 2]).toEqual([pattern, 11, 0]);
  }
  expect(widthOf(CODE128_PATTERNS[106], 0, 1)).toBe(13);
});

test('a value is written with its check symbol between start and stop', () => {
  const bars = encodeCode128('ABC');
  const symbols = bars
    .slice(10, -10)
    .match(/.{11}/g)
    ?.map((modules) =>
      modules
        .match(/1+|0+/g)
        ?.map((run) => run.length)
        .join(''),
    );
  // 10 + 5 × 11 + 13 + 10 = 88.
  expect(bars).toHaveLength(88);
  // The check symbol is (104 + 33·1 + 34·2 + 35·3) % 103 = 310 % 103 = 1. A sixth match, cut from
  // the longer stop symbol, is left out.
  expect(symbols?.slice(0, 5).map((pattern) => CODE128_PATTERNS.indexOf(pattern ?? ''))).toEqual([104, 33, 34, 35, 1]);
  expect(encodeCode128('Болт')).toBe(encodeCode128('ITEM'));
  expect(code128Svg('<b>&')).toContain('&lt;b&gt;&amp;');
});
