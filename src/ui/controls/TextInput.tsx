import type { InputHTMLAttributes, KeyboardEventHandler, Ref } from 'react';
import { mergeClassNames } from './classNames.ts';
import { FIELD_CLASS } from './fieldClasses.ts';
import { OFFERED_NUMBER } from './offeredNumber.ts';
import { TEXT_INPUT_PROPS } from './typingProfiles.ts';

interface TextInputProps {
  value: string;
  onChange: (value: string) => void;
  placeholder?: string;
  type?: 'text' | 'password' | 'email' | 'tel' | 'search' | 'number' | 'url' | 'date' | 'time';
  className?: string;
  autoComplete?: string;
  /** The id of a `datalist` with suggestions. */
  list?: string;
  name?: string;
  id?: string;
  disabled?: boolean;
  autoFocus?: boolean;
  inputMode?: InputHTMLAttributes<HTMLInputElement>['inputMode'];
  maxLength?: number;
  min?: number;
  max?: number;
  onKeyDown?: KeyboardEventHandler<HTMLInputElement>;
  onBlur?: () => void;
  'aria-label'?: string;
  'aria-invalid'?: boolean;
  'aria-describedby'?: string;
  ref?: Ref<HTMLInputElement>;
}

export function TextInput({ onChange, type = 'text', className, ...rest }: TextInputProps) {
  return (
    <input
      {...(isFreeText(type, rest.autoComplete) ? TEXT_INPUT_PROPS : null)}
      {...(rest.inputMode === 'decimal' || type === 'number' ? OFFERED_NUMBER : null)}
      {...withoutMissing(rest)}
      type={type}
      onChange={(event) => onChange(event.target.value)}
      className={mergeClassNames(FIELD_CLASS, 'h-11', className)}
    />
  );
}

const FREE_TEXT_TYPES = ['text', 'search', 'tel'];
const PASSWORD_FILLS = ['current-password', 'new-password'];

/** A password that is shown is a text field too; its autocomplete still tells. */
function isFreeText(type: string, autoComplete: string | undefined): boolean {
  return FREE_TEXT_TYPES.includes(type) && !PASSWORD_FILLS.includes(autoComplete ?? '');
}

/** So that a property which the caller passes on undefined leaves the typing profile's value in place. */
function withoutMissing<T extends object>(props: T): T {
  return Object.fromEntries(Object.entries(props).filter(([, value]) => value !== undefined)) as T;
}
