const LARGEST_UNPACKED = 150 * 1024 * 1024;

/** A zip file's directory has a record for each file in it, which begins with this mark and tells the file's size. */
const RECORD = { mark: 0x02014b50, unpackedSizeAt: 24, length: 46 };
const DIRECTORY_END = { mark: 0x06054b50, directoryAt: 16, length: 22 };

/** Office files are zip archives. A small one can unpack to gigabytes, and a worker out of memory takes its page along. */
export function refuseSwollenArchive(bytes: ArrayBuffer): void {
  const view = new DataView(bytes);
  let end = view.byteLength - DIRECTORY_END.length;
  while (end >= 0 && view.getUint32(end, true) !== DIRECTORY_END.mark) end--;
  if (end < 0) return;

  let unpacked = 0;
  for (let at = view.getUint32(end + DIRECTORY_END.directoryAt, true); at + RECORD.length <= end; at++) {
    if (view.getUint32(at, true) === RECORD.mark) unpacked += view.getUint32(at + RECORD.unpackedSizeAt, true);
  }
  if (unpacked > LARGEST_UNPACKED) throw new Error('The archive unpacks to more than can be read');
}
