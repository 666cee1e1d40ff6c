import { blobToDataUrl } from '../../core/files/downloadBlob.ts';
import { tx } from '../../core/i18n/translate.ts';

const LOAD_LIMIT_MS = 15_000;
const LONGEST_SIDE = 1800;
const READY_PICTURE = /^data:image\/(png|jpeg|jpg);base64,/i;
const LOADABLE = /^(https?:|blob:|data:image\/|\/)/i;
const SVG_DATA = 'data:image/svg+xml;charset=utf-8,';

export interface DocumentPicture {
  dataUrl: string;
  kind: 'png' | 'jpg';
  width: number;
  height: number;
}

/** A picture as PNG or JPEG data, small enough to be embedded. */
export async function loadDocumentImage(source: string): Promise<string> {
  if (READY_PICTURE.test(source)) return source;
  if (!LOADABLE.test(source)) throw imageError();
  let blob: Blob;
  try {
    const answer = await fetch(source, { signal: AbortSignal.timeout(LOAD_LIMIT_MS) });
    if (!answer.ok) throw imageError();
    blob = await answer.blob();
  } catch {
    throw imageError();
  }
  return drawAsPng(await decode(await blobToDataUrl(blob)));
}

/** The same with its size in pixels, for formats that place pictures by size. */
export async function loadMeasuredImage(source: string): Promise<DocumentPicture> {
  const dataUrl = await loadDocumentImage(source);
  const { naturalWidth: width, naturalHeight: height } = await decode(dataUrl);
  return { dataUrl, kind: /^data:image\/jpe?g/i.test(dataUrl) ? 'jpg' : 'png', width, height };
}

/** The markup of an embedded drawing, for formats that draw vectors themselves. */
export function drawingMarkup(source: string): string | null {
  return source.startsWith(SVG_DATA) ? decodeURIComponent(source.slice(SVG_DATA.length)) : null;
}

function decode(dataUrl: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = () => reject(imageError());
    image.src = dataUrl;
  });
}

function drawAsPng(image: HTMLImageElement): string {
  // A drawing without a size of its own reports none.
  const width = image.naturalWidth || 300;
  const height = image.naturalHeight || 150;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL('image/png');
}

function imageError(): Error {
  return new Error(tx('Не удалось загрузить изображение документа.'));
}
