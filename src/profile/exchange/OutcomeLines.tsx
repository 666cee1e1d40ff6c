import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { SingleFlight } from './useSingleFlight.ts';

export function OutcomeLines({ flight: { isBusy, error, success } }: { flight: SingleFlight }) {
  const { tx } = useLanguage();
  if (error) {
    return (
      <p role="alert" className="whitespace-pre-line text-danger wrap-anywhere">
        {error}
      </p>
    );
  }
  if (!isBusy && !success) return null;
  return (
    <p role="status" className={isBusy ? 'text-muted' : 'text-success'}>
      {isBusy ? tx('Обмен выполняется…') : success}
    </p>
  );
}
