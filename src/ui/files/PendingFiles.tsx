/*
 * Draws one row for each file of the queue that the caller got from `usePendingFiles`, and keeps
 * no state of its own. `hasFailed` alone decides the row: a loader while it is false, otherwise
 * the error line with buttons to retry or remove. Pressing retry makes the queue clear that flag,
 * so the loader comes back with the next render.
 */
import RotateCw from 'lucide-react/icons/rotate-cw';
import X from 'lucide-react/icons/x';
import { tx } from '../../core/i18n/translate.ts';
import { IconButton } from '../controls/IconButton.tsx';
import { InlineLoader } from '../controls/Loader.tsx';
import type { PendingFileQueue } from './usePendingFiles.ts';

/** The files that are being uploaded, and those that failed with the way to send them again. */
export function PendingFiles({ queue }: { queue: PendingFileQueue }) {
  if (queue.files.length === 0) return null;
  return (
    <ul className="flex flex-col gap-1">
      {queue.files.map((pending) => {
        // Stands in the labels of both buttons too, so that several failed rows can be told apart
        // by ear.
        const { name } = pending.file;
        // The key is the id, since two chosen files may share a name.
        return (
          <li key={pending.id} className="flex min-h-11 items-center rounded-control bg-sunken pl-3 text-small">
            <div className="min-w-0 flex-1 py-1">
              <p className="truncate font-medium">{name}</p>
              {pending.hasFailed && <p className="text-danger">{tx('Не удалось загрузить')}</p>}
            </div>
            {pending.hasFailed ? (
              <>
                <IconButton hint label={tx('Отправить ещё раз: {name}', { name })} onClick={() => queue.retry(pending)}>
                  <RotateCw size={18} aria-hidden className="text-accent-text" />
                </IconButton>
                <IconButton label={tx('Удалить файл {name}', { name })} onClick={() => queue.remove(pending)}>
                  <X size={18} aria-hidden />
                </IconButton>
              </>
            ) : (
              <span className="grid size-11 place-items-center">
                <InlineLoader size={18} />
              </span>
            )}
          </li>
        );
      })}
    </ul>
  );
}
