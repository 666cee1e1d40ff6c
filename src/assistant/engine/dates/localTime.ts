/** The user's own clock. Without a time zone the device's own holds. */
export interface UserClock {
  now?: Date;
  timeZone?: string;
}

export interface Hour {
  hour: number;
  minute: number;
}

/** What the user's calendar and clock show; the day as "2026-12-31". */
export interface WallTime extends Hour {
  day: string;
}

const MINUTE_MS = 60_000;

/** What the user's clock shows at a moment. */
export function wallTimeAt(moment: Date, timeZone?: string): WallTime {
  // Swedish dates are written as "2026-12-31 23:30".
  const shown = timeZone
    ? moment.toLocaleString('sv-SE', { timeZone })
    : new Date(moment.getTime() - moment.getTimezoneOffset() * MINUTE_MS).toISOString();
  return { day: shown.slice(0, 10), hour: Number(shown.slice(11, 13)), minute: Number(shown.slice(14, 16)) };
}

const asIfInUtc = ({ day, hour, minute }: WallTime): number => Date.parse(day) + (hour * 60 + minute) * MINUTE_MS;

/** The moment at which the user's clock shows that time. */
export function momentOf(wall: WallTime, timeZone?: string): Date {
  const wanted = asIfInUtc(wall);
  const offsetAt = (time: number) => asIfInUtc(wallTimeAt(new Date(time), timeZone)) - time;
  // The second look counts when the clocks change between the guess and the answer.
  const guess = wanted - offsetAt(wanted);
  return new Date(wanted - offsetAt(guess));
}
