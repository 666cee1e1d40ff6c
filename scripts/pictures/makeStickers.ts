/*
 * Draws each pose of the mascot as a transparent square PNG in public/stickers. The key of the
 * pose becomes the file name, so 'new-task' gives new-task.png.
 */
import { writeFile } from 'node:fs/promises';
import type { BrowserCanvas } from './browserCanvas.ts';
import { mascotSvg, POSES } from './mascot.ts';

/** Twice the size at which a message shows them. */
const SIZE = 296;

export async function makeStickers(canvas: BrowserCanvas): Promise<void> {
  for (const [id, pose] of Object.entries(POSES)) {
    const picture = await canvas.draw({ html: mascotSvg(pose, SIZE), width: SIZE, height: SIZE });
    await writeFile(new URL(`../../public/stickers/${id}.png`, import.meta.url), picture);
  }
}
