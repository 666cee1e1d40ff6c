import { supabase } from '../../core/backend/client.ts';
import { isIosShell } from '../../core/native/platform.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { isPushOptedOut, readDeviceTokens, rememberDeviceToken } from './pushFlags.ts';
import { pushState, rememberFailure } from './pushState.ts';

type Platform = 'web' | 'android' | 'ios' | 'ios_voip';

/** Never throws: after false, `lastError` says why. A user who has opted out is not registered. */
export async function savePushToken(
  token: string,
  userId: string,
  platform: Platform = isIosShell() ? 'ios' : 'android',
): Promise<boolean> {
  if (!token || isPushOptedOut(userId)) return false;
  const error = await storeToken(token, userId, platform);
  if (error) {
    console.warn('[push] save token failed', rememberFailure(error));
    return false;
  }
  rememberDeviceToken(userId, token);
  if (platform !== 'ios_voip') pushState.currentToken = token;
  pushState.currentUser = userId;
  pushState.lastError = undefined;
  return true;
}

export function saveVoipToken(token: string, userId: string): void {
  void savePushToken(token, userId, 'ios_voip');
}

/** The procedure also takes the token over from a former user of the device, which the plain write can't. */
async function storeToken(token: string, userId: string, platform: Platform) {
  const { error } = await supabase.rpc('upsert_push_token', { p_token: token, p_platform: platform });
  if (!error) return null;
  const row = { user_id: userId, token, platform, updated_at: currentTime().toISOString() };
  const written = await supabase.from('push_tokens').upsert(row, { onConflict: 'token' });
  return written.error && (error.message ? error : written.error);
}

export function knownTokens(userId: string): string[] {
  const { currentUser, currentToken } = pushState;
  return [...readDeviceTokens(userId), ...(currentUser === userId && currentToken ? [currentToken] : [])];
}

/**
 * One request a token: a browser's token is JSON, whose quotes an `in` filter can't carry. `accessToken` is for a
 * user whose session has already left the device.
 */
export async function deletePushTokens(
  userId: string,
  tokens: readonly (string | null)[],
  accessToken?: string,
): Promise<void> {
  const deletions = [...new Set(tokens)].map(async (token) => {
    if (!token) return;
    const request = supabase.from('push_tokens').delete().eq('user_id', userId).eq('token', token);
    await (accessToken ? request.setHeader('Authorization', `Bearer ${accessToken}`) : request).throwOnError();
  });
  await Promise.all(deletions);
}
