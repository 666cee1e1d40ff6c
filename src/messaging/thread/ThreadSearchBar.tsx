/*
 * Draws the search field of a thread. It keeps no text of its own: the query comes from the parent
 * and each change goes back through `onChange`.
 */
import Search from 'lucide-react/icons/search';
import { useEffect, useRef } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { SEARCH_INPUT_PROPS } from '../../ui/controls/typingProfiles.ts';
import { CloseButton } from '../../ui/dialogs/CloseButton.tsx';

interface ThreadSearchBarProps {
  query: string;
  onChange: (query: string) => void;
  onClose: () => void;
}

export function ThreadSearchBar({ query, onChange, onClose }: ThreadSearchBarProps) {
  const { tx } = useLanguage();
  const field = useRef<HTMLInputElement>(null);
  // The empty list makes this run on mounting only; later renders, one for each typed letter, do
  // not take the focus back.
  useEffect(() => field.current?.focus(), []);

  // Escape in the field and the button both end in `onClose`. Neither clears the query here, so
  // that is up to the parent.
  return (
    <search className="relative flex shrink-0 items-center gap-2 border-border border-b bg-card pr-1 pl-4">
      <Search size={18} aria-hidden className="shrink-0 text-muted" />
      <input
        {...SEARCH_INPUT_PROPS}
        ref={field}
        value={query}
        placeholder={tx('Поиск в чате')}
        aria-label={tx('Поиск в чате')}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => event.key === 'Escape' && onClose()}
        className="h-12 min-w-0 flex-1 bg-transparent text-field outline-none"
      />
      <CloseButton onClick={onClose} />
    </search>
  );
}
