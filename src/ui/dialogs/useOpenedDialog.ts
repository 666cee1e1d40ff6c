import { useCallback, useState } from 'react';

/**
 * The one dialog of a tab. Each opening has another `number`, the key of a new form; a closed one stays until the next,
 * so that it can slide away. `show` is stable.
 */
export function useOpenedDialog<Dialog>() {
  const [asked, setAsked] = useState<{ dialog: Dialog; number: number; isOpen: boolean } | null>(null);
  const show = useCallback(
    (dialog: Dialog) => setAsked((last) => ({ dialog, number: (last?.number ?? 0) + 1, isOpen: true })),
    [],
  );
  return { asked, show, close: () => setAsked((last) => last && { ...last, isOpen: false }) };
}
