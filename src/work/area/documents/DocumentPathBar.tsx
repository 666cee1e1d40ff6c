import ChevronRight from 'lucide-react/icons/chevron-right';
import House from 'lucide-react/icons/house';
import Trash2 from 'lucide-react/icons/trash-2';
import { Fragment } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import type { WorkspaceDocument } from './documentKinds.ts';

interface DocumentPathBarProps {
  /** The open folder after those that hold it. */
  path: readonly WorkspaceDocument[];
  isTrash: boolean;
  onOpen: (folderId: string | null) => void;
  onToggleTrash: () => void;
}

export function DocumentPathBar({ path, isTrash, onOpen, onToggleTrash }: DocumentPathBarProps) {
  const crumbs = [{ id: null, title: tx('Документы') }, ...path];
  if (isTrash) {
    return (
      <div className="-my-1 flex h-11 items-center gap-1.5 text-small">
        <Trash2 size={16} aria-hidden className="text-muted" />
        <h2 className="flex-1 font-semibold">{tx('Корзина')}</h2>
        <button
          type="button"
          title={tx('Вернуться к документам')}
          onClick={onToggleTrash}
          className="h-11 font-semibold text-accent-text"
        >
          {tx('Вернуться к документам')}
        </button>
      </div>
    );
  }
  return (
    <div className="-my-1 -mr-2.5 flex items-center text-muted text-small">
      {/* Reversed, so that a path too long for the bar shows its end. */}
      <nav
        aria-label={tx('Путь к папке')}
        className="no-scrollbar flex min-w-0 flex-1 flex-row-reverse overflow-x-auto"
      >
        <h2 className="mr-auto flex shrink-0 items-center gap-1.5">
          {crumbs.map(({ id, title }, index) => (
            <Fragment key={id}>
              {index > 0 && <ChevronRight size={13} aria-hidden />}
              <button
                type="button"
                disabled={index === path.length}
                onClick={() => onOpen(id)}
                className="flex h-11 items-center gap-1.5 -outline-offset-2 disabled:font-semibold disabled:text-text"
              >
                {id === null && <House size={16} aria-hidden />}
                <span className="max-w-48 truncate">{title}</span>
              </button>
            </Fragment>
          ))}
        </h2>
      </nav>
      <IconButton hint label={tx('Корзина')} onClick={onToggleTrash}>
        <Trash2 size={20} aria-hidden />
      </IconButton>
    </div>
  );
}
