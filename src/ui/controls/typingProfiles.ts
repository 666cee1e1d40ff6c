import type { InputHTMLAttributes, KeyboardEvent as ReactKeyboardEvent } from 'react';

type TypingProfile = Pick<
  InputHTMLAttributes<HTMLInputElement>,
  'autoCapitalize' | 'autoCorrect' | 'autoComplete' | 'spellCheck' | 'inputMode' | 'enterKeyHint' | 'lang'
>;

/** How the phone's keyboard treats free text: people here type Russian. */
export const TEXT_INPUT_PROPS: TypingProfile = {
  autoCapitalize: 'sentences',
  autoCorrect: 'on',
  autoComplete: 'on',
  spellCheck: true,
  inputMode: 'text',
  lang: 'ru',
};

export const SEARCH_INPUT_PROPS: TypingProfile = {
  autoCapitalize: 'none',
  autoCorrect: 'on',
  autoComplete: 'on',
  spellCheck: true,
  inputMode: 'search',
  enterKeyHint: 'search',
  lang: 'ru',
};

/** Enter that ends the composition of a character must not submit. Some browsers only tell by the key code 229. */
export function isImeComposing(event: KeyboardEvent | ReactKeyboardEvent): boolean {
  const native = 'nativeEvent' in event ? event.nativeEvent : event;
  return native.isComposing || native.keyCode === 229;
}
