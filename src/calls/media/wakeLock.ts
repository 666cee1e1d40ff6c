/** The request, not the lock: a call may end before the browser has answered. */
let request: Promise<WakeLockSentinel | null> | undefined;

/** The browser drops the lock whenever the page is hidden; ask again when it is shown. */
export function acquireScreenWakeLock(): void {
  releaseScreenWakeLock();
  request = navigator.wakeLock?.request('screen').catch(() => null);
}

export function releaseScreenWakeLock(): void {
  request?.then((lock) => lock?.release()).catch(() => undefined);
  request = undefined;
}
