/*
 * Tables of requests fix which texts ask for a picture, which of them are about documents or stock
 * instead, and which ask for another try.
 */
import { expect, test } from 'vitest';
import { isImageRequest, isNewImageRequest, isRepeatPictureRequest } from './pictures.ts';

test.each([
  ['нарисуй', true],
  ['сделай фото', true],
  ['фото тебя', true],
  ['как ты выглядишь', true],
  ['draw me a cat', true],
  ['скинь картинку с котом', true],
  ['скинь фото акта', false],
  ['фото накладной', false],
  ['прикрепи фото к отчету', false],
  ['покажи остатки', false],
])('«%s» asks for a picture: %s', (text, asks) => {
  expect(isImageRequest(text)).toBe(asks);
  // The same rows must all give false once the message repeats the last work action, even a plain
  // «нарисуй».
  expect(isNewImageRequest(text, true)).toBe(false);
});

test.each([
  ['ещё раз', true],
  ['скинь ещё', true],
  ['другую', true],
  ['ещё раз добавь дрон', false],
  ['повтори выдачу', false],
  ['', false],
])('«%s» asks for another try: %s', (text, asks) => expect(isRepeatPictureRequest(text)).toBe(asks));
