/*
 * Lays out an item as plain text: name and description first, then the balance with its section
 * and status, then the finer details in a collapsible part. It reads everything from the item and
 * the sections it is given, and changes nothing.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { assetSectionName } from '../../../core/warehouse/eventRoute.ts';
import { serialNumberList } from '../../../core/warehouse/stockItems.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { categoryLabel, statusLabel } from './itemLabels.ts';

/** An item for those who may not change it. */
export function ItemFacts({ item, sections }: { item: Asset; sections: readonly AssetSection[] }) {
  // A description of spaces alone is left out, and a missing section, status or category gets a
  // general wording instead. The minimum is tested against null, so a minimum of 0 is still
  // printed. The unit is worked out twice, because its form may differ between the balance and the
  // minimum. Serial numbers serve as React keys and so have to be distinct.
  return (
    <>
      <div>
        <h3 className="font-bold text-heading wrap-anywhere">{item.name}</h3>
        {item.description?.trim() && <DescriptionText value={item.description} className="mt-1" />}
      </div>
      <div>
        <p>
          <b className="text-figure">{formatQuantity(item.quantity)}</b>{' '}
          <span className="text-muted">{normalizeUnit(item.unit, item.quantity)}</span>
        </p>
        <p className="text-muted text-small">
          {assetSectionName(item, sections) || tx('Без раздела')} · {statusLabel(item.status) || tx('Доступно')}
        </p>
      </div>
      <CollapsibleSection title={tx('Характеристики')}>
        <p>{categoryLabel(item.category) || tx('Другое')}</p>
        {item.min_quantity !== null && (
          <p>{`${tx('Минимальный запас')}: ${formatQuantity(item.min_quantity)} ${normalizeUnit(item.unit, item.min_quantity)}`}</p>
        )}
        {serialNumberList(item.serial_numbers, item.serial_number).map((serial) => (
          <p key={serial} className="wrap-anywhere">{`${tx('Серийный номер')}: ${serial}`}</p>
        ))}
      </CollapsibleSection>
    </>
  );
}
