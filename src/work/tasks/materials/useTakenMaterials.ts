import { useMemo } from 'react';
import { useLoader } from '../../../core/live/useLoader.ts';
import { loadMovedMaterials } from '../../../core/tasks/materials/plannedMovements.ts';

/** What a task that is given again has taken from the stock before, by item. */
export function useTakenMaterials(taskId: string | null): ReadonlyMap<string, number> {
  const { data: moved } = useLoader({
    key: taskId && `task-taken-${taskId}`,
    read: () => loadMovedMaterials(String(taskId)),
  });
  return useMemo(() => {
    const taken = new Map<string, number>();
    for (const { assetId, op, qty } of moved ?? []) {
      if (assetId && (op === 'issued' || op === 'written_off')) taken.set(assetId, (taken.get(assetId) ?? 0) + qty);
    }
    return taken;
  }, [moved]);
}
