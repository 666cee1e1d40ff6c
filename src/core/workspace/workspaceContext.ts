import { createContext, useContext } from 'react';

/** A space in which a person, a family or a company keeps its work. */
export interface Workspace {
  id: string;
  owner_id: string;
  type: 'personal' | 'team';
  /** Only for shared spaces; a missing purpose counts as a team. */
  purpose?: 'family' | 'team';
  name: string;
  avatar_url?: string | null;
  description?: string | null;
  ai_private: boolean;
  currency?: string;
  join_code?: string;
  created_at: string;
  updated_at: string;
}

export interface WorkspaceContextValue {
  /** Spaces that the user owns or belongs to, the personal one first. */
  workspaces: Workspace[];
  /** Null while the list lacks the selected space. */
  currentWorkspace: Workspace | null;
  /** Known before the list has loaded. */
  currentWorkspaceId: string | null;
  personalWorkspaceId: string | null;
  loading: boolean;
  setWorkspace(id: string): true;
  refresh(): Promise<void>;
}

export const WorkspaceContext = createContext<WorkspaceContextValue | null>(null);

export function useWorkspace(): WorkspaceContextValue {
  const value = useContext(WorkspaceContext);
  if (!value) throw new Error('useWorkspace must be used within WorkspaceProvider');
  return value;
}
