import { dateLocaleFor } from './language.ts';

/** Making a formatter costs a hundred times more than using it, and lists and reports format thousands of values. */
const formats = new Map<string, Intl.DateTimeFormat | Intl.NumberFormat>();

/** «05.03.2026», "Mar 5, 2026" on the device's calendar. */
export const DAY: Intl.DateTimeFormatOptions = { day: '2-digit', month: '2-digit', year: 'numeric' };

/** «05.03.2026, 14:05» on the device's clock. */
export const MOMENT: Intl.DateTimeFormatOptions = { ...DAY, hour: '2-digit', minute: '2-digit' };

/** «05.03, 14:05», "Mar 5, 14:05": for what is recent. */
export const DAY_AND_TIME: Intl.DateTimeFormatOptions = { ...MOMENT, year: undefined };

/** «05.03.2026, 14:05» in Moscow time. */
export const MOSCOW_MOMENT: Intl.DateTimeFormatOptions = { ...MOMENT, timeZone: 'Europe/Moscow' };

/** «05.03.2026, 14:05:09» on the device's clock. */
export const EXACT_MOMENT: Intl.DateTimeFormatOptions = { ...MOMENT, second: '2-digit' };

/**
 * The day runs to 23:59 in English too: due times are typed and offered that way in either language. A moment that can't
 * be read gives an empty text: thrown, one such record would take the whole screen from everybody who sees it.
 */
export function formatDate(
  moment: Date | number,
  options: Intl.DateTimeFormatOptions,
  locale: string = dateLocaleFor(),
): string {
  if (!Number.isFinite(Number(moment))) return '';
  return remembered(
    `date ${locale}`,
    options,
    () =>
      new Intl.DateTimeFormat(locale, {
        ...(locale === 'en-US' ? withNamedMonth(options) : options),
        hourCycle: 'h23',
      }),
  ).format(moment);
}

/** "03/05" is a day of March to some readers of English and a day of May to others. */
function withNamedMonth({ day, month, ...others }: Intl.DateTimeFormatOptions): Intl.DateTimeFormatOptions {
  return { ...others, day: day && 'numeric', month: month === 'long' ? month : month && 'short' };
}

export function formatNumber(
  value: number,
  options: Intl.NumberFormatOptions = {},
  locale: string = dateLocaleFor(),
): string {
  return remembered(`number ${locale}`, options, () => new Intl.NumberFormat(locale, options)).format(value);
}

function remembered<Format extends Intl.DateTimeFormat | Intl.NumberFormat>(
  kind: string,
  options: object,
  make: () => Format,
): Format {
  const key = kind + JSON.stringify(options);
  const format = (formats.get(key) as Format | undefined) ?? make();
  formats.set(key, format);
  return format;
}
