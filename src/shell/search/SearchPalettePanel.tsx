/*
 * Runs the open palette. The typed text goes both to the record search and to the command filter,
 * and their answers are joined into one list. The selection is a position in that joined list,
 * moved by the arrow keys or the pointer, and the field names the selected row through
 * aria-activedescendant, so the focus need not leave it. Choosing a row closes the palette and
 * then navigates.
 */
import Search from 'lucide-react/icons/search';
import X from 'lucide-react/icons/x';
import { type KeyboardEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { navigate } from '../../core/navigation/views.ts';
import { useOfflineStatus } from '../../core/offline/useOfflineStatus.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { Loader } from '../../ui/controls/Loader.tsx';
import { isImeComposing, SEARCH_INPUT_PROPS } from '../../ui/controls/typingProfiles.ts';
import { CloseButton } from '../../ui/dialogs/CloseButton.tsx';
import { PaletteRow } from './PaletteRow.tsx';
import { matchingCommands } from './paletteCommands.ts';
import { entryOfCommand, entryOfResult, type PaletteEntry } from './paletteEntries.ts';
import { SHORTEST_QUERY } from './searchWorkspace.ts';
import { useSearchResults } from './useSearchResults.ts';

interface SearchPalettePanelProps {
  onClose: () => void;
  /** What the search begins with. */
  seed: string;
  visibleTabs: readonly string[] | null;
}

/** The palette's field with what it finds: records first, then the commands. */
export function SearchPalettePanel({ onClose, seed, visibleTabs }: SearchPalettePanelProps) {
  const { tx } = useLanguage();
  const { currentWorkspaceId } = useWorkspace();
  // The seed gives only the first value. A different seed reaches the field because SearchPalette
  // uses it as the panel's key, which mounts a new panel.
  const [query, setQuery] = useState(seed);
  const [selected, setSelected] = useState(0);
  const input = useRef<HTMLInputElement>(null);
  const listId = useId();
  const found = useSearchResults(currentWorkspaceId, query, visibleTabs);
  const isOffline = useOfflineStatus();
  // Decides only the heading above the commands. useSearchResults applies the same limit to the
  // same trimmed text before it asks for records.
  const isSearching = query.trim().length >= SHORTEST_QUERY;

  const results = found.results.map(entryOfResult);
  const commands = matchingCommands(query, visibleTabs, tx).map(entryOfCommand);
  // The order must be that of the groups on screen, as the selection counts through both: with 3
  // records and 2 commands, position 3 is the first command.
  const entries = [...results, ...commands];
  // The list may have become shorter than the selection: position 5 among 3 rows gives the last
  // one, position 2. An empty list gives position -1 and so undefined.
  const current = entries[Math.min(selected, entries.length - 1)];

  useEffect(() => input.current?.focus(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new answer begins at its first row.
  useEffect(() => setSelected(0), [found.results]);

  // The commands change together with the text, while the records come later. So the selection
  // goes back to the first row here, and once more when the records arrive.
  const type = (text: string) => {
    setQuery(text);
    setSelected(0);
  };
  const choose = (entry: PaletteEntry) => {
    onClose();
    navigate(entry.place);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // While an input method is composing a word, the arrows and Enter belong to it.
    if (isImeComposing(event)) return;
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (step) {
      event.preventDefault();
      // At least 1, because a remainder by zero would make the selection NaN.
      const count = Math.max(1, entries.length);
      // The position is first limited to the list, as it is for `current`, then wraps at both
      // ends. Adding the count keeps the remainder from being negative: with 4 rows, up from 0
      // gives (0 - 1 + 4) % 4 = 3, and down from 3 gives 0.
      setSelected((index) => (Math.min(index, count - 1) + step + count) % count);
    } else if (event.key === 'Enter' && event.target === input.current && current) {
      // Enter is taken only from the field. On a focused button, such as the one that clears the
      // search, it still presses that button.
      event.preventDefault();
      choose(current);
    }
  };

  // Rows are compared with `current` and looked up in `entries` by identity, so the list has to
  // hold the very objects that `entries` was joined from in this render.
  const rows = (list: PaletteEntry[]) =>
    list.map((entry) => (
      <PaletteRow
        key={entry.id}
        id={`${listId}-${entry.id}`}
        entry={entry}
        selected={entry === current}
        onPoint={() => setSelected(entries.indexOf(entry))}
        onClick={() => choose(entry)}
      />
    ));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys work wherever the focus is in the panel
    <div onKeyDown={onKeyDown} className="flex min-h-0 flex-col">
      <div className="flex items-center gap-3 border-border border-b py-1.5 pr-1.5 pl-4">
        <Search size={20} aria-hidden className="shrink-0 text-muted" />
        <input
          {...SEARCH_INPUT_PROPS}
          ref={input}
          role="combobox"
          aria-expanded={entries.length > 0}
          aria-controls={listId}
          aria-activedescendant={current && `${listId}-${current.id}`}
          aria-label={tx('Поиск по задачам, складу, документам или действиям…')}
          placeholder={tx('Поиск по задачам, складу, документам или действиям…')}
          value={query}
          onChange={(event) => type(event.target.value)}
          className="h-11 min-w-0 flex-1 truncate bg-transparent text-field outline-none placeholder-shown:mask-r-from-90%"
        />
        {found.loading && <Loader compact size={20} />}
        {query ? (
          <IconButton
            label={tx('Очистить поиск')}
            onClick={() => {
              // An empty query takes this button off the screen, so the focus is moved to the
              // field rather than lost.
              type('');
              input.current?.focus();
            }}
          >
            <X size={18} aria-hidden />
          </IconButton>
        ) : (
          <CloseButton onClick={onClose} className="sm:hidden" />
        )}
      </div>
      <div id={listId} role="listbox" aria-label={tx('Поиск и быстрые действия')} className="palette-list">
        {results.length > 0 && (
          <Group title={tx('Результаты поиска ({n})', { n: results.length })}>{rows(results)}</Group>
        )}
        {commands.length > 0 && (
          <Group title={tx(isSearching ? 'Команды и действия' : 'Быстрые команды')}>{rows(commands)}</Group>
        )}
      </div>
      {entries.length === 0 && !found.loading && (
        <div role="status" className="px-6 py-10 text-center">
          <p className="font-semibold">{tx(isOffline ? 'Нет сети' : 'Ничего не найдено')}</p>
          <p className="mt-1 text-muted text-small">
            {tx(
              isOffline
                ? 'Поиск по записям заработает, когда появится связь'
                : 'Попробуйте изменить запрос или выберите раздел вручную',
            )}
          </p>
        </div>
      )}
    </div>
  );
}

/**
 * The visible heading is hidden from screen readers, since the group's label already says the
 * same.
 */
function Group({ title, children }: { title: string; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of options, not of fields
    <div role="group" aria-label={title}>
      <p aria-hidden className="px-3 pt-3 pb-1 font-semibold text-muted text-small">
        {title}
      </p>
      {children}
    </div>
  );
}
