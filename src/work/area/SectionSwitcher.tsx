import Boxes from 'lucide-react/icons/boxes';
import ChartColumn from 'lucide-react/icons/chart-column';
import Check from 'lucide-react/icons/check';
import ChevronDown from 'lucide-react/icons/chevron-down';
import FileText from 'lucide-react/icons/file-text';
import ListChecks from 'lucide-react/icons/list-checks';
import Wallet from 'lucide-react/icons/wallet';
import { useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { WorkTab } from '../../core/navigation/views.ts';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { AnchoredPopover } from '../../ui/dialogs/AnchoredPopover.tsx';
import { playSound } from '../../ui/sound/playSound.ts';
import { useWorkspaceMode } from './workspaceModes.ts';

const TAB_ICONS = { dela: ListChecks, sklad: Boxes, docs: FileText, kassa: Wallet, otchety: ChartColumn };

interface SectionSwitcherProps {
  workTab: WorkTab;
  onWorkTab: (tab: WorkTab) => void;
  switchTabs: readonly WorkTab[];
}

/** Leads from section to section: a column at the side of wide screens, a title with a menu on narrow ones. */
export function SectionSwitcher(props: SectionSwitcherProps) {
  const { tx } = useLanguage();
  const mode = useWorkspaceMode();
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const ModeIcon = mode.icon;

  return (
    <>
      <aside className="work-side">
        <div className="flex items-center gap-3 px-3 pb-4">
          <span
            aria-hidden
            className="grid size-10 shrink-0 place-items-center rounded-control bg-accent/12 text-accent-text"
          >
            <ModeIcon size={20} />
          </span>
          <div className="min-w-0">
            <p className="font-semibold">{tx(mode.name)}</p>
            <p className="text-caption text-muted">{tx(mode.caption)}</p>
          </div>
        </div>
        <TabButtons {...props} />
        {mode.workspace && (
          <div className="mt-auto min-w-0 px-3 pt-6">
            <p className="text-caption text-muted">{tx('Пространство')}</p>
            <p className="truncate font-medium text-small">{mode.workspace.name}</p>
          </div>
        )}
      </aside>
      <div className="flex min-h-13 items-center justify-between gap-3 lg:hidden">
        <h1 className="truncate font-semibold text-heading">{tx(mode.tabs[props.workTab])}</h1>
        {props.switchTabs.length > 1 && (
          <button
            ref={trigger}
            type="button"
            aria-label={tx('Разделы пространства')}
            aria-expanded={isOpen}
            onClick={() => setIsOpen(!isOpen)}
            className="btn-press inline-flex min-h-11 shrink-0 items-center gap-1 font-medium text-accent-text"
          >
            {tx('Разделы')}
            <ChevronDown size={16} aria-hidden className={`transition-transform ${isOpen ? 'rotate-180' : ''}`} />
          </button>
        )}
        <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={260}>
          <TabButtons {...props} isMenu onPicked={() => setIsOpen(false)} />
        </AnchoredPopover>
      </div>
    </>
  );
}

interface TabButtonsProps extends SectionSwitcherProps {
  isMenu?: boolean;
  onPicked?: () => void;
}

function TabButtons({ workTab, onWorkTab, switchTabs, isMenu = false, onPicked }: TabButtonsProps) {
  const { tx } = useLanguage();
  const { kind, tabs } = useWorkspaceMode();
  const choose = (tab: WorkTab) => {
    onPicked?.();
    if (tab !== workTab) void playSound('tap');
    onWorkTab(tab);
  };
  return (
    <nav aria-label={tx('Разделы пространства')} className="flex flex-col gap-0.5">
      {switchTabs.map((tab) => {
        const Icon = TAB_ICONS[tab];
        const isCurrent = tab === workTab;
        return (
          <button
            key={tab}
            type="button"
            aria-current={isCurrent ? 'page' : undefined}
            onClick={() => choose(tab)}
            className={mergeClassNames(
              'flex min-h-11 items-center gap-3 rounded-control px-3 text-left font-medium text-muted hover:bg-sunken',
              kind === 'family' && 'rounded-card',
              isCurrent && 'bg-accent/12 text-accent-text hover:bg-accent/12',
            )}
          >
            <Icon size={20} aria-hidden className="shrink-0" />
            <span className="min-w-0 flex-1 truncate">{tx(tabs[tab])}</span>
            {isMenu && isCurrent && <Check size={18} aria-hidden className="shrink-0" />}
          </button>
        );
      })}
    </nav>
  );
}
