import Check from 'lucide-react/icons/check';
import { tx } from '../../../core/i18n/translate.ts';
import { finishTaskLabel } from '../../../core/tasks/statusBadge.ts';
import { Checkbox } from '../../../ui/controls/Checkbox.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { TONE_TEXT_CLASS, type Tone } from '../../../ui/controls/Tag.tsx';

/** The square at the left of a task's row, which holds one of the three marks below. */
const MARK_CLASS = 'grid h-11 w-11.5 shrink-0 place-items-center';

export function UrgencyDot({ tone }: { tone: Tone }) {
  return (
    <span aria-hidden className={`${MARK_CLASS} ${TONE_TEXT_CLASS[tone]}`}>
      <span className="size-2 rounded-full bg-current" />
    </span>
  );
}

interface FinishRingProps {
  /** Of the task. The ring stands before it, so a screen reader has not heard it yet. */
  title: string;
  tone: Tone;
  busy: boolean;
  onClick: () => void;
}

export function FinishRing({ title, tone, busy, onClick }: FinishRingProps) {
  const label = busy ? tx('Сохранение...') : finishTaskLabel();
  return (
    <button
      type="button"
      aria-label={label}
      title={`${label}: ${title}`}
      disabled={busy}
      onClick={onClick}
      className={`${MARK_CLASS} ${TONE_TEXT_CLASS[tone]} group relative z-1 -outline-offset-2`}
    >
      {busy ? (
        <InlineLoader size={22} />
      ) : (
        <span className="grid size-5.5 place-items-center rounded-full border-2">
          <Check
            size={13}
            strokeWidth={3}
            aria-hidden
            className="opacity-0 group-hover:opacity-100 group-focus-visible:opacity-100 group-active:opacity-100"
          />
        </span>
      )}
    </button>
  );
}

export interface RowSelection {
  isSelected: boolean;
  toggle: () => void;
}

export function SelectionBox({ title, isSelected, toggle }: RowSelection & { title: string }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: Checkbox is the input
    <label className={`${MARK_CLASS} relative z-1 cursor-pointer`}>
      <Checkbox aria-label={`${tx('Выбрать')}: ${title}`} checked={isSelected} onChange={toggle} />
    </label>
  );
}
