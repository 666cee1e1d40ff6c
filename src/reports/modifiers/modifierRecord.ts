import type { JargonMap } from '../../core/text/searchTerms.ts';

export type ReportPart = 'in' | 'out' | 'left';

/** What a request wants of a report beyond its period: «без бюджета», «только ушло», «добавь колонку поставщик». */
export interface ReportModifiers {
  /** Keys of the columns added to the tables. */
  extraColumns: string[];
  /** The section, shelf or subject that the report is narrowed to. */
  shelfFilter: string | null;
  /** The one section that is called so: an item elsewhere whose name has the word, too, is not meant. */
  section?: string;
  /** An item is shown when one of them matches its name or its section's. */
  includeTokens: string[];
  /** The same, where some belong together: «белых роз» are no red ones. Set by the builders before they filter. */
  together?: string[][];
  /** Whom or where the movements went to or came from, as they write it. Set by the builder. */
  parties?: string[];
  excludeTokens: string[];
  onlySection: ReportPart | null;
  hideBudget: boolean;
  /** The budget was left out with all else that lies elsewhere, and comes back with it. */
  budgetLeftWithShelf?: boolean;
  hideIn: boolean;
  hideOut: boolean;
  hideLeft: boolean;
  /** The movement types shown; null for all. */
  eventTypes: string[] | null;
  /** The words that goods are called by. Set by the builders before they filter. */
  goods?: string[];
  /** The workspace's slang, set by the builders before they filter. */
  jargon?: JargonMap;
}

export const REPORT_REBUILD_HINT = 'Могу пересобрать. Скажи как: без бюджета, только ушло, только полка.';

export function defaultReportModifiers(): ReportModifiers {
  return {
    extraColumns: [],
    shelfFilter: null,
    includeTokens: [],
    excludeTokens: [],
    onlySection: null,
    hideBudget: false,
    hideIn: false,
    hideOut: false,
    hideLeft: false,
    eventTypes: null,
  };
}
