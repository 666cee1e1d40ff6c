/*
 * Checks which category stands for a stored account or debt, and which kind it gets when a
 * category is picked. Picking the one already shown keeps the kind; a debt stored under «Касса»
 * shows as a debt and becomes an account only when «Касса» is picked.
 */
import { expect, test } from 'vitest';
import type { ItemKind } from '../../../core/warehouse/warehouseTypes.ts';
import { accountCategory, DEBT_CATEGORY, kindOfCategory } from './moneyVocabulary.ts';

test.each<[ItemKind, string, string, choice: string, ItemKind]>([
  ['account', 'Банк', 'Банк', DEBT_CATEGORY, 'debt'],
  ['debt', DEBT_CATEGORY, DEBT_CATEGORY, 'Касса', 'account'],
  // «Касса для выплат», once taken for a debt because of its name
  ['debt', 'Касса', DEBT_CATEGORY, 'Касса', 'account'],
  ['debt', 'Обязательство', 'Обязательство', 'Обязательство', 'debt'],
  ['account', 'Финансы', 'Финансы', 'Финансы', 'account'],
  ['account', DEBT_CATEGORY, 'Касса', 'Касса', 'account'],
])(
  'an item stored as %s, «%s», stands as «%s», and with «%s» it is stored as %s',
  (kind, category, shown, choice, next) => {
    expect(accountCategory({ kind, category })).toBe(shown);
    expect(kindOfCategory(choice, { kind, category })).toBe(next);
  },
);
