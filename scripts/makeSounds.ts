import { writeFile } from 'node:fs/promises';
import { SCORE } from './sounds/score.ts';
import { wavFile } from './sounds/wavFile.ts';

/** Plays the score into public/sounds. The files are kept in the repository; run this after changing the score. */
for (const [name, sound] of Object.entries(SCORE)) {
  await writeFile(new URL(`../public/sounds/${name}.wav`, import.meta.url), wavFile(sound));
}
