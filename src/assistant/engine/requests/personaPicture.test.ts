/*
 * Tables of Russian requests pin three steps: telling whether a text wants the assistant's own
 * picture, turning it into a prompt, and cutting another picture request down to its subject.
 */
import { expect, test } from 'vitest';
import {
  buildPersonaImagePrompt,
  extractImageSubject,
  isSelfPictureRequest,
  PERSONA_IMAGE_PROMPT,
} from './personaPicture.ts';

test.each([
  ['скинь фотку себя', true],
  ['как ты выглядишь', true],
  ['нарисуй dirud на закате', true],
  ['фото мне', true],
  ['как ты сегодня?', true],
  ['нарисуй кота', false],
  ['выдай дрель себе', false],
])('«%s» asks for a picture of the assistant: %s', (text, asks) => expect(isSelfPictureRequest(text)).toBe(asks));

// The last row sends a finished prompt back in: nothing from the fixed description onwards counts
// as scene, so its old hint is not added again.
test.each([
  ['нарисуй себя грустной под луной', ', soft sad expression, gentle mood, scene hint: грустной под луной'],
  ['как ты выглядишь', ''],
  ['скинь картинку себя', ''],
  [`${PERSONA_IMAGE_PROMPT}, scene hint: у моря`, ''],
])('the picture of «%s»', (text, details) => {
  expect(buildPersonaImagePrompt(text)).toBe(PERSONA_IMAGE_PROMPT + details);
});

// The last row shows the cap: 400 characters hold 66 whole «очень » and end inside the next word.
test.each([
  ['нарисуй пожалуйста картинку с котом в шляпе', 'котом в шляпе'],
  ['скинь мне фото заката', 'заката'],
  ['', ''],
  [`нарисуй ${'очень '.repeat(100)}`, 'очень '.repeat(100).slice(0, 400)],
])('the subject of a request', (text, subject) => expect(extractImageSubject(text)).toBe(subject));
