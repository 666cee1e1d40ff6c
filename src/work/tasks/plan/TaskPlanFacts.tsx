/*
 * Lists the plan of a task as label and value pairs, read-only. The facts are first gathered as
 * plain text, those with no text are dropped, and if none is left nothing is rendered, not even an
 * empty list.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { repeatText } from '../../../core/tasks/repeatText.ts';
import type { RepeatRule, Task } from '../../../core/tasks/taskTypes.ts';

interface TaskPlanFactsProps {
  repeat: RepeatRule | null;
  hours: string;
  dependencies: readonly string[];
  tasks: readonly Task[];
}

/** When the task repeats, how long it takes and what it waits for, as far as that is set. */
export function TaskPlanFacts({ repeat, hours, dependencies, tasks }: TaskPlanFactsProps) {
  // A task that is no longer in `tasks` still gets a line, so the reader can see that something is
  // being waited for.
  const titleOf = (id: string) => tasks.find((task) => task.id === id)?.title ?? tx('Связанная задача недоступна');
  // Null, an empty string and the join of no titles are all falsy, so one filter covers the three.
  // Hours typed as "0" are a non-empty string and stay. Titles are joined by line breaks, which
  // `whitespace-pre-line` keeps visible.
  const facts = [
    { label: tx('Повторение'), text: repeat && repeatText(repeat) },
    { label: tx('Длительность, часы'), text: hours },
    { label: tx('После завершения задач'), text: dependencies.map(titleOf).join('\n') },
  ].filter(({ text }) => text);
  if (facts.length === 0) return null;
  return (
    <dl className="flex flex-col gap-1 px-3 text-small wrap-anywhere">
      {facts.map(({ label, text }) => (
        <div key={label} className="flex justify-between gap-3">
          <dt className="shrink-0 text-muted">{label}</dt>
          <dd className="whitespace-pre-line text-right">{text}</dd>
        </div>
      ))}
    </dl>
  );
}
