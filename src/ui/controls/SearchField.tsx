import Search from 'lucide-react/icons/search';
import X from 'lucide-react/icons/x';
import { type KeyboardEvent, useRef } from 'react';
import { emit } from '../../core/events/windowEvents.ts';
import { tx } from '../../core/i18n/translate.ts';
import { mergeClassNames } from './classNames.ts';
import { FIELD_CLASS, SMALL_FIELD_CLASS } from './fieldClasses.ts';
import { isImeComposing, SEARCH_INPUT_PROPS } from './typingProfiles.ts';

interface SearchFieldProps {
  value: string;
  onChange: (value: string) => void;
  /** Hint and accessible name, in the user's language. */
  placeholder: string;
  /** The accessible name, where the hint makes a poor one. */
  label?: string;
  /** Heard before the field's own Enter. */
  onKeyDown?: (event: KeyboardEvent) => void;
  tour?: string;
  /** Stands in a row with others instead of a bar of its own. */
  compact?: boolean;
  /** Enter searches the whole application for what was typed. */
  allTabs?: boolean;
  fieldClassName?: string;
}

const SHORTEST_GLOBAL_SEARCH = 2;

/** The list gets shorter with each letter. A sheet that shrank with it would take the field from under the finger. */
function holdSheet(field: HTMLElement | null): void {
  const sheet = field?.closest<HTMLElement>('[data-motion-sheet]');
  if (sheet) sheet.style.minHeight = `min(${sheet.offsetHeight}px, 92%)`;
}

export function SearchField(props: SearchFieldProps) {
  const { value, onChange, placeholder, tour, compact = false, allTabs = true, fieldClassName } = props;
  const input = useRef<HTMLInputElement>(null);

  const handleKey = (event: KeyboardEvent) => {
    props.onKeyDown?.(event);
    const query = value.trim();
    if (!allTabs || event.key !== 'Enter' || isImeComposing(event) || query.length < SHORTEST_GLOBAL_SEARCH) return;
    event.preventDefault();
    emit('open-global-search', query);
  };
  const search = (text: string) => {
    holdSheet(input.current);
    onChange(text);
  };
  const clear = () => {
    onChange('');
    input.current?.focus();
  };

  return (
    <div data-tour={tour} className={compact ? 'relative min-w-0 flex-1' : 'border-border border-b px-3 py-2'}>
      <label className="relative block cursor-text before:absolute before:inset-x-0 before:-inset-y-1">
        <Search
          size={16}
          aria-hidden
          className="pointer-events-none absolute top-1/2 z-1 left-3 -translate-y-1/2 text-muted"
        />
        <input
          {...SEARCH_INPUT_PROPS}
          ref={input}
          type="search"
          value={value}
          placeholder={placeholder}
          aria-label={props.label ?? placeholder}
          onChange={(event) => search(event.target.value)}
          onKeyDown={handleKey}
          className={mergeClassNames(
            FIELD_CLASS,
            'relative h-11 rounded-chip pl-9 [&::-webkit-search-cancel-button]:hidden',
            value && 'pr-11',
            compact && ['h-9', SMALL_FIELD_CLASS],
            fieldClassName,
          )}
        />
        {value && (
          <button
            type="button"
            aria-label={tx('Очистить поиск')}
            onClick={clear}
            className="absolute top-1/2 right-0 grid size-11 -translate-y-1/2 place-items-center text-muted"
          >
            <X size={16} aria-hidden />
          </button>
        )}
      </label>
    </div>
  );
}
