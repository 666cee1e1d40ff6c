/*
 * Tells from a movement's event type, its note and its signs of money which tool books it.
 */
import { isTransferEvent } from '../../../core/money/ledger.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { moneyAssetKind } from './moneyAssetKind.ts';
import type { ToolName } from './toolCatalog.ts';

const MONEY_TAG = /\[(?:статья|контрагент):/i;

/** Which stock or money operation a movement is. */
export function inventoryToolName(payload: ActionPayload): ToolName {
  const type = trimText(payload.event_type);
  const note = trimText(payload.note);
  const isTransfer = isTransferEvent({ event_type: type, note });
  const isMoney = isTransfer || moneyAssetKind(payload) !== null || MONEY_TAG.test(note);

  // Stands before the transfer check, so a write-off whose note marks a transfer is still an
  // expense.
  if (type === 'written_off') return isMoney ? 'money.expense' : 'inventory.write_off';
  if (isTransfer) return 'money.transfer';
  if (type === 'received') return isMoney ? 'money.income' : 'inventory.receive';
  if (type === 'issued' || type === 'consumed') return isMoney ? 'money.expense' : 'inventory.issue';
  // A missing or unknown type that gets this far counts as goods received, as an empty payload
  // does.
  return type === 'transferred' ? 'inventory.transfer' : 'inventory.receive';
}
