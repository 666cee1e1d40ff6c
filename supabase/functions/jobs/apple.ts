/*
 * Delivers notifications to Apple's push service. `appleService` reads the settings once and gives
 * undefined if one is missing; otherwise the function it returns signs in with a kept token, sends
 * one push over a connection of its own and turns the answer into an outcome. Timeouts and broken
 * connections reject instead.
 */
import { connect } from 'node:http2';
import { importPKCS8, SignJWT } from 'jose';
import { keptToken } from './keptToken.ts';
import { isCall, type PushPayload, RINGING_SECONDS } from './pushPayload.ts';
import { outcomeOf, type PushService } from './pushServices.ts';

/**
 * In milliseconds, while `DAY` counts seconds.
 */
const TIME_LIMIT = 20_000;
const DAY = 86_400;

interface AppleServer {
  address: string;
  /** A further certificate to trust. */
  certificate?: string;
}

const PRODUCTION: AppleServer = { address: 'https://api.push.apple.com' };

interface ApplePush {
  path: string;
  headers: Record<string, string>;
  body: string;
}

/** iPhones: ordinary notifications, and calls for devices that ring by themselves (`voip`). */
export function appleService(kind: 'alert' | 'voip', server = PRODUCTION): PushService | undefined {
  const { APNS_KEY, APNS_KEY_ID, APNS_TEAM_ID, APNS_TOPIC } = process.env;
  if (!APNS_KEY || !APNS_KEY_ID || !APNS_TEAM_ID || !APNS_TOPIC) return undefined;

  return async (token, payload) => {
    // Kept under the signing key, so the `alert` and `voip` services share one token.
    const signed = await keptToken(APNS_KEY, () => sign(APNS_KEY, APNS_KEY_ID, APNS_TEAM_ID));
    // A call is of no use once the ringing ends: sent at second 1000, it expires at 1045. Other
    // notices may wait a day for a device that is off.
    const lifetime = isCall(payload) ? RINGING_SECONDS : DAY;
    const answer = await send(server, {
      path: `/3/device/${encodeURIComponent(token)}`,
      headers: {
        authorization: `bearer ${signed}`,
        'apns-topic': kind === 'voip' ? `${APNS_TOPIC}.voip` : APNS_TOPIC,
        'apns-push-type': kind,
        'apns-priority': '10',
        'apns-expiration': String(Math.floor(Date.now() / 1000) + lifetime),
      },
      body: JSON.stringify(kind === 'voip' ? payload : { aps: alert(payload), ...payload }),
    });
    // Status 400 has many reasons, so the body is searched before the status counts.
    return answer.text.includes('BadDeviceToken') ? 'gone' : outcomeOf(answer.status);
  };
}

function alert({ title, body }: PushPayload) {
  return { alert: { title, body }, sound: 'default' };
}

/**
 * The token names no end, because Apple reckons its age from the time of issue.
 */
async function sign(key: string, keyId: string, teamId: string): Promise<string> {
  return new SignJWT({})
    .setProtectedHeader({ alg: 'ES256', kid: keyId })
    .setIssuer(teamId)
    .setIssuedAt()
    .sign(await importPKCS8(key, 'ES256'));
}

/** The service speaks HTTP/2 only, which `fetch` does not everywhere. */
function send(server: AppleServer, push: ApplePush): Promise<{ status: number; text: string }> {
  return new Promise((resolve, reject) => {
    const session = connect(server.address, { ca: server.certificate });
    session.on('error', reject);
    const request = session.request({ ':method': 'POST', ':path': push.path, ...push.headers });
    // Destroying the request raises `error` and then `close`, so a timeout rejects the promise and
    // ends the session as well.
    request.setTimeout(TIME_LIMIT, () => request.destroy(new Error('Apple did not answer in time')));
    let status = 0;
    let text = '';
    request.setEncoding('utf8');
    request.on('response', (headers) => {
      status = Number(headers[':status']);
    });
    request.on('data', (part) => {
      text += part;
    });
    request.on('end', () => resolve({ status, text }));
    request.on('error', reject);
    // Comes after success and failure alike; without it each push would leave a connection open.
    request.on('close', () => session.close());
    request.end(push.body);
  });
}
