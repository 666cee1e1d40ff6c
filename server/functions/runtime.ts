import { WebSocket } from 'ws';
import type { ServerContext } from '../context.ts';

const background = new Set<Promise<unknown>>();

// On the hosted platform a promise that a function has forgotten ends that function alone.
process.on('unhandledRejection', (error) => console.error(`Nobody waited for what has failed. ${error}`));

/** What the platform gives to functions: settings in the environment, a websocket, and time after the answer. */
export function provideRuntime({ settings, secrets, url, appOrigin, database }: ServerContext): void {
  Object.assign(process.env, {
    SUPABASE_URL: url,
    SUPABASE_ANON_KEY: secrets.anonKey,
    SUPABASE_SERVICE_ROLE_KEY: secrets.serviceKey,
    APP_ORIGIN: appOrigin,
  });
  const defaults: Record<string, string> = {
    WEB_PUSH_PUBLIC_KEY: secrets.webPushPublicKey,
    WEB_PUSH_PRIVATE_KEY: secrets.webPushPrivateKey,
    // Push services want to know whom to write to; they take no plain http address.
    WEB_PUSH_SUBJECT: appOrigin.startsWith('https:') ? appOrigin : 'mailto:duroz@localhost',
    EXCHANGE_KEY: secrets.exchangeKey,
    MAIL_FROM: settings.mailFrom,
    ...(settings.smtpUrl ? describeMailServer(new URL(settings.smtpUrl)) : {}),
  };
  for (const [name, value] of Object.entries(defaults)) process.env[name] ||= value;

  // Node 20 has none, and the client library refuses to start without it.
  globalThis.WebSocket ??= WebSocket as never;
  const workFor = <Result>(userId: string, work: () => Result) =>
    database.workFor({ role: 'authenticated', claims: { sub: userId } }, work);
  Object.assign(globalThis, { EdgeRuntime: { waitUntil: keepBackgroundWork, workFor } });
}

function keepBackgroundWork(work: Promise<unknown>): void {
  const settled = work
    .catch((error: Error) => console.error(`Background work of a function failed: ${error.message}`))
    .finally(() => background.delete(settled));
  background.add(settled);
}

function describeMailServer({ protocol, hostname, port, username, password }: URL): Record<string, string> {
  return {
    SMTP_HOST: hostname,
    SMTP_PORT: port || (protocol === 'smtps:' ? '465' : '587'),
    SMTP_USER: decodeURIComponent(username),
    SMTP_PASSWORD: decodeURIComponent(password),
  };
}

/** A server that stops lets them finish, but not for ever. */
export async function finishBackgroundWork(): Promise<void> {
  const enough = new Promise((resolve) => setTimeout(resolve, 10_000).unref());
  await Promise.race([Promise.all(background), enough]);
}
