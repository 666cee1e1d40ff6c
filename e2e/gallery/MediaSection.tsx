/*
 * Opens the photo and file viewers on fixed content, with close handlers that do nothing, so the
 * viewers stay open.
 */
import { FileViewer } from '../../src/ui/media/FileViewer.tsx';
import { PhotoLightbox } from '../../src/ui/media/PhotoLightbox.tsx';

/**
 * Encoded because a data address cannot carry line breaks and Cyrillic letters as they are.
 */
const NOTE = `data:text/plain;charset=utf-8,${encodeURIComponent('Приёмка 26.12\n\nЦемент М500 — 14 мешков\nШтукатурка — 3 мешка, заказать ещё\n')}`;

export function PhotoSection() {
  return <PhotoLightbox src="/stickers/work.png" alt="Бригадир" timerSec={90} onClose={() => {}} />;
}

export function TextFileSection() {
  return <FileViewer attachment={{ name: 'Приёмка на объекте «Лесная, 8».txt' }} src={NOTE} onClose={() => {}} />;
}

/**
 * Same text as above; only the file name differs.
 */
export function UnreadableFileSection() {
  return <FileViewer attachment={{ name: 'Смета.xlsx' }} src={NOTE} onClose={() => {}} />;
}
