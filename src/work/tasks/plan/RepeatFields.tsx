/*
 * Edits the rule by which a task repeats: how often, at what interval and until when. The parent
 * owns the rule, and a change sends it a whole new one built from the current one. Choosing not to
 * repeat sends null, which also hides the interval and the end date.
 */
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import { REPEAT_OPTIONS } from '../../../core/tasks/repeatText.ts';
import type { RepeatRule } from '../../../core/tasks/taskTypes.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { FieldLabel } from '../../../ui/controls/FieldLabel.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';

interface RepeatFieldsProps {
  /**
   * Null means that the task doesn't repeat; the select then shows its `none` option.
   */
  rule: RepeatRule | null;
  onChange: (rule: RepeatRule | null) => void;
}

export function RepeatFields({ rule, onChange }: RepeatFieldsProps) {
  // A change of frequency carries the interval and the end date over, so a rule with interval 3
  // keeps its 3. A rule made from nothing starts at 1. `??` replaces only a missing interval, so
  // one emptied to 0 stays 0. Going through `none` loses both values, since null has no room for
  // them.
  const choose = (frequency: (typeof REPEAT_OPTIONS)[number]['value']) =>
    onChange(
      frequency === 'none'
        ? null
        : { frequency, interval: rule?.interval ?? 1, ...(rule?.until && { until: rule.until }) },
    );
  // Clearing the date removes the `until` key instead of leaving an empty string in the rule. The
  // rule can't be null here, because the date field is rendered only when there is one.
  const endAt = (until: string) => {
    const { until: _, ...endless } = rule!;
    onChange(until ? { ...endless, until } : endless);
  };

  return (
    <div className="flex flex-col gap-3">
      <Field label={tx('Повторение')}>
        {(id) => (
          <Select
            id={id}
            value={rule?.frequency ?? 'none'}
            onChange={choose}
            options={translateLabels(REPEAT_OPTIONS)}
          />
        )}
      </Field>
      {rule && (
        <>
          <div className="grid grid-cols-[1fr_2fr] gap-3">
            <div>
              <FieldLabel>{tx('Интервал')}</FieldLabel>
              <TextInput
                type="number"
                inputMode="numeric"
                min={1}
                max={365}
                aria-label={tx('Интервал повторения')}
                // An emptied field is 0, which the form refuses when it saves.
                value={rule.interval ? String(rule.interval) : ''}
                onChange={(text) => onChange({ ...rule, interval: Number(text) })}
              />
            </div>
            <div>
              <FieldLabel>{tx('До даты включительно')}</FieldLabel>
              <TextInput type="date" aria-label={tx('Конец повторения')} value={rule.until ?? ''} onChange={endAt} />
            </div>
          </div>
          <p className="text-muted text-small">
            {tx(
              'Следующее дело появится после завершения текущего. Изменения действуют на текущий и будущие повторы. Чтобы пропустить один срок, перенесите его. Чтобы закончить серию, выберите «Не повторять».',
            )}
          </p>
        </>
      )}
    </div>
  );
}
