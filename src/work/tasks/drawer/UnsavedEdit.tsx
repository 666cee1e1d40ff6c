/*
 * Lists the fields in which a leftover form differs from the row it was started on, with buttons
 * to copy the new texts or discard the draft. `taskChanges` finds the differences and
 * `activityDetailItems` words them, so they read as they do in the activity log.
 */
import { activityDetailItems } from '../../../core/activity/describeActivity.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { CopyButton } from '../../../ui/controls/CopyButton.tsx';
import { taskChanges } from './taskChanges.ts';
import { formOfTask } from './taskForm.ts';
import type { TaskCard } from './useTaskCard.ts';

/** What the person typed and had not saved when somebody else closed the task. The editor has it again once it opens. */
export function UnsavedEdit({ card }: { card: TaskCard }) {
  const { tx, lang } = useLanguage();
  const { form, baseline, discard } = card.edit;
  // The baseline is turned into a form with the draft's own assignees, so the two sides agree on
  // them and only fields of the task's row are compared. The old value is dropped, as only the
  // typed text is to be rescued.
  const changes = taskChanges(formOfTask(baseline, form.assigneeIds), form, card.tasks).map(({ field, value }) => {
    // The first item names the field and must be there; the second may be missing, and then a dash
    // stands for the text.
    const [name, text] = activityDetailItems({ field, value }, lang);
    return { name: name.value, text: text?.value ?? '—' };
  });
  if (changes.length === 0) return null;

  return (
    <section className="flex flex-col gap-2 rounded-card bg-accent/12 p-3.5">
      <p className="font-medium">{tx('Задачу закрыли, пока вы её меняли. Несохранённое осталось в черновике:')}</p>
      <dl className="flex flex-col gap-1.5">
        {changes.map(({ name, text }) => (
          <div key={name}>
            <dt className="text-caption text-muted">{name}</dt>
            <dd className="whitespace-pre-line wrap-anywhere">{text}</dd>
          </div>
        ))}
      </dl>
      <div className="flex flex-wrap items-center gap-x-5">
        <CopyButton value={changes.map(({ text }) => text).join('\n')} copyLabel={tx('Скопировать')} />
        <button type="button" onClick={discard} className="min-h-11 font-semibold text-accent-text text-small">
          {tx('Удалить черновик')}
        </button>
      </div>
    </section>
  );
}
