import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { Loader } from '../../ui/controls/Loader.tsx';

interface ChatUnavailableProps {
  isLoading: boolean;
  reason?: string | null;
  /** What the user can do about it. */
  children: ReactNode;
}

/** Stands in place of a thread whose conversation is not known. */
export function ChatUnavailable({ isLoading, reason, children }: ChatUnavailableProps) {
  return (
    <div className="relative flex flex-1 flex-col items-center justify-center gap-3 px-6 text-center">
      {isLoading ? (
        <Loader compact />
      ) : (
        <>
          <p role="alert" className="max-w-80 text-balance font-semibold text-danger">
            {reason || tx('Чат недоступен')}
          </p>
          {children}
        </>
      )}
    </div>
  );
}
