/*
 * Shows where the person is in the library and lets them go up or over to the bin. In the bin a
 * heading and a way back replace the path. Otherwise the root button comes first, followed by one
 * button for each folder on the path. The bar holds no state: each click calls a handler, and the
 * new place comes back through the props.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import House from 'lucide-react/icons/house';
import Trash2 from 'lucide-react/icons/trash-2';
import { Fragment } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import type { WorkspaceDocument } from './documentKinds.ts';

/**
 * The button of the open folder is disabled because it leads nowhere, but it must read as the
 * current heading, hence its own look in that state.
 */
const CRUMB_CLASS = 'h-11 -outline-offset-2 disabled:font-semibold disabled:text-text';

interface DocumentPathBarProps {
  /** The open folder after those that hold it. */
  path: readonly WorkspaceDocument[];
  isTrash: boolean;
  /**
   * Null stands for the root of the library.
   */
  onOpen: (folderId: string | null) => void;
  onToggleTrash: () => void;
}

export function DocumentPathBar({ path, isTrash, onOpen, onToggleTrash }: DocumentPathBarProps) {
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
  // The last folder on the path is the open one, so only those above it can be pressed. At the
  // root the path is empty and there are no crumbs.
  const crumbs = path.map(({ id, title }, index) => (
    <Fragment key={id}>
      <ChevronRight size={13} aria-hidden className="shrink-0 self-center" />
      <button
        type="button"
        disabled={index === path.length - 1}
        onClick={() => onOpen(id)}
        className={`${CRUMB_CLASS} max-w-48 truncate lg:max-w-120`}
      >
        {title}
      </button>
    </Fragment>
  ));
  // The crumbs are split in two groups. For the path A, B, C the first group holds B and C and the
  // second holds A; with one or two folders the second is empty and hidden. From two folders on, a
  // phone shows only the house for the root, while its name stays there for screen readers.
  return (
    <div className="-my-1 -mr-2.5 flex items-center text-muted text-small">
      <nav aria-label={tx('Путь к папке')} className="min-w-0 flex-1">
        <h2 className="flex gap-1.5">
          <button
            type="button"
            disabled={path.length === 0}
            onClick={() => onOpen(null)}
            className={`${CRUMB_CLASS} flex shrink-0 items-center gap-1.5`}
          >
            <House size={16} aria-hidden />
            <span className={path.length > 1 ? 'max-sm:sr-only' : undefined}>{tx('Документы')}</span>
          </button>
          {/* Reversed, so that a path too long for the bar shows its end: on a phone the open folder and the one above. */}
          <span className="no-scrollbar flex min-w-0 flex-1 flex-row-reverse overflow-x-auto">
            <span className="-order-1 mr-auto flex max-w-full shrink-0 gap-1.5 max-sm:min-w-full">
              {crumbs.slice(-2)}
            </span>
            <span className="flex shrink-0 gap-1.5 pr-1.5 empty:hidden">{crumbs.slice(0, -2)}</span>
          </span>
        </h2>
      </nav>
      <IconButton hint label={tx('Корзина')} onClick={onToggleTrash}>
        <Trash2 size={20} aria-hidden />
      </IconButton>
    </div>
  );
}
