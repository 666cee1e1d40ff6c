interface Frame {
  /** A still WebP of the full size. */
  picture: Buffer;
  milliseconds: number;
}

const HAS_ANIMATION_AND_ALPHA = 0x12;
/** Each frame replaces the one before it instead of being laid over it. */
const REPLACE_FRAME = 0x02;

/** Joins still pictures into one endless animation. */
export function animatedWebp(size: number, frames: Frame[]): Buffer {
  const header = Buffer.alloc(10);
  header.writeUInt8(HAS_ANIMATION_AND_ALPHA, 0);
  header.writeUIntLE(size - 1, 4, 3);
  header.writeUIntLE(size - 1, 7, 3);
  const endlessOnTransparent = Buffer.alloc(6);

  const body = Buffer.concat([
    Buffer.from('WEBP'),
    chunk('VP8X', header),
    chunk('ANIM', endlessOnTransparent),
    ...frames.map((frame) => chunk('ANMF', animationFrame(size, frame))),
  ]);
  const start = Buffer.from('RIFF\0\0\0\0', 'latin1');
  start.writeUInt32LE(body.length, 4);
  return Buffer.concat([start, body]);
}

function animationFrame(size: number, { picture, milliseconds }: Frame): Buffer {
  const place = Buffer.alloc(16);
  place.writeUIntLE(size - 1, 6, 3);
  place.writeUIntLE(size - 1, 9, 3);
  place.writeUIntLE(milliseconds, 12, 3);
  place.writeUInt8(REPLACE_FRAME, 15);
  return Buffer.concat([place, ...imageChunks(picture)]);
}

/** The parts of a still picture that hold its colours and its transparency. */
function imageChunks(picture: Buffer): Buffer[] {
  const chunks: Buffer[] = [];
  let at = 12;
  while (at < picture.length) {
    const name = picture.toString('latin1', at, at + 4);
    const length = picture.readUInt32LE(at + 4);
    if (['ALPH', 'VP8 ', 'VP8L'].includes(name)) chunks.push(chunk(name, picture.subarray(at + 8, at + 8 + length)));
    at += 8 + length + (length % 2);
  }
  return chunks;
}

function chunk(name: string, data: Buffer): Buffer {
  const head = Buffer.alloc(8, name, 'latin1');
  head.writeUInt32LE(data.length, 4);
  return Buffer.concat([head, data, Buffer.alloc(data.length % 2)]);
}
