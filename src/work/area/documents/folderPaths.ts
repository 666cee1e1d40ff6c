import { tx } from '../../../core/i18n/translate.ts';
import { isFolderDocument, type WorkspaceDocument } from './documentKinds.ts';

/** Also ends the walk when folders point at each other in a circle. */
const DEEPEST_PATH = 20;

export type Folders = ReadonlyMap<string, WorkspaceDocument>;

export const foldersById = (documents: readonly WorkspaceDocument[]): Folders =>
  new Map(documents.filter(isFolderDocument).map((folder) => [folder.id, folder]));

/** The folders that hold the document, from the outermost one down. */
export function foldersAbove(doc: WorkspaceDocument, folders: Folders): WorkspaceDocument[] {
  const above: WorkspaceDocument[] = [];
  let folder = folders.get(doc.parent_id ?? '');
  while (folder && above.length < DEEPEST_PATH) {
    above.unshift(folder);
    folder = folders.get(folder.parent_id ?? '');
  }
  return above;
}

export const folderPath = (doc: WorkspaceDocument, folders: Folders): string =>
  [...foldersAbove(doc, folders), doc].map(({ title }) => title).join(' / ');

const { compare } = new Intl.Collator('ru');

/** The root, whose value is empty, then every folder by its path. */
export function folderOptions(folders: Folders): { value: string; label: string }[] {
  const options = [...folders.values()].map((folder) => ({ value: folder.id, label: folderPath(folder, folders) }));
  return [{ value: '', label: tx('Корень · Документы') }, ...options.sort((a, b) => compare(a.label, b.label))];
}
