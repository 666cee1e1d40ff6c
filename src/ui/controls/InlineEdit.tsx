import Check from 'lucide-react/icons/check';
import Pencil from 'lucide-react/icons/pencil';
import X from 'lucide-react/icons/x';
import { type CSSProperties, type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { SPRING_SWAP } from '../motion/springs.ts';
import { mergeClassNames } from './classNames.ts';
import { IconButton } from './IconButton.tsx';
import { TextArea } from './TextArea.tsx';
import { TextInput } from './TextInput.tsx';
import { isImeComposing } from './typingProfiles.ts';

interface InlineEditProps {
  icon?: ReactNode;
  /** In the user's language. */
  label: string;
  value: string;
  /** Reports its own failures; when it fails or gives false, the text typed stays in the field. */
  onSave?: (text: string) => unknown;
  /** Takes every letter, for a form that is saved as a whole. Leaving the field gives the old value back. */
  onType?: (text: string) => void;
  multiline?: boolean;
  /** A large heading; the label is only for screen readers. */
  prominent?: boolean;
}

/** A value that turns into a field when it is tapped. */
export function InlineEdit(props: InlineEditProps) {
  const [isEditing, setIsEditing] = useState(false);
  const [hadFocus, setHadFocus] = useState(false);
  const place = useRef<HTMLDivElement>(null);
  const end = () => {
    // While a slow save was under way, the user may have gone on to another field.
    setHadFocus(place.current?.contains(document.activeElement) === true);
    setIsEditing(false);
  };
  const { icon, label, prominent = false } = props;
  return (
    <div ref={place} className="min-w-0" style={{ '--swap-spring': SPRING_SWAP } as CSSProperties}>
      {!prominent && (
        <span className="mb-1 flex items-center gap-1.5 font-medium text-muted text-small">
          {icon}
          {label}
        </span>
      )}
      {isEditing ? (
        <EditForm {...props} onEnd={end} />
      ) : (
        <ValueButton {...props} takesFocus={hadFocus} onEdit={() => setIsEditing(true)} />
      )}
    </div>
  );
}

interface ValueButtonProps extends InlineEditProps {
  /** It takes the place of the field, in which the focus was. */
  takesFocus: boolean;
  onEdit: () => void;
}

function ValueButton({ label, value, multiline, prominent, takesFocus, onEdit }: ValueButtonProps) {
  return (
    <button
      type="button"
      // biome-ignore lint/a11y/noAutofocus: the focus was in its field, and would be lost with it
      autoFocus={takesFocus}
      aria-label={`${label}: ${value || '—'}`}
      onClick={onEdit}
      className={mergeClassNames(
        'group swap-value flex min-h-11 w-full items-center gap-2 text-left',
        prominent
          ? 'font-bold text-heading tracking-tight'
          : 'rounded-control border border-border bg-card px-3.5 py-2',
      )}
    >
      <span className={mergeClassNames('min-w-0 flex-1 wrap-anywhere', multiline && 'whitespace-pre-line')}>
        {value || '—'}
      </span>
      <Pencil
        size={16}
        aria-hidden
        className="shrink-0 text-muted opacity-0 transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100"
      />
    </button>
  );
}

function EditForm({ label, value, onSave, onType, multiline, onEnd }: InlineEditProps & { onEnd: () => void }) {
  const [before] = useState(value);
  const [text, setText] = useState(value);
  const isSaving = useRef(false);

  const type = (typed: string) => {
    setText(typed);
    onType?.(typed);
  };
  const cancel = () => {
    onType?.(before);
    onEnd();
  };

  const save = async () => {
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      if ((await onSave?.(text)) !== false) onEnd();
    } catch {
      // The field stays open with what was typed.
    } finally {
      isSaving.current = false;
    }
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeComposing(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    if (event.key === 'Enter') void save();
    else cancel();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape must not reach the dialog around the field and close it
    <div
      className="swap-field flex items-start gap-1"
      onKeyDown={(event) => event.key === 'Escape' && event.stopPropagation()}
    >
      {multiline ? (
        <TextArea autoFocus aria-label={label} rows={3} value={text} onChange={type} />
      ) : (
        <TextInput autoFocus aria-label={label} value={text} onChange={type} onKeyDown={onKeyDown} className="h-11" />
      )}
      <IconButton label={tx('Сохранить')} onClick={save} className="text-accent-text">
        <Check size={20} aria-hidden />
      </IconButton>
      <IconButton label={tx('Отмена')} onClick={cancel} className="text-muted">
        <X size={20} aria-hidden />
      </IconButton>
    </div>
  );
}
