import { saysHalf } from '../../../src/assistant/engine/orchestrator/heard.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';

/**
 * Whether a conclusion says what the records have answered: their figures, what two or all of them make together, or,
 * without figures, every record by its name. Beside them it may repeat what the request said.
 */
export function isDrawnFrom(text: string, found: string, request: string): boolean {
  const told = figuresIn(text);
  const names = [...found.matchAll(/^• ([^·\n]+)/gm)].map(([, name]) => name);
  if (told.length === 0) return names.length > 0 && names.every((name) => saysHalf(text, name));
  const answered = new Set([...figuresIn(found), ...togetherIn(found)]);
  const known = new Set([...answered, ...figuresIn(request)]);
  return told.some((figure) => answered.has(figure)) && told.every((figure) => known.has(figure));
}

const NOTHING = russian`\<(?:нет|не (?:наш|было|трат|потрат|покуп|плати)|ничего|никто|ни (?:одн|раз))`;
const SOMETHING = /(?:Записей|позиций|Всего): [1-9]|: [1-9]\d*\.$/m;

/** «Расходов на бензин не нашла», while the records hold them. */
export const isDenied = (text: string, found: string): boolean =>
  SOMETHING.test(found) && figuresIn(text).length === 0 && says(text, NOTHING);

const TOTAL = /^.+ · ([А-Я][а-я]+): (\d+(?:\.\d+)?) (₽|\S{1,4})$/gm;

/** «Касса · Выдача: 900 ₽» and «Карта · Расход: 1100 ₽» are 2000 ₽ to whoever asks what was spent. */
export function spentInAll(found: string): string {
  const totals = [...found.matchAll(TOTAL)].map(([, type, amount, unit]) => ({ type, amount: Number(amount), unit }));
  const isSpent = totals.every(({ type, unit }) => /^(?:Выдача|Расход)$/.test(type) && unit === totals[0].unit);
  const sum = totals.reduce((all, { amount }) => all + amount, 0);
  return totals.length > 1 && isSpent ? `Всего ${Math.round(sum * 100) / 100} ${totals[0].unit}.` : '';
}

/** «Болт 10х60», «М500»: such numbers belong to names. */
const CODE = /\p{L}\d|\d\p{L}+\d/u;

const figuresIn = (text: string): number[] =>
  text
    .replace(/\S+/g, (word) => (CODE.test(word) ? ' ' : word))
    .replace(/(\d)[\s,](?=\d{3}(?!\d))/g, '$1')
    .replaceAll(',', '.')
    .match(/\d+(?:\.\d+)?/g)
    ?.map(Number) ?? [];

/** In a long list any figure would be the sum of some two. */
const MOST_ADDED = 12;

/** «Касса · Выдача: 1200 ₽», «остаток 15 шт» */
function togetherIn(found: string): number[] {
  const amounts = [...found.matchAll(/(?:остаток |[а-яё]: )(\d+(?:\.\d+)?)(?= \S)/g)].map(([, amount]) =>
    Number(amount),
  );
  if (amounts.length > MOST_ADDED) return [];
  const pairs = amounts.flatMap((one, at) =>
    amounts.slice(at + 1).flatMap((other) => [one + other, Math.abs(one - other)]),
  );
  return [...pairs, amounts.reduce((sum, amount) => sum + amount, 0)].map((sum) => Math.round(sum * 100) / 100);
}
