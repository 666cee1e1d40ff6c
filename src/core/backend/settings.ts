export interface AppSettings {
  backendUrl: string;
  anonKey: string;
  /** Public key with which the browser subscribes to pushes; empty when the deployment sends none. */
  webPushKey: string;
  /** Public address of the application, without a slash at the end. */
  webOrigin: string;
  /** Empty where people reach support through the application alone. */
  supportEmail: string;
  chatKeyMaterial: string;
  /** Service with the rates against the US dollar; empty leaves the built-in ones. */
  exchangeRatesUrl: string;
  /** The article on importing a list of tasks into a Bitrix24 portal. */
  bitrixHelpUrl: string;
  /** Which of the backend's picture models draws; empty leaves the choice to the backend. */
  imageModel: string;
  /** Servers that tell the two sides of a call their public addresses, separated by commas. */
  stunUrls: string;
  /** The largest file that the backend stores. */
  fileMegabytes: number;
  /** Whether the assistant speaks through a language model, as far as the page can know before its first answer. */
  hasLanguageModel: boolean;
  hasGoogleSignIn: boolean;
}

declare global {
  interface Window {
    /** Put into the page by a server that serves application and backend together. */
    __DUROZ__?: Partial<AppSettings>;
  }
}

/** What the build names wins, then what the page's server says; without both the page's own server is the backend. */
export function readSettings(): AppSettings {
  const build = import.meta.env;
  const page = typeof window === 'undefined' ? undefined : window.__DUROZ__;
  return {
    backendUrl: build?.VITE_BACKEND_URL || page?.backendUrl || pageOrigin(),
    anonKey: build?.VITE_BACKEND_ANON_KEY || page?.anonKey || 'missing-key',
    webPushKey: build?.VITE_WEB_PUSH_PUBLIC_KEY || page?.webPushKey || '',
    webOrigin: build?.VITE_WEB_ORIGIN || page?.webOrigin || pageOrigin(),
    supportEmail: build?.VITE_SUPPORT_EMAIL || page?.supportEmail || '',
    exchangeRatesUrl: build?.VITE_EXCHANGE_RATES_URL || page?.exchangeRatesUrl || '',
    imageModel: build?.VITE_IMAGE_MODEL || '',
    stunUrls: build?.VITE_STUN_URLS || page?.stunUrls || 'stun:stun.cloudflare.com:3478,stun:stun.l.google.com:19302',
    hasLanguageModel: page?.hasLanguageModel ?? false,
    // The hosted platform has it.
    hasGoogleSignIn: page?.hasGoogleSignIn ?? true,
    fileMegabytes: page?.fileMegabytes || 100,
    bitrixHelpUrl: build?.VITE_BITRIX_HELP_URL || 'https://helpdesk.bitrix24.ru/',
    chatKeyMaterial: build?.VITE_CHAT_KEY_MATERIAL || page?.chatKeyMaterial || 'duroz-team-chat-keys',
  };
}

function pageOrigin(): string {
  const origin = typeof location === 'undefined' ? '' : location.origin;
  return origin.startsWith('http') ? origin : 'http://backend.invalid';
}
