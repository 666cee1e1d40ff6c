import { useLayoutEffect, useMemo } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import { type WorkspaceKind, workspaceKind } from '../../../core/workspace/workspaceKind.ts';
import type { TabChrome } from '../../../ui/layout/tabChrome.ts';

interface TaskChrome {
  workspace: Workspace | null;
  canEdit: boolean;
  search: string;
  onSearch: (text: string) => void;
  onCreate: () => void;
  onChrome?: (chrome: TabChrome) => void;
}

const CREATE_LABELS: Record<WorkspaceKind, string> = {
  personal: 'Новый план',
  family: 'Новое дело',
  team: 'Новая задача',
};

/** Keeps the section's toolbar up to date: its search and its main button. */
export function useTaskChrome({ workspace, canEdit, search, onSearch, onCreate, onChrome }: TaskChrome): void {
  const label = tx(CREATE_LABELS[workspaceKind(workspace)]);
  const primary = useMemo(
    () => (canEdit ? { label, onClick: onCreate, tour: 'tasks-create' } : null),
    [canEdit, label, onCreate],
  );
  // Before the page is painted: a field that gets its letter back later loses the place of the cursor.
  useLayoutEffect(() => {
    onChrome?.({ search, onSearch, searchTour: 'tasks-search', primary });
  }, [onChrome, search, onSearch, primary]);
}
