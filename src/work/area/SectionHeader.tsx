/*
 * Draws the title, search, filters and tools of the current work section from what the tab
 * supplies in `chrome`. The same `tools` element goes beside the search field on a wide window and
 * beside the title on a narrow one. Where the second action appears depends on whether the section
 * has a pair of actions. Besides `chrome`, content can enter through three elements handed out by
 * `slotRef`: `icons`, `chips` and `pinned`.
 */
import Download from 'lucide-react/icons/download';
import Plus from 'lucide-react/icons/plus';
import { type ReactNode, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { WorkTab } from '../../core/navigation/views.ts';
import { RowMenu } from '../../ui/controls/RowMenu.tsx';
import { SearchField } from '../../ui/controls/SearchField.tsx';
import { Segments } from '../../ui/controls/Segments.tsx';
import { FilterPanel, FilterToggle } from '../../ui/layout/FilterToggle.tsx';
import type { SlotRef } from '../../ui/layout/FrameSlot.tsx';
import type { TabChrome } from '../../ui/layout/tabChrome.ts';
import { useSideBarLayout } from '../../ui/layout/useWideWindow.ts';
import { ToolbarActions } from './SectionActions.tsx';
import { useWorkspaceMode } from './workspaceModes.ts';
import { hasPairOfActions } from './workTabs.ts';

interface SectionHeaderProps {
  workTab: WorkTab;
  /** What the tab has put into its toolbar. */
  chrome: TabChrome | null;
  /**
   * Called with a slot's name during render; what it returns is used as the ref of that slot's
   * element.
   */
  slotRef: SlotRef;
  /** The way to the other sections; it stands beside the title where there is no side bar. */
  children: ReactNode;
}

/** On a small phone filters are higher than what the list can spare: then they scroll. */
const PINNED_CLASS = '-mx-1 max-h-[45dvh] overflow-y-auto px-1 py-1';

/** Title and toolbar above every section. They stay while its list scrolls. */
export function SectionHeader({ workTab, chrome, slotRef, children }: SectionHeaderProps) {
  const { tx } = useLanguage();
  const { tabs } = useWorkspaceMode();
  const isWide = useSideBarLayout();
  // Whether the panel is open, not whether the tab has filters. It can stay true after a tab stops
  // supplying them, so the panel below tests both.
  const [hasFilters, setHasFilters] = useState(false);
  // `chrome` may be null, and then every field is undefined. The default for `search` still gives
  // the field a string to show.
  const { search = '', onSearch, searchTour, hideSearch, filters, primary, secondary, warehouseSub } = chrome ?? {};
  // A pair stands side by side in the wide toolbar. Without one, the second action moves into the
  // «Ещё» menu as its first entry, ahead of the exports, on wide and narrow windows alike. The
  // primary action is drawn here on wide windows only.
  const isPair = hasPairOfActions(workTab);
  const inMenu = isPair ? undefined : secondary;

  // Built once and placed in exactly one of two spots, so the `icons` slot exists a single time.
  // Its `contents` class gives the wrapper no box: whatever is put inside lines up with the
  // buttons as a direct flex item.
  const tools = (
    <div className="-mr-2.5 ml-auto flex shrink-0 items-center">
      <div ref={slotRef('icons')} className="contents" />
      {filters && (
        <FilterToggle
          label={tx('Настроить вид')}
          open={hasFilters}
          isOn={chrome?.isFiltered ?? false}
          onToggle={() => setHasFilters(!hasFilters)}
        />
      )}
      {isWide && <ToolbarActions primary={primary} secondary={isPair ? secondary : undefined} />}
      <RowMenu
        label={tx('Ещё')}
        iconSize={20}
        actions={[
          inMenu && {
            label: inMenu.label,
            onClick: inMenu.onClick,
            icon: <Plus size={18} aria-hidden />,
          },
          ...(chrome?.exportItems ?? []).map(({ label, onClick }) => ({
            label,
            onClick,
            icon: <Download size={18} aria-hidden />,
          })),
        ]}
      />
    </div>
  );

  // On a wide window `WideHeading` replaces the title row, and `children`, the way to other
  // sections, isn't drawn. The `chips` and `pinned` slots stay mounted in both layouts; `pinned`
  // is hidden while it has no content.
  return (
    <header className="work-column shrink-0 pb-1 lg:pt-4 lg:pb-2">
      {isWide ? (
        <WideHeading workTab={workTab} />
      ) : (
        <div data-bar className="flex h-11 items-center">
          <h1 className="truncate font-bold text-heading tracking-tight">{tx(tabs[workTab])}</h1>
          {children}
          {tools}
        </div>
      )}
      <div className="flex items-center gap-2 has-[input,button]:min-h-11 max-[20rem]:flex-wrap max-[20rem]:has-[input[type=search]]:*:first:basis-full">
        {!hideSearch && (
          <SearchField
            compact
            allTabs={false}
            placeholder={tx('Поиск')}
            value={search}
            onChange={(text) => onSearch?.(text)}
            tour={searchTour}
          />
        )}
        <div ref={slotRef('chips')} className="contents" />
        {warehouseSub && (
          <Segments
            label={tx('Вид учёта')}
            options={[
              { value: 'assets', label: tx('Остатки') },
              { value: 'inventory', label: tx('Движения') },
            ]}
            {...warehouseSub}
          />
        )}
        {isWide && tools}
      </div>
      {hasFilters && filters && (
        <div className={PINNED_CLASS}>
          <FilterPanel>{filters}</FilterPanel>
        </div>
      )}
      <div ref={slotRef('pinned')} className={`${PINNED_CLASS} -mb-1 flex flex-col gap-2 empty:hidden`} />
    </header>
  );
}

/**
 * Name, title and description all come from the workspace mode, so the same tab can be worded
 * differently in each. The family mode also gets a tinted box around them.
 */
function WideHeading({ workTab }: { workTab: WorkTab }) {
  const { tx } = useLanguage();
  const mode = useWorkspaceMode();
  return (
    <div className={mode.kind === 'family' ? 'mb-2 rounded-t-card bg-accent/8 px-4 py-3' : 'mb-2'}>
      <p className="flex items-center gap-2 font-semibold text-accent-text text-caption uppercase tracking-wider">
        <span aria-hidden className="size-1.5 rounded-full bg-accent" />
        {tx(mode.name)}
      </p>
      <div className="flex flex-wrap items-baseline gap-x-3">
        <h1 className="font-bold text-heading tracking-tight">{tx(mode.tabs[workTab])}</h1>
        <p className="text-muted text-small">{tx(mode.descriptions[workTab])}</p>
      </div>
    </div>
  );
}
