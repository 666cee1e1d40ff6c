import { deviceValues } from '../storage/storedValues.ts';
import { clockLead, setClockLead } from './currentTime.ts';

const KEPT_KEY = 'doroz_clock_ahead';
// A page that starts without a network has the device's clock as wrong as it was.
setClockLead(Number(deviceValues.read(KEPT_KEY)));

/** What is known stands until an answer clearly contradicts it: moments of one device stay in their order. */
const TOLERANCE_MS = 1000;

/** An answer says to the second when it was sent, which was at some time after `askedAt`. */
export function followBackendClock(answer: Response, askedAt: number): void {
  const time = Date.parse(answer.headers.get('Date') ?? '');
  if (Number.isNaN(time)) return;
  const least = askedAt - time - 1000;
  const most = Date.now() - time;
  if (clockLead() >= least - TOLERANCE_MS && clockLead() <= most + TOLERANCE_MS) return;
  setClockLead(Math.round((least + most) / 2));
  deviceValues.write(KEPT_KEY, String(clockLead()));
}
