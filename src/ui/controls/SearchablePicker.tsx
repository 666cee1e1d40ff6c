/*
 * Filters a list by typed text and reports the id of the row that is clicked. The query is
 * normalized, turned into a predicate and handed to usePacedFilter, whose result feeds the rows,
 * the tab stop and the message for no matches. The value belongs to the caller; only the query is
 * held here. On mount the list scrolls to the chosen row once.
 */
import Check from 'lucide-react/icons/check';
import Search from 'lucide-react/icons/search';
import { type KeyboardEvent, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { usePacedFilter } from '../../core/live/usePacedFilter.ts';
import { normalizeText } from '../../core/text/normalizeText.ts';
import { LongList } from '../layout/LongList.tsx';
import { mergeClassNames } from './classNames.ts';

interface SearchablePickerProps<Option> {
  /** What is picked, for screen readers. */
  label: string;
  options: readonly Option[];
  /** Must be stable. Asked only for what is shown or searched: there may be tens of thousands. */
  labelOf: (option: Option) => string;
  value: string;
  onChange: (id: string) => void;
}

/**
 * Has to agree with the rows' min-h-11, which is 44 pixels at a root font size of 16, because the
 * scroll position is counted in these units.
 */
const ROW_HEIGHT = 44;

/** A list to pick from, under the field that searches it. */
export function SearchablePicker<Option extends { id: string }>(props: SearchablePickerProps<Option>) {
  const { label, options, labelOf, value, onChange } = props;
  const [query, setQuery] = useState('');
  const wanted = normalizeText(query);
  // Null stands for no search, so that no label is asked for. An unstable labelOf would make a new
  // predicate on each render and defeat the memo.
  const fits = useMemo(
    () => (wanted ? (option: Option) => normalizeText(labelOf(option)).includes(wanted) : null),
    [wanted, labelOf],
  );
  // Falls back to the full list whenever the filter has no result to give.
  const shown = usePacedFilter(options, fits) ?? options;

  const scroller = useRef<HTMLDivElement>(null);
  // Stops one row early so that the row before the chosen one is seen too: index 10 scrolls to (10
  // - 1) * 44 = 396. With nothing chosen the index is -1, which gives -88, and the browser takes
  // that as the top. As an effect event it reads the current options and value though the effect
  // runs only once.
  const showChosen = useEffectEvent(() =>
    scroller.current?.scrollTo(0, (options.findIndex(({ id }) => id === value) - 1) * ROW_HEIGHT),
  );
  useEffect(() => {
    // The list has its height only after its first drawing.
    const frame = requestAnimationFrame(() => showChosen());
    // Drops the pending scroll if the picker is gone before the frame comes.
    return () => cancelAnimationFrame(frame);
  }, []);

  /** Tab stops at one row only, since there may be thousands; the arrows lead to the others. */
  const tabStop = shown.some(({ id }) => id === value) ? value : shown[0]?.id;
  const moveByArrow = (event: KeyboardEvent<HTMLElement>) => {
    // Any key but the two arrows gives undefined and keeps its usual effect.
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    // The search input comes before the rows in the document, so it is the first match. Only rows
    // that are in the document at that moment can be reached.
    const [field, ...rows] = event.currentTarget.querySelectorAll<HTMLElement>('input, button');
    const place = rows.indexOf(document.activeElement as HTMLElement);
    // Up from the first row looks up index -1, finds nothing and returns to the field; Down from
    // the last row stays put. From the field, Down goes to the chosen row if it is drawn,
    // otherwise to the first.
    if (place >= 0) (rows[place + step] ?? (step < 0 ? field : null))?.focus();
    else if (step > 0) (rows.find((row) => row.ariaPressed === 'true') ?? rows[0])?.focus();
  };

  return (
    <fieldset
      aria-label={label}
      onKeyDown={moveByArrow}
      className="min-w-0 overflow-hidden rounded-control border border-border bg-card has-[input:focus]:border-accent disabled:opacity-50"
    >
      <label className="flex h-11 items-center gap-2 border-border border-b px-3">
        <Search size={16} aria-hidden className="shrink-0 text-muted" />
        <input
          type="search"
          value={query}
          onChange={(event) => setQuery(event.target.value)}
          aria-label={tx('Найти позицию…')}
          placeholder={tx('Найти позицию…')}
          className="h-full min-w-0 flex-1 bg-transparent text-field outline-none [&::-webkit-search-cancel-button]:hidden"
        />
      </label>
      <div ref={scroller} className="max-h-44 overflow-y-auto overscroll-contain">
        {shown.length === 0 && <p className="px-3 py-3 text-muted text-small">{tx('Ничего не найдено')}</p>}
        <LongList rows={shown} rowHeight={ROW_HEIGHT} gap={0}>
          {(option) => (
            <button
              type="button"
              tabIndex={option.id === tabStop ? undefined : -1}
              aria-pressed={option.id === value}
              onClick={() => onChange(option.id)}
              className={mergeClassNames(
                'flex min-h-11 w-full items-center gap-2 border-border/70 border-b px-3 py-1 text-left text-small -outline-offset-2',
                option.id === value ? 'bg-accent/9 font-semibold text-accent-text' : 'enabled:hover:bg-sunken',
              )}
            >
              <span className="min-w-0 flex-1 wrap-anywhere">{labelOf(option)}</span>
              {option.id === value && <Check size={16} aria-hidden className="shrink-0" />}
            </button>
          )}
        </LongList>
      </div>
    </fieldset>
  );
}
