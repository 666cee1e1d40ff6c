/**
 * Has a file read by a worker of its own and ends the worker afterwards. A foreign file can keep a parser busy for ever;
 * there it neither holds up the page nor reaches it.
 */
export function readBesidePage(worker: Worker, file: File, signal: AbortSignal): Promise<string> {
  return new Promise<string>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<string | null>) =>
      data === null ? reject(new Error('The file could not be read')) : resolve(data);
    worker.onerror = () => reject(new Error('The reader could not be started'));
    signal.addEventListener('abort', () => reject(signal.reason));
    worker.postMessage(file);
  }).finally(() => worker.terminate());
}

/** The worker's side. A file that can't be read is answered with null. */
export function answerWithText(read: (file: File) => Promise<string>): void {
  self.onmessage = async ({ data }: MessageEvent<File>) => self.postMessage(await read(data).catch(() => null));
}
