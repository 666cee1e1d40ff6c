/*
 * Writes a still SVG for each emoji of the catalogue and the sticker packs, then an animated WebP
 * for each sticker. For an animation, a move is sampled into stances, the browser draws one still
 * per stance, and animatedWebp joins the stills. One page serves all the animations in turn.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { EMOJI_KEYWORDS, emojiCode } from '../../src/ui/chat/emojiCatalogue.ts';
import { STICKER_PACKS } from '../../src/ui/stickers/catalogue.ts';
import { animatedWebp } from './animatedWebp.ts';
import type { BrowserCanvas } from './browserCanvas.ts';
import { EMOJI_MOVES, type Stance, USUAL_MOVE } from './emojiMoves.ts';
import { drawNotoEmoji } from './notoEmoji.ts';

const STICKERS = new URL('../../public/stickers/', import.meta.url);
const FILM_SIZE = 192;
const FRAMES = 14;
const FRAME_MS = 60;
const REST_MS = 1600;

/** The still pictures of the emoji, and the moving ones of the sticker packs. */
export async function makeEmoji(canvas: BrowserCanvas): Promise<void> {
  await mkdir(new URL('emoji/', STICKERS), { recursive: true });
  await mkdir(new URL('animated/', STICKERS), { recursive: true });

  // The set drops codes that stand in both lists, so each SVG is written once.
  for (const code of new Set([...[...EMOJI_KEYWORDS.keys()].map(emojiCode), ...stickerCodes()])) {
    await writeFile(new URL(`emoji/${code}.svg`, STICKERS), drawNotoEmoji(code));
  }

  const page = await canvas.openPage();
  for (const code of stickerCodes()) {
    await writeFile(new URL(`animated/${code}.webp`, STICKERS), await film(page, drawNotoEmoji(code), stances(code)));
  }
  await page.close();
}

/**
 * The code is what follows the prefix: "noto-1f602" gives "1f602". Stickers with other ids are
 * left out.
 */
function stickerCodes(): string[] {
  const ids = STICKER_PACKS.flatMap((pack) => pack.stickers).map((sticker) => sticker.id);
  return ids.filter((id) => id.startsWith('noto-')).map((id) => id.slice('noto-'.length));
}

function stances(code: string): Stance[] {
  const move = EMOJI_MOVES[code] ?? USUAL_MOVE;
  // Time runs 0, 1/14 and so on to 13/14. It stops short of 1 because the loop returns to frame 0,
  // which is the same rest.
  return Array.from({ length: FRAMES }, (_, frame) => move(frame / FRAMES));
}

/** The first frame, at rest, stays longest. */
async function film(page: Page, drawing: string, moves: Stance[]): Promise<Buffer> {
  // Playwright sends the function to the page as source text, so drawFrames can use only its
  // argument and what the browser offers, no constants or imports from here. The pictures return
  // as base64 strings.
  const pictures = await page.evaluate(drawFrames, { drawing, moves, size: FILM_SIZE });
  // One round lasts 1600 + 13 × 60 = 2380 ms.
  const frames = pictures.map((picture, index) => ({
    picture: Buffer.from(picture, 'base64'),
    milliseconds: index === 0 ? REST_MS : FRAME_MS,
  }));
  return animatedWebp(FILM_SIZE, frames);
}

/** Runs in the browser. */
async function drawFrames({ drawing, moves, size }: { drawing: string; moves: Stance[]; size: number }) {
  const picture = new Image(size, size);
  // The SVG has only a viewBox, so it is given a size in pixels. Encoding is needed because a bare
  // "#" of a colour would end the data URL.
  picture.src = `data:image/svg+xml,${encodeURIComponent(drawing.replace('<svg ', `<svg width="${size}" height="${size}" `))}`;
  await picture.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
  const pen = canvas.getContext('2d')!;
  // Room for the movement.
  const drawn = size * 0.82;

  return moves.map(({ x = 0, y = 0, turn = 0, width = 1, height = 1 }) => {
    // Transforms add up, so without this each stance would start from the last one, and clearRect
    // would clear a shifted, turned area.
    pen.resetTransform();
    pen.clearRect(0, 0, size, size);
    // The origin moves to the middle of the figure, so that it turns and stretches about its
    // centre. Shifts are shares of the size: x = 0.05 moves it 9.6 of 192 pixels.
    pen.translate(size * (0.5 + x), size * (0.52 + y));
    pen.rotate((turn * Math.PI) / 180);
    pen.scale(width, height);
    pen.drawImage(picture, -drawn / 2, -drawn / 2, drawn, drawn);
    return canvas.toDataURL('image/webp', 0.72).split(',')[1]!;
  });
}
