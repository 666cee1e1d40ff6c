/*
 * Checks the emoji catalogue against the picture files, the search, and the reading and trimming
 * of the recent list.
 */
import { existsSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { EMOJI_KEYWORDS, emojiImagePath, searchEmoji } from './emojiCatalogue.ts';
import { QUICK_EMOJI, readRecentEmoji, rememberEmoji } from './recentEmoji.ts';

afterEach(() => void vi.unstubAllGlobals());

test('every emoji has its picture', () => {
  expect(emojiImagePath('❤️‍🔥')).toBe('/stickers/emoji/2764_200d_1f525.svg');
  const all = [...EMOJI_KEYWORDS.keys(), ...QUICK_EMOJI];
  // The path is relative, so the tests must run from the folder that holds `public`.
  expect(all.filter((emoji) => !EMOJI_KEYWORDS.has(emoji) || !existsSync(`public${emojiImagePath(emoji)}`))).toEqual(
    [],
  );
});

test('a search finds what has all its words, in either language', () => {
  expect(searchEmoji('ЗЕЛЕНОЕ heart')).toEqual(['💚']);
});

// Duplicates and unknown entries go. A stored empty list stays empty, while broken JSON brings the
// quick emoji.
test.each([
  ['["👍","👍","?",7,"🔥"]', ['👍', '🔥']],
  ['[]', []],
  ['{"a":', QUICK_EMOJI],
])('the recent list %s', (stored, recent) => {
  vi.stubGlobal('localStorage', { getItem: () => stored });
  expect(readRecentEmoji()).toEqual(recent);
});

test('the 33rd emoji drops the oldest, also where nothing can be stored', () => {
  // One new emoji and 32 recent ones make 33, one above the limit.
  const [newest, ...recent] = [...EMOJI_KEYWORDS.keys()].slice(0, 33);
  expect(rememberEmoji(recent, newest)).toEqual([newest, ...recent.slice(0, 31)]);
});
