import { Capacitor } from '@capacitor/core';

/** Whether the page runs inside the phone's application. */
export function isNativeShell(): boolean {
  return Capacitor.isNativePlatform();
}

export function isAndroidShell(): boolean {
  return isNativeShell() && Capacitor.getPlatform() === 'android';
}

export function isIosShell(): boolean {
  return isNativeShell() && Capacitor.getPlatform() === 'ios';
}

/** The platform's name for logs. */
export function detectPlatform(): string {
  if (typeof window === 'undefined') return 'node';
  return isNativeShell() ? Capacitor.getPlatform() : 'web';
}
