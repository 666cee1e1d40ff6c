import { type StickerEntry, stickerById } from './catalogue.ts';

const MARKER = /\[\[doroz:([a-z0-9-]+)\]\]/g;

/** A sticker as it travels inside the text of a message. */
export function stickerMarker(id: string): string {
  return `[[doroz:${id}]]`;
}

/** The words of a message apart from its stickers. A marker that nobody knows stays in the text. */
export function splitStickers(text: string | null | undefined): { text: string; stickers: StickerEntry[] } {
  const stickers: StickerEntry[] = [];
  const words = (text ?? '').replace(MARKER, (marker, id: string) => {
    const sticker = stickerById(id);
    if (!sticker) return marker;
    stickers.push(sticker);
    return '';
  });
  return { text: words.replace(/\n{3,}/g, '\n\n').trim(), stickers };
}

export function isStickerOnly(text: string | null | undefined): boolean {
  const split = splitStickers(text);
  return split.stickers.length > 0 && !split.text;
}
