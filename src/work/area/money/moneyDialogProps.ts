/*
 * Describes an open money dialog as a union told apart by kind, so that checking kind gives the
 * preset, account or event belonging to it.
 */
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import type { OperationPreset } from './operationForm.ts';
import type { CountedBook } from './useMoneyData.ts';

export type MoneyDialog =
  | { kind: 'operation'; preset: OperationPreset }
  | { kind: 'newAccount' }
  | { kind: 'newDebt' }
  | { kind: 'account'; account: Asset }
  | { kind: 'deleteOperation'; event: InventoryEvent };

export interface MoneyDialogProps {
  open: boolean;
  onClose: () => void;
  workspaceId: string;
  book: CountedBook;
}
