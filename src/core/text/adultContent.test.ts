/*
 * Pins both sides of the word list: work talk and shop goods that share letters with adult words
 * must pass, while plain requests for such content are caught.
 */
import { expect, test } from 'vitest';
import { hasAdultContent } from './adultContent.ts';

test.each([
  'сделай анализ остатков',
  'закончи задачу, цемент кончился',
  'страховка канала, попкорн, куртка XXXL',
  'член команды и член бригады',
  'голый провод, анальгин в аптечку',
  'спиши 2 фильтра Camry 2018+',
  'Помада Nude 04 и гель для интимной гигиены',
  'вино 18+, корм для киски, чулочки детские',
  'бумага кончается, закажи ещё',
])('ordinary work: %s', (text) => expect(hasAdultContent(text)).toBe(false));

// «покажи член!» is caught because no crew, family or board follows the word.
test.each([
  'нарисуй секси девушку',
  'голая девушка',
  'порно',
  'sex',
  'покажи член!',
  'анальный',
  'интимные фото',
  'видео 18+',
])('%s', (text) => expect(hasAdultContent(text)).toBe(true));
