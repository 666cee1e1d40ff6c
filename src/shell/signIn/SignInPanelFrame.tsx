/*
 * Lays out one sign-in panel from top to bottom: the heading row, the notice of the last request,
 * then a form around the panel's own fields. What sending means comes from the panel through
 * `onSubmit`. The notice is read from the shared form state, so a message given to `openPanel`
 * appears in the panel that it opens.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import Check from 'lucide-react/icons/check';
import CircleAlert from 'lucide-react/icons/circle-alert';
import type { ReactNode } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { SIGN_IN_ERROR_ID } from './bindField.ts';
import type { SignInForm } from './useSignInForm.ts';

interface SignInPanelFrameProps {
  form: SignInForm;
  title: string;
  subtitle?: string;
  /** Stands before the title, in place of the way back. */
  mark?: ReactNode;
  /**
   * The arrow is drawn only when this is given. It isn't weighed against `mark`: a panel that
   * passes both gets both, the arrow first.
   */
  onBack?: () => void;
  /** Stands at the end of the heading. */
  action?: ReactNode;
  /**
   * Has to check the fields itself, because `noValidate` turns the browser's own checks off.
   */
  onSubmit: () => void;
  children: ReactNode;
}

/** A panel's heading, what the last request came to, and the form. */
export function SignInPanelFrame(props: SignInPanelFrameProps) {
  const { form, title, subtitle, mark, onBack, action, onSubmit, children } = props;
  const { t } = useLanguage();
  return (
    <div>
      <header className="flex min-h-11 items-center gap-2">
        {onBack && (
          <IconButton label={t('common.back')} onClick={onBack} className="-ml-3">
            <ArrowLeft size={20} aria-hidden />
          </IconButton>
        )}
        {mark}
        <div className="min-w-0 flex-1">
          <h2 className="font-semibold text-title">{title}</h2>
          {subtitle && <p className="text-muted text-small">{subtitle}</p>}
        </div>
        {action}
      </header>
      <NoticeLines form={form} />
      <form
        noValidate
        className="mt-3 flex flex-col gap-4"
        onSubmit={(event) => {
          // Without this the browser would send the form itself and load a page, and the typed
          // texts, which live only in React state, would be lost.
          event.preventDefault();
          onSubmit();
        }}
      >
        {children}
      </form>
    </div>
  );
}

const LINE_CLASS = 'mt-3 flex gap-2 rounded-control px-3 py-2.5 text-small animate-[popover-in_220ms_ease-out]';

/** The regions are always there, so that screen readers notice what comes into them. */
function NoticeLines({ form }: { form: SignInForm }) {
  // The two are drawn independently, so an info can stay while an error comes and goes. The
  // alert's id is the one that bindField names in `aria-describedby`, which ties the error to the
  // field it is about.
  const { info, error } = form.notice;
  return (
    <>
      <div role="status">
        {info && (
          <p className={`${LINE_CLASS} bg-success/10 text-success`}>
            <Check size={18} aria-hidden className="shrink-0" />
            <span className="min-w-0 wrap-anywhere">{info}</span>
          </p>
        )}
      </div>
      <div role="alert" id={SIGN_IN_ERROR_ID}>
        {error && (
          <p className={`${LINE_CLASS} bg-danger/10 text-danger`}>
            <CircleAlert size={18} aria-hidden className="shrink-0" />
            <span className="min-w-0 wrap-anywhere">{error}</span>
          </p>
        )}
      </div>
    </>
  );
}
