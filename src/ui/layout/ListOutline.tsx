import { tx } from '../../core/i18n/translate.ts';
import { ListSurface } from './ListSurface.tsx';

const TITLE_WIDTHS = ['w-3/5', 'w-2/5', 'w-1/2', 'w-2/3', 'w-1/3'];

/** Rows without words, where those of a list will stand once they are read. */
export function ListOutline() {
  return (
    <div role="status" aria-label={tx('Загрузка...')}>
      <ListSurface className="motion-safe:animate-pulse">
        {TITLE_WIDTHS.map((width) => (
          <div key={width} className="flex h-16 flex-col justify-center gap-2.5 px-4">
            <div className={`h-3 rounded-full bg-muted/20 ${width}`} />
            <div className="h-2.5 w-1/4 rounded-full bg-muted/12" />
          </div>
        ))}
      </ListSurface>
    </div>
  );
}
