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

/** An iPhone or iPad, in the browser too; a newer iPad calls itself a Mac. */
export function isIosDevice(): boolean {
  if (typeof navigator === 'undefined') return false;
  const { userAgent, platform, maxTouchPoints } = navigator;
  return /iPad|iPhone|iPod/i.test(userAgent) || (platform === 'MacIntel' && maxTouchPoints > 1);
}

/** Opened from the home screen, without the browser around it. */
export function isStandaloneApp(): boolean {
  if (typeof window === 'undefined') return false;
  const isInstalled = window.matchMedia('(display-mode: standalone)').matches;
  return isInstalled || (navigator as { standalone?: boolean }).standalone === true;
}
