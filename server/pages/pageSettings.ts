import type { ServerContext } from '../context.ts';

/**
 * What the application must know about its server, as a script for the head of its page. It stands in the page itself,
 * because the browser keeps the page for the time without a network. The backend is wherever the page came from.
 */
export function pageSettings({ settings, secrets }: ServerContext): string {
  const values = {
    anonKey: secrets.anonKey,
    stunUrls: process.env.STUN_URLS,
    webPushKey: process.env.WEB_PUSH_PUBLIC_KEY || secrets.webPushPublicKey,
    webOrigin: settings.appOrigin,
    exchangeRatesUrl: settings.exchangeRatesUrl,
    supportEmail: settings.supportEmail,
    hasLanguageModel: Boolean(process.env.ASSISTANT_API_URL && process.env.ASSISTANT_MODEL),
    hasGoogleSignIn: Boolean(process.env.GOOGLE_CLIENT_ID && process.env.GOOGLE_CLIENT_SECRET),
    fileMegabytes: settings.fileLimits?.[0],
  };
  return `window.__DUROZ__=${JSON.stringify(values).replaceAll('<', '\\u003c')}`;
}
