import ArrowRight from 'lucide-react/icons/arrow-right';
import BarcodeIcon from 'lucide-react/icons/barcode';
import ChartPie from 'lucide-react/icons/chart-pie';
import FileText from 'lucide-react/icons/file-text';
import ListTodo from 'lucide-react/icons/list-todo';
import Package from 'lucide-react/icons/package';
import PackagePlus from 'lucide-react/icons/package-plus';
import Plus from 'lucide-react/icons/plus';
import ScanText from 'lucide-react/icons/scan-text';
import Search from 'lucide-react/icons/search';
import Sparkle from 'lucide-react/icons/sparkle';
import UserRound from 'lucide-react/icons/user-round';
import Wallet from 'lucide-react/icons/wallet';
import X from 'lucide-react/icons/x';
import { type ComponentType, type KeyboardEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { type NavigationRequest, navigate } from '../../core/navigation/views.ts';
import { useOfflineStatus } from '../../core/offline/useOfflineStatus.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { Loader } from '../../ui/controls/Loader.tsx';
import { isImeComposing, SEARCH_INPUT_PROPS } from '../../ui/controls/typingProfiles.ts';
import { matchingCommands } from './paletteCommands.ts';
import { describeResult, RESULT_KINDS, type SearchResult, SHORTEST_QUERY } from './searchWorkspace.ts';
import { useSearchResults } from './useSearchResults.ts';

type Icon = ComponentType<{ size?: number }>;

const RESULT_ICONS: Readonly<Record<SearchResult['kind'], Icon>> = {
  task: ListTodo,
  resource: Package,
  account: Wallet,
  document: FileText,
};
const COMMAND_ICONS: Readonly<Record<string, Icon>> = {
  'nav-tasks': ListTodo,
  'nav-resources': Package,
  'nav-chat': Sparkle,
  'nav-documents': FileText,
  'nav-analytics': ChartPie,
  'nav-profile': UserRound,
  'act-new-task': Plus,
  'act-new-asset': PackagePlus,
  'act-scan-label': BarcodeIcon,
  'act-ocr': ScanText,
};

interface SearchPalettePanelProps {
  onClose: () => void;
  /** What the search begins with. */
  seed: string;
  visibleTabs: readonly string[] | null;
}

interface Entry {
  id: string;
  icon: Icon;
  title: string;
  subtitle: string;
  place: NavigationRequest;
}

/** The palette's field with what it finds: records first, then the commands. */
export function SearchPalettePanel({ onClose, seed, visibleTabs }: SearchPalettePanelProps) {
  const { tx } = useLanguage();
  const { currentWorkspaceId } = useWorkspace();
  const [query, setQuery] = useState(seed);
  const [selected, setSelected] = useState(0);
  const input = useRef<HTMLInputElement>(null);
  const listId = useId();
  const found = useSearchResults(currentWorkspaceId, query, visibleTabs);
  const isOffline = useOfflineStatus();
  const isSearching = query.trim().length >= SHORTEST_QUERY;

  const results = found.results.map((result): Entry => {
    const { kind, id, title } = result;
    return { id, icon: RESULT_ICONS[kind], title, subtitle: describeResult(result), place: RESULT_KINDS[kind].place };
  });
  const commands = matchingCommands(query, visibleTabs, tx).map(
    ({ id, title, subtitle, view }): Entry => ({
      id,
      icon: COMMAND_ICONS[id],
      title: tx(title),
      subtitle: tx(subtitle),
      place: view,
    }),
  );
  const entries = [...results, ...commands];
  const current = entries[Math.min(selected, entries.length - 1)];

  useEffect(() => input.current?.focus(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new answer begins at its first row.
  useEffect(() => setSelected(0), [found.results]);

  const type = (text: string) => {
    setQuery(text);
    setSelected(0);
  };
  const choose = (entry: Entry) => {
    onClose();
    navigate(entry.place);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeComposing(event)) return;
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (step) {
      event.preventDefault();
      const count = Math.max(1, entries.length);
      setSelected((index) => (Math.min(index, count - 1) + step + count) % count);
    } else if (event.key === 'Enter' && event.target === input.current && current) {
      event.preventDefault();
      choose(current);
    }
  };

  const rows = (list: Entry[]) =>
    list.map((entry) => (
      <Row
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
              type('');
              input.current?.focus();
            }}
          >
            <X size={18} aria-hidden />
          </IconButton>
        ) : (
          <IconButton label={tx('Закрыть')} onClick={onClose} className="sm:hidden">
            <X size={18} aria-hidden />
          </IconButton>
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

interface RowProps {
  id: string;
  entry: Entry;
  selected: boolean;
  onPoint: () => void;
  onClick: () => void;
}

function Row({ id, entry, selected, onPoint, onClick }: RowProps) {
  const row = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (selected) row.current?.scrollIntoView({ block: 'nearest' });
  }, [selected]);

  return (
    <button
      ref={row}
      id={id}
      type="button"
      role="option"
      aria-selected={selected}
      tabIndex={-1}
      onPointerMove={onPoint}
      onClick={onClick}
      className="palette-row"
    >
      <span aria-hidden className="palette-icon">
        <entry.icon size={18} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{entry.title}</span>
        <span className="block truncate text-muted text-small">{entry.subtitle}</span>
      </span>
      <ArrowRight size={16} aria-hidden className="palette-arrow" />
    </button>
  );
}
