import { useLanguage } from '../../core/i18n/useLanguage.ts';

/** Stands below movements that are shown while older ones still come. */
export function OlderMovementsMissing() {
  const { tx } = useLanguage();
  return (
    <p role="status" className="px-4 py-6 text-center text-muted text-small">
      {tx('Более ранние операции ещё не загружены.')}
    </p>
  );
}
