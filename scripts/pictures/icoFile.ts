const HEADER_SIZE = 22;

/** The icon file that browsers ask every site for: one PNG behind a directory of one entry. */
export function icoFile(png: Buffer, size: number): Buffer {
  const header = Buffer.alloc(HEADER_SIZE);
  header.writeUInt16LE(1, 2);
  header.writeUInt16LE(1, 4);
  header.writeUInt8(size, 6);
  header.writeUInt8(size, 7);
  header.writeUInt16LE(1, 10);
  header.writeUInt16LE(32, 12);
  header.writeUInt32LE(png.length, 14);
  header.writeUInt32LE(HEADER_SIZE, 18);
  return Buffer.concat([header, png]);
}
