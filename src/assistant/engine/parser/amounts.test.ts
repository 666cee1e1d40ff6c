/*
 * Draws an amount, a way to write it and a sentence to hold it, then checks that the parser's
 * first action carries exactly that number. The amount goes through a spelling, the spelled text
 * through a sentence, and the finished order to `parseLocalIntent`, with the same few cards for
 * each run. A separate table checks which currency an account is kept in when the order names
 * none.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import type { Asset, ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import { parseLocalIntent } from './parseLocalIntent.ts';

/**
 * The cast lets a card hold just the fields set here, so code that comes to read another field of
 * `Asset` will find it undefined in these tests.
 */
const card = (id: string, name: string, unit: string, kind: ItemKind) =>
  ({ id, name, unit, kind, status: 'available', section_id: null }) as Asset;
const ASSETS = [
  card('a1', 'Саморезы', 'шт', 'goods'),
  card('m1', 'Касса', '₽', 'account'),
  card('m2', 'Сбер', '₽', 'account'),
  card('d1', 'Долг Семёнов', '₽', 'debt'),
];

/**
 * A blank goes before each group of three digits counted from the end: 1234567 becomes «1 234
 * 567». `\B` keeps one from being put before the first digit of 123456.
 */
const grouped = (amount: number, blank: string) => String(amount).replace(/\B(?=(?:\d{3})+$)/g, blank);
/**
 * The short forms apply to whole thousands alone: 15000 turns into «15 тысяч» or «15к», while 1500
 * stays «1500», since «1.5к» is not what is tested here.
 */
const spelling = fc.constantFrom(
  (amount: number) => String(amount),
  (amount: number) => grouped(amount, ' '),
  (amount: number) => grouped(amount, '\u00a0'),
  (amount: number) => (amount % 1000 === 0 ? `${amount / 1000} тысяч` : String(amount)),
  (amount: number) => (amount % 1000 === 0 ? `${amount / 1000}к` : String(amount)),
);

const sentence = fc.constantFrom(
  (amount: string) => `выдай ${amount} саморезов со склада на объект`,
  (amount: string) => `выдай ${amount} шт саморезов со склада для Петрова`,
  (amount: string) => `саморезы ${amount} шт перекинь из цеха в офис`,
  (amount: string) => `спиши ${amount} саморезов со склада, брак`,
  (amount: string) => `пришло ${amount} саморезов на склад`,
  (amount: string) => `поставь остаток саморезы ${amount}`,
  (amount: string) => `внеси ${amount} руб на счёт Сбер`,
  (amount: string) => `внеси на счёт Сбер ${amount} руб`,
  (amount: string) => `расход ${amount} руб из кассы Сбер`,
  (amount: string) => `переведи ${amount} с кассы Сбер на счёт Касса`,
  (amount: string) => `погаси долг ${amount} по Семёнову`,
  (amount: string) => `баланс Сбер: ${amount}`,
  (amount: string) => `создай счёт Запас ${amount}`,
  (amount: string) => `добавь позицию «Болты» ${amount} шт`,
);

// «руб» in the text wins over the currency of the books; without it the unit follows `currency`,
// even though the cards themselves are in ₽.
test.each([
  ['расход 10 из кассы Сбер', '$'],
  ['внеси 10 руб на счёт Сбер', '₽'],
  ['баланс Сбер: 10', '$'],
  ['баланс Сбер: 10 руб', '₽'],
  ['переведи 10 с кассы Сбер на счёт Касса', '$'],
])('an account made in roubles, in books kept in dollars: «%s» is in %s', (text, unit) => {
  const context = { workspaceId: 'ws', assets: ASSETS, sections: [], events: [], currency: 'USD' } as const;
  expect(parseLocalIntent(text, { ...context })?.actions[0]?.payload).toMatchObject({ unit });
});

test('an amount is booked as it was said, or not at all', () => {
  // Few integers of the first range are multiples of 1000, so the second generator supplies them;
  // without it the «тысяч» and «к» spellings would seldom be tried.
  const amounts = fc.oneof(
    fc.integer({ min: 1, max: 9_999_999 }),
    fc.integer({ min: 1, max: 9999 }).map((thousands) => thousands * 1000),
  );
  // There are 70 pairs of spelling and sentence, so 500 runs give each about seven amounts on
  // average.
  fc.assert(
    fc.property(amounts, spelling, sentence, (amount, spell, say) => {
      const result = parseLocalIntent(say(spell(amount)), {
        workspaceId: 'ws',
        assets: ASSETS,
        sections: [],
        events: [],
      });
      // Movements carry `quantity_change`, new cards and set balances `quantity`. An order that
      // was not read leaves both undefined, which fails the comparison just as a wrong number
      // does.
      const { quantity_change, quantity } = (result?.actions[0]?.payload ?? {}) as Record<string, number>;
      expect(quantity_change ?? quantity).toBe(amount);
    }),
    { numRuns: 500 },
  );
});
