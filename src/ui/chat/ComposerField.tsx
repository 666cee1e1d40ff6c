import { type KeyboardEvent, type RefObject, useLayoutEffect } from 'react';
import { isImeComposing, TEXT_INPUT_PROPS } from '../controls/typingProfiles.ts';

interface ComposerFieldProps {
  ref: RefObject<HTMLTextAreaElement | null>;
  value: string;
  onChange: (value: string) => void;
  onSend: () => void;
  /** Hint and accessible name, in the user's language. */
  placeholder: string;
  disabled?: boolean;
  onFocus?: () => void;
}

/** A longer hint finds no room on a phone, where it would be cut off without an ellipsis. */
const HINT_MAX = 24;

/** The text field of a chat. It grows with its text; Enter sends, Shift+Enter breaks the line. */
export function ComposerField({ ref, onChange, onSend, ...rest }: ComposerFieldProps) {
  useLayoutEffect(() => {
    const field = ref.current;
    if (!field) return;
    field.style.height = '';
    if (rest.value) field.style.height = `${field.scrollHeight}px`;
  }, [ref, rest.value]);

  const sendByEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || isImeComposing(event)) return;
    event.preventDefault();
    onSend();
  };

  return (
    <textarea
      {...TEXT_INPUT_PROPS}
      {...rest}
      ref={ref}
      rows={1}
      enterKeyHint="send"
      aria-label={rest.placeholder}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={sendByEnter}
      className={`chat-kb-input block h-11 max-h-35 min-h-11 w-full resize-none bg-transparent py-2.5 text-field leading-6 outline-none placeholder:truncate ${rest.placeholder.length > HINT_MAX ? 'max-sm:placeholder:text-small max-sm:placeholder:leading-6 max-sm:placeholder:tracking-tight' : ''}`}
    />
  );
}
