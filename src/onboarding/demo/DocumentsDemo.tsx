/*
 * Draws a sample certificate of completed work and the buttons for exporting it. The task's name
 * comes from the shared scenario, while the items and amounts are fixed texts. The buttons have no
 * handlers, so this is a picture for the tour, which can find its two parts by their `data-tour`
 * names.
 */
import Download from 'lucide-react/icons/download';
import FileText from 'lucide-react/icons/file-text';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { DEMO_TASK_SCENARIO } from '../quickStart.ts';
import { DemoCard } from './DemoCard.tsx';
import { DemoHeader } from './DemoHeader.tsx';

/**
 * Nothing is calculated, so the total has to be kept in step with the lines by hand: 2 × 1,240 + 4
 * × 90 = 2,480 + 360 = 2,840.
 */
export function DocumentsDemo() {
  const { tx } = useLanguage();
  return (
    <>
      <DemoHeader icon={<FileText size={20} />} title={tx('Документы · пример')} />
      <div data-tour="tour-demo-doc-act">
        <ListSurface>
          <DemoCard title={tx('Акт выполненных работ')} meta={tx('Акт № 104 · 5 сентября')} />
          <div className="flex flex-col gap-1 px-3 py-2.5 text-small">
            <p className="font-medium text-body">{tx(DEMO_TASK_SCENARIO.task)}</p>
            <ActLine name={tx('Кабель витая пара')} amount="2 × 1 240 ₽" />
            <ActLine name={tx('Разъёмы RJ-45')} amount="4 × 90 ₽" />
          </div>
          <div className="px-3 py-2.5 font-bold">
            <ActLine name={tx('Итого')} amount="2 840 ₽" />
          </div>
        </ListSurface>
      </div>
      <div data-tour="tour-demo-doc-export" className="flex gap-2">
        <Button className="flex-1">
          <Download size={18} />
          {tx('Скачать PDF (A4)')}
        </Button>
        <Button variant="secondary">{tx('Эксель')}</Button>
      </div>
    </>
  );
}

/**
 * Takes a translated name and a finished amount. The total uses it too and gets its bold type from
 * the element around it.
 */
function ActLine({ name, amount }: { name: string; amount: string }) {
  return (
    <p className="flex justify-between gap-3">
      {name}
      <span className="tabular-nums">{amount}</span>
    </p>
  );
}
