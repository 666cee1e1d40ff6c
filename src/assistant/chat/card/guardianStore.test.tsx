/*
 * Checks how conversations are kept in localStorage: apart by workspace, shared between tabs, and
 * taken over from the older key.
 */
import { beforeEach, expect, test } from 'vitest';
import { createGuardianStore } from './guardianStore.ts';

const card = { entityType: 'task', entityId: '1', entityTitle: 'Забор', entityContext: '' };
const reply = { role: 'assistant' as const, content: 'Готово', created_at: '' };

/**
 * The empty subscription matters: a store without listeners ignores writes, so openChat would do
 * nothing.
 */
function mounted(workspaceId: string) {
  const store = createGuardianStore('anna', workspaceId);
  return { ...store, unmount: store.subscribe(() => {}) };
}

beforeEach(() => localStorage.clear());

test('Conversations stay with their workspace, and a reply that comes after the sign-out is not kept', () => {
  const shop = mounted('shop');
  shop.openChat(card);
  shop.openChat({ ...card, entityTitle: 'Другая' });
  expect(mounted('home').read()).toEqual({});
  expect(mounted('shop').read()['task:1'].messages).toEqual([
    expect.objectContaining({ content: expect.stringContaining('«Забор»') }),
  ]);

  // From here the store has no listener, as after a sign-out, and the late reply must leave the
  // cleared storage empty.
  shop.unmount();
  localStorage.clear();
  shop.setMessages('task', '1', (messages) => [...messages, reply]);
  expect(localStorage.length).toBe(0);
});

test('What was said about another task in another tab stays', () => {
  // Both stores read the empty storage when they are made. Unless the storage event makes the
  // second read again, its write would hold task 2 alone and wipe out task 1.
  const [one, two] = [mounted('shop'), mounted('shop')];
  one.openChat(card);
  window.dispatchEvent(new StorageEvent('storage', { key: 'doroz_guardian_conversations:anna:shop' }));
  two.openChat({ ...card, entityId: '2' });
  expect(Object.keys(mounted('shop').read())).toEqual(['task:1', 'task:2']);
});

test('What an earlier version stored is taken over, without what is no task', () => {
  const earlier = {
    'task:1': { ...card, messages: [reply] },
    'problem:2': { ...card, entityType: 'problem', messages: [] },
    broken: null,
  };
  localStorage.setItem('vezeviri_guardian_conversations:anna:shop', JSON.stringify(earlier));
  expect(mounted('shop').read()).toEqual({ 'task:1': earlier['task:1'] });
});
