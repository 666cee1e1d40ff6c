/*
 * Switches the interface between Russian and English with one press.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';

export function LanguageButton() {
  const { lang, setLanguage } = useLanguage();
  const isRussian = lang === 'ru';
  // Written in the language it leads to, for people who cannot read the present one. The button's
  // `lang` tells screen readers how to pronounce it.
  const label = isRussian ? 'Switch to English' : 'Переключить на русский';
  return (
    <button
      type="button"
      title={label}
      lang={isRussian ? 'en' : 'ru'}
      onClick={() => setLanguage(isRussian ? 'en' : 'ru')}
      className="sign-in-language btn-press h-11 min-w-11 rounded-full border border-border bg-card px-3.5 font-semibold text-muted text-small"
    >
      <span className="sr-only">{label}</span>
      <span aria-hidden>{isRussian ? 'GB EN' : 'RU'}</span>
    </button>
  );
}
