// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';

let store: typeof import('./appearance.ts');
const shownSize = () => document.documentElement.style.getPropertyValue('--app-chat-font-size');

beforeEach(async () => {
  localStorage.setItem('doroz:chat-appearance:v1', '{"textSize":18}');
  vi.resetModules();
  store = await import('./appearance.ts');
});

test('the stored look is there before anything is drawn', () => {
  expect(shownSize()).toBe('18px');
});

test('a change is shown and announced even when this device cannot keep it', () => {
  const changed = vi.fn();
  window.addEventListener(store.CHAT_APPEARANCE_EVENT, changed, { once: true });
  const full = () => {
    throw new Error('full');
  };
  vi.stubGlobal('localStorage', { setItem: full });
  expect(store.saveChatAppearance({ textSize: 15 })).toBe(false);
  expect(shownSize()).toBe('15px');
  expect(changed).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
  expect(store.saveChatAppearance({ tone: 'warm' })).toBe(true);
});

test('another tab clears the storage: back to the default look', () => {
  localStorage.clear();
  window.dispatchEvent(new StorageEvent('storage', { key: null }));
  expect(shownSize()).toBe('16px');
  expect(store.getChatAppearance().textSize).toBe(16);
});
