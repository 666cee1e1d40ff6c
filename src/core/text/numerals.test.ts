/*
 * Spoken parts add up only while they fit: 20 takes 5, but «два три» stays two numbers.
 */
import { expect, test } from 'vitest';
import { numeralsToDigits } from './numerals.ts';

test.each([
  ['через двадцать пять минут', 'через 25 минут'],
  ['Сто один день и две недели', '101 день и 2 недели'],
  ['через два три дня', 'через 2 3 дня'],
  ['стол сторожу', 'стол сторожу'],
])('%s', (text, digits) => expect(numeralsToDigits(text)).toBe(digits));
