import JSZip from 'jszip';

const LARGEST_UNPACKED = 150 * 1024 * 1024;

/** Documented, but missing in the library's types. */
type StreamedFile = JSZip.JSZipObject & {
  internalStream(type: 'uint8array'): JSZip.JSZipStreamHelper<Uint8Array>;
};

/**
 * Office files are zip archives. A small one can unpack to gigabytes, and a worker out of memory takes its page along. What
 * an archive says of its sizes may be wrong, so each file is unpacked piece by piece, and nothing is kept.
 */
export async function refuseSwollenArchive(bytes: ArrayBuffer): Promise<void> {
  const { files } = await JSZip.loadAsync(bytes);
  let room = LARGEST_UNPACKED;
  for (const file of Object.values(files)) {
    await new Promise<void>((resolve, reject) => {
      const stream = (file as StreamedFile).internalStream('uint8array');
      stream.on('error', reject).on('end', resolve);
      stream.on('data', (piece) => {
        room -= piece.length;
        if (room >= 0) return;
        stream.pause();
        reject(new Error('The archive unpacks to more than can be read'));
      });
      stream.resume();
    });
  }
}
