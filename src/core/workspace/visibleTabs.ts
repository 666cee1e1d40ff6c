import { useMemo } from 'react';
import { useAuth } from '../auth/authContext.ts';
import { supabase } from '../backend/client.ts';
import { useLoader } from '../live/useLoader.ts';
import type { WorkTab } from '../navigation/views.ts';
import { deviceValues } from '../storage/storedValues.ts';
import { useWorkspace, type Workspace } from './workspaceContext.ts';

/** The sections of the work area that an owner opens to each member. */
export type WorkSection = 'tasks' | 'resources' | 'documents' | 'analytics';

const SECTION_OF_TAB: Readonly<Record<WorkTab, WorkSection>> = {
  dela: 'tasks',
  sklad: 'resources',
  kassa: 'resources',
  docs: 'documents',
  otchety: 'analytics',
};

export function sectionOfTab(tab: WorkTab): WorkSection {
  return SECTION_OF_TAB[tab];
}

/** No list means that every section is open. */
export function sectionAllowed(visibleTabs: readonly string[] | null, section: string): boolean {
  return visibleTabs === null || visibleTabs.includes(section);
}

/** The wanted space unless it is known to be no team space, else the first team space. */
export function pickTeamWorkspaceId(workspaces: readonly Workspace[], id?: string | null): string | null {
  const wanted = workspaces.find((workspace) => workspace.id === id);
  if (id && (!wanted || wanted.type === 'team')) return id;
  return workspaces.find((workspace) => workspace.type === 'team')?.id ?? null;
}

/**
 * The sections that the signed-in person may see in the current space; null for all of them. While `loading` the list
 * is empty, which keeps the sections closed but says nothing about the person's rights yet.
 */
export function useVisibleTabs(): { visibleTabs: string[] | null; loading: boolean } {
  const userId = useAuth().user?.id ?? null;
  const { currentWorkspace } = useWorkspace();
  const workspaceId = currentWorkspace?.id ?? null;
  const isRestricted = userId !== null && currentWorkspace !== null && currentWorkspace.owner_id !== userId;
  const key = isRestricted ? storedTabsKey(userId, currentWorkspace.id) : null;
  // A slow network closes no section that was open yesterday, from the first frame on.
  const stored = useMemo(() => (key ? readStoredTabs(key) : undefined), [key]);
  const { data = stored, isLoading } = useLoader({
    key,
    read: () => loadVisibleTabs(String(userId), String(workspaceId)),
    tables: [{ table: 'team_members', filter: `member_id=eq.${userId}` }],
  });
  if (!key) return { visibleTabs: null, loading: false };
  return { visibleTabs: data ? data.tabs : [], loading: isLoading && !data };
}

const storedTabsKey = (userId: string, workspaceId: string) => `doroz_visible_tabs:${userId}:${workspaceId}`;

interface KnownTabs {
  tabs: string[] | null;
}

/** A refusal closes every section; without an answer the last list known on this device holds. */
export async function loadVisibleTabs(userId: string, workspaceId: string): Promise<KnownTabs> {
  const key = storedTabsKey(userId, workspaceId);
  const { data, error, status } = await supabase
    .from('team_members')
    .select('visible_tabs')
    .eq('member_id', userId)
    .eq('workspace_id', workspaceId)
    .eq('status', 'active')
    .maybeSingle<{ visible_tabs: string[] | null }>();
  if (error && (status === 0 || status >= 500)) throw new Error(error.message);
  // Of a space that the person was removed from the device keeps nothing, however late this answer comes.
  if (!error && !data) deviceValues.remove(key);
  if (!data) return { tabs: [] };
  const tabs = knownTabs(data.visible_tabs);
  deviceValues.writeJson(key, tabs);
  return { tabs };
}

/** Lists of earlier versions name sections that no longer exist. */
function knownTabs(tabs: string[] | null): string[] | null {
  return tabs?.filter((tab) => tab !== '' && tab !== 'problems' && tab !== 'memory') ?? null;
}

function readStoredTabs(key: string): KnownTabs | undefined {
  const tabs = deviceValues.readJson(key);
  return Array.isArray(tabs) || tabs === null ? { tabs } : undefined;
}
