import { trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isWholeDay } from '../../../../core/time/dueDates.ts';
import { readDue } from '../../orchestrator/readDue.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { momentOf, wallTimeAt } from '../../parser/localTime.ts';
import { MONTHS } from '../../parser/russianDay.ts';
import { withSpokenHours } from '../../parser/russianTime.ts';
import { partAbout } from './clausesOfTask.ts';
import { movedHour } from './movedDay.ts';
import { NOT } from './sameWork.ts';
import { saysWhen } from './withoutUnsaid.ts';

/** A whole day stands there as its midnight in UTC. */
export function dayOf(due: string, timeZone?: string): string {
  if (isWholeDay(due)) return due.slice(0, 10);
  const { year, month, day } = wallTimeAt(new Date(due), timeZone);
  return new Date(Date.UTC(year, month, day)).toISOString().slice(0, 10);
}

/** An hour that was said holds. */
export function onDay(due: string, day: string, timeZone?: string): string {
  if (due.length <= day.length) return day;
  const [year, month, date] = day.split('-').map(Number);
  return momentOf(
    { ...wallTimeAt(new Date(due), timeZone), year, month: month - 1, day: date },
    timeZone,
  ).toISOString();
}

interface Spoken {
  text: string;
  /** All that was said in the last messages, by whomever. */
  heard: string;
  title: string;
  /** What else is ordered there. */
  others?: readonly string[];
  /** When it is due now. */
  present?: string | null;
  timeZone?: string;
}

const HOUR = russian`\d{1,2}:\d{2}|\<(?:во?|ко?|до|на|после|со?|часов) (?:[01]?\d|2[0-4])\>(?!\.\d| (?:${MONTHS}|числ))|\<(?:утр|вечер|днем|обед|пол(?:ден|удн|ноч|час)|ноч|час|минут)`;

export const saysHour = (text: string): boolean => says(withSpokenHours(numeralsToDigits(text)), HOUR);

/** «На субботу помыть окна» as Saturday at nine; what is only moved to another day keeps its hour. */
function withHourSaid(due: string, { text, heard, present, timeZone }: Spoken): string {
  if (present && !isWholeDay(present)) return saysHour(text) ? due : onDay(present, dayOf(due, timeZone), timeZone);
  return saysHour(heard) ? due : dayOf(due, timeZone);
}

/** «Медкнижки на четверг, в среду врач не принимает» as Wednesday: a day belongs to what stands beside it. */
export function dueAsSaid(action: ProposedAction, spoken: Spoken): ProposedAction {
  const { text, title, others = [], timeZone } = spoken;
  const given = trimText(action.payload.due_date);
  if (!given || !timeZone) return action;
  const onDue = (due_date: string) => ({ ...action, payload: { ...action.payload, due_date } });
  const moved = spoken.present && movedHour(text, spoken.present);
  if (moved) return onDue(moved);
  const own = partAbout(text, title);
  const isOwn = own !== text && saysWhen(own) && !says(own, NOT);
  // «Завтра Пете отвезти стулья, а мне в 19 забрать Дашу» as 19:00 for both
  const isOfOther = isOwn && others.some((other) => saysHour(partAbout(text, other)));
  const due = withHourSaid(given, isOfOther ? { ...spoken, heard: own } : spoken);
  if (!isOwn) return due === given ? action : onDue(due);
  const { hour, minute } = wallTimeAt(new Date(due), timeZone);
  const clock = [hour, minute].map((part) => String(part).padStart(2, '0')).join(':');
  const day = dayOf(due, timeZone);
  return onDue(readDue(isWholeDay(due) ? day : `${day}T${clock}`, own, { timeZone }) ?? due);
}
