/*
 * Lays out the materials of a task for editing. Rows that have an item are drawn as cards by
 * section, and rows without one as search fields below them. The rows are state of
 * useMaterialRows, which takes them from the lines once and reports lines back through onChange. A
 * row crosses from one half to the other when its assetId is set or blanked, and its key stays the
 * same on the way.
 */
import Plus from 'lucide-react/icons/plus';
import X from 'lucide-react/icons/x';
import { tx } from '../../../core/i18n/translate.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { groupBySection } from '../../../core/warehouse/pickerItems.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { AssetSearchCombobox } from './AssetSearchCombobox.tsx';
import { MaterialRowFields } from './MaterialRowFields.tsx';
import type { MaterialPickerData } from './useMaterialPickerData.ts';
import { useMaterialRows } from './useMaterialRows.ts';

interface MaterialLinesEditorProps extends MaterialPickerData {
  /**
   * After the first render just their number is read, to decide whether an open search can be
   * cancelled; new lines under the same resetKey do not replace the rows.
   */
  lines: readonly ResourceLine[];
  /** How much of each item the task has taken already: that much is not needed again. */
  taken?: ReadonlyMap<string, number>;
  /** Given all lines after every change, also those that still lack their item or quantity. */
  onChange: (lines: ResourceLine[]) => void;
  disabled?: boolean;
  /** The rows live apart from the lines; another key starts them anew from these. */
  resetKey: string;
}

/**
 * React discards the state of a component whose key changes, and this wrapper exists for that.
 * Lines that come back after onChange keep the key, so a name half typed survives them.
 */
export function MaterialLinesEditor({ resetKey, ...editor }: MaterialLinesEditorProps) {
  return <MaterialRows key={resetKey} {...editor} />;
}

function MaterialRows(props: Omit<MaterialLinesEditorProps, 'resetKey'>) {
  const { lines, taken, onChange, assets, sections, disabled = false } = props;
  // The editor ref has to sit on the outermost element, since the hook looks inside it for the
  // input that should get the focus.
  const { rows, editor, ...form } = useMaterialRows(lines, assets, onChange);
  // A row knows its item but not its section, so the section is looked up here; an item that is
  // not in assets gives undefined.
  const sectionIds = new Map(assets.map(({ id, sectionId }) => [id, sectionId]));
  const chosen = rows.filter(({ assetId }) => assetId);
  // Renaming blanks the assetId, so that row leaves its card and appears here. A name that matches
  // no item stays here too, though its line is reported. The add button waits until this list is
  // empty, and a lone blank row with no lines behind it has no cancel button.
  const searches = rows.filter(({ assetId }) => !assetId);
  // Section headings are drawn only when there is more than one group.
  const groups = groupBySection(chosen, sections, ({ assetId }) => sectionIds.get(assetId));

  return (
    <div ref={editor} className="flex flex-col gap-3">
      {groups.map(({ key, label, items }) => (
        <section key={key} className="flex flex-col gap-2">
          {groups.length > 1 && <h3 className="font-semibold text-caption text-muted">{tx(label)}</h3>}
          {items.map((row) => (
            <MaterialRowFields
              key={row.key}
              row={row}
              assets={assets}
              taken={taken?.get(row.assetId)}
              disabled={disabled}
              onChange={(patch) => form.change(row.key, patch)}
              onRename={() => form.rename(row)}
              onRemove={() => form.remove(row.key)}
            />
          ))}
        </section>
      ))}
      {searches.map((row) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: hears how its field is left
        <div
          key={row.key}
          data-material={row.key}
          className="flex items-center gap-1"
          onKeyDown={(event) => form.endByTab(event, row)}
        >
          <AssetSearchCombobox
            assets={assets}
            sections={sections}
            query={row.query}
            onQuery={(query) => form.search(row, query)}
            onPick={(item) => form.pick(row, item)}
            disabled={disabled}
          />
          {(rows.length > 1 || lines.length > 0) && (
            <IconButton label={tx('Отмена')} onClick={() => form.cancel(row)}>
              <X size={18} aria-hidden />
            </IconButton>
          )}
        </div>
      ))}
      {chosen.length > 0 && (
        <p className="text-muted text-small">
          {tx('Ресурсы изменятся только после «Завершить». Принятие ничего не списывает.')}
        </p>
      )}
      {!disabled && searches.length === 0 && (
        <Button variant="secondary" size="sm" className="self-start" onClick={form.add}>
          <Plus size={16} aria-hidden />
          {tx('Добавить')}
        </Button>
      )}
    </div>
  );
}
