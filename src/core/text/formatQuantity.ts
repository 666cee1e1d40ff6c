import { formatNumber } from '../i18n/formats.ts';

/** A quantity the Russian way, whatever the language of the interface. */
export function formatQuantity(value: unknown): string {
  const number = Number(value);
  return Number.isFinite(number) ? formatNumber(number, { maximumFractionDigits: 3 }, 'ru-RU') : '0';
}
