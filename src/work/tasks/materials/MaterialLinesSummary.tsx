import { tx } from '../../../core/i18n/translate.ts';
import { materialOpLabel } from '../../../core/tasks/materials/materialRows.ts';
import { groupResourceLines, resourceLineUnit } from '../../../core/tasks/materials/resourceGroups.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { formatQuantity } from '../../../core/text/formatQuantity.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import type { MaterialPickerData } from './useMaterialPickerData.ts';

interface MaterialLinesSummaryProps extends MaterialPickerData {
  lines: readonly ResourceLine[];
}

/** The materials of a task, for reading. */
export function MaterialLinesSummary({ lines, assets, sections }: MaterialLinesSummaryProps) {
  const groups = groupResourceLines(lines, assets, sections);
  return groups.map(({ key, label, items }) => (
    <section key={key} className="rounded-card border border-border bg-card px-3.5 py-2">
      {groups.length > 1 && <h3 className="pt-1 font-semibold text-caption text-muted">{tx(label)}</h3>}
      <ul>
        {items.map(({ assetId, assetName, qty, op }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two lines can name one item, and the list is only read
          <li key={index} className="flex min-h-9 items-center gap-2.5 py-1">
            <span className="min-w-0 flex-1 wrap-anywhere">{assetName}</span>
            <span className="shrink-0 font-semibold">
              {/* Until the stock is read the unit is unknown, and «шт» would be a guess. */}
              {formatQuantity(qty)}{' '}
              {assets.length > 0 && normalizeUnit(resourceLineUnit(assetId, assetName, assets), qty)}
            </span>
            <span className="shrink-0 rounded-chip bg-sunken px-2 py-0.5 text-caption text-muted">
              {materialOpLabel(op)}
            </span>
          </li>
        ))}
      </ul>
    </section>
  ));
}
