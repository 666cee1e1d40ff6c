/*
 * Mounts the draft hook on a form and checks through the stored value when a draft is kept,
 * expires or is dropped.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { cardDraftKey, readCardDraft, useCardDraft } from './cardDraft.ts';

// The tests share one key, so a draft left behind would show up in the next one.
afterEach(() => {
  vi.useRealTimers();
  sessionStorage.clear();
});

const key = cardDraftKey('u', 'w', 'task', 'new');
const open = (title: string, enabled = true) =>
  renderHook(({ data, on }) => useCardDraft(key, data, on), { initialProps: { data: { title }, on: enabled } });

test('what is typed survives the form for a week', () => {
  vi.useFakeTimers();
  open('Ремонт').unmount();
  vi.advanceTimersByTime(6 * 86_400_000);
  expect(readCardDraft(key)).toEqual({ title: 'Ремонт' });
  // Six and two days make eight, past the limit of seven.
  vi.advanceTimersByTime(2 * 86_400_000);
  expect(readCardDraft(key)).toBeUndefined();
});

test('a form without changes leaves no draft, and a saved one never again', () => {
  const form = open('Ремонт');
  form.rerender({ data: { title: '' }, on: false });
  expect(readCardDraft(key)).toBeUndefined();

  form.rerender({ data: { title: 'Ремонт крыши' }, on: true });
  expect(readCardDraft(key)).toEqual({ title: 'Ремонт крыши' });
  form.result.current();
  // The form is still enabled, so this event and the unmount both try to save; the discarded key
  // holds them back.
  window.dispatchEvent(new Event('pagehide'));
  form.unmount();
  expect(readCardDraft(key)).toBeUndefined();
});
