/*
 * Shows one member's rights as chips: editing, work area and sections, with key renewal and
 * removal below. Nothing is stored here; each click goes to the shared actions, and the chips
 * change when a new row arrives. Someone who has not joined yet gets the edit right and removal
 * alone, since the other groups need an active membership.
 */
import Check from 'lucide-react/icons/check';
import type { ReactNode } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { normalizeWorkArea, WORK_AREA_PRESETS } from '../../core/tasks/taskVocabulary.ts';
import { MEMBER_SECTIONS, type TeamMember } from '../../core/workspace/members.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { openSections } from './memberRules.ts';
import type { MemberActions } from './useMemberActions.ts';

interface MemberRightsSheetProps {
  row: TeamMember;
  /**
   * Without a name the title is the general word for rights.
   */
  name: string | undefined;
  open: boolean;
  actions: MemberActions;
  /**
   * Also handed to askToRemove, so that a removal can close the sheet.
   */
  onClose: () => void;
}

export function MemberRightsSheet({ row, name, open, actions, onClose }: MemberRightsSheetProps) {
  const { tx } = useLanguage();
  const isActive = row.status === 'active';
  // Normalized so that the stored value can be compared with the presets by plain equality.
  const workArea = normalizeWorkArea(row.uchastok);
  // A plain function that returns a button, not a component. The label is the key, so labels
  // within one mapped group must differ. For work areas, a press on the chosen chip sends null and
  // clears it, while a press on another chip sends that area, so at most one is on. Sections are
  // toggled one by one, and several can be on together.
  const chip = (label: string, isOn: boolean, onClick: () => void) => (
    <button
      key={label}
      type="button"
      aria-pressed={isOn}
      disabled={actions.isBusy}
      onClick={onClick}
      className={mergeClassNames(CHIP_CLASS, isOn && CHIP_ACTIVE_CLASS)}
    >
      {isOn && <Check size={14} aria-hidden />}
      {label}
    </button>
  );

  return (
    <SheetDialog open={open} title={name || tx('Права')} onClose={onClose}>
      <div className="flex flex-col gap-4">
        <ChipGroup label={tx('Изменение общих записей')}>
          {chip(tx('Редактор'), row.can_edit, () => actions.askForEditRight(row, true))}
          {chip(tx('Участник'), !row.can_edit, () => actions.askForEditRight(row, false))}
        </ChipGroup>
        {isActive && (
          <>
            <ChipGroup label={tx('Статус')}>
              {WORK_AREA_PRESETS.map((area) =>
                chip(tx(area, { context: 'member' }), area === workArea, () =>
                  actions.setWorkArea(row, area === workArea ? null : area),
                ),
              )}
            </ChipGroup>
            <ChipGroup label={tx('Доступ к разделам')}>
              {MEMBER_SECTIONS.map(({ id, label }) =>
                chip(tx(label), openSections(row).includes(id), () => actions.toggleSection(row, id)),
              )}
              <p className="w-full text-muted text-small">{tx('«Материалы» открывают и склад, и кассу.')}</p>
            </ChipGroup>
          </>
        )}
        <div className="flex flex-col gap-2">
          {isActive && row.member_id && (
            <Button variant="secondary" onClick={() => actions.askForNewKeys(row)}>
              {tx('Обновить ключи')}
            </Button>
          )}
          <Button variant="dangerText" onClick={() => actions.askToRemove(row, onClose)}>
            {tx('Удалить из пространства')}
          </Button>
        </div>
      </div>
    </SheetDialog>
  );
}

/**
 * A fieldset with a legend gives the chips a group name that screen readers announce.
 */
function ChipGroup({ label, children }: { label: string; children: ReactNode }) {
  return (
    <fieldset className="flex min-w-0 flex-wrap gap-2.5">
      <legend className="mb-2 font-medium text-muted text-small">{label}</legend>
      {children}
    </fieldset>
  );
}
