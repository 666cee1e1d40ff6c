import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { useAction } from '../../ui/controls/useAction.ts';

/** Stands in place of figures that could not be read: old ones would pass for today's. */
export function TotalsUnavailable({ text, onRetry }: { text: string; onRetry: () => Promise<unknown> }) {
  const { isBusy, run } = useAction();
  return (
    <div className="flex flex-col items-center gap-4 px-6 py-12 text-center">
      <p role="alert" className="max-w-80 text-balance text-muted">
        {text}
      </p>
      <Button variant="secondary" disabled={isBusy} onClick={() => run(text, onRetry)}>
        {tx('Повторить')}
      </Button>
    </div>
  );
}
