import { svgPicture } from './code128.ts';

const SIZE = 25;
const FINDER = 7;
const CORNERS = [
  [0, 0],
  [0, SIZE - FINDER],
  [SIZE - FINDER, 0],
];

/** A decorative square, always the same for a value. It encodes nothing, and no scanner reads it. */
export function pseudoQrSvg(value: string, size = 120): string {
  const cell = size / SIZE;
  const seed = [...Array(value.length).keys()].reduce(
    (hash, at) => (Math.imul(hash, 31) + value.charCodeAt(at)) | 0,
    0,
  );
  let visited = 0;
  let squares = '';
  for (let row = 0; row < SIZE; row += 1) {
    for (let column = 0; column < SIZE; column += 1) {
      const isOn = fixedModule(row, column) ?? isNoise(seed + visited++ * 1.618);
      if (!isOn) continue;
      squares += `<rect x="${column * cell}" y="${row * cell}" width="${cell + 0.5}" height="${cell + 0.5}" fill="#000000"/>`;
    }
  }
  return svgPicture(size, size, squares);
}

/** The three finder squares with their margins and the dotted lines between them; undefined elsewhere. */
function fixedModule(row: number, column: number): boolean | undefined {
  for (const [top, left] of CORNERS) {
    const [y, x] = [row - top, column - left];
    if (y < 0 || y >= FINDER || x < 0 || x >= FINDER) continue;
    const fromEdge = Math.min(y, x, FINDER - 1 - y, FINDER - 1 - x);
    return fromEdge !== 1;
  }
  const isInCorner = (row < 8 && (column < 8 || column >= SIZE - 8)) || (row >= SIZE - 8 && column < 8);
  if (isInCorner) return false;
  if (row === 6 || column === 6) return (row + column) % 2 === 0;
  return undefined;
}

function isNoise(seed: number): boolean {
  const value = Math.sin(seed) * 10_000;
  return value - Math.floor(value) > 0.5;
}
