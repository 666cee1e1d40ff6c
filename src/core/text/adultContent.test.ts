import { expect, test } from 'vitest';
import { hasAdultContent } from './adultContent.ts';

test.each([
  'сделай анализ остатков',
  'закончи задачу, цемент кончился',
  'страховка канала, попкорн, куртка XXXL',
  'член команды и член бригады',
  'голый провод, анальгин в аптечку',
])('ordinary work: %s', (text) => expect(hasAdultContent(text)).toBe(false));

test.each(['нарисуй секси девушку', 'голая девушка', 'порно', 'sex', 'покажи член!', 'анальный'])('%s', (text) =>
  expect(hasAdultContent(text)).toBe(true),
);
