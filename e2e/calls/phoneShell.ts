/** The stand-in for the native side of the plugin `CallWake`. */
interface PhoneShell {
  /** The methods that the page has called, with what it sent. */
  calls: { method: string; options?: Record<string, unknown> }[];
  tell(event: string, payload: object): void;
}

declare global {
  interface Window {
    phoneShell: PhoneShell;
  }
}

/** Runs in the page before the application, as Android's bridge does. `pending` is what the call screen holds. */
export function installPhoneShell(pending: object): void {
  const listeners: { event: string; hear(payload: object): void }[] = [];
  const calls: PhoneShell['calls'] = [];
  const methods = `bringToFront consumePendingInvite dismissIncoming restoreAfterCall reportIncoming setSecure setInCall
    checkCallPermissions requestCallPermissions openFullScreenIntentSettings removeListener`.split(/\s+/);
  const header = [...methods.map((name) => ({ name, rtype: 'promise' })), { name: 'addListener', rtype: 'callback' }];
  Object.assign(window, {
    androidBridge: { postMessage() {} },
    Capacitor: {
      PluginHeaders: [{ name: 'CallWake', methods: header }],
      async nativePromise(_plugin: string, method: string, options?: Record<string, unknown>) {
        calls.push({ method, options });
        return method === 'consumePendingInvite' ? pending : {};
      },
      nativeCallback(_plugin: string, _method: string, { eventName }: { eventName: string }, hear: () => void) {
        return String(listeners.push({ event: eventName, hear }));
      },
    },
  });
  window.phoneShell = {
    calls,
    tell(event, payload) {
      for (const listener of listeners) if (listener.event === event) listener.hear(payload);
    },
  };
}
