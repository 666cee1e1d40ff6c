/*
 * Draws a text area that grows with its content up to 40% of the viewport's height and scrolls
 * beyond that. The caller holds the text and gets the plain string on each change.
 */
import type { KeyboardEventHandler, Ref } from 'react';
import { NO_DESCRIPTION_TEXT } from '../text/DescriptionText.tsx';
import { mergeClassNames } from './classNames.ts';
import { FIELD_CLASS } from './fieldClasses.ts';
import { TEXT_INPUT_PROPS } from './typingProfiles.ts';

interface TextAreaProps {
  value: string;
  onChange: (value: string) => void;
  placeholder?: string;
  rows?: number;
  className?: string;
  id?: string;
  disabled?: boolean;
  maxLength?: number;
  autoFocus?: boolean;
  onKeyDown?: KeyboardEventHandler<HTMLTextAreaElement>;
  'aria-label'?: string;
  ref?: Ref<HTMLTextAreaElement>;
}

export function TextArea(props: TextAreaProps) {
  // These are taken out because they need a default or a conversion. The rest is spread after
  // TEXT_INPUT_PROPS, so a prop from the caller wins over the typing profile.
  const { onChange, placeholder = NO_DESCRIPTION_TEXT, rows = 3, className, ...rest } = props;
  return (
    <textarea
      {...TEXT_INPUT_PROPS}
      {...rest}
      rows={rows}
      placeholder={placeholder}
      onChange={(event) => onChange(event.target.value)}
      // It grows with its text, from the given number of rows.
      style={{ minHeight: `calc(${rows}lh + 1.375rem)` }}
      className={mergeClassNames(FIELD_CLASS, 'block field-sizing-content max-h-[40dvh] resize-none py-2.5', className)}
    />
  );
}
