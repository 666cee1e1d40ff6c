import { type ComponentType, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { WORK_TABS, type WorkTab } from '../../core/navigation/views.ts';
import { Loader } from '../../ui/controls/Loader.tsx';
import { CLEAR_OF_FLOATING_CLASS } from '../../ui/layout/FloatingButton.tsx';
import { FrameSlot, FrameSlotsContext, useFrameSlots } from '../../ui/layout/FrameSlot.tsx';
import { lazyPart } from '../../ui/layout/lazyPart.tsx';
import { TabPane } from '../../ui/layout/TabPane.tsx';
import type { TabChrome } from '../../ui/layout/tabChrome.ts';
import { useSideBarLayout } from '../../ui/layout/useWideWindow.ts';
import { ThumbActions } from './SectionActions.tsx';
import { SectionHeader } from './SectionHeader.tsx';
import { SectionSideBar, SectionSwitcher } from './SectionSwitcher.tsx';
import { currentWorkTab, hasPairOfActions, openWorkTabs } from './workTabs.ts';
import './area.css';

/** What every section of the work area is given. */
export interface WorkTabProps {
  /** Its rows are on the screen. */
  active: boolean;
  /** Takes what the section wants to have in the toolbar; call it again whenever that changes. */
  onChrome: (chrome: TabChrome) => void;
}

const TAB_VIEWS: Record<WorkTab, ComponentType<WorkTabProps>> = {
  dela: lazyPart(async () => ({ default: (await import('../tasks/list/TasksTab.tsx')).TasksTab })),
  docs: lazyPart(async () => ({ default: (await import('./documents/DocumentsTab.tsx')).DocumentsTab })),
  sklad: lazyPart(async () => ({ default: (await import('./stock/StockTab.tsx')).StockTab })),
  kassa: lazyPart(async () => ({ default: (await import('./money/MoneyTab.tsx')).MoneyTab })),
  otchety: lazyPart(async () => ({ default: (await import('./reports/ReportsTab.tsx')).ReportsTab })),
};

const NO_TOOLS: TabChrome = { hideSearch: true };

export interface WorkAreaProps {
  active?: boolean;
  tab: WorkTab;
  allowTasks: boolean;
  allowResources: boolean;
  allowDocuments?: boolean;
  allowAnalytics?: boolean;
  /** The member's rights are not known yet, so a missing section says nothing. */
  loading?: boolean;
  onTab: (tab: WorkTab) => void;
}

/** One space's sections under one header. A section once shown keeps its rows, filters and drafts. */
export function WorkAreaRoot(props: WorkAreaProps) {
  const { active = true, tab, allowTasks, allowResources, loading = false, onTab } = props;
  const { allowDocuments = true, allowAnalytics = allowResources } = props;
  const { tx } = useLanguage();
  const tabs = openWorkTabs({
    tasks: allowTasks,
    resources: allowResources,
    documents: allowDocuments,
    analytics: allowAnalytics,
  });
  const current = currentWorkTab(tabs, tab);
  const [visited, setVisited] = useState<ReadonlySet<WorkTab>>(new Set());
  if (current && !visited.has(current)) setVisited(new Set([...visited, current]));
  const { chromes, setChrome } = useChromes();
  const { slots, slotRef } = useFrameSlots();
  const hasSideBar = useSideBarLayout();
  const chrome = current ? (chromes[current] ?? null) : NO_TOOLS;

  // The frame asked for a section that is closed: it has to know which one stands in its place.
  const report = useEffectEvent(onTab);
  useEffect(() => {
    if (active && current && current !== tab) report(current);
  }, [active, current, tab]);

  const scroller = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each section begins at its top, before it is painted.
  useLayoutEffect(() => {
    scroller.current?.scrollTo(0, 0);
  }, [current]);

  const switcher = { workTab: current ?? tab, onWorkTab: onTab, switchTabs: tabs };
  return (
    <FrameSlotsContext value={slots}>
      <div className="relative flex min-h-0 flex-1 flex-col">
        {hasSideBar && (
          <FrameSlot name="side">
            <SectionSideBar {...switcher} />
          </FrameSlot>
        )}
        <SectionHeader key={current} workTab={current ?? tab} chrome={chrome} slotRef={slotRef}>
          <SectionSwitcher {...switcher} />
        </SectionHeader>
        <div ref={scroller} data-work-scroll className="min-h-0 flex-1 overflow-y-auto overscroll-contain">
          <div className={`work-column pb-6 ${CLEAR_OF_FLOATING_CLASS}`}>
            {!current && loading && <Loader />}
            {!current && !loading && (
              <p role="status" className="py-12 text-center text-muted">
                {tx('В этом пространстве вам пока не открыли рабочие разделы.')}
              </p>
            )}
            {tabs
              .filter((open) => visited.has(open))
              .map((open) => {
                const Tab = TAB_VIEWS[open];
                return (
                  <TabPane key={open} active={open === current}>
                    <Tab active={active && open === current} onChrome={setChrome[open]} />
                  </TabPane>
                );
              })}
          </div>
        </div>
        {!hasSideBar && (
          <ThumbActions
            primary={chrome?.primary}
            secondary={current && hasPairOfActions(current) ? chrome?.secondary : undefined}
          />
        )}
      </div>
    </FrameSlotsContext>
  );
}

type Chromes = Partial<Record<WorkTab, TabChrome>>;

/** The toolbars of all sections. Each section has a setter of its own that stays the same between renders. */
function useChromes() {
  const [chromes, setChromes] = useState<Chromes>({});
  const [setChrome] = useState(() => {
    const setter = (tab: WorkTab) => (chrome: TabChrome) => setChromes((all) => ({ ...all, [tab]: chrome }));
    return Object.fromEntries(WORK_TABS.map((tab) => [tab, setter(tab)])) as Record<WorkTab, ReturnType<typeof setter>>;
  });
  return { chromes, setChrome };
}
