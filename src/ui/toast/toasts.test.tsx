/*
 * Runs the toast provider under a fake clock and reads the notices back from the page by their
 * ARIA roles. Each test starts with a freshly rendered provider, whose only child hands the
 * context's API out through a module variable, so tests call it as a screen would. The sound
 * module is replaced by a spy, cleared before each test, so calls to it can be counted.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { playSound } from '../sound/playSound.ts';
import { ToastProvider } from './ToastProvider.tsx';
import { type ToastApi, useToast } from './useToast.ts';

vi.mock('../sound/playSound.ts', () => ({ playSound: vi.fn() }));

let toast: ToastApi;
function Screen() {
  toast = useToast();
  return null;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(playSound).mockClear();
  render(
    <ToastProvider>
      <Screen />
    </ToastProvider>,
  );
});
// Unmounting comes first, so a timer it clears is still looked up in the fake clock.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Statuses come before alerts, whatever their order on the page. Title and message run together
 * without a space.
 */
const shown = () =>
  [...screen.queryAllByRole('status'), ...screen.queryAllByRole('alert')].map((one) => one.textContent);
const after = (ms: number) => act(() => vi.advanceTimersByTime(ms));

test('the last two plain notices stay, and one with the same title takes the place of the older', () => {
  act(() => {
    toast.info('Первое');
    toast.info('Второе');
    toast.info('Третье');
  });
  expect(shown()).toEqual(['Второе', 'Третье']);
  act(() => toast.info('Второе', 'ещё раз'));
  expect(shown()).toEqual(['Третье', 'Второеещё раз']);
});

test('what a screen tells itself is not told twice', () => {
  act(() => {
    toast.infoUnlessTold('Нет сети', 'в черновик');
    toast.success('Задача сохранена');
  });
  after(1000);
  expect(shown()).toEqual(['Задача сохранена']);
  act(() => toast.infoUnlessTold('Нет сети', 'в черновик'));
  after(1000);
  expect(shown()).toEqual(['Задача сохранена', 'Нет сетив черновик']);
});

test('notices with an action all stay, and for 8 seconds', () => {
  const undo = vi.fn();
  act(() => {
    for (const title of ['Один', 'Два', 'Три']) toast.action(title, 'Вернуть', undo);
  });
  // 7900 ms is just short of the 8 seconds. The 200 ms further down pass it, and the click in
  // between removes its own notice at once.
  after(7900);
  expect(shown()).toHaveLength(3);
  act(() => screen.getAllByText('Вернуть')[0]!.click());
  expect(undo).toHaveBeenCalledOnce();
  expect(shown()).toHaveLength(2);
  after(200);
  expect(shown()).toEqual([]);
  expect(playSound).not.toHaveBeenCalled();
});

test.each([
  ['with an explanation', () => toast.error('Сбой', 'Нет сети'), 8000],
  ['without one', () => toast.error('Сбой'), 5000],
  ['with a time of its own', () => toast.error('Сбой', 'Нет сети', 1000), 1000],
])('an error %s stays long enough', (_, show, lifetime) => {
  // Both sides of the limit are checked: with 8000 the alert is there at 7999 and gone one
  // millisecond later.
  act(show);
  after(lifetime - 1);
  expect(screen.getByRole('alert')).toBeTruthy();
  after(1);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('a success sounds like saving unless it is told otherwise', () => {
  act(() => toast.success('Сохранено'));
  expect(playSound).toHaveBeenCalledExactlyOnceWith('save');
  act(() => toast.success('Тихо', undefined, undefined, ''));
  expect(playSound).toHaveBeenCalledOnce();
});
