import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';

export interface PickerTabProps<Item> {
  /** Trimmed. */
  query: string;
  onClearQuery: () => void;
  onSelect: (item: Item) => void;
  disabled?: boolean;
}

interface PickerLayoutProps {
  /** The categories or packs, with Russian labels. */
  groups: { label: string; icon: ReactNode }[];
  chosen: number;
  onChoose: (group: number) => void;
  isSearching: boolean;
  isEmpty: boolean;
  children: ReactNode;
}

/** What the emoji tab and the sticker tab share: a heading, the scrolling grid and the strip of groups under it. */
export function PickerTab({ groups, chosen, onChoose, isSearching, isEmpty, children }: PickerLayoutProps) {
  return (
    <>
      <div key={isSearching ? 'found' : chosen} className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-2">
        <p className="px-1 py-1 font-semibold text-muted text-small">
          {isSearching ? tx('Результаты поиска') : tx(groups[chosen]?.label)}
        </p>
        {isEmpty && <p className="py-8 text-center text-muted">{tx('Ничего не найдено')}</p>}
        {children}
      </div>
      <div className="no-scrollbar flex shrink-0 overflow-x-auto border-border border-t px-1">
        {groups.map(({ label, icon }, group) => (
          <button
            key={label}
            type="button"
            title={tx(label)}
            aria-label={tx(label)}
            aria-pressed={group === chosen}
            onClick={() => onChoose(group)}
            className="grid size-11 shrink-0 place-items-center rounded-control text-muted -outline-offset-2 aria-pressed:bg-accent/12 aria-pressed:text-accent-text"
          >
            {icon}
          </button>
        ))}
      </div>
    </>
  );
}
