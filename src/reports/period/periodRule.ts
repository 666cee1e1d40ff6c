import { tx } from '../../core/i18n/translate.ts';
import { parseYmd, type ReportPeriod } from '../../core/time/moscowDays.ts';

/** One way of naming a period; null when the text doesn't use it. `today` is the day in Moscow. */
export type PeriodRule = (text: string, today: string) => ReportPeriod | null;

export const oneDay = (day: string): ReportPeriod => ({ from: day, to: day });

export const dayParts = (day: string) => parseYmd(day) as { year: number; monthIndex: number; day: number };

export const rangeError = () => new Error(tx('Уточните период: нужны существующие даты, начало не позже окончания.'));
