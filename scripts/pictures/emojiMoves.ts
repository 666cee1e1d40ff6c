/** How an emoji sticker stands at a moment: shifts in parts of its size, the turn in degrees. */
export interface Stance {
  x?: number;
  y?: number;
  turn?: number;
  width?: number;
  height?: number;
}

/** From 0 to 1 through one movement, which begins and ends at rest. */
type Move = (time: number) => Stance;

const swing = (time: number, times: number) => Math.sin(time * Math.PI * 2 * times) * (1 - time);
const arc = (time: number) => Math.sin(time * Math.PI);

const hop: Move = (time) => ({ y: -0.12 * Math.abs(swing(time, 1)), height: 1 + 0.05 * swing(time, 2) });
const shake: Move = (time) => ({ x: 0.05 * swing(time, 3), turn: 5 * swing(time, 3) });
const tilt: Move = (time) => ({ turn: 14 * swing(time, 1.5) });
const nod: Move = (time) => ({ y: 0.05 * swing(time, 2), turn: -8 * swing(time, 2) });
const float: Move = (time) => ({ y: -0.1 * arc(time), turn: 5 * swing(time, 1) });
const beat: Move = (time) => {
  const size = 1 - 0.14 * Math.abs(swing(time, 1.5));
  return { width: size, height: size };
};
const fly: Move = (time) => ({ x: 0.07 * arc(time), y: -0.12 * arc(time) + 0.01 * swing(time, 6) });

/** By the number of the emoji; the others hop. */
export const EMOJI_MOVES: Record<string, Move> = {
  ...all(shake, '1f602', '1f973', '1f92f', '1f639', '1f640', '1f4af', '1f389', '1f38a', '1f381'),
  ...all(tilt, '1f60e', '1f609', '1f92a', '1f63c', '1f98a', '1f43c', '1f942', '1f3c6', '1f440'),
  ...all(beat, '2764', '1f970', '1f60d', '1f618', '1f496', '1f495', '1f48b', '1f63b', '1f63d', '1f44f', '1f525'),
  ...all(nod, '1f44d', '1f64f', '1f4aa', '1f917', '1f648', '1f63f'),
  ...all(float, '1f634', '1f388', '1f419', '1f422', '1f984'),
  ...all(fly, '1f680'),
};
export const USUAL_MOVE = hop;

function all(move: Move, ...codes: string[]): Record<string, Move> {
  return Object.fromEntries(codes.map((code) => [code, move]));
}
