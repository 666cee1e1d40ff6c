/*
 * Keeps the recently picked emoji as a stored list, tidied both when read and when written.
 */
import { deviceValues } from '../../core/storage/storedValues.ts';
import { EMOJI_KEYWORDS } from './emojiCatalogue.ts';

const RECENT_KEY = 'doroz-recent-emoji';
const MOST_RECENT = 32;

/** Offered until the user has picked some. */
export const QUICK_EMOJI = '👍 ❤️ 😂 🔥 😊 🙏 🥰 🎉 🤔 👏 😍 ✅ 👀 💯 🙌 😎'.split(' ');

export function readRecentEmoji(): string[] {
  const stored = deviceValues.readJson(RECENT_KEY);
  return Array.isArray(stored) ? tidy(stored) : QUICK_EMOJI;
}

/** The list with `emoji` at its front. */
export function rememberEmoji(recent: string[], emoji: string): string[] {
  const list = tidy([emoji, ...recent]);
  deviceValues.writeJson(RECENT_KEY, list);
  return list;
}

function tidy(list: string[]): string[] {
  // A set keeps the first occurrence, so an emoji picked again moves to the front. Cutting comes
  // last, so that dropped entries take up no places.
  return [...new Set(list)].filter((emoji) => EMOJI_KEYWORDS.has(emoji)).slice(0, MOST_RECENT);
}
