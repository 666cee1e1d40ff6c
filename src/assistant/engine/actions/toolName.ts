import { isTransferEvent } from '../../../core/money/ledger.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { moneyAssetKind } from './describeAction.ts';
import { TOOL_CATALOG, TOOLS_BY_NAME, type ToolSpec } from './toolCatalog.ts';

const MONEY_TAG = /\[(?:статья|контрагент):/i;

/** Which stock or money operation a movement is. */
export function inventoryToolName(payload: ActionPayload): string {
  const type = trimText(payload.event_type);
  const note = trimText(payload.note);
  const isTransfer = isTransferEvent({ event_type: type, note });
  const isMoney = isTransfer || moneyAssetKind(payload) !== null || MONEY_TAG.test(note);

  if (type === 'written_off') return isMoney ? 'money.expense' : 'inventory.write_off';
  if (isTransfer) return 'money.transfer';
  if (type === 'received') return isMoney ? 'money.income' : 'inventory.receive';
  if (type === 'issued' || type === 'consumed') return isMoney ? 'money.expense' : 'inventory.issue';
  return type === 'transferred' ? 'inventory.transfer' : 'inventory.receive';
}

/** Types that share a catalogue row with others, or have none of their own. */
const TOOL_BY_TYPE: Record<string, (payload: ActionPayload) => string> = {
  CREATE_INVENTORY_EVENT_DRAFT: inventoryToolName,
  DELETE_INVENTORY_EVENT_DRAFT: () => 'inventory.write_off',
  CREATE_ASSET_SECTION_DRAFT: () => 'asset.create',
  UPDATE_ASSET_SECTION_DRAFT: () => 'asset.update',
  UPDATE_ASSETS_BATCH: () => 'asset.update',
  CREATE_ASSET_DRAFT: (payload) => (moneyAssetKind(payload) ? 'account.create' : 'asset.create'),
  UPDATE_DOCUMENTS_BATCH: () => 'document.create',
  UPDATE_DOCUMENT_DRAFT: () => 'document.create',
  GENERATE_DOCUMENT: () => 'report.generate',
};

/** The catalogue's name of an action; null for types that the catalogue does not carry. */
export function toolNameForAction(type: string, payload: ActionPayload = {}): string | null {
  if (Object.hasOwn(TOOL_BY_TYPE, type)) return TOOL_BY_TYPE[type](payload);
  return TOOL_CATALOG.find((tool) => tool.actionType === type)?.name ?? null;
}

export function toolSpecForAction(type: string, payload?: ActionPayload): ToolSpec | null {
  return TOOLS_BY_NAME.get(toolNameForAction(type, payload) ?? '') ?? null;
}
