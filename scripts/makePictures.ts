import { openBrowserCanvas } from './pictures/browserCanvas.ts';
import { makeEmoji } from './pictures/makeEmoji.ts';
import { makeIcons } from './pictures/makeIcons.ts';
import { makeStickers } from './pictures/makeStickers.ts';

/** Draws the pictures in public/ anew. They are kept in the repository; run this after changing how they look. */
const canvas = await openBrowserCanvas();
try {
  await makeIcons(canvas);
  await makeStickers(canvas);
  await makeEmoji(canvas);
} finally {
  await canvas.close();
}
