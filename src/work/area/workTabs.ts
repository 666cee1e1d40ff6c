import { WORK_TABS, type WorkTab } from '../../core/navigation/views.ts';
import { sectionOfTab, type WorkSection } from '../../core/workspace/visibleTabs.ts';

export type OpenWorkSections = Readonly<Record<WorkSection, boolean>>;

/** The tabs that the member sees, in the order in which they stand. */
export function openWorkTabs(open: OpenWorkSections): WorkTab[] {
  return WORK_TABS.filter((tab) => open[sectionOfTab(tab)]);
}

/** The requested tab, or the first one in its place when it is closed. */
export function currentWorkTab(tabs: readonly WorkTab[], requested: WorkTab): WorkTab | null {
  return tabs.includes(requested) ? requested : (tabs[0] ?? null);
}

/** Money comes in and goes out equally often: there both actions have a button, elsewhere the second is in the menu. */
export const hasPairOfActions = (tab: WorkTab): boolean => tab === 'kassa';
