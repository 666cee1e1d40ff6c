import { renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { cardDraftKey, readCardDraft, useCardDraft } from './cardDraft.ts';

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

const key = cardDraftKey('u', 'w', 'task', 'new');
const open = (title: string, enabled = true) =>
  renderHook(({ data, on }) => useCardDraft(key, data, on), { initialProps: { data: { title }, on: enabled } });

test('what is typed survives the form for a week', () => {
  vi.useFakeTimers();
  open('Ремонт').unmount();
  vi.advanceTimersByTime(6 * 86_400_000);
  expect(readCardDraft(key)).toEqual({ title: 'Ремонт' });
  vi.advanceTimersByTime(2 * 86_400_000);
  expect(readCardDraft(cardDraftKey('u', 'w', 'task', '1'))).toBeUndefined();
  expect(localStorage).toHaveLength(0);
});

test('an untouched form leaves the draft of another tab alone', () => {
  const [untouched, typed] = [open('', false), open('Ремонт')];
  untouched.unmount();
  expect(readCardDraft(key)).toEqual({ title: 'Ремонт' });
  typed.unmount();
});

test('a form without changes leaves no draft, and a saved one never again', () => {
  const form = open('Ремонт');
  form.rerender({ data: { title: '' }, on: false });
  expect(readCardDraft(key)).toBeUndefined();

  form.rerender({ data: { title: 'Ремонт крыши' }, on: true });
  expect(readCardDraft(key)).toEqual({ title: 'Ремонт крыши' });
  form.result.current();
  window.dispatchEvent(new Event('pagehide'));
  form.unmount();
  expect(readCardDraft(key)).toBeUndefined();
});
