/*
 * Loads the spaces of the signed-in person, settles which one is current and hands both down
 * through a context. The first frame uses the list in device storage; if that is empty, the
 * offline snapshot may fill in until the server answers. Each server list then replaces what is
 * shown, and spaces missing from it are cleared from the device and announced unless the person
 * left them. Refs carry the newest list, selection and load number across the awaits.
 */
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useAuth } from '../auth/authContext.ts';
import { emit } from '../events/windowEvents.ts';
import { useLiveRefresh } from '../live/useLiveRefresh.ts';
import { bindBookCurrency } from '../money/bookCurrency.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { setTeamWorkspaceIds } from '../offline/teamGuard.ts';
import { loadJargon } from '../text/jargonStore.ts';
import { forgetSpaces } from './forgetSpaces.ts';
import { keepKnownWorkspaces, readKnownWorkspaces } from './knownWorkspaces.ts';
import { loadWorkspaces } from './loadWorkspaces.ts';
import { findLeftSpaces } from './membership.ts';
import { type Workspace, WorkspaceContext, type WorkspaceContextValue } from './workspaceContext.ts';
import { chooseWorkspace, readSelection, rememberedWorkspaceId, saveSelection } from './workspaceSelection.ts';

/** Knows the person's spaces and which one is current. Another person begins with a new provider. */
export function WorkspaceProvider({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id ?? null;
  return (
    <UserWorkspaces key={userId} userId={userId}>
      {children}
    </UserWorkspaces>
  );
}

function UserWorkspaces({ userId, children }: { userId: string | null; children: ReactNode }) {
  const { workspaces, currentWorkspaceId, loading, refresh, setWorkspace } = useWorkspaceList(userId);
  const currentWorkspace = workspaces.find((workspace) => workspace.id === currentWorkspaceId) ?? null;
  const personalWorkspaceId = workspaces.find((workspace) => workspace.type === 'personal')?.id ?? null;

  useLiveRefresh({
    enabled: userId !== null,
    channelName: 'workspaces-realtime',
    // A deleted space has no members any more who could be told of it: they hear that their membership has gone.
    tables: [{ table: 'workspaces' }, { table: 'team_members', filter: `member_id=eq.${userId}`, event: 'DELETE' }],
    intervalMs: 0,
    onRefresh: refresh,
  });

  useEffect(() => {
    if (userId && currentWorkspaceId && !isBrowserOffline()) void loadJargon(currentWorkspaceId);
  }, [userId, currentWorkspaceId]);

  // The effect depends on the id and the currency, not on the space itself: each load brings new
  // objects, which would bind the same values again.
  const currency = currentWorkspace?.currency;
  const boundId = currentWorkspace?.id ?? null;
  useEffect(() => {
    bindBookCurrency(boundId, currency);
  }, [boundId, currency]);

  const value = useMemo(
    (): WorkspaceContextValue => ({
      workspaces,
      currentWorkspace,
      currentWorkspaceId,
      personalWorkspaceId,
      loading,
      setWorkspace,
      refresh,
    }),
    [workspaces, currentWorkspace, currentWorkspaceId, personalWorkspaceId, loading, setWorkspace, refresh],
  );
  return <WorkspaceContext value={value}>{children}</WorkspaceContext>;
}

function useWorkspaceList(userId: string | null) {
  const [workspaces, setWorkspaces] = useState(() => (userId ? readKnownWorkspaces(userId) : []));
  const [currentWorkspaceId, setCurrentWorkspaceId] = useState(() => userId && readSelection(userId));
  // Starts true for a signed-in person, so that the first frame does not pass an empty list for a
  // finished one. Without a person refresh returns at once and would never set it back to false.
  const [loading, setLoading] = useState(userId !== null);
  // These refs repeat the state so that show and refresh can read it without depending on it. As
  // dependencies, they would make each choice of a space start the loading effect again.
  const selected = useRef(currentWorkspaceId);
  const shown = useRef(workspaces);
  /** Loads may overlap: only the newest counts, and the copy on the device only until one has answered. */
  const loads = useRef({ newest: 0, hasAnswered: false });

  const setWorkspace = useCallback(
    (id: string): true => {
      selected.current = id;
      setCurrentWorkspaceId(id);
      if (userId) saveSelection(userId, id);
      return true;
    },
    [userId],
  );

  const show = useCallback(
    (userId: string, list: Workspace[]) => {
      shown.current = list;
      setWorkspaces(list);
      keepKnownWorkspaces(userId, list);
      // The choice made in this session goes before the remembered one. If neither leads to a
      // space, the ref keeps its id, which is offered again with the next list.
      const chosen = chooseWorkspace(list, [selected.current, rememberedWorkspaceId(userId)]);
      if (chosen) setWorkspace(chosen);
      else setCurrentWorkspaceId(null);
    },
    [setWorkspace],
  );

  const refresh = useCallback(async () => {
    if (!userId) return;
    const load = ++loads.current.newest;
    // With loads 1 and 2 under way the newest is 2, so load 1 stops at its next check and leaves
    // the loading flag to load 2.
    const isOvertaken = () => load !== loads.current.newest;
    setLoading(true);
    try {
      const list = await loadWorkspaces(userId);
      if (isOvertaken()) return;
      loads.current.hasAnswered = true;
      // Must be read before show, which overwrites the ref with the new list.
      const shownBefore = shown.current;
      show(userId, list);
      const copyKey = snapshotKey(['workspaces', userId]);
      const copy = (await getSnapshot<{ list: Workspace[] }>(copyKey))?.data.list ?? [];
      if (isOvertaken()) return;
      // Joins the stored and the shown list by id, then takes out what the server still lists.
      // With A and B stored, B and C shown and only B loaded, A and C are lost.
      const lost = new Map([...copy, ...shownBefore].map((space) => [space.id, space]));
      for (const { id } of list) lost.delete(id);
      await forgetSpaces(userId, [...lost.keys()]);
      if (lost.size > 0) {
        // Spaces that the person left are forgotten too, but not announced. If this request fails,
        // the old copy stays in place and the next refresh finds the same losses.
        for (const id of await findLeftSpaces([...lost.keys()])) lost.delete(id);
        if (isOvertaken()) return;
      }
      // Last: a loss that could not be told yet is told after the next load.
      await putSnapshot(copyKey, { list });
      if (lost.size > 0) emit('spaces-lost', { names: [...lost.values()].map(({ name }) => name) });
    } catch (failure) {
      console.error('Load workspaces error:', failure);
    }
    if (!isOvertaken()) setLoading(false);
  }, [userId, show]);

  useEffect(() => {
    if (!userId) return;
    const current = loads.current;
    // The cleanup sets this to true on the same object, so a new run of the effect has to reset it
    // before it reads the snapshot.
    current.hasAnswered = false;
    void getSnapshot<{ list: Workspace[] }>(snapshotKey(['workspaces', userId])).then((snapshot) => {
      // An empty list alone does not tell whether the server has answered, since a person may have
      // no spaces; the flag does.
      const isNews = !current.hasAnswered && shown.current.length === 0;
      if (isNews && snapshot?.data.list?.length) show(userId, snapshot.data.list);
    });
    void refresh();
    return () => {
      // Late answers must not touch what the next person sees.
      current.newest += 1;
      current.hasAnswered = true;
    };
  }, [userId, show, refresh]);

  useEffect(() => {
    setTeamWorkspaceIds(workspaces.filter(({ type }) => type === 'team').map(({ id }) => id));
    // Runs before each new list is set and on unmounting, so ids of an earlier list do not linger.
    return () => setTeamWorkspaceIds([]);
  }, [workspaces]);

  return { workspaces, currentWorkspaceId, loading, refresh, setWorkspace };
}
