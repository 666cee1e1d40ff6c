/*
 * Lets the user move between work sections, from a popover menu on a phone or from a permanent
 * list on a wide window. Both forms pass their props on to `TabButtons`, which draws one button
 * per entry of `switchTabs` and reports the choice through `onWorkTab`. The current section is
 * held by the caller; the only state here is whether the menu is open. Titles come from the
 * workspace mode, icons from a table in this module.
 */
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
import { workspaceLabel } from '../../ui/avatar/workspaceNames.ts';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { AnchoredPopover } from '../../ui/dialogs/AnchoredPopover.tsx';
import { playSound } from '../../ui/sound/playSound.ts';
import { useWorkspaceMode } from './workspaceModes.ts';

/**
 * A new work tab needs an entry here, since `TabButtons` renders whatever it finds under the tab's
 * key and can't render undefined.
 */
const TAB_ICONS = { dela: ListChecks, sklad: Boxes, docs: FileText, kassa: Wallet, otchety: ChartColumn };

interface SectionSwitcherProps {
  workTab: WorkTab;
  onWorkTab: (tab: WorkTab) => void;
  /**
   * The buttons appear in this order. With fewer than two entries the phone switcher disappears,
   * while the side bar still shows its list.
   */
  switchTabs: readonly WorkTab[];
}

/** Leads from section to section on a phone: a link beside the title that opens a menu. */
export function SectionSwitcher(props: SectionSwitcherProps) {
  const { tx } = useLanguage();
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Stays below the hooks, which React needs to run in the same order even when the list shrinks
  // to one section.
  if (props.switchTabs.length < 2) return null;
  return (
    <>
      <button
        ref={trigger}
        type="button"
        aria-label={tx('Разделы пространства')}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="btn-press inline-flex h-11 shrink-0 items-center gap-0.5 pt-1 pl-3 font-medium text-accent-text text-small"
      >
        <span className="max-[20rem]:hidden">{tx('Разделы')}</span>
        <ChevronDown size={16} aria-hidden className={`transition-transform ${isOpen ? 'rotate-180' : ''}`} />
      </button>
      <AnchoredPopover open={isOpen} onClose={() => setIsOpen(false)} anchorRef={trigger} minWidth={260}>
        <TabButtons {...props} isMenu onPicked={() => setIsOpen(false)} />
      </AnchoredPopover>
    </>
  );
}

/** The same on a wide window, under the main menu. */
export function SectionSideBar(props: SectionSwitcherProps) {
  const { tx } = useLanguage();
  // The icon is renamed because JSX takes a lower-case tag for an HTML element. `workspace` can be
  // absent, and then the block with its label is left out.
  const { icon: ModeIcon, name, caption, workspace } = useWorkspaceMode();
  return (
    <div className="mt-3 rounded-card bg-bg p-1">
      <div className="flex gap-3 px-2 py-2.5">
        <ModeIcon size={20} aria-hidden className="shrink-0" />
        <div className="min-w-0">
          <p className="font-semibold">{tx(name)}</p>
          <p className="text-caption text-muted">{tx(caption)}</p>
        </div>
      </div>
      <TabButtons {...props} />
      {workspace && (
        <div className="px-2 py-2.5">
          <p className="text-caption text-muted">{tx('Пространство')}</p>
          <p className="line-clamp-3 wrap-anywhere text-small">{workspaceLabel(workspace)}</p>
        </div>
      )}
    </div>
  );
}

interface TabButtonsProps extends SectionSwitcherProps {
  isMenu?: boolean;
  /**
   * Passed by the phone menu to close itself; the side bar has nothing to close and omits it.
   */
  onPicked?: () => void;
}

function TabButtons({ workTab, onWorkTab, switchTabs, isMenu = false, onPicked }: TabButtonsProps) {
  const { tx } = useLanguage();
  const { kind, tabs } = useWorkspaceMode();
  // The menu closes whichever section is picked. Picking the current one makes no sound but still
  // calls `onWorkTab`, so the caller must accept the tab it already shows.
  const choose = (tab: WorkTab) => {
    onPicked?.();
    if (tab !== workTab) void playSound('tap');
    onWorkTab(tab);
  };
  return (
    <nav aria-label={tx('Разделы пространства')} className="flex flex-col">
      {switchTabs.map((tab) => {
        const Icon = TAB_ICONS[tab];
        // Drives `aria-current` as well as the look. The menu marks the current section with a
        // tint and a check, the side bar with a raised card.
        const isCurrent = tab === workTab;
        return (
          <button
            key={tab}
            type="button"
            aria-current={isCurrent ? 'page' : undefined}
            onClick={() => choose(tab)}
            className={mergeClassNames(
              'flex min-h-11 items-center gap-3 rounded-control text-left font-medium text-muted',
              isMenu ? 'px-3' : 'px-2',
              kind === 'family' && 'rounded-card',
              isCurrent ? 'font-semibold text-accent-text' : 'hover:bg-sunken',
              isCurrent && (isMenu ? 'bg-accent/12' : 'bg-card shadow-card'),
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
