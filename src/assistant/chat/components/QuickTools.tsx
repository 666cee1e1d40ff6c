/*
 * Offers up to four shortcut buttons above the composer, chosen by whether the user is in a team
 * and by what the gate allows. Each tool carries a sample action, which is used only to ask the
 * gate whether to show it. A click opens the photo path, puts the start of an order into the
 * input, or sends a finished request.
 */
import ChartNoAxesColumn from 'lucide-react/icons/chart-no-axes-column';
import CirclePlus from 'lucide-react/icons/circle-plus';
import ListChecks from 'lucide-react/icons/list-checks';
import PackageMinus from 'lucide-react/icons/package-minus';
import ScanLine from 'lucide-react/icons/scan-line';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import type { ActionGateContext } from '../../engine/actions/gate.ts';
import { isOffered, NEW_TASK, READ_STOCK } from './chatSuggestions.ts';

interface QuickToolsProps {
  /**
   * Decides both the wording for a team or a single user and which tools remain.
   */
  gate: ActionGateContext;
  disabled: boolean;
  onPhoto: () => void;
  /** Gets the beginning of an order, for the user to finish. */
  onBegin: (text: string) => void;
  /**
   * Gets a complete request, which needs nothing more from the user.
   */
  onSend: (text: string) => void;
}

/** On a phone each label breaks where it can, but keeps short words with the next: «Списать / со склада». */
const inTwoLines = (label: string): string =>
  label.replace(/ (\S{1,3}) /g, ' $1\u00a0').replaceAll('-', '\u2060-\u2060');

/** The commonest requests, above an empty composer. */
export function QuickTools({ gate, disabled, onPhoto, onBegin, onSend }: QuickToolsProps) {
  const { tx } = useLanguage();
  // The text ends with a colon and a space, so the user can type on directly. Two of the tools may
  // share this handler, the one for a single user and the last one.
  const beginTask = () => onBegin(tx('Создай задачу: '));
  const { isTeam } = gate;
  // The two stock tools ask for the same action type and differ in the event type of the payload,
  // so the gate can treat receiving and writing off differently. A refused action takes away every
  // tool that names it: without the right to make tasks, a single user loses both task buttons.
  const tools = [
    {
      Icon: ScanLine,
      label: tx(isTeam ? 'Распознать накладную' : 'Разобрать фото'),
      asksFor: { type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: { event_type: 'received' } },
      onClick: onPhoto,
    },
    isTeam
      ? {
          Icon: PackageMinus,
          label: tx('Списать со склада'),
          asksFor: { type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: { event_type: 'written_off' } },
          // This only begins the order; the item and the amount are for the user to add.
          onClick: () => onBegin(tx('Списать со склада: ')),
        }
      : { Icon: ListChecks, label: tx('Добавить дело'), asksFor: NEW_TASK, onClick: beginTask },
    {
      Icon: ChartNoAxesColumn,
      asksFor: READ_STOCK,
      label: tx('Сводка за день'),
      // The one tool that sends at once, as its request is already whole.
      onClick: () => onSend(tx('Сводка по остаткам склада за сегодня')),
    },
    { Icon: CirclePlus, label: tx('Новая задача'), asksFor: NEW_TASK, onClick: beginTask },
  ].filter(({ asksFor }) => isOffered(asksFor, gate));
  // On a narrow screen a label shrinks to its longest unbreakable part, so the spaces in it decide
  // the lines. «Сводка за день» gets a no-break space after «за» and becomes «Сводка / за день».
  // The label is also the key, so the labels shown together must differ, in translation too.
  return (
    <div className="popover-layer no-scrollbar roomy-only flex justify-between gap-1 overflow-x-auto sm:justify-start sm:gap-3">
      {tools.map(({ Icon, label, onClick }) => (
        <button
          key={label}
          type="button"
          disabled={disabled}
          onClick={onClick}
          className="btn-press flex min-h-11 shrink-0 items-center gap-1.5 rounded-control px-1 text-left font-medium text-caption text-muted leading-tight -outline-offset-2 hover:text-text disabled:opacity-40 sm:text-small"
        >
          <Icon size={18} aria-hidden className="shrink-0 text-accent-text" />
          <span className="max-sm:w-min">{inTwoLines(label)}</span>
        </button>
      ))}
    </div>
  );
}
