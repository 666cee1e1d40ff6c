import X from 'lucide-react/icons/x';
import { useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { SEARCH_INPUT_PROPS } from '../controls/typingProfiles.ts';
import type { StickerEntry } from '../stickers/catalogue.ts';
import { EmojiTab } from './EmojiTab.tsx';
import { StickerTab } from './StickerTab.tsx';

export interface EmojiPickerProps {
  onClose: () => void;
  onSelectEmoji: (emoji: string) => void;
  onSelectSticker?: (sticker: StickerEntry) => void;
  disabled?: boolean;
}

export function EmojiPicker({ onClose, onSelectEmoji, onSelectSticker, disabled }: EmojiPickerProps) {
  const [wantsStickers, setWantsStickers] = useState(false);
  const [query, setQuery] = useState('');
  const showsStickers = wantsStickers && onSelectSticker !== undefined;
  const searchLabel = showsStickers ? tx('Поиск стикеров') : tx('Поиск эмодзи');
  const search = { query: query.trim(), onClearQuery: () => setQuery(''), disabled };

  const tab = (label: string, isStickers: boolean) => (
    <button
      type="button"
      role="tab"
      aria-selected={showsStickers === isStickers}
      onClick={() => {
        setWantsStickers(isStickers);
        setQuery('');
      }}
      className="h-11 px-2 font-semibold text-muted text-small aria-selected:text-accent-text"
    >
      {label}
    </button>
  );

  return (
    <>
      <div className="flex shrink-0 items-center gap-1 pl-1">
        <div role="tablist" className="flex">
          {tab(tx('Эмодзи'), false)}
          {onSelectSticker && tab(tx('Стикеры'), true)}
        </div>
        <input
          {...SEARCH_INPUT_PROPS}
          value={query}
          placeholder={searchLabel}
          aria-label={searchLabel}
          onChange={(event) => setQuery(event.target.value)}
          className="chat-kb-input h-11 min-w-0 flex-1 rounded-chip border-4 border-transparent bg-sunken bg-clip-padding px-3 text-field -outline-offset-4"
        />
        <IconButton label={tx('Закрыть панель')} onClick={onClose}>
          <X size={18} aria-hidden />
        </IconButton>
      </div>
      {showsStickers ? (
        <StickerTab {...search} onSelect={onSelectSticker} />
      ) : (
        <EmojiTab {...search} onSelect={onSelectEmoji} />
      )}
    </>
  );
}
