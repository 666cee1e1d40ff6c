import { changedFieldLabel } from '../activity/activityLabels.ts';
import type { RefusedWrite } from '../events/windowEvents.ts';
import { getLanguage } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';
import { moneyNoteText } from '../money/moneyNoteText.ts';
import { formatDraftFieldValue } from '../records/actionLabels.ts';
import { checklistText } from '../tasks/checklistText.ts';
import { stripTaskMarkers } from '../tasks/description/markers.ts';
import { formatResourceLines, readTaskResourceLines } from '../tasks/description/resourceLines.ts';
import { readTaskContext } from '../tasks/description/taskContext.ts';
import { movedLines } from '../tasks/materials/resourceLine.ts';
import { repeatText } from '../tasks/repeatText.ts';
import type { RepeatRule } from '../tasks/taskTypes.ts';

/** What a person enters of a new record; the application fills in the rest. */
const ENTERED_FIELDS = [
  'name',
  'title',
  'event_type',
  'asset_name',
  'quantity',
  'quantity_change',
  'source_location',
  'target_location',
  'description',
  'due_date',
  'checklist',
  'estimated_hours',
  'repeat_rule',
  'serial_numbers',
  'note',
];

type Payload = NonNullable<RefusedWrite['payload']>;

/** «Ваш вариант: Название — Цемент М500»: what a refused write held, so that its author can enter it again. */
export function describeRefusedEdit({ fields, payload = {}, isFinal }: Omit<RefusedWrite, 'message'>): string {
  const entered = isFinal ? ENTERED_FIELDS.filter((field) => isFilled(payload[field])) : [];
  const values = (fields ?? entered)
    .flatMap((field) => partsOf(field, payload))
    .flatMap(([field, value]) => {
      const label = changedFieldLabel(field, getLanguage());
      return label ? [`${label} — ${formatDraftFieldValue(field, value)}`] : [];
    });
  return values.length > 0 ? tx('Ваш вариант: {text}', { text: values.join('; ') }) : '';
}

const isFilled = (value: unknown): boolean => (Array.isArray(value) ? value.length > 0 : Boolean(value));

/** A column as people know it: that of a task's description also holds its place, its client and its materials. */
function partsOf(field: string, payload: Payload): [field: string, value: unknown][] {
  const value = payload[field];
  switch (field) {
    case 'description': {
      const text = String(value ?? '');
      const { object, client } = readTaskContext(text);
      const materials = formatResourceLines(movedLines(readTaskResourceLines('', text)));
      const hidden = Object.entries({ object, client, materials }).filter(([, part]) => part);
      const visible = stripTaskMarkers(text);
      return visible || hidden.length === 0 ? [[field, visible], ...hidden] : hidden;
    }
    case 'checklist':
      return [[field, Array.isArray(value) ? checklistText(value) : value]];
    case 'repeat_rule':
      return [[field, repeatText(value as RepeatRule | null)]];
    case 'serial_numbers':
      return [[field, Array.isArray(value) ? value.join(', ') : value]];
    case 'note': {
      const { source_location: from, target_location: to } = payload;
      const places = { source_location: String(from ?? ''), target_location: String(to ?? '') };
      return [[field, moneyNoteText({ note: String(value ?? ''), ...places })]];
    }
    // The id of a shelf tells nobody anything, and the first of the numbers stands among them all.
    case 'section_id':
    case 'serial_number':
      return [];
    default:
      return [[field, value]];
  }
}
