/*
 * Checks which tabs a member sees for a set of open sections, and which tab is chosen when the
 * requested one is closed.
 */
import { expect, test } from 'vitest';
import type { WorkTab } from '../../core/navigation/views.ts';
import { currentWorkTab, openWorkTabs } from './workTabs.ts';

/**
 * Each row names just the sections it opens; the test spreads them over this, so `{}` leaves all
 * four closed.
 */
const CLOSED = { tasks: false, resources: false, documents: false, analytics: false };

test.each<[string, Partial<typeof CLOSED>, WorkTab, string, WorkTab | null]>([
  [
    'an owner',
    { tasks: true, resources: true, documents: true, analytics: true },
    'kassa',
    'dela sklad docs kassa otchety',
    'kassa',
  ],
  ['a member with documents alone', { documents: true }, 'dela', 'docs', 'docs'],
  ['a member who counts stock', { resources: true }, 'otchety', 'sklad kassa', 'sklad'],
  ['a member with chats alone', {}, 'dela', '', null],
])('%s', (_, open, requested, tabs, current) => {
  const shown = openWorkTabs({ ...CLOSED, ...open });
  expect([shown.join(' '), currentWorkTab(shown, requested)]).toEqual([tabs, current]);
});
