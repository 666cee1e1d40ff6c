/*
 * Checks the navigation rules as plain functions, without rendering. Requests are resolved against
 * the open sections; chains of moves are applied to the start state, and the result is judged by
 * the places that going back passes through or by the tab that the work area ends on.
 */
import { describe, expect, test } from 'vitest';
import type { DirectChatPeer } from '../../core/navigation/openChat.ts';
import type { ViewId } from '../../core/navigation/views.ts';
import { applyBack, applyMove, type Move, type NavigationState, resolveRequest, START } from './navigationState.ts';

/**
 * A null list opens everything, whereas `only()` without arguments gives an empty list that closes
 * the sections.
 */
const ALL = { visibleTabs: null, loading: false };
const only = (...visibleTabs: string[]) => ({ visibleTabs, loading: false });
const anna: DirectChatPeer = { userId: 'anna', name: 'Анна' };

const walk = (...moves: Move[]) => moves.reduce(applyMove, START);
/**
 * Steps back until applyBack has no state left to give, so the list runs from the latest place to
 * the first and leaves out the one where the walk ended.
 */
function wayBack(state: NavigationState): string[] {
  const places: string[] = [];
  for (let now = applyBack(state); now; now = applyBack(now)) {
    places.push(now.peer ? `${now.view} ${now.peer.name}` : now.view);
  }
  return places;
}

// Null stands for a name that leads nowhere, 'closed' for a known place that the person may not
// open. The tab decides which section is needed: with only resources open, tasks alone is closed
// but its 'kassa' tab is not. While sections load, an empty list closes nothing.
test.each([
  ['analytics', undefined, ALL, { view: 'tasks', tab: 'otchety' }],
  ['documents', undefined, ALL, { view: 'tasks', tab: 'docs' }],
  ['problems', undefined, ALL, { view: 'tasks', tab: 'dela' }],
  ['tasks', 'kassa', ALL, { view: 'tasks', tab: 'kassa' }],
  ['resources', 'kassa', ALL, { view: 'resources', tab: 'sklad' }],
  ['memory', undefined, ALL, null],
  ['nowhere', undefined, ALL, null],
  ['tasks', undefined, only('resources'), 'closed'],
  ['tasks', 'kassa', only('resources'), { view: 'tasks', tab: 'kassa' }],
  ['tasks', 'otchety', only('analytics'), { view: 'tasks', tab: 'otchety' }],
  ['analytics', undefined, only('tasks'), 'closed'],
  ['profile', undefined, only(), { view: 'profile' }],
  ['tasks', undefined, { visibleTabs: [], loading: true }, { view: 'tasks', tab: 'dela' }],
] as const)('a request for %s (tab %s) with %o', (name, tab, sections, expected) => {
  expect(resolveRequest(name, tab, sections)).toEqual(expected);
});

describe('the way back', () => {
  test('retraces the moves, an open chat by way of the list of chats', () => {
    // Opening Anna's chat is a move of its own, hence the extra step through the list. Leaving
    // sets view and peer in one move, so the way back meets her chat directly.
    const state = walk(
      { view: 'tasks' },
      { view: 'direct_chat' },
      { peer: anna },
      { view: 'profile', peer: null },
      { view: 'resources' },
    );
    expect(wayBack(state)).toEqual(['profile', 'direct_chat Анна', 'direct_chat', 'tasks', 'chat']);
  });

  test('does not lead to places that the application left by itself', () => {
    // The unrecorded move replaces tasks without noting it: only chat and then profile are
    // remembered.
    const state = walk({ view: 'tasks' }, { view: 'profile', unrecorded: true }, { view: 'learning' });
    expect(wayBack(state)).toEqual(['profile', 'chat']);
  });

  test('is not longer for a move that stays where it was', () => {
    expect(wayBack(walk({ view: 'tasks' }, { view: 'tasks', tab: 'docs' }, { peer: null }))).toEqual(['chat']);
  });

  test('forgets all but the last 40 moves', () => {
    const views: ViewId[] = ['tasks', 'profile'];
    // The two views alternate so that each of the 45 moves changes the place and counts; the
    // oldest 5 are dropped.
    const moves = Array.from({ length: 45 }, (_, index): Move => ({ view: views[index % 2] }));
    expect(wayBack(walk(...moves))).toHaveLength(40);
  });
});

// The tab outlasts a visit to another view, as 'docs' shows, but 'sklad' belongs to resources and
// gives way to 'dela' when tasks opens.
test.each<[Move[], string]>([
  [[{ view: 'resources' }], 'sklad'],
  [[{ view: 'resources' }, { view: 'tasks' }], 'dela'],
  [[{ view: 'tasks', tab: 'docs' }, { view: 'profile' }, { view: 'tasks' }], 'docs'],
])('after %o the work area shows %s', (moves, tab) => {
  expect(walk(...moves).workTab).toBe(tab);
});
