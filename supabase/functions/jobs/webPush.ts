import webPush from 'web-push';
import { outsideFetch, type Reach } from '../_shared/outsideFetch.ts';
import { isCall, RINGING_SECONDS } from './pushPayload.ts';
import { outcomeOf, type PushService } from './pushServices.ts';

const DAY = 86_400;

/** Browsers. A token is the browser's subscription, and its address is whatever the browser said. */
export function webPushService(reach?: Reach): PushService | undefined {
  const publicKey = process.env.WEB_PUSH_PUBLIC_KEY;
  const privateKey = process.env.WEB_PUSH_PRIVATE_KEY;
  const subject = process.env.WEB_PUSH_SUBJECT;
  if (!publicKey || !privateKey || !subject) return undefined;

  return async (token, payload) => {
    const rings = isCall(payload);
    const request = readRequest(() =>
      webPush.generateRequestDetails(JSON.parse(token), JSON.stringify(payload), {
        vapidDetails: { subject, publicKey, privateKey },
        TTL: rings ? RINGING_SECONDS : DAY,
        urgency: rings ? 'high' : 'normal',
      }),
    );
    if (!request) return 'gone';
    const { endpoint, headers, body } = request;
    const answer = await outsideFetch(endpoint, { method: 'POST', headers: headers as never, body }, reach);
    return outcomeOf(answer.status);
  };
}

/** A token that is no subscription will never reach anybody. */
function readRequest<Details>(make: () => Details): Details | undefined {
  try {
    return make();
  } catch {
    return undefined;
  }
}
