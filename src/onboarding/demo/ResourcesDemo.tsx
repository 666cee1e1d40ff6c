/*
 * Draws a sample stock screen as it looks after a task is done: the tabs, the written-off
 * materials and a label with its codes. The list holds fixed texts, while the two code images are
 * generated from one item code. Nothing reacts to input, and the `data-tour` names mark the three
 * parts that a tour can point at.
 */
import Package from 'lucide-react/icons/package';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { code128Svg, svgAddress } from '../../core/images/code128.ts';
import { pseudoQrSvg } from '../../core/images/squarePattern.ts';
import { Segments } from '../../ui/controls/Segments.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import { SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { DemoCard } from './DemoCard.tsx';
import { DemoHeader } from './DemoHeader.tsx';
import { chipClass } from './demoClasses.ts';

/**
 * Feeds the barcode, the square and the caption of the label, so that the three name the same
 * item.
 */
const ITEM_CODE = 'CAB-2044';
/**
 * Built once, when the module loads, because neither image depends on the language or on props.
 * Each SVG becomes an address that an `img` can take as its source.
 */
const BARCODE = svgAddress(code128Svg(ITEM_CODE, { height: 40, barWidth: 1.5 }));
/**
 * The size of 108 matches the width and height of the `img` below, so the pattern is drawn without
 * scaling.
 */
const SQUARE = svgAddress(pseudoQrSvg(`doroz://asset/${ITEM_CODE}`, 108));

export function ResourcesDemo() {
  const { tx } = useLanguage();
  // Built inside the component because the labels follow the language. The tabs are held at
  // `balances` by an empty change handler, so choosing the other one has no effect.
  const views = [
    { value: 'balances', label: tx('Остатки') },
    { value: 'movements', label: tx('Движения') },
  ];
  return (
    <>
      <DemoHeader icon={<Package size={20} />} title={tx('Ресурсы · после завершения')} />
      <div data-tour="tour-demo-resources-tabs">
        <Segments label={tx('Склад')} options={views} value="balances" onChange={() => {}} />
      </div>
      <div data-tour="tour-demo-resources-list">
        <ListSurface>
          <DemoCard title={tx('Кабель витая пара')} meta={tx('2 шт · объект заказчика · списано после задачи')} />
          <DemoCard title={tx('Разъёмы RJ-45')} meta={tx('4 шт · объект заказчика · списано после задачи')} />
          <DemoCard title={tx('Операция')} meta={tx('Основной склад → объект заказчика · задача завершена')} />
        </ListSurface>
      </div>
      <div data-tour="tour-demo-resources-label" className={SURFACE_CLASS}>
        <DemoCard title={tx('Этикетка')} meta={`${tx('Кабель витая пара')} · ${ITEM_CODE}`} />
        <div className="mx-3 flex items-center justify-around gap-3 rounded-control border border-border bg-white p-2">
          <img src={BARCODE} alt="" height={58} className="max-w-[55%]" />
          <img src={SQUARE} alt="" width={108} height={108} />
        </div>
        <div className="flex gap-2 p-3">
          <span className={chipClass(true)}>{tx('QR-код')}</span>
          <span className={chipClass(false)}>{tx('Этикетка')}</span>
        </div>
      </div>
    </>
  );
}
