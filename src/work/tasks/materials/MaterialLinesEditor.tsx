import Plus from 'lucide-react/icons/plus';
import X from 'lucide-react/icons/x';
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import {
  emptyMaterialRow,
  type MaterialRow,
  resolveRowAsset,
  resourceLinesToRows,
  rowToResourceLine,
} from '../../../core/tasks/materials/materialRows.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { groupBySection, type PickerItem } from '../../../core/warehouse/pickerItems.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { AssetSearchCombobox } from './AssetSearchCombobox.tsx';
import { MaterialRowFields } from './MaterialRowFields.tsx';
import type { MaterialPickerData } from './useMaterialPickerData.ts';

interface MaterialLinesEditorProps extends MaterialPickerData {
  lines: readonly ResourceLine[];
  /** How much of each item the task has taken already: that much is not needed again. */
  taken?: ReadonlyMap<string, number>;
  /** Given all lines after every change, also those that still lack their item or quantity. */
  onChange: (lines: ResourceLine[]) => void;
  disabled?: boolean;
  /** The rows live apart from the lines; another key starts them anew from these. */
  resetKey: string;
}

export function MaterialLinesEditor({ resetKey, ...editor }: MaterialLinesEditorProps) {
  return <MaterialRows key={resetKey} {...editor} />;
}

const rowsOf = (lines: readonly ResourceLine[]): MaterialRow[] =>
  lines.length > 0 ? resourceLinesToRows(lines) : [emptyMaterialRow()];

function MaterialRows(props: Omit<MaterialLinesEditorProps, 'resetKey'>) {
  const { lines, taken, onChange, assets, sections, disabled = false } = props;
  const [rows, setRows] = useState(() => rowsOf(lines));
  const editor = useRef<HTMLDivElement>(null);
  /** A row changes between search and chosen material. The field in which the user was goes; its successor gets the focus. */
  const [current, setCurrent] = useState<{ key: string } | null>(null);
  useEffect(() => {
    if (current) editor.current?.querySelector<HTMLElement>(`[data-material="${current.key}"] input`)?.focus();
  }, [current]);
  /** The row whose name is being typed. */
  const [naming, setNaming] = useState<string | null>(null);
  const sectionIds = new Map(assets.map(({ id, sectionId }) => [id, sectionId]));
  const chosen = rows.filter(({ assetId }) => assetId);
  const searches = rows.filter(({ assetId }) => !assetId);
  const groups = groupBySection(chosen, sections, ({ assetId }) => sectionIds.get(assetId));

  const commit = (changed: MaterialRow[]) => {
    const resolved = changed.map((row) => resolveRowAsset(row, assets));
    setRows(resolved);
    onChange(resolved.flatMap((row) => rowToResourceLine(row, assets) ?? []));
  };
  const withPatch = (key: string, patch: Partial<MaterialRow>) =>
    rows.map((row) => (row.key === key ? { ...row, ...patch } : row));
  /** While a name is typed, the lines stay as they are: nothing is lost by a tap on the wrong item. */
  const search = (key: string, query: string) => {
    setRows(withPatch(key, { query, assetId: '' }));
    setNaming(key);
  };
  /** Whoever goes on from a typed name has chosen its item; whoever has cleared the name has changed nothing. */
  const endNaming = () => {
    const kept = new Map(resourceLinesToRows(lines).map((row) => [row.key, row]));
    setNaming(null);
    commit(rows.map((row) => (row.assetId || row.query.trim() ? row : (kept.get(row.key) ?? row))));
  };
  const endByTab = (event: KeyboardEvent, row: MaterialRow) => {
    if (event.key !== 'Tab' || naming !== row.key) return;
    endNaming();
    if (!resolveRowAsset(row, assets).assetId) return;
    event.preventDefault();
    setCurrent({ key: row.key });
  };
  // Not when the focus leaves: the row grows, and would move what is just being pressed.
  const endByPress = useEffectEvent(({ target }: Event) => {
    const isOwn = (target as Element).closest(`[data-material="${naming}"], [data-popover]`) !== null;
    if (!isOwn) endNaming();
  });
  useEffect(() => {
    if (naming === null) return;
    const onClick = (event: Event) => endByPress(event);
    document.addEventListener('click', onClick, { capture: true });
    return () => document.removeEventListener('click', onClick, { capture: true });
  }, [naming]);
  const rename = (row: MaterialRow) => {
    search(row.key, row.query);
    setCurrent({ key: row.key });
  };
  const pick = (row: MaterialRow, { id, name }: PickerItem) => {
    commit(withPatch(row.key, { assetId: id, query: name }));
    setNaming(null);
    setCurrent({ key: row.key });
  };
  const add = () => {
    const added = emptyMaterialRow();
    setRows([...rows, added]);
    setCurrent({ key: added.key });
  };
  const remove = (key: string) => {
    const left = rows.filter((row) => row.key !== key);
    commit(left.some(({ assetId, query }) => assetId || query.trim()) ? left : [emptyMaterialRow()]);
  };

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
              onChange={(patch) => commit(withPatch(row.key, patch))}
              onRename={() => rename(row)}
              onRemove={() => remove(row.key)}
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
          onKeyDown={(event) => endByTab(event, row)}
        >
          <AssetSearchCombobox
            assets={assets}
            sections={sections}
            query={row.query}
            onQuery={(query) => search(row.key, query)}
            onPick={(item) => pick(row, item)}
            disabled={disabled}
          />
          {(rows.length > 1 || lines.length > 0) && (
            <IconButton label={tx('Отмена')} onClick={() => remove(row.key)}>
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
        <Button variant="secondary" size="sm" className="self-start" onClick={add}>
          <Plus size={16} aria-hidden />
          {tx('Добавить')}
        </Button>
      )}
    </div>
  );
}
