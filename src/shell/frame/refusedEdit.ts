import { activityFieldLabel } from '../../core/activity/activityLabels.ts';
import { getLanguage } from '../../core/i18n/language.ts';
import { tx } from '../../core/i18n/translate.ts';
import { formatDraftFieldValue } from '../../core/records/actionLabels.ts';

export interface SyncConflict {
  message?: string;
  /** Which fields of the payload an edit has changed. */
  fields?: string[];
  payload?: Record<string, unknown>;
}

/** «Ваш вариант: Название — Цемент М500»: what a refused edit held, so that its author can enter it again. */
export function describeRefusedEdit({ fields = [], payload = {} }: SyncConflict): string {
  const values = fields.flatMap((field) => {
    const label = activityFieldLabel(field, getLanguage());
    return label ? [`${label} — ${formatDraftFieldValue(field, payload[field])}`] : [];
  });
  return values.length > 0 ? tx('Ваш вариант: {text}', { text: values.join('; ') }) : '';
}
