import { activityFieldLabel } from '../../core/activity/activityLabels.ts';
import type { RefusedWrite } from '../../core/events/windowEvents.ts';
import { getLanguage } from '../../core/i18n/language.ts';
import { tx } from '../../core/i18n/translate.ts';
import { formatDraftFieldValue } from '../../core/records/actionLabels.ts';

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
  'note',
];

/** «Ваш вариант: Название — Цемент М500»: what a refused write held, so that its author can enter it again. */
export function describeRefusedEdit({ fields, payload = {}, isFinal }: Omit<RefusedWrite, 'message'>): string {
  const entered = isFinal ? ENTERED_FIELDS.filter((field) => payload[field]) : [];
  const values = (fields ?? entered).flatMap((field) => {
    const label = activityFieldLabel(field, getLanguage());
    return label ? [`${label} — ${formatDraftFieldValue(field, payload[field])}`] : [];
  });
  return values.length > 0 ? tx('Ваш вариант: {text}', { text: values.join('; ') }) : '';
}
