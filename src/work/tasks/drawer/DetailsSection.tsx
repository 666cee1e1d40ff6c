/*
 * Draws the foldable details of an open task card: description, place, materials, steps with their
 * schedule, and status. Values shown in the controls come from edit.form and go back through
 * edit.change, while edit.stored decides which sections start open. A call to view the steps,
 * counted in stepsCalls, rebuilds the section so that it opens. The description also has a save of
 * its own through card.saveCard.
 */
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import type { ChecklistItem } from '../../../core/tasks/taskTypes.ts';
import type { TaskStatus } from '../../../core/tasks/taskVocabulary.ts';
import { CheckRow } from '../../../ui/controls/CheckRow.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { InlineEdit } from '../../../ui/controls/InlineEdit.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { MaterialLinesEditor } from '../materials/MaterialLinesEditor.tsx';
import { useTakenMaterials } from '../materials/movedMaterials.ts';
import { TaskPlanEditor } from '../plan/TaskPlanEditor.tsx';
import { TASK_STATUS_OPTIONS } from '../taskOptions.ts';
import { PlaceFields } from './PlaceFields.tsx';
import { StepsInView } from './StepsInView.tsx';
import type { TaskCard } from './useTaskCard.ts';

export function DetailsSection({ card }: { card: TaskCard }) {
  const { task, tasks, edit, stock, stepsCalls } = card;
  const { form, change, stored } = edit;
  // The null stands for a task without stored lines. Lines that were only typed into the form
  // don't count here.
  const taken = useTakenMaterials(stored.resLines.length > 0 ? task.id : null);
  const setDescription = (description: string) => change({ description });
  // A new key makes React build the section afresh, which is what lets defaultOpen take effect
  // again: it is read as a starting value. At 0 calls it is undefined and the section's own
  // default applies; at 1 it is true. Local state inside is lost on the way, but the typed values
  // live in card.edit and survive. The inner sections look at stored, so typing the first step or
  // clearing the place doesn't change their starting value. The materials editor's resetKey
  // changes with the task or with edit.version.
  return (
    <CollapsibleSection
      key={stepsCalls}
      title={tx('Дополнительные детали')}
      summary={countSteps(form.checklist)}
      defaultOpen={stepsCalls > 0 || undefined}
    >
      <div className="flex flex-col gap-4 pt-1">
        <InlineEdit
          multiline
          label={tx('Описание')}
          value={form.description}
          onType={setDescription}
          onSave={card.saveCard}
        />
        <CollapsibleSection
          title={tx('Место и контакт')}
          defaultOpen={Boolean(stored.objectContext || stored.clientContext)}
        >
          <PlaceFields object={form.objectContext} client={form.clientContext} onChange={change} />
        </CollapsibleSection>
        <CollapsibleSection title={tx('Материалы для задачи')} defaultOpen={stored.resLines.length > 0}>
          <MaterialLinesEditor
            {...stock}
            resetKey={`${task.id}:${edit.version}`}
            lines={form.resLines}
            taken={taken}
            onChange={(resLines) => change({ resLines })}
          />
        </CollapsibleSection>
        <CollapsibleSection title={tx('Шаги и расписание')} defaultOpen={stored.checklist.length > 0}>
          <StepsInView calls={stepsCalls} />
          <TaskPlanEditor
            checklist={form.checklist}
            onChecklist={(checklist) => change({ checklist })}
            repeat={form.repeat}
            onRepeat={(repeat) => change({ repeat })}
            hours={form.hours}
            onHours={(hours) => change({ hours })}
            dependencies={form.dependencies}
            onDependencies={(dependencies) => change({ dependencies })}
            tasks={tasks}
            taskId={task.id}
          />
          {form.repeat && (
            <CheckRow checked={form.moveOnly} onChange={(moveOnly) => change({ moveOnly })} className="mt-2">
              {tx('Перенести только этот повтор, сохранив расписание серии')}
            </CheckRow>
          )}
        </CollapsibleSection>
        <StatusField
          status={form.status}
          onChange={(status) => change({ status })}
          followsAnswers={form.assigneeIds.length > 0}
        />
      </div>
    </CollapsibleSection>
  );
}

/**
 * Counts the form's steps, so a tick shows in the summary before it is saved: 2 ticked of 5 gives
 * "Шаги 2/5". With no steps it returns undefined, and the section has no summary instead of "0/0".
 */
function countSteps(steps: readonly ChecklistItem[]): string | undefined {
  if (steps.length === 0) return;
  return tx('Шаги {done}/{all}', { done: steps.filter(({ done }) => done).length, all: steps.length });
}

interface StatusFieldProps {
  status: TaskStatus;
  onChange: (status: TaskStatus) => void;
  /**
   * True as soon as the form has one assignee, even before saving. The status then can't be chosen
   * by hand, and a note under the select says why.
   */
  followsAnswers: boolean;
}

function StatusField({ status, onChange, followsAnswers }: StatusFieldProps) {
  // The cast only informs the compiler, so that onChange yields a TaskStatus; nothing is checked
  // at run time. TASK_STATUS_OPTIONS must therefore hold nothing but valid statuses.
  return (
    <Field label={tx('Статус')}>
      {(id) => (
        <>
          <Select
            id={id}
            value={status}
            onChange={onChange}
            options={translateLabels(TASK_STATUS_OPTIONS as { value: TaskStatus; label: string }[])}
            disabled={followsAnswers}
          />
          {followsAnswers && (
            <p className="mt-1.5 text-muted text-small">{tx('Статус меняется по ответам исполнителей.')}</p>
          )}
        </>
      )}
    </Field>
  );
}
