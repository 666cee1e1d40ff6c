/*
 * Lets the user pick one due date and one priority and writes both to all the selected tasks
 * through `applyBulkPlan`. Only the chosen values live here, in `plan`; the selection, the task
 * rows and the open state belong to the parent. After a successful write a toast appears and
 * `onApplied` runs. The dialog doesn't close itself then, so the parent has to do it there if it
 * should go away.
 */
import { useState } from 'react';
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { CompactDueDatePicker } from '../../../ui/controls/DueDatePicker.tsx';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import { TASK_PRIORITY_OPTIONS } from '../taskOptions.ts';
import { applyBulkPlan, type BulkPlan } from './bulkPlan.ts';

interface BulkPlanDialogProps {
  open: boolean;
  onClose: () => void;
  workspaceId: string;
  /**
   * Each id needs its task in `rows`; if one is absent, `applyBulkPlan` throws before anything is
   * sent.
   */
  selectedIds: readonly string[];
  /** The tasks as they were when the dialog opened: what has changed since is not overwritten. */
  rows: readonly Task[];
  onApplied: () => void;
}

export function BulkPlanDialog({ open, onClose, workspaceId, selectedIds, rows, onApplied }: BulkPlanDialogProps) {
  const toast = useToast();
  // Both values are sent even when the user touched neither: pressing the button at once asks for
  // no due date and normal priority on the whole selection.
  const [plan, setPlan] = useState<BulkPlan>({ due: '', priority: 'normal' });
  const { isBusy, run } = useAction();

  // The toast and `onApplied` stand after the await, so a refused or failed write reaches neither
  // of them and goes to `run` with its own message.
  const apply = () =>
    run(tx('Не удалось изменить задачи'), async () => {
      await applyBulkPlan(workspaceId, selectedIds, rows, plan);
      toast.success(tx('Задачи обновлены'));
      onApplied();
    });

  // Closing is ignored while the write runs, so its result still finds the dialog open. An empty
  // selection disables the button.
  return (
    <SheetDialog
      open={open}
      onClose={() => !isBusy && onClose()}
      title={tx('Изменить выбранные')}
      footer={
        <Button className="w-full" disabled={isBusy || selectedIds.length === 0} onClick={apply}>
          {isBusy ? <InlineLoader size={18} /> : tx('Применить ко всем')}
        </Button>
      }
    >
      <div className="flex flex-col gap-4">
        <p className="text-muted">
          {tx('Один срок и приоритет будут применены ко всем выбранным задачам.')} ({selectedIds.length})
        </p>
        <div>
          <FieldLabel>{tx('Срок')}</FieldLabel>
          <CompactDueDatePicker value={plan.due} onChange={(due) => setPlan({ ...plan, due })} disabled={isBusy} />
        </div>
        <div>
          <FieldLabel htmlFor="bulk-priority">{tx('Приоритет')}</FieldLabel>
          <Select
            id="bulk-priority"
            value={plan.priority}
            options={translateLabels(TASK_PRIORITY_OPTIONS)}
            disabled={isBusy}
            onChange={(priority) => setPlan({ ...plan, priority })}
          />
        </div>
      </div>
    </SheetDialog>
  );
}
