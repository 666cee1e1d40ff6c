import { readFile } from 'node:fs/promises';

/** The colour drawings of Noto Emoji, each as a file of its own. */
export async function readNotoEmoji(): Promise<(code: string) => string> {
  const sheet = await readFile(new URL('../../node_modules/@svgmoji/noto/sprites/all.svg', import.meta.url), 'utf8');

  /** `code`: the character's Unicode numbers in lower case, joined by "_", without the variation selector. */
  return (code) => {
    const id = code.toUpperCase().replaceAll('_', '-');
    const place = sheet.search(new RegExp(`id="${id.split('-').join('(?:-FE0F)?-')}(?:-FE0F)?"`));
    if (place < 0) throw new Error(`Noto Emoji has no ${code}`);
    const start = sheet.lastIndexOf('<svg', place);
    const drawing = sheet.slice(start, endOfElement(sheet, start)).replace(/ id="[0-9A-F-]+"/, '');
    // The sheet names this once for all its drawings.
    const lacksLinks = drawing.includes('xlink:') && !drawing.includes('xmlns:xlink');
    return lacksLinks ? drawing.replace('<svg ', '<svg xmlns:xlink="http://www.w3.org/1999/xlink" ') : drawing;
  };
}

/** Where the svg element that begins at `start` ends; a drawing may hold others. */
function endOfElement(text: string, start: number): number {
  const tags = /<svg\b|<\/svg>/g;
  tags.lastIndex = start;
  let depth = 0;
  for (let tag = tags.exec(text); tag; tag = tags.exec(text)) {
    depth += tag[0] === '</svg>' ? -1 : 1;
    if (depth === 0) return tags.lastIndex;
  }
  throw new Error('The sheet of emoji ends within a drawing');
}
