/*
 * Lets people be chosen for a task from a list that can be searched and narrowed by area. The
 * choice itself belongs to the parent: a click builds a new list of ids and hands it to onChange,
 * and the marks change when value comes back. Only the search text and the area are kept here.
 * AssigneePicker decides between a notice, the open list and the folded one, and PeopleList does
 * the filtering and toggling for both forms.
 */
import Check from 'lucide-react/icons/check';
import ChevronDown from 'lucide-react/icons/chevron-down';
import Users from 'lucide-react/icons/users';
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { AssigneeCandidate } from '../../../core/tasks/assignees/assigneeMatching.ts';
import { matchesSearch } from '../../../core/text/matchesSearch.ts';
import { Avatar } from '../../../ui/avatar/Avatar.tsx';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { SearchField } from '../../../ui/controls/SearchField.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';

interface AssigneePickerProps {
  options: readonly AssigneeCandidate[];
  /** The ids of the chosen people, in the order in which they were chosen. */
  value: readonly string[];
  onChange: (ids: string[]) => void;
  disabled?: boolean;
  /** Folded into a line with the names. */
  compact?: boolean;
}

export function AssigneePicker({ disabled = false, compact = false, ...list }: AssigneePickerProps) {
  // This goes before the check for an empty team and replaces the whole picker, so people already
  // chosen are not shown either.
  if (disabled) return <Notice text={tx('Нет прав назначать')} />;
  if (list.options.length === 0) return <Notice text={tx('В команде пока никого нет')} />;
  if (!compact) return <PeopleList {...list} />;
  // The names follow the order of the options, not of the choice. An id with no matching option
  // adds no name, and if none is left the line invites to choose.
  const chosen = list.options.filter(({ id }) => list.value.includes(id)).map(({ label }) => label);
  return (
    <details className="group rounded-control border border-border bg-card">
      <summary className="flex min-h-11 list-none items-center gap-2 rounded-control px-3 py-1.5 [&::-webkit-details-marker]:hidden">
        <Users size={16} aria-hidden className="shrink-0 text-muted" />
        <span className="min-w-0 flex-1 truncate">{chosen.join(', ') || tx('Выбрать участников')}</span>
        <ChevronDown size={16} aria-hidden className="shrink-0 text-muted transition-transform group-open:rotate-180" />
      </summary>
      <PeopleList {...list} />
    </details>
  );
}

const Notice = ({ text }: { text: string }) => (
  <p className="rounded-control bg-sunken px-3.5 py-3 text-muted text-small">{text}</p>
);

/** So many people are found by looking. */
const SEARCH_FROM = 6;

function PeopleList({ options, value, onChange }: Pick<AssigneePickerProps, 'options' | 'value' | 'onChange'>) {
  // Folding the details element only hides the list, so the search and the area are still set when
  // it is opened again.
  const [search, setSearch] = useState('');
  const [area, setArea] = useState('');
  // Areas without repeats; a person without one gives an empty string, which is dropped. Север,
  // none, Север, Юг become Север and Юг, enough for the row of buttons. A single area would not
  // show it, as there is nothing to narrow.
  const areas = [...new Set(options.map(({ uchastok }) => uchastok ?? ''))].filter(Boolean);
  // Both conditions must hold. An empty area lets everybody through, while a chosen one also hides
  // people who have none.
  const shown = options.filter(
    ({ label, name, uchastok }) => (!area || uchastok === area) && matchesSearch(search, label, name, uchastok),
  );
  // Works on value and not on the people shown, so those hidden by the filter stay chosen. New ids
  // go to the end to keep the order of choice: taking a out of a, b leaves b, and choosing it
  // again gives b, a.
  const toggle = (id: string) =>
    onChange(value.includes(id) ? value.filter((chosen) => chosen !== id) : [...value, id]);

  return (
    <div className="flex flex-col gap-2 px-1.5 pb-1.5">
      {options.length >= SEARCH_FROM && (
        <div className="flex">
          <SearchField
            compact
            allTabs={false}
            value={search}
            onChange={setSearch}
            placeholder={tx('Поиск участника…')}
          />
        </div>
      )}
      {areas.length > 1 && (
        <div className="flex flex-wrap gap-x-2 gap-y-3 py-1.5">
          {areas.map((name) => (
            <button
              key={name}
              type="button"
              aria-pressed={name === area}
              onClick={() => setArea(name === area ? '' : name)}
              className={mergeClassNames(CHIP_CLASS, name === area && CHIP_ACTIVE_CLASS)}
            >
              {tx(name)}
            </button>
          ))}
        </div>
      )}
      {shown.length === 0 && <p className="py-3 text-muted text-small">{tx('Никого не найдено')}</p>}
      <ul className="max-h-72 overflow-y-auto">
        {shown.map((person) => (
          <li key={person.id}>
            <PersonToggle person={person} isChosen={value.includes(person.id)} onClick={() => toggle(person.id)} />
          </li>
        ))}
      </ul>
    </div>
  );
}

interface PersonToggleProps {
  person: AssigneeCandidate;
  isChosen: boolean;
  onClick: () => void;
}

/**
 * A person who cannot see tasks gets a warning but can still be chosen. The check mark is hidden
 * without giving up its space, so the row does not shift when it is toggled.
 */
function PersonToggle({ person, isChosen, onClick }: PersonToggleProps) {
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      onClick={onClick}
      className={mergeClassNames(
        'flex min-h-11 w-full items-center gap-2.5 rounded-control px-2 text-left hover:bg-sunken',
        isChosen && 'font-semibold',
      )}
    >
      <Avatar name={person.label} {...person.face} size={24} />
      <span className="min-w-0 flex-1 truncate">{person.label}</span>
      {person.seesNoTasks && (
        <span className="shrink-0 font-normal text-caption text-warning">{tx('раздел «Задачи» закрыт')}</span>
      )}
      {person.uchastok && (
        <span className="shrink-0 rounded-chip bg-sunken px-2 py-0.5 font-normal text-caption text-muted">
          {tx(person.uchastok)}
        </span>
      )}
      <Check size={18} aria-hidden className={`shrink-0 text-accent-text ${isChosen ? '' : 'invisible'}`} />
    </button>
  );
}
