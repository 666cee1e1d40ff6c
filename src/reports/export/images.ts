import { blobToDataUrl } from '../../core/files/downloadBlob.ts';
import { tx } from '../../core/i18n/translate.ts';
import type { DocumentBlock, DocumentPicture } from './documentBlocks.ts';

const LOAD_LIMIT_MS = 15_000;
const LONGEST_SIDE = 1800;
const READY_PICTURE = /^data:image\/(png|jpe?g);base64,/i;
const LOADABLE = /^(https?:|blob:|data:image\/|\/)/i;
const SVG_DATA = 'data:image/svg+xml;charset=utf-8,';
const FORMATS_WITH_PICTURES = ['pdf', 'xlsx', 'xls', 'docx', 'doc'];

/** Loads the pictures that a format embeds. The writers can't: they work where there is no page to draw on. */
export async function embedPictures(blocks: DocumentBlock[], format: string): Promise<DocumentBlock[]> {
  if (!FORMATS_WITH_PICTURES.includes(format)) return blocks;
  return Promise.all(
    blocks.map(async (block) => {
      const drawnAsVector = block.kind === 'image' && format === 'pdf' && drawingMarkup(block.source) !== null;
      if (block.kind !== 'image' || drawnAsVector) return block;
      return { ...block, picture: await loadPicture(block.source) };
    }),
  );
}

async function loadPicture(source: string): Promise<DocumentPicture> {
  const dataUrl = await loadDocumentImage(source);
  const { naturalWidth: width, naturalHeight: height } = await decode(dataUrl);
  return { dataUrl, kind: /^data:image\/jpe?g/i.test(dataUrl) ? 'jpg' : 'png', width, height };
}

/** A picture as PNG or JPEG data, small enough to be embedded. */
async function loadDocumentImage(source: string): Promise<string> {
  if (READY_PICTURE.test(source)) return source;
  if (!LOADABLE.test(source)) throw imageError();
  const answer = await fetch(source, { signal: AbortSignal.timeout(LOAD_LIMIT_MS) }).catch(() => null);
  if (!answer?.ok) throw imageError();
  return drawAsPng(await decode(await blobToDataUrl(await answer.blob())));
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

const imageError = () => new Error(tx('Не удалось загрузить изображение документа.'));
