import { escapeHtml } from '../../../../core/html/escape.ts';
import { tx } from '../../../../core/i18n/translate.ts';
import { code128Svg } from '../../../../core/images/code128.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { documentLanguage } from '../../../../reports/html/pieces.ts';

export interface LabelPrintJob {
  name: string;
  skuOrSerial?: string;
  category: string;
  barcodeValue: string;
}

/** The code has no Cyrillic letters, and more than 13 characters make bars too thin for a label printer. */
const FIT_FOR_BARS = /^[\x20-\x7e]{1,13}$/;

/** What the bars say: the serial number where they can, else the beginning of the item's id. */
export function barcodeValueOf({ id, serial_number }: Pick<Asset, 'id' | 'serial_number'>): string {
  const serial = serial_number?.trim() ?? '';
  return FIT_FOR_BARS.test(serial) ? serial : id.replaceAll('-', '').slice(0, 12).toUpperCase();
}

/** A name is clamped to its two lines: a printed page shows what a mere `overflow: hidden` would cut off. */
const STYLES = `
  @page { size: 58mm 40mm; margin: 0 }
  body { margin: 0; padding: 3mm; width: 52mm; background: #fff; color: #000; font-family: system-ui, sans-serif }
  main { box-sizing: border-box; height: 34mm; padding: 2mm; overflow: hidden; outline: 1px dashed #ccc;
    display: flex; flex-direction: column; justify-content: space-between }
  h1 { flex: none; margin: 0 0 1mm; display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 2;
    overflow: hidden; font-size: 10pt; line-height: 1.15; overflow-wrap: anywhere }
  p { margin: 0 0 1.5mm; display: flex; justify-content: space-between; gap: 2mm; max-height: 2.4em; overflow: hidden;
    font-size: 7pt; line-height: 1.2; color: #333 }
  p :last-child { flex: none; max-width: 60%; text-align: right; word-break: break-all }
  svg { display: block; flex: none; width: 48mm; height: 11mm }
  @media print { main { outline: none } }`;

/** A page of 58 × 40 mm, without scripts: the content policy of the application holds for it too. */
export function buildLabelPage({ name, skuOrSerial, category, barcodeValue }: LabelPrintJob): string {
  const kind = category ? tx('Кат: {category}', { category }) : tx('Склад');
  const number = skuOrSerial ? `S/N: ${skuOrSerial}` : `ID: ${barcodeValue.slice(0, 8)}`;
  return `<!doctype html>
<html lang="${documentLanguage()}">
<head><meta charset="utf-8"><title>${escapeHtml(tx('Этикетка: {name}', { name }))}</title><style>${STYLES}</style></head>
<body><main>
<h1>${escapeHtml(name)}</h1>
<p><span>${escapeHtml(kind)}</span><span>${escapeHtml(number)}</span></p>
${code128Svg(barcodeValue, { height: 40, barWidth: 1.6 })}
</main></body>
</html>`;
}
