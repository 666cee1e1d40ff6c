import { logActivity } from '../../../core/activity/logActivity.ts';
import { getBookCurrency } from '../../../core/money/bookCurrency.ts';
import { moneyUnitFor } from '../../../core/money/currencies.ts';
import { CardConflictError } from '../../../core/records/cardConflict.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { type AssetPatch, addAsset, changeAsset } from '../../../core/warehouse/assets.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import { addSection } from '../../../core/warehouse/sections.ts';
import { validateNewAsset } from '../../../core/warehouse/validate.ts';
import { loadCachedList } from '../../../core/warehouse/warehouseCache.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { DEBT_CATEGORY } from './moneyVocabulary.ts';

const MONEY_SECTION_NAME = 'Счета и кассы';
const MONEY_SECTION = russian`\<(?:счета?|касс[аы]|бюджеты?|финансы?)\>`;

/** The quantity is in roubles. */
type MoneyItem = Pick<Asset, 'name' | 'kind' | 'quantity' | 'category' | 'description'>;

/** Gives the id of the new item. */
export async function createMoneyItem(workspaceId: string, item: MoneyItem): Promise<string> {
  // Before the section is made, which a refused item would leave behind.
  validateNewAsset(item);
  const unit = moneyUnitFor(getBookCurrency(workspaceId));
  const section_id = await moneySectionId(workspaceId);
  const { id, offline } = await addAsset(workspaceId, { ...item, unit, section_id });
  const details = { category: item.category, unit, kind: 'finance', finance_kind: 'account' };
  if (!offline) void logActivity('asset', 'created', id, item.name, details);
  return id;
}

async function moneySectionId(workspaceId: string): Promise<string> {
  const sections = await loadCachedList(workspaceId, 'sections');
  const found = sections.find((section) => section.is_money) ?? sections.find(({ name }) => says(name, MONEY_SECTION));
  return (found ?? (await addSection(workspaceId, MONEY_SECTION_NAME, 0, { is_money: true }))).id;
}

type Accrual = Omit<MoneyItem, 'kind' | 'category'>;

/** Adds to what is owed to a person, or opens a debt for them. */
export async function accrueDebt(workspaceId: string, debts: readonly Asset[], accrual: Accrual): Promise<void> {
  const debt = debts.find(({ name }) => name.trim().toLowerCase() === accrual.name.toLowerCase());
  if (debt) await addToDebt(debt, accrual);
  else await createMoneyItem(workspaceId, { ...accrual, kind: 'debt', category: DEBT_CATEGORY });
}

/** A balance that a colleague has changed meanwhile is read again, so that neither amount is lost. */
async function addToDebt(debt: Asset, accrual: Accrual, triesLeft = 5): Promise<void> {
  const quantity = roundQuantity(debt.quantity + accrual.quantity);
  try {
    await updateMoneyItem(debt, { quantity, addedQuantity: accrual.quantity, description: accrual.description });
  } catch (failure) {
    if (!(failure instanceof CardConflictError) || triesLeft === 0) throw failure;
    const fresh = (await readWarehouse(debt.workspace_id)).assets.find(({ id }) => id === debt.id);
    if (!fresh) throw failure;
    await addToDebt(fresh, accrual, triesLeft - 1);
  }
}

/** A balance replaces only the one that was seen; a name or a category wipes out no payment and needs no guard. */
export async function updateMoneyItem(
  seen: Asset,
  patch: Partial<MoneyItem> & Pick<AssetPatch, 'addedQuantity'>,
): Promise<void> {
  const guard = patch.quantity !== undefined && { isGuarded: true, baseUpdatedAt: seen.updated_at };
  await changeAsset(seen.workspace_id, seen.id, { ...patch, ...guard });
}
