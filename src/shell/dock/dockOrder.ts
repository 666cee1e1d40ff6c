/*
 * Maps each view to its place in the dock and finds the place beside it.
 */
import type { ViewName } from '../../core/navigation/views.ts';

/** The places of the dock as they stand; a swipe goes to the neighbour. */
const DOCK_ORDER = ['direct_chat', 'chat', 'work', 'profile'] as const;
export type DockSlot = (typeof DOCK_ORDER)[number];

/**
 * The Record type makes a new view fail to compile until it has a place.
 */
const SLOT_OF_VIEW: Readonly<Record<ViewName, DockSlot>> = {
  direct_chat: 'direct_chat',
  team_chat: 'direct_chat',
  chat: 'chat',
  tasks: 'work',
  problems: 'work',
  resources: 'work',
  documents: 'work',
  profile: 'profile',
  memory: 'profile',
  learning: 'profile',
  analytics: 'profile',
  shift: 'profile',
};

export function dockSlotForView(view: ViewName): DockSlot {
  return SLOT_OF_VIEW[view];
}

export function neighbourDockSlot(view: ViewName, direction: 'prev' | 'next'): DockSlot | null {
  const place = DOCK_ORDER.indexOf(dockSlotForView(view));
  // 'tasks' stands at 2, so next gives 'profile'; beyond either end the lookup is undefined and
  // becomes null.
  return DOCK_ORDER[place + (direction === 'next' ? 1 : -1)] ?? null;
}
