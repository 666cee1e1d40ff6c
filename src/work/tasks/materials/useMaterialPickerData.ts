import { useMemo } from 'react';
import {
  type PickerItem,
  type SortedSection,
  sortSections,
  toPickerItems,
} from '../../../core/warehouse/pickerItems.ts';
import { useWarehouse } from '../../../core/warehouse/useWarehouse.ts';

export interface MaterialPickerData {
  assets: readonly PickerItem[];
  sections: readonly SortedSection[];
}

/** What a space has in stock: the device's copy at once, then what the server has now. */
export function useMaterialPickerData(workspaceId: string | null | undefined, enabled: boolean): MaterialPickerData {
  const { assets, sections } = useWarehouse(enabled ? workspaceId : null);
  return useMemo(
    () => ({ assets: toPickerItems(assets.filter((asset) => !asset.is_archived)), sections: sortSections(sections) }),
    [assets, sections],
  );
}
