/*
 * Checks on which devices the notification prompt is offered, by replacing the browser's globals
 * for one case at a time and restoring them afterwards.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { isPushPromptSupported } from './promptSupport.ts';

afterEach(() => vi.unstubAllGlobals());

const IPHONE = { userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)', platform: 'iPhone' };
/**
 * Differs from the Mac below only in `maxTouchPoints`, 5 against 0, so that alone must tell them
 * apart.
 */
const NEW_IPAD = { userAgent: 'Mozilla/5.0 (Macintosh)', platform: 'MacIntel', maxTouchPoints: 5 };
const MAC = { userAgent: 'Mozilla/5.0 (Macintosh)', platform: 'MacIntel', maxTouchPoints: 0 };

test.each([
  ['an iPhone', IPHONE, false, false],
  ['an iPhone, from its home screen', IPHONE, true, true],
  ['an iPad that calls itself a Mac', NEW_IPAD, false, false],
  ['a Mac', MAC, false, true],
])('%s', (_, device, isInstalled, isSupported) => {
  vi.stubGlobal('navigator', device);
  vi.stubGlobal('window', { matchMedia: () => ({ matches: isInstalled }) });
  vi.stubGlobal('Notification', class {});
  expect(isPushPromptSupported()).toBe(isSupported);
});
