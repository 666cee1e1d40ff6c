import { isMoneyAccount } from '../money/ledger.ts';
import { nameStems } from '../text/matchNames.ts';
import type { Asset } from './warehouseTypes.ts';

interface Named {
  id: string;
  name: string;
}

/** Who bears the name that a record is to get: later orders could not tell the two apart. */
export const takenName = (renamed: Named, name: string, others: readonly Named[]): Named | undefined =>
  nameStems(renamed.name) === nameStems(name)
    ? undefined
    : others.find((other) => other.id !== renamed.id && nameStems(other.name) === nameStems(name));

/** The goods on the shelf of a card, or all accounts, or all debts. */
export const cardsBeside = (card: Asset, assets: readonly Asset[]): Asset[] =>
  assets.filter(
    (other) =>
      other.status !== 'written_off' &&
      other.kind === card.kind &&
      (isMoneyAccount(card) || other.section_id === card.section_id),
  );
