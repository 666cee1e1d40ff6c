/*
 * Shows a label for a stock item as a picture, which the user can print, save as SVG or copy as
 * text. Everything derives from the item at each render; the only state is which of the two
 * pictures is on view. That choice affects the preview and the saved file, while printing builds
 * its own page from the item's data. The same barcode value appears in the picture, the text under
 * it, the printed page and the file name.
 */
import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import Download from 'lucide-react/icons/download';
import Printer from 'lucide-react/icons/printer';
import { useState } from 'react';
import { downloadBlob } from '../../../../core/files/downloadBlob.ts';
import { tx } from '../../../../core/i18n/translate.ts';
import { code128Svg, svgAddress } from '../../../../core/images/code128.ts';
import { pseudoQrSvg } from '../../../../core/images/squarePattern.ts';
import { formatQuantity } from '../../../../core/text/formatQuantity.ts';
import { normalizeUnit } from '../../../../core/warehouse/stockVocabulary.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { Button } from '../../../../ui/controls/Button.tsx';
import { IconButton } from '../../../../ui/controls/IconButton.tsx';
import { Segments } from '../../../../ui/controls/Segments.tsx';
import { useCopy } from '../../../../ui/controls/useCopy.ts';
import { SheetDialog } from '../../../../ui/dialogs/SheetDialog.tsx';
import { CARD_TITLE_CLASS } from '../../../../ui/layout/surfaceClasses.ts';
import { categoryLabel } from '../itemLabels.ts';
import { barcodeValueOf, buildLabelPage } from './labelPage.ts';

interface ItemLabelDialogProps {
  asset: Asset;
  open: boolean;
  onClose: () => void;
}

const SVG_TYPE = 'image/svg+xml;charset=utf-8';

export function ItemLabelDialog({ asset, open, onClose }: ItemLabelDialogProps) {
  const [view, setView] = useState<'barcode' | 'qr'>('barcode');
  // Worked out once and shared, so that the text under the picture, the copied value and the
  // printed page can't differ from one another.
  const barcodeValue = barcodeValueOf(asset);
  const category = categoryLabel(asset.category);
  // Holds the SVG as a string. The preview turns it into an image address and the download wraps
  // it in a Blob, so the saved file is exactly the picture on screen. The two views encode
  // different things: the barcode takes `barcodeValue`, the square takes the item's id.
  const picture = view === 'barcode' ? code128Svg(barcodeValue, { height: 48 }) : pseudoQrSvg(asset.id, 140);
  // `as const` keeps the values as the literals 'barcode' and 'qr', which `setView` accepts; as
  // plain strings they wouldn't fit its type.
  const views = [
    { value: 'barcode', label: 'Code-128' },
    { value: 'qr', label: tx('QR-код') },
  ] as const;

  // Doesn't look at `view`, so switching the preview leaves the printed page as it was. It should
  // run straight from the click, since browsers tend to block windows opened later.
  const print = () => {
    // A missing serial number is null on the item, but the page's field is optional, hence the
    // change to undefined.
    const job = { name: asset.name, skuOrSerial: asset.serial_number ?? undefined, category, barcodeValue };
    // Null when the browser blocks the window; the optional calls below then do nothing.
    const page = window.open('', '_blank', 'width=400,height=400');
    page?.document.write(buildLabelPage(job));
    // Ends the writing, so that the browser finishes the document before it is printed.
    page?.document.close();
    page?.print();
  };
  // The view is part of the name, so the two pictures of one item are saved under different names,
  // such as "label-…-barcode.svg" and "label-…-qr.svg".
  const download = () => downloadBlob(new Blob([picture], { type: SVG_TYPE }), `label-${barcodeValue}-${view}.svg`);

  const footer = (
    <div className="flex flex-wrap gap-2 *:grow">
      <Button onClick={print}>
        <Printer size={16} aria-hidden />
        {tx('Печать этикетки (58×40)')}
      </Button>
      <Button variant="secondary" onClick={download}>
        <Download size={16} aria-hidden />
        {tx('Скачать SVG')}
      </Button>
    </div>
  );

  return (
    <SheetDialog open={open} onClose={onClose} title={tx('Маркировка и этикетка')} footer={footer}>
      <div className="flex flex-col gap-3">
        <div>
          <p className={CARD_TITLE_CLASS}>{asset.name}</p>
          <p className="text-muted text-small">
            {category} • {formatQuantity(asset.quantity)} {normalizeUnit(asset.unit, asset.quantity)}
          </p>
        </div>
        <Segments tall label={tx('Маркировка и этикетка')} options={views} value={view} onChange={setView} />
        <div className="grid h-44 place-items-center rounded-card border border-border bg-white p-3">
          <img src={svgAddress(picture)} alt={barcodeValue} className="max-w-full" />
        </div>
        <p className="-my-1.5 flex items-center justify-center gap-1 font-mono">
          {barcodeValue}
          <CopyButton value={barcodeValue} />
        </p>
      </div>
    </SheetDialog>
  );
}

/**
 * A component of its own, so the short-lived "copied" state redraws the button and not the whole
 * dialog with its picture.
 */
function CopyButton({ value }: { value: string }) {
  const { isCopied, copy } = useCopy(value);
  return (
    <IconButton hint label={tx('Скопировать значение')} onClick={copy}>
      {isCopied ? <Check size={16} aria-hidden className="text-success" /> : <Copy size={16} aria-hidden />}
    </IconButton>
  );
}
