/*
 * Covers the splitting of markers from text, the picture files and the choice of replies. The
 * files are looked up by relative path, so the tests must run from the directory that holds
 * `public`.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { STICKER_PACKS } from './catalogue.ts';
import { pickReplySticker } from './replySticker.ts';
import { isStickerOnly, splitStickers, stickerMarker } from './stickerMarker.ts';

// In the last row, taking out the marker leaves four line breaks, which shrink to two.
test.each([
  [`Привет ${stickerMarker('hello')}`, 'Привет', ['hello']],
  [`${stickerMarker('done')}\n\n\n${stickerMarker('noto-1f600')}`, '', ['done', 'noto-1f600']],
  ['[[doroz:unknown]]', '[[doroz:unknown]]', []],
  [`Раз\n\n${stickerMarker('zen')}\n\nДва`, 'Раз\n\nДва', ['zen']],
])('%j', (message, text, ids) => {
  const split = splitStickers(message);
  expect({ text: split.text, ids: split.stickers.map((sticker) => sticker.id) }).toEqual({ text, ids });
  expect(isStickerOnly(message)).toBe(text === '');
});

test('every sticker has its pictures', () => {
  const pictures = STICKER_PACKS.flatMap((pack) => pack.stickers).flatMap(({ src, poster }) => [src, poster ?? src]);
  // The query `?v=11` is no part of the file name and is cut off first.
  const missing = pictures.filter((path) => !existsSync(`public${path.split('?')[0]}`));
  expect(missing).toEqual([]);
});

test.each([
  ['hello', ['thanks', 'zen']],
  ['shield', ['thanks', 'zen']],
  ['noto-1f600', ['hello', 'thanks', 'zen']],
])('the assistant answers %s with a fitting other one', (id, fitting) => {
  // With 200 draws from two or three candidates, missing one is practically impossible.
  const answers = new Set(Array.from({ length: 200 }, () => pickReplySticker(id)));
  expect([...answers].sort()).toEqual(fitting);
});
