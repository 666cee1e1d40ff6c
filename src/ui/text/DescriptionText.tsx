/*
 * Shows a trimmed description with its line breaks kept, or a faint translated placeholder when
 * the value is null, undefined, empty or only whitespace.
 */
import { tx } from '../../core/i18n/translate.ts';

export const NO_DESCRIPTION_TEXT = 'Описание отсутствует';

interface DescriptionTextProps {
  value: string | null | undefined;
  className?: string;
}

export function DescriptionText({ value, className = '' }: DescriptionTextProps) {
  const text = value?.trim();
  if (!text) return <p className={`text-faint ${className}`}>{tx(NO_DESCRIPTION_TEXT)}</p>;
  return <p className={`whitespace-pre-line text-muted wrap-anywhere ${className}`}>{text}</p>;
}
