import { tx } from '../core/i18n/translate.ts';
import { isBrowserOffline } from '../core/offline/connectivity.ts';
import { readWarehouse } from '../core/warehouse/readWarehouse.ts';
import type { ReportWarehouse } from './warehouseRows.ts';

/** The whole warehouse of a workspace, with what the user did offline already in it; null with nothing at hand. */
export async function loadReportWarehouse(workspaceId: string): Promise<ReportWarehouse | null> {
  const warehouse = await readWarehouse(workspaceId, { movements: true });
  const hasRows = warehouse.assets.length + warehouse.sections.length + warehouse.events.length > 0;
  if (!hasRows && isBrowserOffline()) return null;
  if (warehouse.missingDay) throw new Error(tx('На устройстве не все операции. Для отчёта подключитесь к интернету.'));
  return warehouse;
}
