/*
 * Works off the push queue in batches: it takes the notices that are due, sends each to the
 * devices of its person through the service of the device's platform, and reports the results
 * before it takes more. The outcomes of single devices are gathered into one result for each
 * notice, which tells the database who has it, which tokens are dead and whether to try again.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { appleService } from './apple.ts';
import { firebaseService } from './firebase.ts';
import { type CallingPerson, isCall, type Notice, pushPayload } from './pushPayload.ts';
import type { Outcome, Platform, PushService } from './pushServices.ts';
import { webPushService } from './webPush.ts';

interface Device {
  token: string;
  platform: Platform;
  /** Has this notice from an earlier try. */
  done: boolean;
}

interface DuePush {
  notice: Notice & { user_id: string };
  devices: Device[];
  caller: CallingPerson | null;
}

type PushServices = Partial<Record<Platform, PushService>>;

function configuredServices(): PushServices {
  return {
    web: webPushService(),
    android: firebaseService(),
    ios: appleService('alert'),
    ios_voip: appleService('voip'),
  };
}

/** Sends all waiting notices to their people's devices. A platform without settings is left out. */
export async function sendPushes(backend: SupabaseClient, services = configuredServices()): Promise<void> {
  for (;;) {
    const { data } = await backend.rpc('take_due_pushes').throwOnError();
    const due = data as DuePush[];
    if (due.length === 0) return;
    // A service that throws counts as `later` inside sendPush, so it can't keep the results of the
    // other devices from being reported.
    const results = await Promise.all(due.map((push) => sendPush(push, services)));
    await backend.rpc('finish_pushes', { p_results: results }).throwOnError();
  }
}

async function sendPush(push: DuePush, services: PushServices) {
  const payload = pushPayload(push.notice, push.caller);
  const results = await Promise.all(
    devicesFor(push).map(async ({ token, platform }) => ({
      token,
      outcome: await sendTo(services[platform], token, payload, push.notice.user_id).catch((error: Error): Outcome => {
        console.error(`push to ${platform}: ${error.message}`);
        return 'later';
      }),
    })),
  );
  const tokens = (outcome: Outcome) => results.filter((result) => result.outcome === outcome).map(({ token }) => token);
  // With the outcomes sent, gone and later for A, B and C this gives done [A], gone [B] and again
  // true. A refused device appears nowhere, so it causes no further try.
  return { id: push.notice.id, done: tokens('sent'), gone: tokens('gone'), again: tokens('later').length > 0 };
}

async function sendTo(service: PushService | undefined, ...push: Parameters<PushService>): Promise<Outcome> {
  return service ? service(...push) : 'refused';
}

/** An iPhone that rings by itself for a call needs no notification of it as well. */
function devicesFor({ notice, devices }: DuePush): Device[] {
  // Looks at devices that are done as well: on a second try the `ios` token stays silent even if
  // the ringing one was reached before.
  const ringsByItself = devices.some(({ platform }) => platform === 'ios_voip');
  return devices.filter(({ platform, done }) => {
    if (done) return false;
    if (platform === 'ios_voip') return isCall(notice);
    return !(platform === 'ios' && isCall(notice) && ringsByItself);
  });
}
