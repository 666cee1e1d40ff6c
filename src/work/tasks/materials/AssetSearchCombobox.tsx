/*
 * Draws a text field with a list of stock items below it, and hands the item taken to the caller.
 * The text itself lives with the caller: typing goes out through onQuery, comes back as query, and
 * the sections are filtered by it while the list is open. The result is cut to a maximum and
 * flattened, and an item's index in that flat array is its place. Arrow keys, Enter, the highlight
 * and the option ids all speak of places, so the list has to be drawn in the very order in which
 * it was flattened. Enter and a click both end in pick.
 */
import Search from 'lucide-react/icons/search';
import { type KeyboardEvent, useId, useMemo, useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { groupPickerItems, type PickerItem, type SectionGroup } from '../../../core/warehouse/pickerItems.ts';
import { isLowStock } from '../../../core/warehouse/stockItems.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../../core/workspace/workspaceKind.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { FIELD_CLASS } from '../../../ui/controls/fieldClasses.ts';
import { isImeComposing, SEARCH_INPUT_PROPS } from '../../../ui/controls/typingProfiles.ts';
import { AnchoredPopover } from '../../../ui/dialogs/AnchoredPopover.tsx';
import type { MaterialPickerData } from './useMaterialPickerData.ts';

interface AssetSearchComboboxProps extends MaterialPickerData {
  query: string;
  onQuery: (text: string) => void;
  onPick: (item: PickerItem) => void;
  disabled?: boolean;
}

/** More are found by typing, not by scrolling. */
const SHOWN_MAX = 100;

/** A field that finds an item of the stock by its name or by its section's. */
export function AssetSearchCombobox({ assets, sections, disabled = false, ...props }: AssetSearchComboboxProps) {
  const { query, onQuery, onPick } = props;
  const listId = useId();
  const field = useRef<HTMLInputElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  /** The place to which the arrow keys have led. */
  const [chosen, setChosen] = useState<number | null>(null);
  // The kind of workspace changes nothing but the hint, which serves both as placeholder and as
  // accessible name.
  const isTeam = workspaceKind(useWorkspace().currentWorkspace) === 'team';
  // While the list is closed the stock is not searched at all, so items is empty then; code that
  // reads it has to bear that.
  const groups = useMemo(
    () => (isOpen ? firstItems(groupPickerItems(assets, sections, query)) : []),
    [isOpen, assets, sections, query],
  );
  // Places run on across sections: with 3 items in the first and 2 in the second, the second
  // section starts at place 3.
  const items = groups.flatMap((group) => group.items);
  // «Мука» is not the «Кукурузная мука» that stands above it.
  const typed = normalizeText(query);
  // A place reached by arrow keys wins. Otherwise the item whose whole name equals the text is
  // marked, and when there is none findIndex gives -1, which is raised to 0, the first item. The
  // place can lie outside the list when the list is empty or has shrunk, so items[marked] is
  // tested before use.
  const marked =
    chosen ??
    Math.max(
      0,
      items.findIndex(({ name }) => normalizeText(name) === typed),
    );
  const hint = tx(isTeam ? 'Найти позицию на складе' : 'Найти вещь в этом пространстве');

  const pick = (item: PickerItem) => {
    onPick(item);
    setIsOpen(false);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // During composition Enter and the arrows belong to the input method; taking them here would
    // pick an item in the middle of a word.
    if (isImeComposing(event)) return;
    if (event.key === 'Enter') {
      // Prevented even when nothing can be picked, so that Enter in this field does not submit a
      // form around it.
      event.preventDefault();
      if (isOpen && items[marked]) pick(items[marked]);
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      // Otherwise the caret would jump to the start or end of the text.
      event.preventDefault();
      setIsOpen(true);
      const step = event.key === 'ArrowDown' ? 1 : -1;
      // The ends hold and do not wrap: with 5 items, down from place 4 gives min(4, 5) = 4. If the
      // list was closed, items is still empty in this render, so min gives -1, max lifts it to 0,
      // and the list opens at its first item.
      setChosen(Math.max(0, Math.min(items.length - 1, marked + step)));
    } else if (event.key === 'Tab') {
      // The default is left alone, so the focus moves on, and the event still bubbles to the row
      // around the field, which ends the naming on Tab.
      setIsOpen(false);
    }
  };

  return (
    <div className="relative min-w-0 flex-1">
      <Search
        size={18}
        aria-hidden
        className="pointer-events-none absolute top-1/2 left-3.5 -translate-y-1/2 text-muted"
      />
      <input
        {...SEARCH_INPUT_PROPS}
        autoComplete="off"
        ref={field}
        role="combobox"
        aria-expanded={isOpen}
        aria-controls={listId}
        aria-activedescendant={isOpen && items[marked] ? `${listId}-${marked}` : undefined}
        aria-label={hint}
        placeholder={hint}
        value={query}
        disabled={disabled}
        onFocus={() => setIsOpen(true)}
        onClick={() => setIsOpen(true)}
        onChange={(event) => {
          onQuery(event.target.value);
          // A place counted in the old list would point at another item in the new one, so the
          // mark goes back to the exact or the first match.
          setChosen(null);
          setIsOpen(true);
        }}
        onKeyDown={onKeyDown}
        className={mergeClassNames(FIELD_CLASS, 'h-11 pl-10')}
      />
      <AnchoredPopover
        open={isOpen && !disabled}
        onClose={() => setIsOpen(false)}
        anchorRef={field}
        minWidth={220}
        maxHeight="min(50vh, 16rem)"
      >
        <ItemGroups id={listId} groups={groups} marked={marked} onPick={pick} />
        {items.length === 0 && (
          <p className="px-3 py-3 text-muted text-small">
            {tx(assets.length > 0 ? 'Нет совпадений' : 'В этом пространстве пока нет вещей')}
          </p>
        )}
      </AnchoredPopover>
    </div>
  );
}

type ItemGroup = SectionGroup<PickerItem>;

/**
 * Spends one allowance across the sections in their order. With 100 to give, sections of 60, 50
 * and 20 items yield 60, 40 and none; the last is dropped whole, so no heading stands without
 * options. The groups passed in are copied, not changed.
 */
function firstItems(groups: ItemGroup[]): ItemGroup[] {
  let left = SHOWN_MAX;
  return groups.flatMap((group) => {
    const items = group.items.slice(0, left);
    left -= items.length;
    return items.length > 0 ? [{ ...group, items }] : [];
  });
}

interface ItemGroupsProps {
  id: string;
  groups: readonly ItemGroup[];
  /** The place of the item that Enter takes. */
  marked: number;
  onPick: (item: PickerItem) => void;
}

/**
 * Numbers the options while drawing them, without a restart at each section, so that each id
 * matches the one the field names in aria-activedescendant.
 */
function ItemGroups({ id, groups, marked, onPick }: ItemGroupsProps) {
  let place = 0;
  return (
    <div id={id} role="listbox" aria-label={tx('Позиции')}>
      {groups.map((group) => (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset is no part of a list of options
        <div key={group.key} role="group" aria-label={tx(group.label)}>
          <p aria-hidden className="px-3 pt-2 pb-1 font-semibold text-caption text-muted">
            {tx(group.label)}
          </p>
          {group.items.map((item) => {
            // The old value is taken before the step, so the first option has place 0.
            const index = place++;
            return (
              <ItemOption
                key={item.id}
                id={`${id}-${index}`}
                item={item}
                isMarked={index === marked}
                onPick={() => onPick(item)}
              />
            );
          })}
        </div>
      ))}
    </div>
  );
}

interface ItemOptionProps {
  id: string;
  item: PickerItem;
  isMarked: boolean;
  onPick: () => void;
}

/**
 * One option of the list. It stays out of the Tab order because the focus remains in the text
 * field and the mark only follows the arrow keys.
 */
function ItemOption({ id, item, isMarked, onPick }: ItemOptionProps) {
  return (
    <button
      id={id}
      ref={(option) => {
        // The callback is a new function at each render, so React runs it again and the marked
        // option is brought into view whenever the mark moves. React may pass null when it
        // detaches the ref, and test DOMs such as jsdom have no scrollIntoView, hence both
        // question marks.
        if (isMarked) option?.scrollIntoView?.({ block: 'nearest' });
      }}
      type="button"
      role="option"
      aria-selected={isMarked}
      tabIndex={-1}
      onClick={onPick}
      className={mergeClassNames(
        'flex min-h-11 w-full items-center gap-3 rounded-control px-3 py-1.5 text-left hover:bg-sunken',
        isMarked && 'bg-sunken',
      )}
    >
      <span className="min-w-0 flex-1 wrap-anywhere">{item.name}</span>
      <span className={`shrink-0 text-small ${stockColour(item)}`}>
        {item.quantity > 0
          ? `${formatQuantity(item.quantity)} ${normalizeUnit(item.unit, item.quantity)}`
          : tx('0 (нет)')}
      </span>
    </button>
  );
}

/**
 * Nothing left is tested first, so an item at 0 is shown as danger and never merely as low.
 */
function stockColour(item: PickerItem): string {
  if (item.quantity <= 0) return 'text-danger';
  return isLowStock(item) ? 'text-warning' : 'text-muted';
}
