/*
 * Wraps the shared text input with a key icon for typing codes; the value stays with the parent.
 */
import KeyRound from 'lucide-react/icons/key-round';
import { TextInput } from '../../ui/controls/TextInput.tsx';

interface CodeInputProps {
  /** Also its name for screen readers. */
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
}

/**
 * Capitals are styling alone: a typed "ab12" looks like "AB12", but this component does not
 * convert the value.
 */
export function CodeInput(props: CodeInputProps) {
  return (
    <div className="relative min-w-0 flex-1">
      <TextInput
        {...props}
        aria-label={props.placeholder}
        autoComplete="off"
        className="pl-10 uppercase not-placeholder-shown:font-mono placeholder:normal-case"
      />
      <KeyRound
        size={18}
        aria-hidden
        className="pointer-events-none absolute top-1/2 left-3 -translate-y-1/2 text-muted"
      />
    </div>
  );
}
