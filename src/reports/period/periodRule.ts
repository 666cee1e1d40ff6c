import { tx } from '../../core/i18n/translate.ts';
import { parseYmd, type ReportPeriod } from '../../core/time/moscowDays.ts';

/**
 * One way of naming a period; null when the text doesn't use it. `today` is the day in Moscow. East of it the next one may
 * have begun: `latest` is the last day that can be spoken of as past.
 */
export type PeriodRule = (text: string, today: string, latest: string) => ReportPeriod | null;

export const oneDay = (day: string): ReportPeriod => ({ from: day, to: day });

export const dayParts = (day: string) => parseYmd(day) as { year: number; monthIndex: number; day: number };

export const laterDay = (one: string, other: string): string => [one, other].sort()[1];

/** What has begun and isn't over ends today. */
export const untilToday = ({ from, to }: ReportPeriod, today: string): ReportPeriod =>
  from <= today && to > today ? { from, to: today } : { from, to };

/** Asked back in the chat. `said` are the words in whose place another period can stand. */
export class PeriodQuestion extends Error {
  constructor(
    message: string,
    readonly said?: string,
  ) {
    super(message);
  }
}

export const rangeError = () =>
  new PeriodQuestion(tx('Уточните период: нужны существующие даты, начало не позже окончания.'));
export const dayError = () => new PeriodQuestion(tx('Уточните дату отчёта: такой даты нет в календаре.'));
export const lengthError = () => new PeriodQuestion(tx('Уточните длительность периода.'));
export const unclearError = (said?: string) =>
  new PeriodQuestion(
    tx(
      'Уточните период. Понимаю такие: «за декабрь», «с 1 по 15 декабря», «за неделю», «с начала года», «за вторник».',
    ),
    said,
  );
