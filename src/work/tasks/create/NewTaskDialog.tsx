/*
 * Shows the sheet in which a task is created, with title, due date and assignees in front and the
 * rest folded into the details. The workspace picks the wording and supplies the materials, whose
 * assets go into useNewTask for its checks. That hook owns the form, so every control here reads
 * from form and writes through change. Submitting the sheet and pressing the button both run the
 * same create, and closing and cancelling share the same close.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../../core/workspace/workspaceKind.ts';
import { RestoredDraftNotice } from '../../../ui/cards/RestoredDraftNotice.tsx';
import { CompactDueDatePicker } from '../../../ui/controls/DueDatePicker.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { FormButtons } from '../../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../../ui/layout/WorkspaceKindLine.tsx';
import { AssigneePicker } from '../assignees/AssigneePicker.tsx';
import { useMaterialPickerData } from '../materials/useMaterialPickerData.ts';
import { CREATE_WORDING_TEXTS } from './createWording.ts';
import { NewTaskDetails } from './NewTaskDetails.tsx';
import type { NewTaskDialogProps } from './newTaskDialogProps.ts';
import { useNewTask } from './useNewTask.ts';

/** Asks what has to be done and when; everything else can wait. */
export function NewTaskDialog(props: NewTaskDialogProps) {
  const { open, workspaceId, peopleOptions, canAssign, tasks } = props;
  const { workspaces } = useWorkspace();
  // With workspaceId null or not in the list, find gives undefined, and workspaceKind still has to
  // answer with a key of the table, since the wording is read without a check below.
  const wording = CREATE_WORDING_TEXTS[workspaceKind(workspaces.find((space) => space.id === workspaceId))];
  // Called before useNewTask because the assets it returns are an argument there.
  const stock = useMaterialPickerData(workspaceId, open);
  const { form, change, restored, isCreating, create, close, discard } = useNewTask(props, stock.assets);
  // A title of spaces trims to '' and keeps the button off. The hook's create tests the title
  // again, so it doesn't depend on this flag.
  const canCreate = !isCreating && form.title.trim() !== '';

  // The assignee picker needs both the right to assign and at least two people: with a single
  // candidate there is no choice to offer. The details start open only for a restored draft that
  // has a description, steps, material lines or a repeat, so that restored content isn't hidden; a
  // fresh form has restored undefined and starts folded.
  return (
    <SheetDialog
      open={open}
      onClose={close}
      title={tx(wording.title)}
      subtitle={<WorkspaceKindLine workspaceId={workspaceId} />}
      onSubmit={create}
      canSubmit={canCreate}
      footer={
        <FormButtons label={tx('Создать')} canSubmit={canCreate} busy={isCreating} onSubmit={create} onCancel={close} />
      }
    >
      <div className="flex flex-col gap-3">
        {restored && <RestoredDraftNotice onDiscard={discard} />}
        <Field label={tx('Что нужно сделать?')}>
          {(id) => (
            <TextInput
              id={id}
              value={form.title}
              onChange={(title) => change({ title })}
              placeholder={tx(wording.placeholder)}
            />
          )}
        </Field>
        <div>
          <FieldLabel>{tx('Срок выполнения')}</FieldLabel>
          <CompactDueDatePicker
            value={form.dueDate}
            onChange={(dueDate) => change({ dueDate })}
            disabled={isCreating}
          />
        </div>
        {canAssign && peopleOptions.length > 1 && (
          <div>
            <FieldLabel>{tx(wording.assignees)}</FieldLabel>
            <AssigneePicker
              compact
              options={peopleOptions}
              value={form.assigneeIds}
              onChange={(assigneeIds) => change({ assigneeIds })}
            />
          </div>
        )}
        <NewTaskDetails
          form={form}
          onChange={change}
          tasks={tasks}
          stock={stock}
          materialsTitle={tx(wording.materials)}
          resetKey={workspaceId ?? 'new'}
          isOpen={Boolean(
            restored?.description || restored?.checklist.length || restored?.resLines.length || restored?.repeat,
          )}
        />
      </div>
    </SheetDialog>
  );
}
