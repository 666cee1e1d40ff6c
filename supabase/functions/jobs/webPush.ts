import { generateRequestDetails, type PushSubscription } from 'web-push';
import { workFor } from '../_shared/backend.ts';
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

  return async (token, payload, personId) => {
    const subscription = readSubscription(token);
    if (!subscription) return 'gone';
    const rings = isCall(payload);
    const seal = () =>
      generateRequestDetails(subscription, JSON.stringify(payload), {
        vapidDetails: { subject, publicKey, privateKey },
        TTL: rings ? RINGING_SECONDS : DAY,
        urgency: rings ? 'high' : 'normal',
      });
    // A millisecond for each notice and device: thousands would hold up everybody. The person's own requests don't wait
    // behind them either.
    const { endpoint, headers, body } = await workFor({ user: { id: `devices of ${personId}` } }, seal);
    const answer = await outsideFetch(endpoint, { method: 'POST', headers: headers as never, body }, reach);
    return outcomeOf(answer.status);
  };
}

/** A token that is no subscription will never reach anybody. */
function readSubscription(token: string): PushSubscription | undefined {
  try {
    const subscription = JSON.parse(token);
    return subscription?.endpoint && subscription.keys?.p256dh && subscription.keys.auth ? subscription : undefined;
  } catch {
    return undefined;
  }
}
