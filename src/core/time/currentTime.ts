/** How far the device's clock is ahead of the backend's, as `followBackendClock` has found out. */
let ahead = 0;

/**
 * The present moment by the backend's clock, as soon as that has answered. For whatever is stored, or compared with a moment
 * that was: the device's own clock may be wrong.
 */
export const currentTime = (): Date => new Date(Date.now() - ahead);

export const clockLead = (): number => ahead;

export function setClockLead(ms: number): void {
  ahead = ms;
}
