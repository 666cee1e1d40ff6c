import { EMOJI_FONT, type SpareFont, SYMBOL_FONT } from './pdfFonts.ts';

const EMOJI = /(?![©®™])\p{Extended_Pictographic}|\p{Regional_Indicator}|\p{Emoji_Modifier}|\u20E3/u;
/** What the text font can write, and what only joins emoji. */
const TEXT =
  '\\s\\u0020-\\u007E\\u00A0-\\u017F\\u0218-\\u021B\\u0386-\\u03CE\\u0400-\\u0486\\u0488-\\u0513\\u1EA0-\\u1EF9' +
  '\\u2010\\u2011\\u2013-\\u2015\\u2018-\\u201E\\u2020-\\u2022\\u2026\\u2030\\u2032\\u2033\\u2039\\u203A\\u2044' +
  '\\u20A3\\u20A4\\u20A6-\\u20AC\\u20B9\\u20BA\\u20BC\\u20BD\\u2116\\u2122\\u2126\\u2202\\u2206\\u2211\\u2212\\u221A\\u221E' +
  '\\u2248\\u2260\\u2264\\u2265\\u25CF\\u200B-\\u200D\\uFE0E\\uFE0F\\u{E0020}-\\u{E007F}';
/** Arrows, check marks, rarer currency signs and scripts. */
const SYMBOL = new RegExp(`(?!${EMOJI.source})[^${TEXT}]`, 'u');
const segmenter = 'Segmenter' in Intl ? new Intl.Segmenter() : null;

/** The fonts that a text needs beside the text font. */
export function spareFontsFor(text: string): SpareFont[] {
  const fonts: SpareFont[] = [];
  if (EMOJI.test(text)) fonts.push(EMOJI_FONT);
  if (SYMBOL.test(text)) fonts.push(SYMBOL_FONT);
  return fonts;
}

/** What the text font lacks becomes a run of its own in a font that has it. */
export function splitByFont<Run extends { text: string }>(run: Run): (Run & { font?: string })[] {
  if (spareFontsFor(run.text).length === 0) return [run];
  const runs: (Run & { font?: string })[] = [];
  for (const cluster of clusters(run.text)) {
    const font = fontOf(cluster);
    const last = runs.at(-1);
    if (last && last.font === font && font !== EMOJI_FONT) last.text += cluster;
    else runs.push(font ? { ...run, text: cluster, font } : { ...run, text: cluster });
  }
  return runs;
}

function fontOf(cluster: string): SpareFont | undefined {
  if (EMOJI.test(cluster)) return EMOJI_FONT;
  return SYMBOL.test(cluster) ? SYMBOL_FONT : undefined;
}

/** What a reader takes for one character: a flag is two code points. */
function clusters(text: string): string[] {
  return segmenter ? Array.from(segmenter.segment(text), ({ segment }) => segment) : [...text];
}
