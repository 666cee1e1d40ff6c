/*
 * Gathers the font files and the family table that pdfmake needs for one document. The Roboto
 * files come from pdfmake's own bundle; each requested spare font is downloaded, turned into
 * base64 and entered under its name. A map of promises at module level shares those downloads
 * between exports.
 */
import { tx } from '../../../core/i18n/translate.ts';

export const EMOJI_FONT = 'NotoEmoji';
export const SYMBOL_FONT = 'DejaVuSans';
export type SpareFont = typeof EMOJI_FONT | typeof SYMBOL_FONT;

const LOAD_LIMIT_MS = 15_000;

/** Where each font's file is found once the application is built. */
const ADDRESSES: Record<SpareFont, () => Promise<{ default: string }>> = {
  [EMOJI_FONT]: () => import('@expo-google-fonts/noto-emoji/400Regular/NotoEmoji_400Regular.ttf?url'),
  [SYMBOL_FONT]: () => import('dejavu-fonts-ttf/ttf/DejaVuSans.ttf?url'),
};

type FontFaces = Record<'normal' | 'bold' | 'italics' | 'bolditalics', string>;

export interface PdfFonts {
  families: Record<string, FontFaces>;
  /** File names and their content in base64. */
  files: Record<string, string>;
}

/** Roboto for everything; the spare fonts come along only when a document needs them. */
export async function loadPdfFonts(spareFonts: SpareFont[]): Promise<PdfFonts> {
  const { default: roboto } = await import('pdfmake/build/vfs_fonts.js');
  // The bundled files are spread into a new object, so that adding spare fonts leaves the imported
  // one unchanged.
  const fonts: PdfFonts = {
    families: {
      Roboto: {
        normal: 'Roboto-Regular.ttf',
        bold: 'Roboto-Medium.ttf',
        italics: 'Roboto-Italic.ttf',
        bolditalics: 'Roboto-MediumItalic.ttf',
      },
    },
    files: { ...roboto },
  };
  for (const font of spareFonts) {
    const file = `${font}.ttf`;
    fonts.files[file] = await loadSpareFont(font);
    // One file serves all four faces, so bold or italic runs in a spare font still find an entry.
    fonts.families[font] = { normal: file, bold: file, italics: file, bolditalics: file };
  }
  return fonts;
}

/**
 * Holds promises, not finished text, so that an export starting during a download joins it.
 */
const loaded = new Map<SpareFont, Promise<string>>();

/** Fetched once for all exports; a failure is forgotten, so that the next export tries again. */
function loadSpareFont(font: SpareFont): Promise<string> {
  const known = loaded.get(font);
  if (known) return known;
  const loading = fetchFont(font).catch((error) => {
    loaded.delete(font);
    throw error;
  });
  // The catch above runs asynchronously, so its delete can't come before this line and leave a
  // failed promise behind.
  loaded.set(font, loading);
  return loading;
}

async function fetchFont(font: SpareFont): Promise<string> {
  try {
    const { default: address } = await ADDRESSES[font]();
    const answer = await fetch(address, { signal: AbortSignal.timeout(LOAD_LIMIT_MS) });
    if (!answer.ok) throw new Error(`status ${answer.status}`);
    return toBase64(new Uint8Array(await answer.arrayBuffer()));
  } catch (error) {
    console.warn(`[export] ${font}`, error);
    throw new Error(tx('Не удалось загрузить шрифт документа. Попробуйте снова.'));
  }
}

function toBase64(bytes: Uint8Array): string {
  const pieces: string[] = [];
  // Each byte becomes an argument of fromCharCode, and engines limit their number; 70,000 bytes go
  // in three pieces. They are joined before btoa, because 32,768 is no multiple of three and
  // separate encoding would put padding in the middle.
  for (let at = 0; at < bytes.length; at += 0x8000) {
    pieces.push(String.fromCharCode(...bytes.subarray(at, at + 0x8000)));
  }
  return btoa(pieces.join(''));
}
