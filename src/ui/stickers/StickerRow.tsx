import type { StickerEntry } from './catalogue.ts';
import { Sticker } from './Sticker.tsx';

interface StickerRowProps {
  stickers: StickerEntry[];
  align?: 'start' | 'end';
}

export function StickerRow({ stickers, align = 'start' }: StickerRowProps) {
  if (stickers.length === 0) return null;
  return (
    <div className={`flex flex-wrap gap-2 ${align === 'end' ? 'justify-end' : 'justify-start'}`}>
      {stickers.map((sticker, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a message may hold the same sticker twice and never changes their order
        <Sticker key={index} sticker={sticker} />
      ))}
    </div>
  );
}
