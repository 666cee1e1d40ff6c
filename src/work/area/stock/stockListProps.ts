import type { StockDialog } from './StockDialogs.tsx';
import type { StockData } from './useStockData.ts';
import type { StockView } from './useStockView.ts';

export interface StockRights {
  /** Items and sections, and the correction of movements. */
  canEdit: boolean;
  /** New movements. */
  canRecord: boolean;
}

/** What both lists of the stock tab work with. */
export interface StockListProps {
  stock: StockData;
  view: StockView;
  rights: StockRights;
  show: (dialog: StockDialog) => void;
}
