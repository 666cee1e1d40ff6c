// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';

const plugin = { notification: vi.fn(), impact: vi.fn(), selectionChanged: vi.fn() };
const shell = { hasHaptics: true };
vi.mock('@capacitor/core', () => ({
  Capacitor: { isPluginAvailable: () => shell.hasHaptics },
  registerPlugin: () => plugin,
}));
/**
 * Imported only here because haptics.ts calls registerPlugin while it loads, and the mock then
 * needs an initialized plugin.
 */
const { triggerHaptic } = await import('./haptics.ts');

const vibrate = vi.fn();
beforeEach(() => {
  vi.stubGlobal('navigator', { vibrate });
  // Drops implementations as well as recorded calls, so a rejection set in one test does not reach
  // the next.
  vi.resetAllMocks();
  shell.hasHaptics = true;
});
/**
 * A function, so that the rejected promise arises only when the plugin is called.
 */
const lacksCall = () => Promise.reject(Object.assign(new Error('not implemented'), { code: 'UNIMPLEMENTED' }));

test('the phone answers through its plugin', async () => {
  await triggerHaptic('error');
  expect(plugin.notification).toHaveBeenCalledExactlyOnceWith({ type: 'ERROR' });
  expect(vibrate).not.toHaveBeenCalled();
});

test('an older shell answers with what it has', async () => {
  plugin.impact.mockImplementation(lacksCall);
  await triggerHaptic('confirm');
  expect(plugin.notification).toHaveBeenCalledExactlyOnceWith({ type: 'SUCCESS' });
  // "scan" has no second call to fall back on, so its own browser pattern is used.
  await triggerHaptic('scan');
  expect(vibrate).toHaveBeenCalledExactlyOnceWith([35]);
});

test('a call that fails is felt as a short pulse', async () => {
  // Without the UNIMPLEMENTED code the light impact is not tried.
  plugin.selectionChanged.mockRejectedValue(new Error('busy'));
  await triggerHaptic();
  expect(vibrate).toHaveBeenCalledExactlyOnceWith([15]);
});

test('a browser vibrates, or does nothing', async () => {
  shell.hasHaptics = false;
  // An unknown kind is treated as "selection", hence 12.
  await triggerHaptic('unknown' as never);
  expect(vibrate).toHaveBeenCalledExactlyOnceWith([12]);
  vi.stubGlobal('navigator', {});
  await expect(triggerHaptic('success')).resolves.toBeUndefined();
});
