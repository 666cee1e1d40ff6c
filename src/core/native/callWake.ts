import { Capacitor, type PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { isIosShell, isNativeShell } from './platform.ts';

export interface CallPermissions {
  notifications: boolean;
  microphone: boolean;
  fullScreenIntent: boolean;
  batteryUnrestricted: boolean;
}

/** The application's own plugin in the phone's shell: the system's call screen, permissions, screen protection. */
export interface CallWakePlugin {
  bringToFront(): Promise<void>;
  consumePendingInvite(): Promise<Record<string, unknown>>;
  dismissIncoming(): Promise<void>;
  restoreAfterCall(): Promise<void>;
  reportIncoming(call: Record<string, string>): Promise<void>;
  checkCallPermissions(): Promise<Partial<CallPermissions>>;
  requestCallPermissions(): Promise<Partial<CallPermissions>>;
  openFullScreenIntentSettings(): Promise<Partial<CallPermissions>>;
  openAppNotificationSettings(): Promise<Partial<CallPermissions>>;
  setSecure(options: { value: boolean }): Promise<void>;
  setInCall(options: { value: boolean }): Promise<void>;
  consumeVoipToken(): Promise<{ token: string }>;
  addListener(
    event: 'incomingCall' | 'incomingDeclined' | 'voipToken',
    listener: (payload: Record<string, unknown>) => void,
  ): Promise<PluginListenerHandle>;
}

/** Only reached inside the shell: the functions below and in `callPermissions.ts` answer on the web themselves. */
export const CallWake = registerPlugin<CallWakePlugin>('CallWake');

/** Runs a call of the plugin where there is one; calls go on without the phone's help. */
export async function inShell(work: () => Promise<unknown>): Promise<void> {
  if (!hasCallWake()) return;
  try {
    await work();
  } catch {
    // An older shell may lack the method.
  }
}

export function hasCallWake(): boolean {
  return isNativeShell() && Capacitor.isPluginAvailable('CallWake');
}

export const bringToFront = () => inShell(() => CallWake.bringToFront());
export const dismissIncoming = () => inShell(() => CallWake.dismissIncoming());
export const restoreAfterCall = () => inShell(() => CallWake.restoreAfterCall());
export const setInCall = (value: boolean) => inShell(() => CallWake.setInCall({ value }));

/** Forbids or allows screenshots and recordings of the window. */
export const setSecure = (value: boolean) => inShell(() => CallWake.setSecure({ value }));

/** The token by which an iPhone is woken for calls, if one arrived. */
export async function consumeVoipToken(): Promise<string | null> {
  if (!isIosShell() || !hasCallWake()) return null;
  try {
    return (await CallWake.consumeVoipToken()).token.trim() || null;
  } catch {
    return null;
  }
}

export function onVoipToken(listener: (token: string) => void): () => void {
  if (!isIosShell()) return () => undefined;
  return onCallWake('voipToken', ({ token }) => {
    const text = String(token ?? '').trim();
    if (text) listener(text);
  });
}

/** The listener is gone at once, even when the shell is still registering it. */
export function onCallWake(
  event: 'incomingCall' | 'incomingDeclined' | 'voipToken',
  listener: (payload: Record<string, unknown>) => void,
): () => void {
  if (!hasCallWake()) return () => undefined;
  let active = true;
  const registration = CallWake.addListener(event, (payload) => active && listener(payload)).catch(() => null);
  return () => {
    active = false;
    void registration.then((handle) => handle?.remove());
  };
}
