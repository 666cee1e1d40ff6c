import { isMoneyAccount } from '../money/ledger.ts';
import type { AssetSection } from './warehouseTypes.ts';

/** The sections in which goods stand. The others hold accounts, and 5 kilos among them would count as 5 roubles. */
export const stockSections = (sections: readonly AssetSection[]): AssetSection[] =>
  sections.filter(({ name }) => !isMoneyAccount({}, name));
