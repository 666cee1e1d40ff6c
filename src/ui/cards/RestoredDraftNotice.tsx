import { tx } from '../../core/i18n/translate.ts';

interface RestoredDraftNoticeProps {
  /** Others have changed the same fields since. */
  replacesOthers?: boolean;
  onDiscard: () => void;
}

/** The form holds what was typed before it was left. */
export function RestoredDraftNotice({ replacesOthers, onDiscard }: RestoredDraftNoticeProps) {
  return (
    <div className="flex items-center gap-3 rounded-control bg-accent/12 py-1 pr-2 pl-3.5 text-small">
      <p className="min-w-0 flex-1 py-1.5">
        {tx('Восстановлен черновик на этом устройстве')}
        {replacesOthers && `. ${tx('Эти поля изменили и другие, сохранение заменит их правку')}`}
      </p>
      <button type="button" onClick={onDiscard} className="min-h-11 shrink-0 px-1 font-semibold text-accent-text">
        {tx('Удалить черновик')}
      </button>
    </div>
  );
}
