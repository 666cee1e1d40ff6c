/*
 * Draws the label of one stock group, with its count, fold toggle and, for those who may edit, the
 * section menu. It also acts as a drop zone when no rows are there to take a dragged item. Folding
 * goes through the view, moves go straight to the stock action, and renaming or deleting opens a
 * dialog through show.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { ListLabel } from '../../../ui/layout/ListLabel.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import { zoneMarks } from './itemDropTarget.ts';
import { SectionActionsMenu } from './SectionActionsMenu.tsx';
import { moveSection } from './stockActions.ts';
import type { StockGroup } from './stockGroups.ts';
import type { StockListProps } from './stockListProps.ts';

interface SectionHeadProps extends StockListProps {
  group: StockGroup;
  /** An item is held over this section. */
  isTarget: boolean;
}

/** The label of a section. While it shows no rows, it takes a dragged item itself. */
export function SectionHead({ group, isTarget, stock, view, rights, show }: SectionHeadProps) {
  // The group of items without a section has no section object, so it gets a substitute title and
  // no menu.
  const { key, section, items } = group;
  const { sections } = stock;
  const toast = useToast();
  const isFolded = Boolean(view.foldedSections[key]);
  // An open section with 12 items is no zone. Folded, the same section becomes one, and so does an
  // open section with none. Without the right to edit there is no zone at all.
  const isZone = rights.canEdit && (isFolded || items.length === 0);
  // Does nothing without a section. The failure is caught here because the menu callbacks drop the
  // promise, and it would otherwise go unhandled.
  const move = (step: -1 | 1) =>
    section &&
    moveSection(sections, section, step).catch((failure) =>
      toast.error(tx('Не удалось переместить раздел'), describeError(failure)),
    );

  // The arrows are disabled by the place among all sections of the stock, not among the groups on
  // screen. The key of a group is compared with section ids there.
  return (
    <div
      {...(isZone && zoneMarks(key))}
      className={mergeClassNames('rounded-control', isZone && isTarget && 'bg-accent/12')}
    >
      <ListLabel
        title={section?.name ?? tx('Без раздела')}
        count={items.length}
        open={!isFolded}
        onToggle={() => view.toggleSection(key)}
      >
        {rights.canEdit && section && (
          <SectionActionsMenu
            disabledUp={sections[0]?.id === key}
            disabledDown={sections.at(-1)?.id === key}
            onUp={() => move(-1)}
            onDown={() => move(1)}
            onRename={() => show({ kind: 'section', section })}
            onDelete={() => show({ kind: 'deleteSection', section })}
          />
        )}
      </ListLabel>
      {/* A filter or a past day may have hidden what stands there. */}
      {isZone && !isFolded && view.filter === 'all' && !view.pastDay && (
        <p className="grid min-h-14 place-items-center rounded-card border border-border border-dashed px-3 text-muted text-small">
          {tx('Перетащите позицию в этот раздел.')}
        </p>
      )}
    </div>
  );
}
