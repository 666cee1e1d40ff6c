import type { KeyboardEventHandler } from 'react';
import { NO_DESCRIPTION_TEXT } from '../text/DescriptionText.tsx';
import { FIELD_CLASS } from './fieldClasses.ts';
import { TEXT_INPUT_PROPS } from './typingProfiles.ts';

interface TextAreaProps {
  value: string;
  onChange: (value: string) => void;
  placeholder?: string;
  rows?: number;
  id?: string;
  disabled?: boolean;
  maxLength?: number;
  autoFocus?: boolean;
  onKeyDown?: KeyboardEventHandler<HTMLTextAreaElement>;
  'aria-label'?: string;
}

export function TextArea(props: TextAreaProps) {
  const { onChange, placeholder = NO_DESCRIPTION_TEXT, rows = 3, ...rest } = props;
  return (
    <textarea
      {...TEXT_INPUT_PROPS}
      {...rest}
      rows={rows}
      placeholder={placeholder}
      onChange={(event) => onChange(event.target.value)}
      // It grows with its text, from the given number of rows.
      style={{ minHeight: `calc(${rows}lh + 1.375rem)` }}
      className={`${FIELD_CLASS} block field-sizing-content max-h-[40dvh] resize-none py-2.5`}
    />
  );
}
