import { useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { matchesSearch } from '../../core/text/matchesSearch.ts';
import { hapticSelection } from '../motion/haptics.ts';
import { STICKER_PACKS, type StickerEntry } from '../stickers/catalogue.ts';
import { Sticker } from '../stickers/Sticker.tsx';
import { PickerTab, type PickerTabProps } from './PickerTab.tsx';

const GROUPS = STICKER_PACKS.map(({ label, stickers: [first] }) => ({
  label,
  icon: <img src={first?.poster ?? first?.src} alt="" width={28} height={28} draggable={false} />,
}));

export function StickerTab({ query, onClearQuery, onSelect, disabled }: PickerTabProps<StickerEntry>) {
  const [chosen, setChosen] = useState(0);
  const pack = STICKER_PACKS[chosen]!;
  const shown = query ? searchStickers(query) : pack.stickers;

  const choose = (group: number) => {
    setChosen(group);
    onClearQuery();
  };
  const pick = (sticker: StickerEntry) => {
    hapticSelection();
    onSelect(sticker);
  };

  return (
    <PickerTab
      groups={GROUPS}
      chosen={chosen}
      onChoose={choose}
      isSearching={query !== ''}
      isEmpty={shown.length === 0}
    >
      <div className="grid grid-cols-4 sm:grid-cols-6">
        {shown.map((sticker) => (
          <button
            key={sticker.id}
            type="button"
            title={tx(sticker.label)}
            aria-label={tx(sticker.label)}
            disabled={disabled}
            onClick={() => pick(sticker)}
            className="btn-press flex min-w-0 justify-center rounded-control p-1 hover:bg-sunken"
          >
            <Sticker sticker={sticker} size={96} />
          </button>
        ))}
      </div>
      {(query || pack.id !== 'doroz') && (
        <a
          href="/stickers/NOTO-LICENSE.txt"
          target="_blank"
          rel="noreferrer"
          className="grid min-h-11 place-items-center text-caption text-muted"
        >
          Noto Emoji · Google · CC BY 4.0
        </a>
      )}
    </PickerTab>
  );
}

function searchStickers(query: string): StickerEntry[] {
  return STICKER_PACKS.flatMap((pack) =>
    pack.stickers.filter(({ label, emoji }) =>
      matchesSearch(query, pack.label, tx(pack.label), label, tx(label), emoji),
    ),
  );
}
