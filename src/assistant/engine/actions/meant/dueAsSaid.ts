import { trimText } from '../../../../core/text/normalizeText.ts';
import { says } from '../../../../core/text/russianPattern.ts';
import { isWholeDay } from '../../../../core/time/dueDates.ts';
import { readDue } from '../../orchestrator/readDue.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { momentOf, wallTimeAt } from '../../parser/localTime.ts';
import { partAbout } from './clausesOfTask.ts';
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

/** «Медкнижки на четверг, в среду врач не принимает» as Wednesday: a day belongs to what stands beside it. */
export function dueAsSaid(action: ProposedAction, text: string, task?: string, timeZone?: string): ProposedAction {
  const given = trimText(action.payload.due_date);
  const title = task ?? trimText(action.payload.title);
  const own = partAbout(text, title);
  if (!given || !timeZone || own === text || !saysWhen(own) || says(own, NOT)) return action;
  const { hour, minute } = wallTimeAt(new Date(given), timeZone);
  const clock = [hour, minute].map((part) => String(part).padStart(2, '0')).join(':');
  const day = dayOf(given, timeZone);
  const due_date = readDue(isWholeDay(given) ? day : `${day}T${clock}`, own, { timeZone });
  return due_date ? { ...action, payload: { ...action.payload, due_date } } : action;
}
