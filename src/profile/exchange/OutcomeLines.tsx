import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import type { SingleFlight } from './useSingleFlight.ts';

export function OutcomeLines({ flight: { isBusy, error, success } }: { flight: SingleFlight }) {
  const { tx } = useLanguage();
  if (error) return <ErrorLine text={error} />;
  if (!isBusy && !success) return null;
  return (
    <p role="status" className={`text-small ${isBusy ? 'text-muted' : 'text-success'}`}>
      {isBusy ? tx('Обмен выполняется…') : success}
    </p>
  );
}
