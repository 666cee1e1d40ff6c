import { emit } from '../events/windowEvents.ts';

/** The screens of the main frame. */
export type ViewId = 'chat' | 'team_chat' | 'direct_chat' | 'profile' | 'learning' | 'shift' | 'tasks' | 'resources';

/** The tabs of the work area, in the order in which they stand. */
export const WORK_TABS = ['dela', 'sklad', 'docs', 'kassa', 'otchety'] as const;
export type WorkTab = (typeof WORK_TABS)[number];

/** What a request may name besides a screen: tabs of the work area and screens of earlier versions. */
type ViewAlias = 'problems' | 'analytics' | 'documents' | 'memory';
export type ViewName = ViewId | ViewAlias;

/** Detail of the window event "navigate". */
export type NavigationRequest =
  | ViewName
  | {
      view: ViewName;
      tab?: WorkTab;
      section?: string;
      /** Becomes the current one first: the rights there decide. */
      workspaceId?: string;
    };

export const INITIAL_VIEW: ViewId = 'chat';

const VIEW_IDS: readonly string[] = [
  'chat',
  'team_chat',
  'direct_chat',
  'profile',
  'learning',
  'shift',
  'tasks',
  'resources',
] satisfies ViewId[];

export function isWorkView(view: string): boolean {
  return view === 'tasks' || view === 'problems' || view === 'resources';
}

/** The tab of the work area that a request leads to; null for the other screens. */
export function workTabForView(view: string, options: { tab?: WorkTab } = {}): WorkTab | null {
  if (view === 'analytics') return 'otchety';
  if (view === 'documents') return 'docs';
  if (view === 'resources') return options.tab ?? 'sklad';
  if (view === 'tasks' || view === 'problems') return options.tab ?? 'dela';
  return null;
}

/** The screen that shows what a request names; null when there is none (any more). */
export function viewForName(name: string): ViewId | null {
  if (name === 'problems' || name === 'analytics' || name === 'documents') return 'tasks';
  return VIEW_IDS.includes(name) ? (name as ViewId) : null;
}

/** Asks the main frame to move: views never switch each other. */
export function navigate(request: NavigationRequest): void {
  emit('navigate', request);
}
