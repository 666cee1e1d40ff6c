import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import type { Loaded } from '../../core/live/useLoader.ts';
import { ListOutline } from './ListOutline.tsx';

interface ListStateProps {
  list: Pick<Loaded<unknown>, 'isLoading' | 'isKnown' | 'trouble' | 'reload'>;
  /** The first rows are there, the others not yet. */
  isBegun?: boolean;
  /** There are no rows to show. */
  isEmpty: boolean;
  /** Stands in place of the children while there are no rows. */
  empty?: ReactNode;
  /** What to say when the rows are neither on the device nor to be had without a network, translated. */
  offlineText?: string;
  /** What to say when the rows could not be read anew, translated. */
  failureText?: string;
  children: ReactNode;
}

/**
 * Says when a list is loading, missing or could not be read. Nobody is told that it is empty before it was read. That
 * rows are the device's copy while the network is away, the frame's strip says for all lists.
 */
export function ListState(props: ListStateProps) {
  const { list, isEmpty, children, empty = children, isBegun = false, offlineText, failureText } = props;
  const { isLoading, isKnown, trouble, reload } = list;
  const isMissing = isEmpty && !isKnown;
  const isTold = trouble !== null && (trouble !== 'offline' || isMissing);
  return (
    <>
      {isTold && (
        <div
          role="status"
          className="mb-3 flex flex-wrap items-center justify-between gap-x-4 rounded-card bg-warning/12 px-4 py-1 text-small text-warning"
        >
          <p className="min-w-0 flex-1 basis-60 py-2">
            {trouble === 'offline'
              ? (offlineText ?? tx('Нет интернета, а на устройстве ничего не сохранено.'))
              : (failureText ?? tx('Не удалось обновить данные. Проверьте подключение и повторите загрузку.'))}
          </p>
          <button type="button" onClick={() => void reload()} className="-my-2 min-h-11 font-semibold">
            {tx('Повторить загрузку')}
          </button>
        </div>
      )}
      {isLoading && !isBegun && <ListOutline />}
      {isBegun ? children : !isLoading && (isEmpty ? !(trouble && isMissing) && empty : children)}
      {isLoading && isBegun && <ListOutline />}
    </>
  );
}
