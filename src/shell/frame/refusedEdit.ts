import { activityFieldLabel } from '../../core/activity/activityLabels.ts';
import type { RefusedWrite } from '../../core/events/windowEvents.ts';
import { getLanguage } from '../../core/i18n/language.ts';
import { tx } from '../../core/i18n/translate.ts';
import { formatDraftFieldValue } from '../../core/records/actionLabels.ts';

/** «Ваш вариант: Название — Цемент М500»: what a refused edit held, so that its author can enter it again. */
export function describeRefusedEdit({ fields = [], payload = {} }: Omit<RefusedWrite, 'message'>): string {
  const values = fields.flatMap((field) => {
    const label = activityFieldLabel(field, getLanguage());
    return label ? [`${label} — ${formatDraftFieldValue(field, payload[field])}`] : [];
  });
  return values.length > 0 ? tx('Ваш вариант: {text}', { text: values.join('; ') }) : '';
}
