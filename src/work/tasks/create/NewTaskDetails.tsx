/*
 * Draws the optional part of the new task form: description, priority, plan, materials, place and
 * contact. It holds no state of its own: values come down in form, and each edit goes up through
 * onChange as a patch with the one field that changed. The materials and place sections choose
 * from the form itself whether they start open, while the outer section is told by isOpen.
 */
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { MaterialLinesEditor } from '../materials/MaterialLinesEditor.tsx';
import type { MaterialPickerData } from '../materials/useMaterialPickerData.ts';
import { TaskPlanEditor } from '../plan/TaskPlanEditor.tsx';
import { TASK_PRIORITY_OPTIONS } from '../taskOptions.ts';
import type { NewTaskForm } from './newTaskForm.ts';

interface NewTaskDetailsProps {
  form: NewTaskForm;
  /**
   * The receiver has to merge the patch into the form it holds. A patch such as { hours } names no
   * other field, so replacing the form with it would lose the title and everything else.
   */
  onChange: (fields: Partial<NewTaskForm>) => void;
  /**
   * Passed to the plan editor as the tasks that a dependency can be chosen from.
   */
  tasks: readonly Task[];
  /**
   * Spread into the materials editor, so its keys become that editor's props. The explicit
   * resetKey, lines and onChange come after the spread and win over keys of the same name.
   */
  stock: MaterialPickerData;
  materialsTitle: string;
  /**
   * Handed unchanged to the materials editor. The dialog builds it from the workspace id, so it
   * changes with the space and not with each keystroke.
   */
  resetKey: string;
  /**
   * Concerns the outer section only. With isOpen true, one material line and no place or contact,
   * the materials section starts open and the place section starts closed.
   */
  isOpen: boolean;
}

export function NewTaskDetails(props: NewTaskDetailsProps) {
  const { form, onChange, tasks, stock, materialsTitle, resetKey, isOpen } = props;
  // Place and contact are plain strings in the form, and Boolean(a || b) is false only when both
  // are empty. Controls inside a Field take the id handed to the render function, which ties the
  // label to its input.
  return (
    <CollapsibleSection title={tx('Описание и дополнительные детали')} defaultOpen={isOpen}>
      <div className="flex flex-col gap-4 pt-1">
        <Field label={tx('Описание')}>
          {(id) => (
            <TextArea
              id={id}
              rows={2}
              placeholder={tx('Что важно знать для выполнения?')}
              value={form.description}
              onChange={(description) => onChange({ description })}
            />
          )}
        </Field>
        <Field label={tx('Приоритет')}>
          {(id) => (
            <Select
              id={id}
              value={form.priority}
              onChange={(priority) => onChange({ priority })}
              options={translateLabels(TASK_PRIORITY_OPTIONS)}
            />
          )}
        </Field>
        <TaskPlanEditor
          checklist={form.checklist}
          onChecklist={(checklist) => onChange({ checklist })}
          repeat={form.repeat}
          onRepeat={(repeat) => onChange({ repeat })}
          hours={form.hours}
          onHours={(hours) => onChange({ hours })}
          dependencies={form.dependencies}
          onDependencies={(dependencies) => onChange({ dependencies })}
          tasks={tasks}
        />
        <CollapsibleSection title={materialsTitle} defaultOpen={form.resLines.length > 0}>
          <p className="mb-3 text-muted text-small">
            {tx('Только позиции этого пространства. Указанное движение будет проведено при завершении задачи.')}
          </p>
          <MaterialLinesEditor
            {...stock}
            resetKey={resetKey}
            lines={form.resLines}
            onChange={(resLines) => onChange({ resLines })}
          />
        </CollapsibleSection>
        <CollapsibleSection
          title={tx('Место и контакт')}
          defaultOpen={Boolean(form.objectContext || form.clientContext)}
        >
          <div className="flex flex-col gap-3">
            <Field label={tx('Адрес или место')}>
              {(id) => (
                <TextInput
                  id={id}
                  placeholder={tx('Где нужно выполнить дело')}
                  value={form.objectContext}
                  onChange={(objectContext) => onChange({ objectContext })}
                />
              )}
            </Field>
            <Field label={tx('Контакт')}>
              {(id) => (
                <TextInput
                  id={id}
                  placeholder={tx('Имя и способ связи')}
                  value={form.clientContext}
                  onChange={(clientContext) => onChange({ clientContext })}
                />
              )}
            </Field>
          </div>
        </CollapsibleSection>
      </div>
    </CollapsibleSection>
  );
}
