import { formatLocalDate } from '../time/dueDates.ts';
import { moscowDayStart } from '../time/moscowDays.ts';

/** What deadlines are asked for by: a request to the backend. */
interface DueRequest {
  lt(column: string, value: string): this;
  not(column: string, operator: string, value: string): this;
  or(filters: string): this;
}

/**
 * The deadlines that mean the whole day of that moment, or the next one. They are stored as its midnight by UTC or in
 * Moscow, which in America is the day before.
 */
function wholeDaysAt(moment: string, dayOf: (moment: Date) => string): string {
  const today = Date.parse(dayOf(new Date(moment)));
  const days = [0, 1].map((days) => new Date(today + days * 86_400_000).toISOString());
  return `(${days.flatMap((day) => [day, moscowDayStart(day.slice(0, 10)).toISOString()]).join()})`;
}

/** Tasks that are due before a moment: a whole day is so once it is over for whoever asks, as `isTaskOverdue` has it. */
export const dueBefore = <Request extends DueRequest>(request: Request, moment: string, dayOf = formatLocalDate) =>
  request.lt('due_date', moment).not('due_date', 'in', wholeDaysAt(moment, dayOf));

/** All the others that are due. */
export const dueFrom = <Request extends DueRequest>(request: Request, moment: string, dayOf = formatLocalDate) =>
  request.or(`due_date.gte."${moment}",due_date.in.${wholeDaysAt(moment, dayOf)}`);
