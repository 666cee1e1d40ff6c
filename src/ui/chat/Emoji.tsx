import { EMOJI_KEYWORDS, emojiImagePath } from './emojiCatalogue.ts';

/** Looks the same on every device, whatever its fonts. One that has no picture is written as text. */
export function Emoji({ emoji, size }: { emoji: string; size: number }) {
  if (!EMOJI_KEYWORDS.has(emoji)) return <span className="max-w-16 truncate">{emoji}</span>;
  return <img src={emojiImagePath(emoji)} alt={emoji} width={size} height={size} loading="lazy" draggable={false} />;
}
