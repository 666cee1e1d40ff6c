import { getDocument, type PDFDocumentProxy, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs';
import ParserWorker from 'pdfjs-dist/legacy/build/pdf.worker.mjs?worker';

const PAGES_READ = 12;

/** The text of a PDF file's first pages, one line a page. Nothing is drawn, and the file's scripts never run. */
export async function extractPdfText(file: Blob, signal: AbortSignal): Promise<string> {
  const data = await file.arrayBuffer();
  // Our own worker: the library would wait for one that hangs to agree before it ends it.
  const port = new ParserWorker();
  try {
    return await new Promise((resolve, reject) => {
      signal.throwIfAborted();
      signal.addEventListener('abort', () => reject(signal.reason));
      port.addEventListener('error', () => reject(new Error('The reader could not be started')));
      getDocument({ data, worker: PDFWorker.create({ port }), verbosity: 0 })
        .promise.then(readPages)
        .then(resolve, reject);
    });
  } finally {
    port.terminate();
  }
}

async function readPages(pdf: PDFDocumentProxy): Promise<string> {
  const pages: string[] = [];
  for (let number = 1; number <= Math.min(pdf.numPages, PAGES_READ); number++) {
    const { items } = await (await pdf.getPage(number)).getTextContent();
    pages.push(
      items
        .map((item) => ('str' in item ? item.str : ''))
        .join(' ')
        .replace(/ {2,}/g, ' '),
    );
  }
  return pages.join('\n').trim();
}
