/*
 * Applies the assistant's changes to rows of `documents`, one payload at a time or as a batch.
 * Both executors end in `applyDocumentEdit`, which resolves the record, gathers a patch from the
 * text, content and folder helpers, and writes it once. The helpers finish before the write, so a
 * failed lookup or quote leaves the document as it was. The batch shares one finder among its
 * items and reports the counts in the chat message and a toast.
 */
import { changedRows } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { fetchAllQueryRows } from '../../../core/records/pagedReads.ts';
import { pageAfter } from '../../../core/text/editText.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { goesToTrash } from '../../engine/actions/table/documentActions.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import type { Executor } from './actionRun.ts';
import { appendToMessage } from './carrierMessage.ts';
import { pickByName, type RecordFinder, readRow, recordFinder } from './findRecord.ts';
import { objectsOf, partlyDoneText, runBatch } from './runBatch.ts';

export const updateDocument: Executor = ({ payload, workspaceId }) =>
  applyDocumentEdit(workspaceId, recordFinder('documents', workspaceId), payload);

export const updateDocuments: Executor = async (run) => {
  const { session, payload, workspaceId } = run;
  // An empty `items` does not fall back to `renames`; that happens only when `items` is null or
  // undefined.
  const items = objectsOf(payload.items ?? payload.renames);
  if (items.length === 0) throw new Error('В пакете нет файлов для переименования.');
  const documents = recordFinder('documents', workspaceId);
  const result = await runBatch(items, (item) => applyDocumentEdit(workspaceId, documents, item));

  const n = result.succeeded;
  // This picks the wording only: a single item that is not a removal makes the batch be told as
  // renamed, while `applyDocumentEdit` decides for each item by itself.
  const isRemoval = items.every(goesToTrash);
  if (result.failed > 0) {
    const told = { n, all: items.length, errors: result.errors.slice(0, 3).join('; ') };
    appendToMessage(
      run,
      isRemoval
        ? tx('✓ Перемещено в корзину {n} из {all}. Не вышло: {errors}', told)
        : tx('✓ Переименовано {n} из {all}. Не вышло: {errors}', told),
    );
    session.toast.warning(partlyDoneText(result));
  } else if (isRemoval) {
    const summary = tx('Перемещено в корзину: {n}', { n });
    appendToMessage(run, `✓ ${summary}`);
    session.toast.success(summary);
  } else {
    appendToMessage(run, tx('✓ Переименовано файлов: {n}', { n }));
    session.toast.success(tx('Переименовано: {n}', { n }));
  }
  return result;
};

async function applyDocumentEdit(workspaceId: string, documents: RecordFinder, item: ActionPayload) {
  const name = trimText(item.title_match || item.title || item.id) || '?';
  const id = await documents.resolve(item);
  if (!id) throw new Error(tx('Не нашла «{name}».', { name }));

  // A removal ignores the other fields of its item.
  const patch = goesToTrash(item)
    ? { is_archived: true }
    : {
        ...textPatch(item),
        ...(await contentPatch(workspaceId, id, item)),
        ...(await folderPatch(workspaceId, documents, item)),
      };
  // Compared after resolving, so a folder given by title is caught as well as one given by id.
  if ('parent_id' in patch && patch.parent_id === id) throw new Error('Нельзя положить документ в самого себя.');
  // An item that only names its record, such as one with just `title_match`, ends here.
  if (Object.keys(patch).length === 0) throw new Error('Пустая правка документа.');

  // What is in the trash already can only be thrown away once more.
  const row = { id, workspace_id: workspaceId, ...(!goesToTrash(item) && { is_archived: false }) };
  const update = supabase.from('documents').update(patch).match(row);
  // An update that matches no row is not an error in Supabase, so the changed ids are asked back.
  await changedRows(update.select('id'), tx('Не обновился «{name}».', { name }));
  // Runs after the new text is stored, also when that text is empty. Links without `/generated/`
  // in them stay.
  if ('content' in patch) await leaveOldFile(id);
  return { id, offline: false };
}

/** The file that was made of the old text would be shown and downloaded in place of the new one. */
const leaveOldFile = (id: string) =>
  supabase.from('documents').update({ file_url: '' }).eq('id', id).like('file_url', '%/generated/%');

/**
 * A blank title or format leaves the stored one, but a present `subtitle` always counts: `{ title:
 * ' ', subtitle: null }` gives `{ subtitle: '' }`.
 */
const textPatch = (item: ActionPayload) => ({
  ...(trimText(item.title) && { title: trimText(item.title) }),
  ...('subtitle' in item && { subtitle: String(item.subtitle ?? '') }),
  ...(trimText(item.format) && { format: trimText(item.format) }),
});

/** The whole text, or what is there with the edits of a few places. */
async function contentPatch(workspaceId: string, id: string, item: ActionPayload): Promise<{ content?: string }> {
  if (!('content' in item || item.replace)) return {};
  const present = (await readRow<{ content: string | null }>('documents', workspaceId, id))?.content ?? '';
  const { text, missing } = pageAfter(present, item);
  // One unmatched quote rejects the whole edit, even if other places were found; the first is
  // named.
  const [quote] = missing;
  if (quote) throw new Error(tx('В документе нет места «{quote}», или оно там не одно.', { quote }));
  return { content: text };
}

/**
 * `{}` leaves the folder alone and null takes the document out of it. A filled `parent_id` wins; a
 * blank or null one means null, and `parent_title` is then not read.
 */
async function folderPatch(
  workspaceId: string,
  documents: RecordFinder,
  item: ActionPayload,
): Promise<{ parent_id?: string | null }> {
  if (trimText(item.parent_id)) {
    const parent_id = await documents.resolve({ id: item.parent_id });
    if (!parent_id) throw new Error('Не нашла папку по id.');
    return { parent_id };
  }
  if (item.parent_id !== undefined) return { parent_id: null };
  const name = trimText(item.parent_title);
  if (!name) return {};

  // Paged reading needs a fixed order, hence the sort by id, or pages could repeat or skip
  // folders.
  const folders = await fetchAllQueryRows(() =>
    supabase
      .from('documents')
      .select('id,title')
      .match({ workspace_id: workspaceId, is_archived: false })
      .or('is_folder.eq.true,format.eq.folder')
      .order('id'),
  );
  const folder = pickByName(
    folders.map(({ id, title }) => ({ id, name: title })),
    name,
  );
  if (!folder) throw new Error(tx('Не нашла папку «{name}».', { name }));
  return { parent_id: folder.id };
}
