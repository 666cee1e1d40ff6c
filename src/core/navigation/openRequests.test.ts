// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import * as requests from './openRequests.ts';

const heard: [string, unknown][] = [];
// The listeners stay for the whole file, so `heard` holds the events of all four kinds in the
// order in which they were fired.
for (const event of ['navigate', 'open-task', 'open-inventory', 'doroz-reports-focus']) {
  window.addEventListener(event, (fired) => heard.push([event, (fired as CustomEvent).detail]));
}

beforeEach(() => {
  // Emptied in place, because the listeners keep pushing into this same array.
  heard.length = 0;
  // The waiting requests live in the module and would otherwise carry over from one test to the
  // next; taking one empties its slot.
  requests.takePendingTaskOpen();
  requests.takePendingInventoryOpen();
});

test('A card asked for before its screen exists is there when the screen looks', () => {
  requests.openTaskFromNotification('t1', 'w1', true);
  // The request is stored and announced before the frame is asked to move.
  expect(heard.map(([event]) => event)).toEqual(['open-task', 'navigate']);
  expect(requests.peekPendingTaskOpen()).toEqual({ id: 't1', workspaceId: 'w1', handshakeOnly: true });
  expect(requests.takePendingTaskOpen()?.id).toBe('t1');
  expect(requests.takePendingTaskOpen()).toBeNull();
});

test('Only the newest request of both kinds waits', () => {
  requests.openEntity('task', 't1');
  requests.openEntity('event', 'e1', 'w1');
  expect(requests.peekPendingTaskOpen()).toBeNull();
  expect(requests.peekPendingInventoryOpen()).toEqual({ id: 'e1', workspaceId: 'w1' });
});

// A `tmp-` id and a blank one count as unsaved, so no card is requested; `problem` returns before
// navigating.
test.each([
  ['task', 'tmp-1', ['tasks']],
  ['event', ' ', ['resources']],
  ['problem', 'p1', []],
])('%s %j only navigates: %j', (kind, id, views) => {
  requests.openEntity(kind, id);
  expect(heard).toEqual(views.map((view) => ['navigate', { view }]));
  expect(requests.peekPendingTaskOpen()).toBeNull();
});

test('A report section waits for a tab that is mounted later', async () => {
  requests.openReportInAnalytics('warehouse-statement');
  expect(heard).toEqual([['navigate', 'analytics']]);
  // The focus event comes from a timer, after `navigate` has returned.
  await vi.waitFor(() => expect(heard.at(-1)).toEqual(['doroz-reports-focus', 'warehouse-statement']));
  expect(requests.takePendingReportSection()).toBe('warehouse-statement');
});
