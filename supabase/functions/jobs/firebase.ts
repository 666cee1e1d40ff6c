/*
 * Delivers notifications to Android devices through Firebase. The account's key signs a short
 * statement, which the sign-in address exchanges for an access token; that token is kept and sent
 * along with each message. The settings are parsed only when a push is sent, so broken ones make
 * that push fail, not the creation of the service.
 */
import { importPKCS8, SignJWT } from 'jose';
import { keptToken } from './keptToken.ts';
import { isCall, type PushPayload, RINGING_SECONDS } from './pushPayload.ts';
import { asTexts, outcomeOf, type PushService } from './pushServices.ts';

interface ServiceAccount {
  project_id: string;
  client_email: string;
  private_key: string;
  token_uri: string;
}

const SCOPE = 'https://www.googleapis.com/auth/firebase.messaging';
const TIME_LIMIT = 20_000;

/** Android devices. */
export function firebaseService(address = 'https://fcm.googleapis.com'): PushService | undefined {
  const settings = process.env.FCM_SERVICE_ACCOUNT;
  if (!settings) return undefined;

  return async (token, payload) => {
    const account = readAccount(settings);
    // Kept under the whole text of the settings, so another account never gets this token.
    const pass = await keptToken(settings, () => signIn(account));
    const response = await fetch(`${address}/v1/projects/${account.project_id}/messages:send`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${pass}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({ message: androidMessage(token, payload) }),
      signal: AbortSignal.timeout(TIME_LIMIT),
    });
    const answer = await response.text();
    // 404 also means an unknown project: only this word says that the device is gone.
    if (answer.includes('UNREGISTERED')) return 'gone';
    return response.status === 404 ? 'refused' : outcomeOf(response.status);
  };
}

function readAccount(settings: string): ServiceAccount {
  try {
    return JSON.parse(settings);
  } catch {
    // The parser's own words would quote the key.
    throw new Error('FCM_SERVICE_ACCOUNT is not valid JSON');
  }
}

async function signIn(account: ServiceAccount): Promise<string> {
  // The audience has to be the very address that the statement is posted to, and Google accepts a
  // lifetime of one hour at most.
  const assertion = await new SignJWT({ scope: SCOPE })
    .setProtectedHeader({ alg: 'RS256', typ: 'JWT' })
    .setIssuer(account.client_email)
    .setAudience(account.token_uri)
    .setIssuedAt()
    .setExpirationTime('1h')
    .sign(await importPKCS8(account.private_key, 'RS256'));
  // `URLSearchParams` as a body sets the form's content type by itself.
  const response = await fetch(account.token_uri, {
    method: 'POST',
    body: new URLSearchParams({ grant_type: 'urn:ietf:params:oauth:grant-type:jwt-bearer', assertion }),
    signal: AbortSignal.timeout(TIME_LIMIT),
  });
  // The throw makes `keptToken` forget this attempt, so a later push signs in anew.
  if (!response.ok) throw new Error(`Firebase refused the sign-in: ${response.status}`);
  return (await response.json()).access_token;
}

function androidMessage(token: string, payload: PushPayload) {
  const rings = isCall(payload);
  // Firebase wants the lifetime as text with its unit: `45s` for a call, a day for the rest.
  const android = { priority: 'high', ttl: rings ? `${RINGING_SECONDS}s` : '86400s' };
  // Firebase takes nothing but strings in `data`.
  const data = asTexts(payload);
  // A shell that raises its own call screen must not have the system show a notification first.
  if (rings && process.env.ANDROID_CALLS === 'data') return { token, data, android };
  // The ids must match channels that the app has created. From Android 8 on the channel decides
  // about the sound, so `sound` matters to older systems.
  const channel = rings ? { channel_id: 'doroz_calls_v3' } : { channel_id: 'doroz_messages_v2', sound: 'doroz' };
  const { title, body } = payload;
  return { token, data, notification: { title, body }, android: { ...android, notification: channel } };
}
