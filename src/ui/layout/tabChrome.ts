import type { ReactNode } from 'react';

/** An action of the work area's header. */
export interface ChromeAction {
  label: string;
  onClick: () => void;
  /** The name by which the guided tour finds the main button. */
  tour?: string;
}

interface ExportItem {
  id: string;
  label: string;
  onClick: () => void;
}

/** What a work tab puts into the header above it. Keep the record itself stable between renders.
 * Whatever else must stay in sight goes into a `FrameSlot`. */
export interface TabChrome {
  search?: string;
  onSearch?: (text: string) => void;
  searchTour?: string;
  hideSearch?: boolean;
  /** The controls of the view-filter panel. */
  filters?: ReactNode;
  /** One of them leaves rows out. */
  isFiltered?: boolean;
  primary?: ChromeAction | null;
  secondary?: ChromeAction;
  exportItems?: ExportItem[];
  /** The stock tab's choice between balances and movements. */
  warehouseSub?: { value: 'assets' | 'inventory'; onChange: (value: 'assets' | 'inventory') => void };
}
