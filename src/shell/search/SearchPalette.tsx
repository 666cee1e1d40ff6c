import Search from 'lucide-react/icons/search';
import { useEffect, useEffectEvent, useState } from 'react';
import { useWindowEvents } from '../../core/events/useWindowEvents.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { DialogFrame } from '../../ui/dialogs/DialogFrame.tsx';
import { SearchPalettePanel } from './SearchPalettePanel.tsx';

interface SearchPaletteProps {
  /** The view has a search of its own; the keyboard still opens this one. */
  hideTrigger: boolean;
  /** The sections that the member sees; none for all of them. */
  visibleTabs: readonly string[] | null;
}

/** Finds records and commands from anywhere: by its button or by Ctrl+K. */
export function SearchPalette({ hideTrigger, visibleTabs }: SearchPaletteProps) {
  const { tx } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  useOpenFromAnywhere(setIsOpen, isOpen);

  return (
    <>
      {!hideTrigger && (
        <button
          type="button"
          title={tx('Поиск и быстрые действия')}
          onClick={() => setIsOpen(true)}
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
        <SearchPalettePanel onClose={close} visibleTabs={visibleTabs} />
      </DialogFrame>
    </>
  );
}

function useOpenFromAnywhere(setIsOpen: (isOpen: boolean) => void, isOpen: boolean): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    // Browsers that fill in a field send key events without a key.
    if (!event.ctrlKey && !event.metaKey) return;
    // The letter depends on the keyboard's language, the key does not.
    if (event.code !== 'KeyK' && event.key.toLowerCase() !== 'k') return;
    event.preventDefault();
    setIsOpen(!isOpen);
  });

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  useWindowEvents({ navigate: () => setIsOpen(false) });
}
