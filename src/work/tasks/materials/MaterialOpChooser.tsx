/*
 * Shows the operation of one material as a chip that opens a menu of operations, or as plain text
 * when it cannot be changed. The value belongs to the caller, and a choice is only passed on
 * through onChange.
 */
import { translateLabels } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { RESOURCE_OP_OPTIONS } from '../../../core/tasks/description/resourceLines.ts';
import { materialOpLabel } from '../../../core/tasks/materials/materialRows.ts';
import type { ResourceOp } from '../../../core/tasks/materials/resourceLine.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';

interface MaterialOpChooserProps {
  value: ResourceOp;
  onChange: (op: ResourceOp) => void;
  disabled?: boolean;
}

/** What happens to a material when the task is done. */
export function MaterialOpChooser({ value, onChange, disabled = false }: MaterialOpChooserProps) {
  // Called before the early return, because React needs the same hooks in the same order when
  // disabled changes.
  const { tx } = useLanguage();
  // The same chip class is used in both cases, so the row looks alike when locked.
  if (disabled) return <span className={CHIP_CLASS}>{materialOpLabel(value)}</span>;
  return (
    <DropdownSelect
      label={tx('Операция')}
      value={value}
      options={translateLabels(RESOURCE_OP_OPTIONS as { value: ResourceOp; label: string }[])}
      onChange={onChange}
      menuMinWidth={140}
      triggerClassName={CHIP_CLASS}
    />
  );
}
