const SIDE = 8;
/** Of 255. Compression leaves black a little above zero; a camera in a dark room is brighter. */
const BLACK = 8;

/** A camera that was turned off sends black frames, and no signal tells of it. True before the first frame too. */
export function isBlack(player: HTMLVideoElement): boolean {
  const canvas = document.createElement('canvas');
  const sketch = canvas.getContext('2d', { willReadFrequently: true });
  if (!sketch) return false;
  sketch.drawImage(player, 0, 0, SIDE, SIDE);
  const { data } = sketch.getImageData(0, 0, SIDE, SIDE);
  return data.every((value, index) => index % 4 === 3 || value < BLACK);
}
