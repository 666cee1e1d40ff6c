/*
 * Composes a document from the action, renders it to a file and delivers it in two stages. The
 * local stage downloads the file and shows it in the chat message; the network stage then uploads
 * it and adds a row to the `documents` table. The session memory is shared with the rest of the
 * chat: `sheet` is set once composing is done, and `deliveredFile` is set twice, first with a
 * local address and then with the stored one.
 */
import { supabase } from '../../../core/backend/client.ts';
import { blobToDataUrl, downloadBlob } from '../../../core/files/downloadBlob.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { hasAdultContent } from '../../../core/text/adultContent.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { generateDocumentFile } from '../../../reports/export/generateDocumentFile.ts';
import { besideUnread } from '../../../reports/requests/unreadWords.ts';
import { sheetForThread, withoutExtension } from '../pipeline/reportSheetState.ts';
import { addAttachmentToMessageList, attachFileToMessage } from '../thread/messageAttachments.ts';
import { setMessageText } from '../thread/messageEdits.ts';
import type { Executor } from './actionRun.ts';
import { composeDocument } from './composeDocument.ts';

/** A file that storage did not take stays inside its message only up to this size. */
const INLINE_MAX_BYTES = 300_000;

/** Saves the file on the device first, so that it is there whatever the network does to the upload and the library. */
export const generateDocument: Executor = async ({ session, action, payload, workspaceId, messageId }) => {
  const { thread, memory } = session;
  const request = action.message.trim();
  const { sheet, stockSummary, unread = [] } = await composeDocument(session, payload, request);
  // The title stands in for a missing filename only in memory. The local `sheet` keeps its empty
  // filename, so the name below still falls back to the one the generator gave.
  memory.sheet = { ...sheet, filename: sheet.filename || sheet.title };

  const { blob, file, ext, mimeType, storedContent } = await generateDocumentFile(
    sheet.title,
    sheet.format,
    sheet.html,
  );
  const name = sheet.filename ? `${sheet.filename}.${ext}` : file.name;
  const title = withoutExtension(name) || sheet.title;
  downloadBlob(blob, name);

  // Up to 300,000 bytes the whole file travels inside its address. A larger one gets an object
  // URL, which works only while the page that made it is open.
  const local = blob.size <= INLINE_MAX_BYTES ? await blobToDataUrl(blob) : URL.createObjectURL(blob);
  const shown = { url: local, name, type: mimeType, size: blob.size, text: sheetForThread(sheet) };
  const delivery = { title, stockSummary, say: trimText(payload.deliver_say) };
  // Set before the upload, so a failing upload still leaves the delivered file in memory.
  memory.deliveredFile = { title, attachment: shown };
  addAttachmentToMessageList(thread, messageId, action.id, shown);
  await setMessageText(thread, messageId, besideUnread(unread, readyText(delivery)));

  // The file and its library row both go to the personal workspace when there is one, not to the
  // workspace of the action.
  const home = session.personalWorkspaceId ?? workspaceId;
  const { path } = await uploadWorkspaceFile(blob, 'generated', name, home);
  memory.deliveredFile = { title, attachment: { ...shown, url: path ?? local } };
  await attachFileToMessage(thread, action.id, memory.deliveredFile.attachment, messageId);
  // The text set earlier says that the file is in the chat. Without a stored path it is replaced
  // by one that points to the copy on the device.
  if (!path) await setMessageText(thread, messageId, besideUnread(unread, downloadedText(delivery)));

  // By now the file is delivered in full; such content only keeps it out of the library.
  if (hasAdultContent([request, sheet.title, sheet.html].join('\n'))) return undefined;
  // The file is delivered whether or not the library gets its row.
  await supabase.from('documents').insert({
    id: newUuid(),
    title,
    format: ext,
    content: storedContent,
    file_url: path ?? '',
    file_size: blob.size,
    source_message: request || (path ? '' : 'офлайн-выписка'),
    workspace_id: home,
  });
  return undefined;
};

interface Delivery {
  title: string;
  /**
   * Three cases: undefined means no stock report, an empty string a stock report without a
   * summary, and other text is the summary itself.
   */
  stockSummary: string | undefined;
  say: string;
}

/**
 * For a stock report `say` is ignored: the summary is shown, or the title when the summary is
 * empty. Otherwise `say` wins over the default text.
 */
function readyText({ title, stockSummary, say }: Delivery): string {
  if (stockSummary) return tx('Остатки склада: {summary}. Файл в чате.', { summary: stockSummary });
  return stockSummary === '' ? tx('Остатки склада: {title}.', { title }) : say || tx('Готово: {title}', { title });
}

function downloadedText({ title, stockSummary, say }: Delivery): string {
  if (stockSummary === undefined) return say || tx('Готово: {title}. Файл скачан на устройство.', { title });
  return tx('Остатки склада: {summary}. Файл скачан на устройство.', { summary: stockSummary || title });
}
