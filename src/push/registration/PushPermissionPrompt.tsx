/*
 * Draws the dialog that asks the user to let the device show notifications and calls. The hook
 * `usePermissionPrompt` decides when it opens, which form it takes and what its buttons do; the
 * component looks that form up in a table of icons and texts and translates the texts while
 * rendering. When the hook changes the form, the same open dialog changes its words, so a refusal
 * or the lock-screen step needs no second dialog.
 */
import Bell from 'lucide-react/icons/bell';
import Phone from 'lucide-react/icons/phone';
import { useId } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { DialogFrame } from '../../ui/dialogs/DialogFrame.tsx';
import { type PromptForm, usePermissionPrompt } from './usePermissionPrompt.ts';

/**
 * Shared by the three denied forms, which spread it and add their own text and button label.
 */
const DENIED = { Icon: Bell, title: 'Duroz не может звонить без уведомлений' };

/**
 * Keyed by every `PromptForm`, so a form added to the hook without an entry here fails to compile.
 * The strings stay untranslated until `tx` gets them.
 */
const FORMS: Record<PromptForm, { Icon: typeof Bell; title: string; text: string; action: string }> = {
  asking: {
    Icon: Bell,
    title: 'Разрешите уведомления и звонки',
    text: 'Без разрешения Duroz не разбудит телефон на входящий. Нажмите «Разрешить».',
    action: 'Разрешить',
  },
  denied: {
    ...DENIED,
    text: 'Включите уведомления для Dudov в настройках телефона — иначе входящий не разбудит экран.',
    action: 'Открыть настройки',
  },
  deniedToSite: {
    ...DENIED,
    text: 'Нажмите на значок слева от адреса страницы, откройте настройки сайта и разрешите уведомления.',
    action: 'Проверить ещё раз',
  },
  deniedToApp: {
    ...DENIED,
    text: 'Откройте в настройках устройства раздел «Уведомления», найдите там Duroz и разрешите их.',
    action: 'Проверить ещё раз',
  },
  lockScreen: {
    Icon: Phone,
    title: 'Звонки на блокировке',
    text: 'Разрешите Duroz полноэкранные уведомления, чтобы входящий звонок открывался поверх заблокированного экрана.',
    action: 'Разрешить',
  },
};

/** Asks once on a device. Putting it off is final, so only its button does that, not a stray press beside it. */
export function PushPermissionPrompt({ userId }: { userId: string }) {
  const { tx } = useLanguage();
  const titleId = useId();
  // `proceed` acts on the form now shown: `asking` requests the permission, `denied` leads to the
  // settings, `deniedToSite` and `deniedToApp` only check again.
  const { isOpen, form, error, isBusy, proceed, putOff } = usePermissionPrompt(userId);
  const { Icon, title, text, action } = FORMS[form];

  return (
    <DialogFrame
      open={isOpen}
      aria-labelledby={titleId}
      layerClassName="items-end justify-center p-4 pb-[max(1rem,env(safe-area-inset-bottom))] sm:items-center"
      className="overlay-sheet max-h-full w-full max-w-96 overflow-y-auto rounded-sheet border border-border bg-card p-5 pb-3 text-center shadow-raised outline-none"
    >
      <span className="mx-auto grid size-14 shrink-0 place-items-center rounded-card bg-accent/12 text-accent-text">
        <Icon size={26} aria-hidden />
      </span>
      <h2 id={titleId} className="mt-4 text-balance font-semibold text-title">
        {tx(title)}
      </h2>
      <p className="mt-1.5 text-pretty text-muted">{tx(text)}</p>
      {error && (
        <p role="alert" className="mt-3 text-danger text-small wrap-anywhere">
          {tx(error)}
        </p>
      )}
      <div className="mt-5 flex flex-col gap-1">
        <Button disabled={isBusy} onClick={proceed}>
          {isBusy ? tx('Открываем…') : tx(action)}
        </Button>
        <Button variant="ghost" onClick={putOff}>
          {tx('Позже')}
        </Button>
      </div>
    </DialogFrame>
  );
}
