/*
 * Runs the parser over a table of orders, each with the item name and section name expected. Names
 * keep the case they were said in, so «аренду» stays «аренду».
 */
import { expect, test } from 'vitest';
import { parseSeparateAccountRequest } from './separateAccount.ts';

test.each([
  ['аренду сделай отдельным счётом', 'аренду', 'Счёт · аренду'],
  ['«Счёт аренды» сделай отдельным счётом', 'Счёт аренды', 'Счёт аренды'],
  ['возьми рекламу в метро и сделай отдельным счётом', 'рекламу в метро', 'Счёт · рекламу в метро'],
  ['вынеси позицию аренда в отдельный счёт из бюджета', 'аренда', 'Счёт · аренда'],
  ['отдельный счёт для рекламы', 'рекламы', 'Счёт · рекламы'],
  ['топливо выдели в счёт.', 'топливо', 'Счёт · топливо'],
  ['это сделай отдельным счётом', undefined, undefined],
  ['создай счёт Реклама', undefined, undefined],
])('%s', (text, assetName, sectionName) => {
  const found = parseSeparateAccountRequest(text);
  // Optional chaining turns a null result into two undefined values, which is how the last two
  // rows expect a refusal.
  expect([found?.assetName, found?.sectionName]).toEqual([assetName, sectionName]);
});
