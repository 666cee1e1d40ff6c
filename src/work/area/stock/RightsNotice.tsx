import { tx } from '../../../core/i18n/translate.ts';
import { ReadOnlyTeamBanner } from '../../../ui/layout/ReadOnlyTeamBanner.tsx';
import type { StockRights } from './stockListProps.ts';

/** The banner would send somebody who may record movements to his personal space with them. */
export function RightsNotice({ canEdit, canRecord }: StockRights) {
  if (canEdit) return null;
  if (!canRecord) return <ReadOnlyTeamBanner />;
  return (
    <p role="note" className="py-1 text-muted text-small">
      {tx('Вы можете оформлять движения. Позиции и разделы меняют те, кому владелец включил редактирование.')}
    </p>
  );
}
