/*
 * Lets the user pick the theme and the language of the app. Both choices go straight to their
 * hooks without a save button, and the segments show the values those hooks return.
 */
import type { LanguageCode } from '../../core/i18n/language.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Segments } from '../../ui/controls/Segments.tsx';
import { useTheme } from '../../ui/theme/useTheme.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { ProfileCard } from '../ProfileCard.tsx';

const ROW_CLASS = 'flex flex-wrap items-center justify-between gap-x-3 gap-y-1 font-medium';

export function AppearanceCard() {
  const { t, tx, lang, setLanguage, supportedLanguages } = useLanguage();
  const { theme, setTheme } = useTheme();
  const toast = useToast();

  // The t at hand belongs to a render made before the switch. Passing code asks for the new
  // language outright, so the toast is already in the language just chosen.
  function chooseLanguage(code: LanguageCode) {
    setLanguage(code);
    toast.success(t('profile.languageChanged', undefined, code));
  }

  // Languages are listed by nativeName and not translated, so users can find their own whichever
  // language is set.
  return (
    <ProfileCard>
      <div className={ROW_CLASS}>
        {tx('Оформление')}
        <Segments
          label={tx('Оформление')}
          value={theme}
          options={[
            { value: 'light', label: tx('Светлое') },
            { value: 'dark', label: tx('Тёмное') },
          ]}
          onChange={setTheme}
        />
      </div>
      <div className={ROW_CLASS}>
        {tx('Язык приложения')}
        <Segments
          label={tx('Язык приложения')}
          value={lang}
          options={supportedLanguages.map(({ code, nativeName }) => ({ value: code, label: nativeName }))}
          onChange={chooseLanguage}
        />
      </div>
    </ProfileCard>
  );
}
