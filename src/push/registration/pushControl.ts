import { isNativeShell } from '../../core/native/platform.ts';
import { detachNativePushListeners } from './nativeListeners.ts';
import { nativePush } from './nativePush.ts';
import { forgetDeviceTokens, isPushOptedOut, setPushOptOut } from './pushFlags.ts';
import { PermissionRefused, type PushPermission } from './pushPlatform.ts';
import { forgetPushUser, isRegistered, pushState, rememberFailure } from './pushState.ts';
import { deletePushTokens, knownTokens } from './pushTokens.ts';
import { webPush } from './webPush.ts';

/** `error` is untranslated. */
export type PushResult = { ok: true } | { ok: false; error: string; isRefused: boolean };

export interface PushStatus {
  permission: PushPermission;
  hasToken: boolean;
  enabled: boolean;
  optedOut: boolean;
  lastError?: string;
}

const platform = () => (isNativeShell() ? nativePush : webPush);

export function enablePush(userId: string): Promise<PushResult> {
  setPushOptOut(userId, false);
  pushState.lastError = undefined;
  return attempt(() => platform().enable(userId));
}

/** The opt-out holds also when this fails, so that no later start registers the device again. */
export function disablePush(userId: string): Promise<PushResult> {
  const tokens = knownTokens(userId);
  setPushOptOut(userId, true);
  forgetPushUser();
  return attempt(async () => {
    const heldToken = await platform().readHeldToken();
    await platform().unregister();
    await deletePushTokens(userId, [...tokens, heldToken]);
    forgetDeviceTokens(userId);
  });
}

/** Keeps the device registered where that is already allowed. Never asks and never throws. */
export async function autoStartPush(userId: string): Promise<void> {
  if (isPushOptedOut(userId) || isRegistered(userId)) return;
  try {
    await platform().start(userId);
  } catch (failure) {
    console.warn(isNativeShell() ? '[push] start failed' : '[push] web start failed', failure);
  }
}

/**
 * At sign-out: the device must not go on showing the user's messages and calls. Either half is enough for that, so
 * neither waits for the other: without a network the ended subscription makes the sender drop its row.
 */
export async function resetPushState({ userId, accessToken }: { userId: string; accessToken: string }): Promise<void> {
  const tokens = knownTokens(userId);
  forgetPushUser();
  const heldToken = await platform()
    .readHeldToken()
    .catch(() => null);
  await Promise.allSettled([
    deletePushTokens(userId, [...tokens, heldToken], accessToken),
    platform().unregister(),
    isNativeShell() && detachNativePushListeners(),
  ]);
}

export function getPushPermission(): Promise<PushPermission> {
  return platform()
    .readPermission()
    .catch((failure) => {
      rememberFailure(failure);
      return 'unknown';
    });
}

export async function getPushStatus(userId: string): Promise<PushStatus> {
  const permission = await getPushPermission();
  const hasToken = await platform().hasToken(permission);
  const optedOut = isPushOptedOut(userId);
  return {
    permission,
    hasToken,
    enabled: permission === 'granted' && hasToken && !optedOut,
    optedOut,
    lastError: pushState.lastError,
  };
}

async function attempt(work: () => Promise<void>): Promise<PushResult> {
  try {
    await work();
    return { ok: true };
  } catch (failure) {
    return { ok: false, error: rememberFailure(failure), isRefused: failure instanceof PermissionRefused };
  }
}
