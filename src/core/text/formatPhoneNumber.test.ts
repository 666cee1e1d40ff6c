/*
 * Checks the grouping of digits in finished numbers and in those still being typed.
 */
import { expect, test } from 'vitest';
import { formatPhoneNumber } from './formatPhoneNumber.ts';

// «+44 123 45» has seven digits, so it gets two of the four foreign marks.
test.each([
  ['8-916-123-45-67', '+7 (916) 123-45-67'],
  ['916-123-45-67', '+7 (916) 123-45-67'],
  ['+7 916 123 45 67 доб. 89', '+7 (916) 123-45-67'],
  ['+7 (916) 1', '+7 (916) 1'],
  ['+375-29-123-45-67', '+375 29 123-45-67'],
  ['375 29 1234567', '+375 29 123-45-67'],
  ['+44-123-456-78-90', '+441 23 456-78-90'],
  ['+44 123 45', '+441 23 45'],
  ['+4412 3', '+441 23'],
  ['+', '+'],
  [' ', ''],
])('%s reads %s', (typed, shown) => expect(formatPhoneNumber(typed)).toBe(shown));

test.each(['+7 (916) 123-45-67', '+375 29 123-45-67', '+441 23 456-78-90'])('%s can be deleted', (full) => {
  let text = full;
  // Formatting runs after each cut, so a mark written at the end would come back until the presses
  // run out.
  for (let presses = 0; text && presses < full.length; presses++) text = formatPhoneNumber(text.slice(0, -1));
  expect(text).toBe('');
});
