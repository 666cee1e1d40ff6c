import { useEffect } from 'react';
import { useAuth } from '../core/auth/authContext.ts';
import { tx } from '../core/i18n/translate.ts';
import { useToast } from '../ui/toast/useToast.ts';

/** Time to read it after the application has appeared. */
const READING_MS = 20_000;

/** Says why the link of a mail did nothing, to somebody who is signed in and stays so. */
export function useRefusedLink(): void {
  const { emailLinkError } = useAuth();
  const toast = useToast();
  useEffect(() => {
    if (emailLinkError) toast.error(tx('Ссылка из письма не открыта'), emailLinkError, READING_MS);
  }, [emailLinkError, toast]);
}
