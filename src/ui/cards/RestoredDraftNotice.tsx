import { tx } from '../../core/i18n/translate.ts';

/** The form holds what was typed before it was left. */
export function RestoredDraftNotice({ onDiscard }: { onDiscard: () => void }) {
  return (
    <p className="flex items-center gap-3 rounded-control bg-accent/12 py-1 pr-2 pl-3.5 text-small">
      <span className="min-w-0 flex-1">{tx('Восстановлен черновик на этом устройстве')}</span>
      <button type="button" onClick={onDiscard} className="min-h-11 shrink-0 px-1 font-semibold text-accent-text">
        {tx('Удалить черновик')}
      </button>
    </p>
  );
}
