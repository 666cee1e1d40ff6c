/*
 * Reads and requests the permissions that calls need, giving the same four flags in a browser and
 * in the phone's shell. The browser's answer is put together from web APIs; the shell's comes from
 * the `CallWake` plugin and is normalized. A failed request falls back to a plain check, and a
 * failed check to `NONE`, so callers get flags instead of a plugin error.
 */
import { type CallPermissions, CallWake, hasCallWake } from './callWake.ts';
import { isAndroidShell, isNativeShell } from './platform.ts';

/**
 * This one object is handed to every caller that gets it, so it must not be changed in place.
 */
const NONE: CallPermissions = {
  notifications: false,
  microphone: false,
  fullScreenIntent: false,
  batteryUnrestricted: false,
};

/** A browser tells whether the microphone is allowed only by giving it. */
let microphoneWorked = false;

async function probeMicrophone(): Promise<boolean> {
  if (!navigator.mediaDevices) return false;
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    // Only the permission was wanted. Unless the tracks are stopped, the browser keeps the
    // microphone open.
    for (const track of stream.getTracks()) track.stop();
    microphoneWorked = true;
  } catch {
    // A failed probe also withdraws an earlier success, so later checks report the microphone as
    // missing.
    microphoneWorked = false;
  }
  return microphoneWorked;
}

function webCallPermissions(microphone = microphoneWorked): CallPermissions {
  // A browser without the Notification API counts as granted, as do the two flags below that have
  // no web counterpart.
  const notifications = typeof Notification === 'undefined' || Notification.permission === 'granted';
  return { notifications, microphone, fullScreenIntent: true, batteryUnrestricted: true };
}

export async function checkCallPermissions(): Promise<CallPermissions> {
  if (!isNativeShell()) return webCallPermissions();
  if (!hasCallWake()) return NONE;
  try {
    return normalizeCallPermissions(await CallWake.checkCallPermissions());
  } catch {
    return NONE;
  }
}

/** Asks for what is missing; with `openSettings` also for the full-screen call, which only Android's settings grant. */
export async function requestCallPermissions({ openSettings = false } = {}): Promise<CallPermissions> {
  // Only the microphone is asked for here; the notification permission is merely read.
  if (!isNativeShell()) return webCallPermissions(await probeMicrophone());
  const granted = await ask(() => CallWake.requestCallPermissions());
  // The settings open after the ordinary request and only if its answer still lacks the
  // full-screen right; their answer then replaces the first.
  return openSettings && isAndroidShell() && !granted.fullScreenIntent ? openFullScreenIntentSettings() : granted;
}

export function openFullScreenIntentSettings(): Promise<CallPermissions> {
  return isAndroidShell() ? ask(() => CallWake.openFullScreenIntentSettings()) : checkCallPermissions();
}

export function openAppNotificationSettings(): Promise<CallPermissions> {
  return isNativeShell() ? ask(() => CallWake.openAppNotificationSettings()) : checkCallPermissions();
}

/** A shell that does not report the battery setting counts as unrestricted. */
function normalizeCallPermissions(result: Partial<CallPermissions>): CallPermissions {
  // A flag the shell leaves out counts as refused, except the battery: `{ microphone: true }`
  // yields false, true, false, true.
  return {
    notifications: Boolean(result.notifications),
    microphone: Boolean(result.microphone),
    fullScreenIntent: Boolean(result.fullScreenIntent),
    batteryUnrestricted: result.batteryUnrestricted !== false,
  };
}

/**
 * Takes a function rather than a promise, so that an error thrown while making the call is caught
 * as well.
 */
async function ask(request: () => Promise<Partial<CallPermissions>>): Promise<CallPermissions> {
  try {
    return normalizeCallPermissions(await request());
  } catch {
    return checkCallPermissions();
  }
}
