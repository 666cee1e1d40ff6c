import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import type { ChecklistItem, RepeatRule, Task } from '../../../core/tasks/taskTypes.ts';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { ChecklistEditor } from './ChecklistEditor.tsx';
import { DependencyList } from './DependencyList.tsx';
import { DurationField } from './DurationField.tsx';
import { RepeatFields } from './RepeatFields.tsx';

interface TaskPlanEditorProps {
  checklist: readonly ChecklistItem[];
  onChecklist: (items: ChecklistItem[]) => void;
  repeat: RepeatRule | null;
  onRepeat: (rule: RepeatRule | null) => void;
  /** Hours as typed. */
  hours: string;
  onHours: (text: string) => void;
  dependencies: readonly string[];
  onDependencies: (taskIds: string[]) => void;
  /** What the task may wait for. */
  tasks: readonly Task[];
  /** Missing for a task that is being created. */
  taskId?: string;
}

/** The steps of a task, when it repeats, how long it takes and what it waits for. */
export function TaskPlanEditor(props: TaskPlanEditorProps) {
  const { tx } = useLanguage();
  const { checklist, onChecklist, repeat, onRepeat, hours, onHours, dependencies, onDependencies, tasks, taskId } =
    props;
  const isPlanned = Boolean(repeat || hours || dependencies.length > 0);
  return (
    <div className="flex flex-col gap-3">
      <ChecklistEditor items={checklist} onChange={onChecklist} />
      <CollapsibleSection title={tx('Расписание и зависимости')} defaultOpen={isPlanned}>
        <div className="flex flex-col gap-4 pt-1">
          <RepeatFields rule={repeat} onChange={onRepeat} />
          <DurationField hours={hours} onChange={onHours} />
          <DependencyList tasks={tasks} taskId={taskId} chosen={dependencies} onChange={onDependencies} />
        </div>
      </CollapsibleSection>
    </div>
  );
}
