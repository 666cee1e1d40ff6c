/** How far the device's clock is ahead of the backend's. */
let ahead = 0;

/**
 * The present moment by the backend's clock, as soon as that has answered. For whatever is stored, or compared with a moment
 * that was: the device's own clock may be wrong.
 */
export const currentTime = (): Date => new Date(Date.now() - ahead);

/** What is known stands until an answer clearly contradicts it: moments of one device stay in their order. */
const TOLERANCE_MS = 1000;

/** An answer says to the second when it was sent, which was at some time after `askedAt`. */
export function followBackendClock(answer: Response, askedAt: number): void {
  const time = Date.parse(answer.headers.get('Date') ?? '');
  if (Number.isNaN(time)) return;
  const least = askedAt - time - 1000;
  const most = Date.now() - time;
  if (ahead < least - TOLERANCE_MS || ahead > most + TOLERANCE_MS) ahead = Math.round((least + most) / 2);
}
