import type { DirectChatPeer } from '../../core/navigation/openChat.ts';
import {
  INITIAL_VIEW,
  isWorkView,
  type ViewId,
  viewForName,
  type WorkTab,
  workTabForView,
} from '../../core/navigation/views.ts';
import { sectionAllowed, sectionOfTab } from '../../core/workspace/visibleTabs.ts';

/** How many moves can be taken back. */
const BACK_STACK_MAX = 40;

interface Place {
  view: ViewId;
  /** Whose direct chat is open; without one the list of chats is shown. */
  peer: DirectChatPeer | null;
}

/** Where the user is, which views were visited, and the way back. */
export interface NavigationState extends Place {
  workTab: WorkTab;
  visited: ReadonlySet<ViewId>;
  back: readonly Place[];
}

export interface Move {
  view?: ViewId;
  tab?: WorkTab;
  peer?: DirectChatPeer | null;
  /** The application itself moves the user on, so the way back does not lead here again. */
  unrecorded?: boolean;
}

export const START: NavigationState = {
  view: INITIAL_VIEW,
  peer: null,
  workTab: 'dela',
  visited: new Set([INITIAL_VIEW]),
  back: [],
};

export function applyMove(state: NavigationState, move: Move): NavigationState {
  const { view = state.view, peer = state.peer, unrecorded = false } = move;
  return {
    view,
    peer,
    workTab: move.tab ?? followingTab(state.workTab, view),
    visited: state.visited.has(view) ? state.visited : new Set([...state.visited, view]),
    back:
      !unrecorded && isElsewhere({ view, peer }, state)
        ? [...state.back, { view: state.view, peer: state.peer }].slice(-BACK_STACK_MAX)
        : state.back,
  };
}

/** The stock has a view of its own; all other tabs belong to "tasks". */
function followingTab(tab: WorkTab, view: ViewId): WorkTab {
  if (view === 'resources') return 'sklad';
  return view === 'tasks' && tab === 'sklad' ? 'dela' : tab;
}

/** One step back; null when there is none left. An open direct chat goes back to the list of chats. */
export function applyBack(state: NavigationState): NavigationState | null {
  if (state.view === 'direct_chat' && state.peer) return applyMove(state, { peer: null, unrecorded: true });
  // The list of chats may be the last place on the way too: then it has just been reached.
  const index = state.back.findLastIndex((place) => isElsewhere(place, state));
  if (index < 0) return null;
  return { ...applyMove(state, { ...state.back[index], unrecorded: true }), back: state.back.slice(0, index) };
}

function isElsewhere(place: Place, other: Place): boolean {
  if (place.view !== other.view) return true;
  return place.view === 'direct_chat' && place.peer?.userId !== other.peer?.userId;
}

/** How often "back" can be pressed before the application itself is left. */
export function countStepsBack(state: NavigationState): number {
  let steps = 0;
  for (let now = applyBack(state); now; now = applyBack(now)) steps++;
  return steps;
}

/** The sections open to the user in the current space; null for all of them. */
export interface OpenSections {
  visibleTabs: readonly string[] | null;
  /** The list is not known yet, so nothing may be concluded from it. */
  loading: boolean;
}

/** What a request by name comes to; null when it names nothing that exists. */
export function resolveRequest(
  name: string,
  wantedTab: WorkTab | undefined,
  { visibleTabs, loading }: OpenSections,
): Move | 'closed' | null {
  const view = viewForName(name);
  if (!view) return null;
  const tab = view === 'resources' ? 'sklad' : workTabForView(name, { tab: wantedTab });
  if (!tab) return { view };
  return loading || sectionAllowed(visibleTabs, sectionOfTab(tab)) ? { view, tab } : 'closed';
}

/** The tab with which the work area opens from the dock; null when every section is closed. */
export function firstOpenTab({ visibleTabs, loading }: OpenSections): WorkTab | null {
  if (loading) return 'dela';
  const tabs: WorkTab[] = ['dela', 'sklad', 'docs', 'otchety'];
  return tabs.find((tab) => sectionAllowed(visibleTabs, sectionOfTab(tab))) ?? null;
}

/** A member whose every section was closed has nothing to do in the work area. */
export function mustLeaveWork(view: ViewId, { visibleTabs, loading }: OpenSections): boolean {
  return isWorkView(view) && !loading && visibleTabs?.length === 0;
}
