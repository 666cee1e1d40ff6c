/*
 * Offers the support form outside the usual providers by reading the session straight from
 * Supabase. A signed-in user gets the form; otherwise a dialog shows a loader until the answer is
 * known, and then asks the person to sign in, with the support address if one is configured.
 */
import type { User } from '@supabase/supabase-js';
import { SUPPORT_ADDRESS, SUPPORT_MAIL_LINK } from '../../core/appIdentity.ts';
import { supabase } from '../../core/backend/client.ts';
import { tx } from '../../core/i18n/translate.ts';
import { useLoader } from '../../core/live/useLoader.ts';
import { Loader } from '../../ui/controls/Loader.tsx';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { SupportTicketForm } from './SupportTicketForm.tsx';

interface StandaloneSupportDialogProps {
  open: boolean;
  onClose: () => void;
  initialMessage?: string;
}

/** The letter to support where a failure has left no providers around: it finds out by itself who is signed in. */
export function StandaloneSupportDialog({ open, onClose, initialMessage }: StandaloneSupportDialogProps) {
  const user = useSignedInUser(open);
  if (user) {
    return (
      <SupportTicketForm
        key={user.id}
        open={open}
        onClose={onClose}
        user={user}
        initialMessage={initialMessage}
        workspaceId={null}
      />
    );
  }
  return (
    <SheetDialog open={open} onClose={onClose} title={tx('Поддержка Doroz')}>
      {user === undefined ? (
        <Loader />
      ) : (
        <p className="pb-4">
          {SUPPORT_ADDRESS ? (
            <>
              {tx('Для отправки обращения войдите в аккаунт после перезагрузки приложения. Адрес поддержки:')}{' '}
              <a href={SUPPORT_MAIL_LINK} className="font-semibold text-accent-text">
                {SUPPORT_ADDRESS}
              </a>
            </>
          ) : (
            tx('Для отправки обращения войдите в аккаунт после перезагрузки приложения.')
          )}
        </p>
      )}
    </SheetDialog>
  );
}

/** Undefined until it is known, null when nobody is signed in. Asked anew at each opening. */
function useSignedInUser(open: boolean): User | null | undefined {
  // No user id is at hand for the key, since finding the user is the very purpose of this read.
  const { data, trouble } = useLoader({
    key: 'signed-in-user',
    // Null instead of undefined keeps "nobody is signed in" apart from "not known yet", which
    // shows the loader.
    read: async () => (await supabase.auth.getSession()).data.session?.user ?? null,
    worksOffline: true,
    active: open,
  });
  // A failed read counts as signed out, so the dialog shows the advice and does not stay on the
  // loader.
  return trouble ? null : data;
}
