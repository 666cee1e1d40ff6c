/*
 * Turns the state of a single flight into one line: error, progress or success, or nothing when
 * there is none to report.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { bringIntoView } from '../../ui/layout/bringIntoView.ts';
import type { SingleFlight } from './useSingleFlight.ts';

export function OutcomeLines({ flight: { isBusy, error, success } }: { flight: SingleFlight }) {
  const { tx } = useLanguage();
  // Checked first, so an error hides both the progress and the success text.
  if (error) {
    return (
      <div ref={bringIntoView} className="scroll-my-3">
        <ErrorLine text={error} />
      </div>
    );
  }
  if (!isBusy && !success) return null;
  return (
    <p role="status" className={`text-small ${isBusy ? 'text-muted' : 'text-success'}`}>
      {isBusy ? tx('Обмен выполняется…') : success}
    </p>
  );
}
