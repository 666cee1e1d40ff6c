import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  emptyMaterialRow,
  type MaterialRow,
  resolveRowAsset,
  resourceLinesToRows,
  rowToResourceLine,
} from '../../../core/tasks/materials/materialRows.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import type { PickerItem } from '../../../core/warehouse/pickerItems.ts';

const rowsOf = (lines: readonly ResourceLine[]): MaterialRow[] =>
  lines.length > 0 ? resourceLinesToRows(lines) : [emptyMaterialRow()];

/** The materials of a task as its form holds them, and what changes them. */
export function useMaterialRows(
  lines: readonly ResourceLine[],
  assets: readonly PickerItem[],
  onChange: (lines: ResourceLine[]) => void,
) {
  const [rows, setRows] = useState(() => rowsOf(lines));
  const editor = useRef<HTMLDivElement>(null);
  /** A row changes between search and chosen material. The field in which the user was goes; its successor gets the focus. */
  const [current, setCurrent] = useState<{ key: string } | null>(null);
  useEffect(() => {
    if (current) editor.current?.querySelector<HTMLElement>(`[data-material="${current.key}"] input`)?.focus();
  }, [current]);

  const commit = (changed: MaterialRow[]) => {
    const resolved = changed.map((row) => resolveRowAsset(row, assets));
    setRows(resolved);
    onChange(resolved.flatMap((row) => rowToResourceLine(row, assets) ?? []));
  };
  const withPatch = (key: string, patch: Partial<MaterialRow>) =>
    rows.map((row) => (row.key === key ? { ...row, ...patch } : row));

  /** The row whose name is being typed, as it was before. */
  const [named, setNamed] = useState<MaterialRow | null>(null);
  /** While a name is typed, the lines stay as they are: nothing is lost by a tap on the wrong item. */
  const search = (row: MaterialRow, query: string) => {
    setRows(withPatch(row.key, { query, assetId: '' }));
    if (named?.key !== row.key) setNamed(row);
  };
  /** Whoever goes on from a typed name has chosen its item; whoever has cleared the name has changed nothing. */
  const endNaming = () => {
    setNamed(null);
    commit(rows.map((row) => (named?.key === row.key && !row.query.trim() ? named : row)));
  };
  const endByTab = (event: KeyboardEvent, row: MaterialRow) => {
    if (event.key !== 'Tab' || named?.key !== row.key) return;
    endNaming();
    if (!resolveRowAsset(row, assets).assetId) return;
    event.preventDefault();
    setCurrent({ key: row.key });
  };
  // Not when the focus leaves: the row grows, and would move what is just being pressed.
  const endByPress = useEffectEvent(({ target }: Event) => {
    const isOwn = (target as Element).closest(`[data-material="${named?.key}"], [data-popover]`) !== null;
    if (!isOwn) endNaming();
  });
  const isNaming = named !== null;
  useEffect(() => {
    if (!isNaming) return;
    const onClick = (event: Event) => endByPress(event);
    document.addEventListener('click', onClick, { capture: true });
    return () => document.removeEventListener('click', onClick, { capture: true });
  }, [isNaming]);

  const remove = (key: string) => {
    const left = rows.filter((row) => row.key !== key);
    commit(left.some(({ assetId, query }) => assetId || query.trim()) ? left : [emptyMaterialRow()]);
  };
  return {
    ...{ rows, editor, search, endByTab, remove },
    change: (key: string, patch: Partial<MaterialRow>) => commit(withPatch(key, patch)),
    rename(row: MaterialRow) {
      search(row, row.query);
      setCurrent({ key: row.key });
    },
    pick({ key }: MaterialRow, { id, name }: PickerItem) {
      commit(withPatch(key, { assetId: id, query: name }));
      setNamed(null);
      setCurrent({ key });
    },
    /** Gives the material back that was there, if there was one. */
    cancel({ key }: MaterialRow) {
      setNamed(null);
      if (named?.key === key && named.assetId) commit(withPatch(key, named));
      else remove(key);
    },
    add() {
      const added = emptyMaterialRow();
      setRows([...rows, added]);
      setCurrent({ key: added.key });
    },
  };
}
