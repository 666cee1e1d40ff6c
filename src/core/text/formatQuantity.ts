/** A quantity the Russian way, whatever the language of the interface. */
export function formatQuantity(value: unknown): string {
  const number = Number(value);
  return Number.isFinite(number) ? number.toLocaleString('ru-RU', { maximumFractionDigits: 3 }) : '0';
}
