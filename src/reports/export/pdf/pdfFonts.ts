import { tx } from '../../../core/i18n/translate.ts';

export const EMOJI_FONT = 'NotoEmoji';
const EMOJI_FILE = 'NotoEmoji.ttf';
const LOAD_LIMIT_MS = 15_000;

type FontFaces = Record<'normal' | 'bold' | 'italics' | 'bolditalics', string>;

export interface PdfFonts {
  families: Record<string, FontFaces>;
  /** File names and their content in base64. */
  files: Record<string, string>;
}

let emojiFont: Promise<string> | null = null;

/** Roboto for everything; the emoji font comes along only when a document needs it. */
export async function loadPdfFonts(withEmoji: boolean): Promise<PdfFonts> {
  const { default: roboto } = await import('pdfmake/build/vfs_fonts.js');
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
  if (withEmoji) {
    fonts.files[EMOJI_FILE] = await loadEmojiFont();
    fonts.families[EMOJI_FONT] = {
      normal: EMOJI_FILE,
      bold: EMOJI_FILE,
      italics: EMOJI_FILE,
      bolditalics: EMOJI_FILE,
    };
  }
  return fonts;
}

/** Fetched once for all exports; a failure is forgotten, so that the next export tries again. */
function loadEmojiFont(): Promise<string> {
  emojiFont ??= fetchEmojiFont().catch((error) => {
    emojiFont = null;
    throw error;
  });
  return emojiFont;
}

async function fetchEmojiFont(): Promise<string> {
  try {
    const { default: address } = await import('@expo-google-fonts/noto-emoji/400Regular/NotoEmoji_400Regular.ttf?url');
    const answer = await fetch(address, { signal: AbortSignal.timeout(LOAD_LIMIT_MS) });
    if (!answer.ok) throw new Error(`status ${answer.status}`);
    return toBase64(new Uint8Array(await answer.arrayBuffer()));
  } catch (error) {
    console.warn('[export] emoji font', error);
    throw new Error(tx('Не удалось загрузить шрифт документа. Попробуйте снова.'));
  }
}

function toBase64(bytes: Uint8Array): string {
  const pieces: string[] = [];
  for (let at = 0; at < bytes.length; at += 0x8000) {
    pieces.push(String.fromCharCode(...bytes.subarray(at, at + 0x8000)));
  }
  return btoa(pieces.join(''));
}
