import Trash2 from 'lucide-react/icons/trash-2';
import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';

/** Says that the rows below are deleted ones, and leads back to the others. */
export function TrashBar({ onClose }: { onClose: () => void }) {
  return (
    <div className="flex items-center gap-2 rounded-control bg-sunken pl-3">
      <Trash2 size={18} aria-hidden className="text-muted" />
      <h2 className="flex-1 font-semibold">{tx('Корзина')}</h2>
      <IconButton hint label={tx('Закрыть корзину')} onClick={onClose}>
        <X size={18} aria-hidden />
      </IconButton>
    </div>
  );
}
