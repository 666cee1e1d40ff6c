import Download from 'lucide-react/icons/download';
import Ellipsis from 'lucide-react/icons/ellipsis';
import Minus from 'lucide-react/icons/minus';
import Plus from 'lucide-react/icons/plus';
import SlidersHorizontal from 'lucide-react/icons/sliders-horizontal';
import { type ReactNode, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { WorkTab } from '../../core/navigation/views.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { MenuRow } from '../../ui/controls/MenuRow.tsx';
import { SearchField } from '../../ui/controls/SearchField.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { AnchoredPopover } from '../../ui/dialogs/AnchoredPopover.tsx';
import { CHIP_ACTIVE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import type { ChromeAction, ExportItem, TabChrome } from '../../ui/layout/tabChrome.ts';
import { useWorkspaceMode } from './workspaceModes.ts';

const STOCK_VIEWS = [
  { value: 'assets', label: 'Остатки' },
  { value: 'inventory', label: 'Движения' },
] as const;

interface SectionHeaderProps {
  workTab: WorkTab;
  /** What the tab has put into its toolbar. */
  chrome: TabChrome | null;
}

/** Title and toolbar above every section. */
export function SectionHeader({ workTab, chrome }: SectionHeaderProps) {
  const { tx } = useLanguage();
  const [hasFilters, setHasFilters] = useState(false);
  const { search = '', onSearch, searchTour, hideSearch, filters, primary, secondary, warehouseSub } = chrome ?? {};
  const exportItems = chrome?.exportItems ?? [];
  /** Money comes in and goes out equally often: there both have a button. */
  const isPair = workTab === 'kassa';
  const inMenu = isPair ? undefined : secondary;

  return (
    <header className="work-header">
      <Heading workTab={workTab} />
      <div className="flex items-center gap-2 empty:hidden">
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
        {filters && (
          <button
            type="button"
            aria-label={tx('Настроить вид')}
            title={tx('Настроить вид')}
            aria-expanded={hasFilters}
            onClick={() => setHasFilters(!hasFilters)}
            className={mergeClassNames('work-tool btn-press', hasFilters && CHIP_ACTIVE_CLASS)}
          >
            <SlidersHorizontal size={18} aria-hidden />
          </button>
        )}
        {primary && <ActionButton action={primary} icon={<Plus size={18} aria-hidden />} />}
        {isPair && secondary && (
          <ActionButton action={secondary} icon={<Minus size={18} aria-hidden />} variant="secondary" />
        )}
        {(inMenu || exportItems.length > 0) && <MoreMenu action={inMenu} exportItems={exportItems} />}
      </div>
      {warehouseSub && (
        <Select
          aria-label={tx('Вид учёта')}
          options={STOCK_VIEWS}
          value={warehouseSub.value}
          onChange={warehouseSub.onChange}
        />
      )}
      {hasFilters && filters && (
        <div className="flex flex-wrap items-center gap-2 rounded-card border border-border bg-card p-3">{filters}</div>
      )}
    </header>
  );
}

/** Narrow screens show the title in the switcher's row instead. */
function Heading({ workTab }: { workTab: WorkTab }) {
  const { tx } = useLanguage();
  const mode = useWorkspaceMode();
  return (
    <div className={mergeClassNames('work-heading', mode.kind === 'family' && 'work-heading-family')}>
      <p className="flex items-center gap-2 font-semibold text-accent-text text-caption uppercase tracking-wide">
        <span aria-hidden className="size-1.5 rounded-full bg-accent" />
        {tx(mode.name)}
      </p>
      <h1 className={mergeClassNames('mt-1 font-bold text-heading', mode.kind === 'personal' && 'font-display')}>
        {tx(mode.tabs[workTab])}
      </h1>
      <p className="mt-0.5 text-muted">{tx(mode.descriptions[workTab])}</p>
    </div>
  );
}

interface ActionButtonProps {
  action: ChromeAction;
  icon: ReactNode;
  variant?: 'primary' | 'secondary';
}

function ActionButton({ action, icon, variant = 'primary' }: ActionButtonProps) {
  const { tx } = useLanguage();
  const label = tx(action.label);
  return (
    <span data-tour={action.tour} className="contents">
      <Button
        variant={variant}
        aria-label={label}
        title={label}
        disabled={action.disabled}
        onClick={action.onClick}
        className="min-w-11 shrink-0 px-3 sm:px-4"
      >
        {icon}
        <span className="max-sm:hidden">{label}</span>
      </Button>
    </span>
  );
}

function MoreMenu({ action, exportItems }: { action?: ChromeAction; exportItems: readonly ExportItem[] }) {
  const { tx } = useLanguage();
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const run = (onClick: () => void) => () => {
    setIsOpen(false);
    onClick();
  };
  return (
    <>
      <button
        ref={trigger}
        type="button"
        aria-label={tx('Ещё')}
        title={tx('Ещё')}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="work-tool btn-press"
      >
        <Ellipsis size={18} aria-hidden />
      </button>
      <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={220}>
        {action && (
          <MenuRow icon={<Plus size={18} aria-hidden />} disabled={action.disabled} onClick={run(action.onClick)}>
            {tx(action.label)}
          </MenuRow>
        )}
        {exportItems.map((item) => (
          <MenuRow key={item.id} icon={<Download size={18} aria-hidden />} onClick={run(item.onClick)}>
            {tx(item.label)}
          </MenuRow>
        ))}
      </AnchoredPopover>
    </>
  );
}
