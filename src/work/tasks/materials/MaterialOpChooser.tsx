import { translateLabels } from '../../../core/i18n/translate.ts';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { RESOURCE_OP_OPTIONS } from '../../../core/tasks/description/resourceLines.ts';
import type { ResourceOp } from '../../../core/tasks/materials/resourceLine.ts';
import { DropdownSelect } from '../../../ui/controls/DropdownSelect.tsx';
import { CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';

interface MaterialOpChooserProps {
  value: ResourceOp;
  onChange: (op: ResourceOp) => void;
}

/** What happens to a material when the task is done. */
export function MaterialOpChooser({ value, onChange }: MaterialOpChooserProps) {
  const { tx } = useLanguage();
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
