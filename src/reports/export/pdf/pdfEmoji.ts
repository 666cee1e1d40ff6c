import { EMOJI_FONT } from './pdfFonts.ts';

const EMOJI = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20E3/u;
const segmenter = 'Segmenter' in Intl ? new Intl.Segmenter() : null;

export function hasEmoji(text: string): boolean {
  return EMOJI.test(text);
}

/** The text font has no emoji: each of them becomes a run of its own in the emoji font. */
export function splitEmoji<Run extends { text: string }>(run: Run): (Run & { font?: string })[] {
  if (!hasEmoji(run.text)) return [run];
  const runs: (Run & { font?: string })[] = [];
  let plain = '';
  const endPlain = () => {
    if (plain) runs.push({ ...run, text: plain });
    plain = '';
  };
  for (const cluster of clusters(run.text)) {
    if (hasEmoji(cluster)) {
      endPlain();
      runs.push({ ...run, text: cluster, font: EMOJI_FONT });
    } else plain += cluster;
  }
  endPlain();
  return runs;
}

/** What a reader takes for one character: a flag is two code points. */
function clusters(text: string): string[] {
  return segmenter ? Array.from(segmenter.segment(text), ({ segment }) => segment) : [...text];
}
