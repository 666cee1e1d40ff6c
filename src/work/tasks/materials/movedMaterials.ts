import { useMemo } from 'react';
import { useLoader } from '../../../core/live/useLoader.ts';
import { loadMovedMaterials } from '../../../core/tasks/materials/plannedMovements.ts';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';

/** What a task has moved, with all that was corrected since; undefined until that is known. */
export const useMovedMaterials = (taskId: string | null): ResourceLine[] | undefined =>
  useLoader({ key: taskId && `task-moved-${taskId}`, read: () => loadMovedMaterials(String(taskId)) }).data;

/** What a task that is given again has taken from the stock before, by item. */
export function useTakenMaterials(taskId: string | null): ReadonlyMap<string, number> {
  const moved = useMovedMaterials(taskId);
  return useMemo(() => {
    const taken = new Map<string, number>();
    for (const { assetId, op, qty } of moved ?? []) {
      if (assetId && (op === 'issued' || op === 'written_off')) taken.set(assetId, (taken.get(assetId) ?? 0) + qty);
    }
    return taken;
  }, [moved]);
}
