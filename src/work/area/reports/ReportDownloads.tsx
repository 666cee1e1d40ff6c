/*
 * Lets the user choose a report, tick the parts of a stock statement, and download the result as
 * PDF or Excel. The choice and the export itself live in the `reports` object from the parent, so
 * this section only draws them and passes changes back. It also answers requests from elsewhere in
 * the app: it switches the choice to the stock statement and scrolls itself into view.
 */
import Download from 'lucide-react/icons/download';
import { useEffect, useEffectEvent, useRef } from 'react';
import { onWindowEvent } from '../../../core/events/windowEvents.ts';
import { translateLabels, tx } from '../../../core/i18n/translate.ts';
import { takePendingReportSection } from '../../../core/navigation/openRequests.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { CheckRow } from '../../../ui/controls/CheckRow.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { Select } from '../../../ui/controls/Select.tsx';
import { SURFACE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { prefersLessMotion } from '../../../ui/motion/prefersLessMotion.ts';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import type { ReportChoice } from './exportReport.ts';
import type { ReportExport } from './useReportExport.ts';

/**
 * Built on each render, since the labels depend on the sort of space and go through `tx`. The
 * values are the kinds that `exportReport` switches on.
 */
const reportKinds = (isBusiness: boolean): { value: ReportChoice['kind']; label: string }[] => [
  { value: 'financial', label: tx('Движение денег') },
  { value: 'shift', label: tx(isBusiness ? 'Материалы и движение на складе' : 'Движение вещей и запасов') },
  { value: 'stock', label: tx(isBusiness ? 'Инвентаризационная опись склада' : 'Список вещей и остатков') },
];

/**
 * Kept as source texts and translated only when drawn, so the constant isn't tied to the language
 * at load time. The `Record` type makes the compiler ask for a text when a kind is added.
 */
const DESCRIPTIONS: Record<ReportChoice['kind'], string> = {
  financial: 'Поступления, расходы по статьям и остатки на счетах.',
  shift: 'Что поступило, что выдали и сколько осталось за выбранный период.',
  stock: 'Все вещи и материалы с учётным количеством по разделам.',
};

/**
 * `as const` keeps each `part` a literal type, which lets it index the `parts` of the choice. The
 * order here is the order of the tick boxes.
 */
const PARTS = [
  { part: 'in', label: 'Приход' },
  { part: 'out', label: 'Расход' },
  { part: 'left', label: 'Остатки' },
] as const;

export function ReportDownloads({ reports, active }: { reports: ReportExport; active: boolean }) {
  const { choice, setChoice, isBusy, download } = reports;
  const { kind, parts } = choice;
  const kinds = reportKinds(useIsBusiness());
  // Only the kind changes on a request; the ticks stay as the user left them.
  const section = useStatementRequest(active, () => setChoice({ parts, kind: 'shift' }));
  // The ticks count for 'shift' alone. With all three off, the statement can't be downloaded,
  // while 'financial' with the same ticks still can.
  const disabled = isBusy || (kind === 'shift' && !Object.values(parts).includes(true));

  return (
    <section ref={section} id="reports-warehouse" className="mt-1">
      <h2 className="mb-2 font-semibold">{tx('Скачать отчёт')}</h2>
      <div className={`${SURFACE_CLASS} p-3`}>
        <Field label={tx('Содержание отчёта')}>
          {(id) => <Select id={id} value={kind} options={kinds} onChange={(kind) => setChoice({ parts, kind })} />}
        </Field>
        <p className="mt-2 text-muted text-small">{tx(DESCRIPTIONS[kind])}</p>
        {kind === 'shift' && (
          <div className="-mb-2 flex flex-wrap gap-x-5">
            {translateLabels(PARTS).map(({ part, label }) => (
              <CheckRow
                key={part}
                className="gap-2"
                checked={parts[part]}
                onChange={(isOn) => setChoice({ kind, parts: { ...parts, [part]: isOn } })}
              >
                {label}
              </CheckRow>
            ))}
          </div>
        )}
        <div className="mt-3 flex flex-wrap gap-2">
          <Button className="max-md:flex-1" disabled={disabled} onClick={() => download('pdf')}>
            <Download size={18} aria-hidden />
            {tx(isBusy ? 'Готовим файл…' : 'Скачать PDF')}
          </Button>
          <Button variant="secondary" className="min-w-28" disabled={disabled} onClick={() => download('xlsx')}>
            {isBusy ? tx('Готовим файл…') : 'Excel'}
          </Button>
        </div>
      </div>
    </section>
  );
}

/** The stock tab asks for its statement, mostly before this section is on the screen. Gives the section's ref. */
function useStatementRequest(active: boolean, onAsked: () => void) {
  const section = useRef<HTMLElement>(null);
  // An effect event sees the `onAsked` of the latest render, and with it the current ticks,
  // without being a dependency. The effect below therefore doesn't subscribe again on each render.
  const serve = useEffectEvent(() => {
    if (takePendingReportSection() !== 'warehouse-statement') return;
    onAsked();
    section.current?.scrollIntoView({ behavior: prefersLessMotion() ? 'auto' : 'smooth', block: 'start' });
  });
  // Asks once when the tab becomes active, for a request made before that, and then at each window
  // event. What `onWindowEvent` returns is handed to React as the cleanup, which runs when
  // `active` changes or the section goes away.
  useEffect(() => {
    if (!active) return;
    serve();
    return onWindowEvent('doroz-reports-focus', () => serve());
  }, [active]);
  return section;
}
