/*
 * Lets the user tick the tasks that must be finished before this one. The parent owns the chosen
 * ids, and a tick sends it a new array. The tasks are narrowed in two stages: first to those that
 * may be chosen at all, then to those that match the search. Chosen ids that fail the first stage
 * are listed apart, with a button to remove them, and the rest go to a scrolling list that renders
 * just the rows near the visible part.
 */
import { useVirtualizer } from '@tanstack/react-virtual';
import X from 'lucide-react/icons/x';
import { useMemo, useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { matchesSearch } from '../../../core/text/matchesSearch.ts';
import { CheckRow } from '../../../ui/controls/CheckRow.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { SearchField } from '../../../ui/controls/SearchField.tsx';

interface DependencyListProps {
  tasks: readonly Task[];
  taskId?: string;
  chosen: readonly string[];
  onChange: (taskIds: string[]) => void;
}

/**
 * Used both as the virtualizer's estimate and as the real height of a row. Rows are not measured,
 * so if the two differed they would overlap or leave gaps.
 */
const ROW_HEIGHT = 44;
/**
 * The search field appears from ten candidates on. It counts candidates, not matches, so it
 * doesn't vanish while a search narrows the list.
 */
const SEARCH_FROM = 10;

/** The tasks that must be finished first. A space can have thousands to choose from. */
export function DependencyList({ tasks, taskId, chosen, onChange }: DependencyListProps) {
  const [search, setSearch] = useState('');
  // A task can't wait for itself. Without a `taskId` there is no such task to leave out, and only
  // the archived ones go.
  const candidates = useMemo(() => tasks.filter((task) => task.id !== taskId && !task.is_archived), [tasks, taskId]);
  const shown = useMemo(() => candidates.filter(({ title }) => matchesSearch(search, title)), [candidates, search]);
  // Compared with the candidates, not with the search results: otherwise a search would make
  // chosen tasks that don't match look unavailable. A chosen task that has since been archived
  // lands here too.
  const missing = useMemo(() => {
    const known = new Set(candidates.map(({ id }) => id));
    return chosen.filter((id) => !known.has(id));
  }, [candidates, chosen]);
  // A newly chosen id goes to the end, and the order of the others is kept. Nothing here looks for
  // duplicates; a row offers to add an id only while its box is clear.
  const toggle = (id: string, isChosen: boolean) =>
    onChange(isChosen ? [...chosen, id] : chosen.filter((other) => other !== id));

  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 font-medium text-muted text-small">{tx('После завершения задач')}</legend>
      {candidates.length === 0 && chosen.length === 0 && (
        <p className="text-muted text-small">{tx('Пока нет других задач')}</p>
      )}
      {candidates.length >= SEARCH_FROM && (
        <div className="mb-1 flex">
          <SearchField compact allTabs={false} value={search} onChange={setSearch} placeholder={tx('Найти задачу')} />
        </div>
      )}
      {shown.length > 0 && <TaskChoices tasks={shown} chosen={chosen} onToggle={toggle} />}
      {missing.map((id) => (
        <p key={id} className="flex min-h-11 items-center justify-between text-small text-warning">
          {tx('Связанная задача недоступна')}
          {/* A task that waits for a deleted one could never be finished. */}
          <IconButton label={tx('Убрать')} onClick={() => toggle(id, false)}>
            <X size={18} aria-hidden />
          </IconButton>
        </p>
      ))}
    </fieldset>
  );
}

interface TaskChoicesProps {
  tasks: readonly Task[];
  chosen: readonly string[];
  onToggle: (taskId: string, isChosen: boolean) => void;
}

/**
 * The list is given the height of all its rows so that the scrollbar is right, and the rendered
 * rows are placed in it by their offset. With 1000 tasks it is 44,000 pixels high and the row at
 * index 10 starts at 440, while the page holds just the visible rows and up to four more on either
 * side.
 */
function TaskChoices({ tasks, chosen, onToggle }: TaskChoicesProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: tasks.length,
    // Read through a function because the element doesn't exist yet during the first render.
    getScrollElement: () => scroller.current,
    estimateSize: () => ROW_HEIGHT,
    overscan: 4,
  });
  return (
    <div ref={scroller} className="max-h-55 overflow-y-auto overscroll-contain rounded-control border border-border">
      <ul className="relative" style={{ height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ index, start }) => {
          const { id, title } = tasks[index]!;
          return (
            <li key={id} className="absolute inset-x-0 px-3" style={{ top: start, height: ROW_HEIGHT }}>
              <CheckRow checked={chosen.includes(id)} onChange={(isChosen) => onToggle(id, isChosen)}>
                <span className="line-clamp-2 leading-tight">{title}</span>
              </CheckRow>
            </li>
          );
        })}
      </ul>
    </div>
  );
}
