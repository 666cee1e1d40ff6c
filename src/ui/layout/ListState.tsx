import type { ReactNode } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import type { Loaded } from '../../core/live/useLoader.ts';
import { Loader } from '../controls/Loader.tsx';

interface ListStateProps {
  list: Pick<Loaded<unknown>, 'isLoading' | 'trouble' | 'reload'>;
  /** There are no rows to show. */
  isEmpty: boolean;
  /** Stands in place of the children while there are no rows. */
  empty?: ReactNode;
  /** There are rows, but none that the user searched for. That can be said of old rows too. */
  isFilteredOut?: boolean;
  /** What to say when the rows are old or missing, translated. */
  offlineText?: string;
  failureText?: string;
  children: ReactNode;
}

/** Says when a list is loading, old or missing. Nobody is told that it is empty before it was read. */
export function ListState(props: ListStateProps) {
  const { list, isEmpty, children, empty = children, isFilteredOut = false, offlineText, failureText } = props;
  const { isLoading, trouble, reload } = list;
  const isMissing = isEmpty && !isFilteredOut;
  return (
    <>
      {trouble && (
        <div
          role="status"
          className="mb-3 flex flex-wrap items-center justify-between gap-x-4 rounded-card bg-warning/12 px-4 py-1 text-small text-warning"
        >
          <p className="min-w-0 flex-1 basis-60 py-2">
            {trouble === 'offline'
              ? (offlineText ??
                tx(
                  isMissing
                    ? 'Нет интернета, а на устройстве ничего не сохранено.'
                    : 'Нет интернета. Показано то, что сохранено на устройстве.',
                ))
              : (failureText ?? tx('Не удалось обновить данные. Проверьте подключение и повторите загрузку.'))}
          </p>
          <button type="button" onClick={() => void reload()} className="-my-2 min-h-11 font-semibold">
            {tx('Повторить загрузку')}
          </button>
        </div>
      )}
      {isLoading && (
        <div className="py-12">
          <Loader compact />
        </div>
      )}
      {!isLoading && (isEmpty ? !(trouble && isMissing) && empty : children)}
    </>
  );
}
