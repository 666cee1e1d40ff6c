/*
 * Shows the first two sticker packs of the catalogue, each with its label above its row; with
 * fewer packs, `slice` simply yields fewer sections.
 */
import { STICKER_PACKS } from '../../src/ui/stickers/catalogue.ts';
import { StickerRow } from '../../src/ui/stickers/StickerRow.tsx';

export function StickersSection() {
  return (
    <div className="flex flex-col gap-4 p-4">
      {STICKER_PACKS.slice(0, 2).map((pack) => (
        <section key={pack.id}>
          <h2 className="font-semibold">{pack.label}</h2>
          <StickerRow stickers={pack.stickers} />
        </section>
      ))}
    </div>
  );
}
