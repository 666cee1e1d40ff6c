import { setSecure } from '../../core/native/callWake.ts';
import { deviceValues } from '../../core/storage/storedValues.ts';
import { LAYERS } from '../dialogs/layers.ts';

const ALWAYS_SECURE_KEY = 'doroz-always-screen-secure';

let holders = 0;
let cover: HTMLElement | null = null;
/** The phone hears of the changes in the order in which they happened. */
let nativeSwitch: Promise<void> = Promise.resolve();

/** This device wants every screen protected. */
export function isAlwaysSecure(): boolean {
  return deviceValues.read(ALWAYS_SECURE_KEY) === '1';
}

/** Forbids pictures of the screen until as many releases have followed. */
export function acquireSecureScreen(): void {
  holders += 1;
  if (holders === 1) protect(true);
}

export function releaseSecureScreen(): void {
  if (holders === 0) return;
  holders -= 1;
  if (holders === 0) protect(false);
}

function protect(on: boolean): void {
  nativeSwitch = nativeSwitch.then(() => setSecure(on)).catch(() => {});
  if (typeof document === 'undefined') return;
  if (on) document.addEventListener('visibilitychange', updateCover);
  else document.removeEventListener('visibilitychange', updateCover);
  updateCover();
}

/** What the task switcher photographs while the page is in the background is a plain colour. */
function updateCover(): void {
  const isNeeded = holders > 0 && document.visibilityState !== 'visible';
  if (!cover && !isNeeded) return;
  cover ??= createCover();
  cover.hidden = !isNeeded;
}

function createCover(): HTMLElement {
  const element = document.createElement('div');
  element.setAttribute('aria-hidden', 'true');
  element.className = 'pointer-events-none fixed inset-0 bg-bg';
  element.style.zIndex = String(LAYERS.privacyCover);
  document.body.append(element);
  return element;
}
