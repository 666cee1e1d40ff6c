/*
 * Shows one movement as a card that turns into columns when its container is wide. Tone, route,
 * note and quantity are worked out from the event at each render, and the one thing kept in state
 * is whether the actions are open. The handlers decide what is offered: the title and the arrow
 * share one toggle, which reveals a button for each handler given.
 */
import ArrowUpRight from 'lucide-react/icons/arrow-up-right';
import ChevronDown from 'lucide-react/icons/chevron-down';
import Pencil from 'lucide-react/icons/pencil';
import Trash2 from 'lucide-react/icons/trash-2';
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { formatEventRoute } from '../../../core/records/cardText.ts';
import { stripTaskNoteVudo } from '../../../core/tasks/materials/taskNote.ts';
import { formatMoscowShortDateTime, moscowClock } from '../../../core/time/dueDates.ts';
import {
  type EventTone,
  eventTypeLabel,
  inventoryEventStyle,
  movedQuantityText,
  normalizeUnit,
} from '../../../core/warehouse/stockVocabulary.ts';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { Tag, TONE_TEXT_CLASS, type Tone } from '../../../ui/controls/Tag.tsx';
import { CARD_TITLE_CLASS, ROW_TITLE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { ClampedText } from '../../../ui/text/ClampedText.tsx';
import { isLongName } from './itemLabels.ts';
import { RowEdge } from './RowEdge.tsx';

interface MovementRowProps {
  event: InventoryEvent;
  unit?: string;
  authorName?: string;
  /** It waits on this device, and perhaps why. */
  unsentNote?: string;
  /**
   * Each handler is optional by itself. With just one the row still opens, showing a single
   * button; with neither it has nothing to open.
   */
  onEdit?: () => void;
  onDelete?: () => void;
}

/** A wide list has a column each for item, kind and route, moment and author, quantity, and the menu. */
const COLUMNS_CLASS =
  '@3xl:grid @3xl:grid-cols-[repeat(3,minmax(0,1fr))_7.5rem_2.25rem] @3xl:items-center @3xl:gap-x-4';

/**
 * Maps the vocabulary's tones to those of the tag. A tone that is not listed here ends up as quiet
 * in the row.
 */
const TONES: Partial<Record<EventTone, Tone>> = {
  success: 'success',
  warning: 'warning',
  error: 'danger',
  accent: 'accent',
};

/** One movement. A press anywhere on it shows what can be done with it. */
export function MovementRow({ event, unit, authorName, unsentNote, onEdit, onDelete }: MovementRowProps) {
  // Belongs to this row, so opening one does not close another.
  const [isOpen, setIsOpen] = useState(false);
  // Without actions the title is plain text, not a button, so the keyboard does not stop at
  // something that does nothing.
  const hasActions = Boolean(onEdit || onDelete);
  const toggle = () => setIsOpen(!isOpen);
  const { event_type: type } = event;
  const tone = TONES[inventoryEventStyle(type).chip] ?? 'quiet';
  // Taken from the event itself, so the row needs no list of goods to name its item.
  const name = event.asset_name || tx('Без актива');
  // When this is empty, the separator before it is left out too.
  const route = formatEventRoute(type, event.source_location, event.target_location);
  // Tested after the stripping, so a note with nothing left takes no line.
  const note = stripTaskNoteVudo(event.note);

  // In a wide container the wrappers dissolve through display: contents, and their children become
  // cells of the one grid. That is why those cells name their columns: the order in the markup is
  // that of the narrow card. The note names a column but no row. The icon is hidden from screen
  // readers because the type stands beside it in words. A missing author is filtered out before
  // joining, so the time does not end in a loose separator.
  return (
    <article className="@container relative px-3 py-2.5">
      <RowEdge tone={tone} />
      <div className={COLUMNS_CLASS}>
        <div
          className={mergeClassNames(
            'flex items-start justify-between gap-x-3 gap-y-1 @3xl:contents',
            isLongName(name) && '@max-xs:flex-col @max-xs:*:last:mb-1',
          )}
        >
          <h3 className={`min-w-0 @3xl:row-start-1 ${CARD_TITLE_CLASS}`}>
            {hasActions ? (
              <button type="button" aria-expanded={isOpen} onClick={toggle} className={ROW_TITLE_CLASS}>
                {name}
              </button>
            ) : (
              name
            )}
          </h3>
          <Tag tone={tone} className="h-5.5 text-small @3xl:col-start-4 @3xl:row-start-1 @3xl:justify-self-end">
            {movedQuantityText(type, event.quantity_change, normalizeUnit(unit, event.quantity_change))}
          </Tag>
        </div>
        <div className="flex items-start @3xl:contents">
          <div className="min-w-0 flex-1 text-muted text-small @3xl:contents">
            <p className="wrap-anywhere @3xl:col-start-2 @3xl:row-start-1">
              <span
                aria-hidden
                className={`mr-1 inline-grid w-3 place-items-center align-middle ${TONE_TEXT_CLASS[tone]}`}
              >
                {type === 'issued' ? <ArrowUpRight size={13} /> : <span className="size-1.5 rounded-full bg-current" />}
              </span>
              <span className="text-text">{eventTypeLabel(type)}</span>
              {route && ` · ${route}`}
            </p>
            {note && <ClampedText value={note} className="@3xl:col-start-2" />}
            <p className="mt-0.5 text-caption @3xl:col-start-3 @3xl:row-start-1 @3xl:mt-0 @3xl:text-small">
              {[formatMoscowShortDateTime(event.created_at) + moscowClock(event.created_at), authorName]
                .filter(Boolean)
                .join(' · ')}
              {unsentNote && <span className="text-warning"> · {unsentNote}</span>}
            </p>
          </div>
          {hasActions && (
            <IconButton
              label={tx('Ещё')}
              aria-expanded={isOpen}
              onClick={toggle}
              className="relative -mr-2 -mb-2 -outline-offset-2 @3xl:col-start-5 @3xl:row-start-1 @3xl:-my-2.5"
            >
              <ChevronDown size={16} aria-hidden className={`transition-transform ${isOpen ? 'rotate-180' : ''}`} />
            </IconButton>
          )}
        </div>
      </div>
      {isOpen && (
        <div className="relative mt-2 flex gap-2 *:flex-1 sm:max-w-96">
          {onEdit && (
            <Button size="sm" variant="secondary" onClick={onEdit}>
              <Pencil size={15} aria-hidden />
              {tx('Изменить')}
            </Button>
          )}
          {onDelete && (
            <Button size="sm" variant="dangerText" className="border border-border" onClick={onDelete}>
              <Trash2 size={15} aria-hidden />
              {tx('Удалить')}
            </Button>
          )}
        </div>
      )}
    </article>
  );
}
