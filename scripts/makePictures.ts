import { openBrowserCanvas } from './pictures/browserCanvas.ts';
import { makeIcons } from './pictures/makeIcons.ts';

/** Draws the pictures in public/ anew. They are kept in the repository; run this after changing how they look. */
const canvas = await openBrowserCanvas();
try {
  await makeIcons(canvas);
} finally {
  await canvas.close();
}
