import { tx } from '../core/i18n/translate.ts';
import { isBrowserOffline } from '../core/offline/connectivity.ts';
import { hasMovementsSince } from '../core/warehouse/heldWarehouse.ts';
import { readWarehouse } from '../core/warehouse/readWarehouse.ts';
import type { ReportWarehouse } from './warehouseRows.ts';

/**
 * The warehouse of a workspace, with what the user did offline already in it; null with nothing at hand. Without a network
 * old movements may be missing: it throws when some since that day are, or any for ''. Balances of today need none.
 */
export async function loadReportWarehouse(
  workspaceId: string,
  movementsSince: string | null = '',
): Promise<ReportWarehouse | null> {
  const warehouse = await readWarehouse(workspaceId, { movements: true });
  const hasRows = warehouse.assets.length + warehouse.sections.length + warehouse.events.length > 0;
  if (!hasRows && isBrowserOffline()) return null;
  const isEnough = movementsSince === null || hasMovementsSince(warehouse, movementsSince);
  if (!warehouse.hasStock || !isEnough) throw missingMovements();
  return warehouse;
}

export const missingMovements = () =>
  new Error(tx('На устройстве не все операции. Для отчёта подключитесь к интернету.'));
