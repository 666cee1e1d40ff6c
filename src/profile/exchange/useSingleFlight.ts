import { useState } from 'react';
import { useAction } from '../../ui/controls/useAction.ts';
import { useAnsweredByTyping } from '../../ui/controls/useAnsweredByTyping.ts';
import { exchangeErrorText } from './exchangeErrors.ts';

export type SingleFlight = ReturnType<typeof useSingleFlight>;

/** One action of a panel at a time. Its outcome stays as a line in the panel: an error names a place in a file. */
export function useSingleFlight(fallbackError: string) {
  const action = useAction();
  const [outcome, setOutcome] = useState<{ error?: string; success?: string }>({});
  const clear = () => setOutcome({});
  useAnsweredByTyping(outcome.error !== undefined, clear);

  /** The work may give its success line. */
  const run = (work: () => Promise<string | undefined>) =>
    void action.run(
      (failure) => setOutcome({ error: exchangeErrorText((failure as Error).message) || fallbackError }),
      async () => {
        clear();
        setOutcome({ success: await work() });
      },
    );

  return { ...outcome, isBusy: action.isBusy, run, clear };
}
