import { tx } from '../../../core/i18n/translate.ts';
import { ReadOnlyTeamBanner } from '../../../ui/layout/ReadOnlyTeamBanner.tsx';
import type { StockRights } from './stockListProps.ts';

/** The read-only banner would send those who may record movements away to their personal space. */
export function RightsNotice({ canEdit, canRecord }: StockRights) {
  if (canEdit) return null;
  if (!canRecord) return <ReadOnlyTeamBanner />;
  return (
    <p role="note" className="py-1 text-muted text-small">
      {tx('Вы можете оформлять движения. Позиции и разделы меняют те, кому владелец включил редактирование.')}
    </p>
  );
}
