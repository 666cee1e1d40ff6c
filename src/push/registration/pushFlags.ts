import { deviceValues } from '../../core/storage/storedValues.ts';

const PUSH_OPT_OUT_KEY_PREFIX = 'doroz_push_opt_out:';
/** Belongs to the device and outlives a sign-out. */
export const PUSH_OS_PROMPT_DONE_KEY = 'doroz_push_os_prompt_done_v1';

const pushOptOutKey = (userId: string) => PUSH_OPT_OUT_KEY_PREFIX + userId;
const deviceTokensKey = (userId: string) => `doroz_push_device_tokens:${userId}`;

export function isPushOptedOut(userId: string): boolean {
  return deviceValues.read(pushOptOutKey(userId)) === '1';
}

export function setPushOptOut(userId: string, on: boolean): void {
  if (on) deviceValues.write(pushOptOutKey(userId), '1');
  else deviceValues.remove(pushOptOutKey(userId));
}

export function isPushPromptDone(): boolean {
  return deviceValues.read(PUSH_OS_PROMPT_DONE_KEY) === '1';
}

export function vudoPushPromptDone(): void {
  deviceValues.write(PUSH_OS_PROMPT_DONE_KEY, '1');
}

/** Every token that this device has saved for the user, so that it can delete its own rows and no others. */
export function readDeviceTokens(userId: string): string[] {
  const stored = deviceValues.readJson(deviceTokensKey(userId));
  return Array.isArray(stored) ? stored.filter((token) => typeof token === 'string') : [];
}

export function rememberDeviceToken(userId: string, token: string): void {
  deviceValues.writeJson(deviceTokensKey(userId), [...new Set([...readDeviceTokens(userId), token])]);
}

export function forgetDeviceTokens(userId: string): void {
  deviceValues.remove(deviceTokensKey(userId));
}
