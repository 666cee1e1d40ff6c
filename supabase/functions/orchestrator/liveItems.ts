import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import { answerOf } from '../_shared/backend.ts';
import type { Conversation } from './reply.ts';

interface Portion {
  name: string;
  version: string;
  rows: Asset[];
}

const WORKSPACES_KEPT = 20;
const PORTIONS_AT_ONCE = 32;

/** By workspace, the one asked for last at the end. */
const keptPortions = new Map<string, Map<string, Portion>>();

/**
 * All items of the workspace that are not in the trash, by id. Like a device, the function keeps them in portions and
 * reads only those that have changed. The versions are asked with the caller's rights every time, so nobody is given a
 * portion that they could not read themselves.
 */
export async function readLiveItems({ caller: { backend }, access }: Conversation): Promise<Asset[]> {
  const p_workspace_id = access.workspace.id;
  const versions: (Omit<Portion, 'rows'> & { list: string })[] = await answerOf(
    backend.rpc('warehouse_versions', { p_workspace_id, p_with_movements: false }),
  );
  const portions = new Map<string, Portion>();
  const stale: string[] = [];
  for (const { name, version } of versions.filter(({ list }) => list === 'assets')) {
    const kept = keptPortions.get(p_workspace_id)?.get(name);
    if (kept?.version === version) portions.set(name, kept);
    else stale.push(name);
  }
  while (stale.length > 0) {
    const asked = { p_workspace_id, p_list: 'assets', p_names: stale.splice(0, PORTIONS_AT_ONCE) };
    const read: Portion[] = await answerOf(backend.rpc('warehouse_portions', asked));
    for (const portion of read) {
      const rows = portion.rows.filter(({ is_archived }) => !is_archived).sort((a, b) => (a.id < b.id ? -1 : 1));
      portions.set(portion.name, { ...portion, rows });
    }
  }
  keep(p_workspace_id, portions);
  return [...portions.keys()].sort().flatMap((name) => portions.get(name)?.rows ?? []);
}

function keep(workspaceId: string, portions: Map<string, Portion>): void {
  keptPortions.delete(workspaceId);
  keptPortions.set(workspaceId, portions);
  const [oldest] = keptPortions.keys();
  if (keptPortions.size > WORKSPACES_KEPT) keptPortions.delete(oldest);
}
