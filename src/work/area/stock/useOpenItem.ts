import { useState } from 'react';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';

/** The item whose card is open. When a colleague deletes it, the card stays with what was typed into it. */
export function useOpenItem(itemsById: ReadonlyMap<string, Asset>) {
  const [openId, setOpenId] = useState<string | null>(null);
  const [seen, setSeen] = useState<Asset>();
  const present = itemsById.get(openId ?? '');
  if (present && present !== seen) setSeen(present);

  return {
    openId,
    item: present ?? (seen?.id === openId ? seen : undefined),
    isDeleted: !present,
    open: setOpenId,
    close: (itemId: string) => setOpenId((id) => (id === itemId ? null : id)),
  };
}
