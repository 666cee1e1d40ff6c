/*
 * Tests the photo viewer through what its user does, and the screen protection through its two
 * functions. Time is faked, so that the tap block and the countdown move when a test says so.
 * `openPhoto` renders the viewer and lets half a second pass, after which taps count; the tests
 * then close, unmount or wait, and look at the calls of the shared `onBurn` and `onClose`.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { StrictMode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setSecure } from '../../core/native/callWake.ts';
import { dispatchHardwareBack } from '../dialogs/hardwareBack.ts';
import { PhotoLightbox } from './PhotoLightbox.tsx';
import { acquireSecureScreen, releaseSecureScreen } from './secureScreen.ts';

vi.mock('../../core/native/callWake.ts', () => ({ setSecure: vi.fn(async () => {}) }));

const onBurn = vi.fn();
const onClose = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  localStorage.setItem('app_language', 'ru');
});
afterEach(() => {
  // Unmounting comes before the return to real timers, so that timers made under the fake clock
  // are cleared under it as well.
  cleanup();
  vi.useRealTimers();
});

type Photo = Partial<React.ComponentProps<typeof PhotoLightbox>>;
/**
 * StrictMode runs the effects, their cleanup and the effects again on mounting, so a cleanup that
 * burns the photo too early shows up here.
 */
function openPhoto(photo: Photo) {
  const view = render(
    <StrictMode>
      <PhotoLightbox src="photo.jpg" alt="Накладная" onClose={onClose} onBurn={onBurn} {...photo} />
    </StrictMode>,
  );
  act(() => vi.advanceTimersByTime(500));
  return view;
}
const close = {
  'its button': () => screen.getByRole('button', { name: 'Закрыть' }).click(),
  Escape: () => fireEvent.keyDown(window, { key: 'Escape' }),
  'the back button': () => dispatchHardwareBack(),
  'a tap beside it': () => screen.getByRole('dialog').click(),
};

test.each(Object.entries(close))('a photo to view once burns once when it is closed by %s', (_, closeIt) => {
  const view = openPhoto({ viewOnce: true });
  expect(onBurn).not.toHaveBeenCalled();
  act(() => void closeIt());
  // The photo has burnt on closing; leaving must not burn it again.
  view.unmount();
  expect([onBurn.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 1]);
});

test('it also burns when its screen is left, but never for the one who sent it', () => {
  openPhoto({ viewOnce: true }).unmount();
  expect(onBurn).toHaveBeenCalledOnce();
  onBurn.mockClear();
  const own = openPhoto({ viewOnce: true, mine: true });
  act(() => close.Escape());
  own.unmount();
  expect(onBurn).not.toHaveBeenCalled();
});

test('a timed photo counts down and burns at its end', () => {
  openPhoto({ timerSec: 3 });
  expect(screen.getByText('Сгорит через: 3с')).toBeTruthy();
  act(() => vi.advanceTimersByTime(1000));
  expect(screen.getByText('Сгорит через: 2с')).toBeTruthy();
  // With the 500 ms of `openPhoto`, 1500 ms had passed when 2 was shown; now it is 3500, beyond
  // the three seconds.
  act(() => vi.advanceTimersByTime(2000));
  expect([onBurn.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 1]);
});

test('a timed photo that has expired does not open again', () => {
  openPhoto({ timerSec: 30, expiresAt: new Date(Date.now() - 1000).toISOString() });
  expect(onBurn).toHaveBeenCalledOnce();
  expect(onClose).toHaveBeenCalled();
});

test('the tap that opened the photo does not close it', () => {
  // Rendered without `openPhoto`, so no time passes and taps are still blocked.
  render(<PhotoLightbox src="photo.jpg" alt="Накладная" onClose={onClose} />);
  screen.getByRole('dialog').click();
  expect(onClose).not.toHaveBeenCalled();
});

test('the screen stays protected until its last holder is gone, and is covered only in the background', async () => {
  const page = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
  const covers = () => document.querySelectorAll('body > [aria-hidden="true"]:not([hidden])').length;
  const goTo = (state: 'hidden' | 'visible') => {
    page.mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange'));
    return covers();
  };

  // Nobody holds the screen yet. If this took a count to -1, the next three calls would lead to 0,
  // 1 and 0, and no cover would appear.
  releaseSecureScreen();
  acquireSecureScreen();
  acquireSecureScreen();
  releaseSecureScreen();
  expect([goTo('hidden'), goTo('visible'), goTo('hidden')]).toEqual([1, 0, 1]);
  releaseSecureScreen();
  // The page is still hidden at first: the cover must go with the last holder, not at the next
  // change of visibility.
  expect([covers(), goTo('visible'), goTo('hidden')]).toEqual([0, 0, 0]);
  await vi.runAllTimersAsync();
  // Two acquires and three releases make two calls: just the first holder and the last one reach
  // the native side.
  expect(vi.mocked(setSecure).mock.calls).toEqual([[true], [false]]);
});
