import Search from 'lucide-react/icons/search';
import { useEffect, useEffectEvent, useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { DialogFrame } from '../../ui/dialogs/DialogFrame.tsx';
import { SearchPalettePanel } from './SearchPalettePanel.tsx';

interface SearchPaletteProps {
  /** The view has a search of its own; the keyboard still opens this one. */
  hideTrigger?: boolean;
  /** The sections that the member sees; none for all of them. */
  visibleTabs?: readonly string[] | null;
}

/** Finds records and commands from anywhere: by its button, by Ctrl+K, or by Enter in the search field of a list. */
export function SearchPalette({ hideTrigger = false, visibleTabs = null }: SearchPaletteProps) {
  const { tx } = useLanguage();
  /** What the search begins with; null while the palette is closed. */
  const [seed, setSeed] = useState<string | null>(null);
  const close = () => setSeed(null);
  const isOpen = seed !== null;
  useOpenFromAnywhere(setSeed, isOpen);

  return (
    <>
      {!hideTrigger && (
        <button
          type="button"
          title={tx('Поиск и быстрые действия')}
          onClick={() => setSeed('')}
          className="palette-trigger btn-press"
        >
          <Search size={20} aria-hidden />
          <span className="sr-only">{tx('Поиск и быстрые действия')}</span>
          <span aria-hidden className="palette-trigger-text">
            {tx('Поиск или команда...')}
          </span>
        </button>
      )}
      <DialogFrame
        open={isOpen}
        onClose={close}
        aria-label={tx('Поиск и быстрые действия')}
        layerClassName="items-start justify-center px-3 pt-[max(10dvh,env(safe-area-inset-top))]"
        className="overlay-modal w-full max-w-xl overflow-hidden rounded-sheet border border-border bg-card shadow-raised"
      >
        <SearchPalettePanel key={seed} onClose={close} seed={seed ?? ''} visibleTabs={visibleTabs} />
      </DialogFrame>
    </>
  );
}

function useOpenFromAnywhere(open: (seed: string | null) => void, isOpen: boolean): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    // Browsers that fill in a field send key events without a key.
    if (!event.ctrlKey && !event.metaKey) return;
    // The letter depends on the keyboard's language, the key does not.
    if (event.code !== 'KeyK' && event.key.toLowerCase() !== 'k') return;
    event.preventDefault();
    open(isOpen ? null : '');
  });

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  useWindowEvents({ navigate: () => open(null), 'open-global-search': open });
}
