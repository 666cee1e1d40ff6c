import Plus from 'lucide-react/icons/plus';
import { tx } from '../../../core/i18n/translate.ts';
import { useTeamEditPermission } from '../../../core/workspace/useTeamEditPermission.ts';
import { Button } from '../../../ui/controls/Button.tsx';

/** Stands where money can't be recorded yet, since there is no account that it could be on. */
export function FirstAccount({ onAdd }: { onAdd: () => void }) {
  const canEdit = useTeamEditPermission();
  return (
    <div className="flex flex-col items-center gap-3 text-center text-muted text-small">
      <p>{tx('Добавьте первый счёт, чтобы видеть баланс и движение денег.')}</p>
      {canEdit ? (
        <Button variant="secondary" onClick={onAdd}>
          <Plus size={16} aria-hidden />
          {tx('Создать счёт')}
        </Button>
      ) : (
        <p>{tx('Счета и начисления меняют те, кому владелец включил редактирование.')}</p>
      )}
    </div>
  );
}
