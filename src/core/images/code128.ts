import { escapeHtml } from '../html/escape.ts';

/** The widths of bars and spaces, in turn, of each symbol of Code 128; the last one ends a code. */
export const CODE128_PATTERNS = `
  212222 222122 222221 121223 121322 131222 122213 122312 132212 221213 221312 231212 112232 122132 122231 113222
  123122 123221 223211 221132 221231 213212 223112 312131 311222 321122 321221 312212 322112 322211 212123 212321
  232121 111323 131123 131321 112313 132113 132311 211313 231113 231311 112133 112331 132131 113123 113321 133121
  313121 211331 231131 213113 213311 213131 311123 311321 331121 312113 312311 332111 314111 221411 431111 111224
  111422 121124 121421 141122 141221 112214 112412 122114 122411 142112 142211 241211 221114 413111 241112 134111
  111242 121142 121241 114212 124112 124211 411212 421112 421211 212141 214121 412121 111143 111341 131141 114113
  114311 411113 411311 113141 114131 311141 411131 211412 211214 211232 2331112`
  .trim()
  .split(/\s+/);

/** Begins code set B: the printable characters of ASCII. */
const CODE128_START_B = 104;
const CODE128_STOP = 106;

const FIRST_CHARACTER = 32;
const LENGTH_MAX = 32;
const QUIET_ZONE = '0'.repeat(10);

/** The bars of a value, one character a module: "1" is a bar. */
export function encodeCode128(value: string): string {
  const text = value.replace(/[^\x20-\x7e]/g, '').slice(0, LENGTH_MAX) || 'ITEM';
  const symbols = [...text].map((character) => character.charCodeAt(0) - FIRST_CHARACTER);
  const check = symbols.reduce((sum, symbol, index) => sum + symbol * (index + 1), CODE128_START_B) % 103;
  const bars = [CODE128_START_B, ...symbols, check, CODE128_STOP].map((symbol) => modulesOf(CODE128_PATTERNS[symbol]));
  return QUIET_ZONE + bars.join('') + QUIET_ZONE;
}

const modulesOf = (pattern: string): string =>
  [...pattern].map((width, index) => (index % 2 === 0 ? '1' : '0').repeat(Number(width))).join('');

export interface BarcodeOptions {
  height?: number;
  barWidth?: number;
  showText?: boolean;
}

/** A barcode as a picture, with its value written below. */
export function code128Svg(value: string, { height, barWidth, showText = true }: BarcodeOptions = {}): string {
  const barHeight = height || 50;
  const step = barWidth || 2;
  const modules = encodeCode128(value);
  const width = modules.length * step;
  const bars = [...modules].map((module, index) =>
    module === '1' ? `<rect x="${index * step}" y="0" width="${step}" height="${barHeight}" fill="#000000"/>` : '',
  );
  const caption = `<text x="${width / 2}" y="${barHeight + 14}" text-anchor="middle" font-family="monospace" font-size="11" fill="#000000">${escapeHtml(value)}</text>`;
  return svgPicture(width, showText ? barHeight + 18 : barHeight, bars.join('') + (showText ? caption : ''));
}

/** The source of an `img` that shows the picture. */
export const svgAddress = (markup: string): string => `data:image/svg+xml;charset=utf-8,${encodeURIComponent(markup)}`;

/** A picture of this size on white. */
export const svgPicture = (width: number, height: number, content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">` +
  `<rect width="${width}" height="${height}" fill="#FFFFFF"/>${content}</svg>`;
