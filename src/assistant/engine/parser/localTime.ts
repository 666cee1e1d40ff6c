/** A calendar day and time as the user's clock shows them; the month counts from 0. */
export interface WallTime {
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
}

/** What the user's clock shows at a moment. */
export function wallTimeAt(moment: Date, timeZone?: string): WallTime {
  if (!timeZone) {
    return {
      year: moment.getFullYear(),
      month: moment.getMonth(),
      day: moment.getDate(),
      hour: moment.getHours(),
      minute: moment.getMinutes(),
    };
  }
  const format = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
  });
  const parts = Object.fromEntries(format.formatToParts(moment).map(({ type, value }) => [type, Number(value)]));
  return { year: parts.year, month: parts.month - 1, day: parts.day, hour: parts.hour, minute: parts.minute };
}

/** The moment at which the user's clock shows that time. */
export function momentOf({ year, month, day, hour, minute }: WallTime, timeZone?: string): Date {
  if (!timeZone) return new Date(year, month, day, hour, minute);
  const wanted = Date.UTC(year, month, day, hour, minute);
  const offsetAt = (time: number) => {
    const shown = wallTimeAt(new Date(time), timeZone);
    return Date.UTC(shown.year, shown.month, shown.day, shown.hour, shown.minute) - time;
  };
  // The second look counts when the clocks change between the guess and the answer.
  const guess = wanted - offsetAt(wanted);
  return new Date(wanted - offsetAt(guess));
}

/** The calendar day that many days after another one. */
export function addDays(from: WallTime, days: number): WallTime {
  const date = new Date(Date.UTC(from.year, from.month, from.day + days));
  return { ...from, year: date.getUTCFullYear(), month: date.getUTCMonth(), day: date.getUTCDate() };
}

export const weekdayOf = ({ year, month, day }: WallTime): number => new Date(Date.UTC(year, month, day)).getUTCDay();
