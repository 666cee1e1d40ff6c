// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { beforeEach, expect, test } from 'vitest';
import { authStorage, authStorageSettled, forgetSessions } from './authStorage.ts';

const KEY = 'sb-test-auth-token';

beforeEach(async () => {
  forgetSessions();
  await authStorageSettled();
  // Comes after forgetSessions, which finds the sessions through local storage and leaves a
  // removal mark for each; clearing takes those marks away too.
  localStorage.clear();
});

test('What the browser has cleared from local storage comes back from the database', async () => {
  authStorage.setItem(KEY, 'session');
  await authStorageSettled();
  localStorage.clear();
  expect(await authStorage.getItem(KEY)).toBe('session');
  expect(localStorage.getItem(KEY)).toBe('session');
});

test('A removal is final, whatever is still being written', async () => {
  authStorage.setItem(KEY, 'session');
  authStorage.removeItem(KEY);
  // Another tab asks while the copy still stands in the database.
  expect(authStorage.getItem(KEY)).toBeNull();
  await authStorageSettled();
  localStorage.clear();
  // The clearing took the removal mark as well, so this null can only come from the database,
  // where the copy itself is gone.
  expect(await authStorage.getItem(KEY)).toBeNull();
});

test('All sessions go at once, and the next one is kept again', async () => {
  authStorage.setItem(KEY, 'session');
  authStorage.setItem('sb-other-auth-token', 'session');
  forgetSessions();
  expect([authStorage.getItem(KEY), authStorage.getItem('sb-other-auth-token')]).toEqual([null, null]);
  // Queued behind the clearing of the whole database, so that clearing can't take this session
  // with it.
  authStorage.setItem(KEY, 'next');
  await authStorageSettled();
  localStorage.clear();
  expect(await authStorage.getItem(KEY)).toBe('next');
});
