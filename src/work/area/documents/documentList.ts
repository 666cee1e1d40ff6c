/*
 * Turns the loaded rows and a query into the ordered list on screen. placeTest first settles which
 * rows belong to the open place, then type, period and search words narrow them, and each word has
 * to occur in the row's search text. Filtering makes a new array, so the sort leaves the caller's
 * rows in their order.
 */
import { groupBy } from '../../../core/records/groupBy.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { searchableText, searchWords } from '../../../core/text/matchesSearch.ts';
import { periodTest, type ReportPeriod } from '../../../core/time/moscowDays.ts';
import {
  type DocumentTypeFilter,
  documentType,
  isFolderDocument,
  type WorkspaceDocument,
  withoutTags,
} from './documentKinds.ts';

export interface DocumentQuery {
  /** Null at the root. */
  folderId: string | null;
  /**
   * When set, folderId no longer limits the rows.
   */
  isTrash: boolean;
  search: string;
  type: DocumentTypeFilter;
  /**
   * Two empty ends mean no limit.
   */
  period: ReportPeriod;
}

/** What the library shows: folders first, then what is pinned, then the newest. */
export function listDocuments(documents: readonly WorkspaceDocument[], query: DocumentQuery): WorkspaceDocument[] {
  // A blank search is expected to give no words, and a test of every word then passes for each
  // row.
  const words = searchWords(query.search);
  const isInPlace = placeTest(documents, query, words.length > 0);
  const isInPeriod = query.period.from || query.period.to ? periodTest(query.period) : () => true;
  return documents
    .filter(
      (doc) =>
        isInPlace(doc) &&
        (query.type === 'all' || documentType(doc) === query.type) &&
        // An old folder may hold today's files.
        (isInPeriod(doc.created_at) || (isFolderDocument(doc) && !query.isTrash)) &&
        words.every((word) => documentSearchText(doc).includes(word)),
    )
    .sort(
      (a, b) =>
        Number(isFolderDocument(b)) - Number(isFolderDocument(a)) ||
        Number(b.is_pinned) - Number(a.is_pinned) ||
        Number(b.created_at > a.created_at) - Number(b.created_at < a.created_at),
    );
}

/** The trash is flat. A search looks through everything below the open folder. */
function placeTest(documents: readonly WorkspaceDocument[], { folderId, isTrash }: DocumentQuery, isSearch: boolean) {
  // At the root, a search covers the whole library without building a tree.
  if (isTrash || (isSearch && !folderId)) return () => true;
  // Without a search only direct children fit; at the root both sides are null.
  if (!isSearch || !folderId) return (doc: WorkspaceDocument) => doc.parent_id === folderId;
  const children = groupBy(documents, (doc) => doc.parent_id);
  // For «Объекты» holding «Лесная», which holds «Смета», the set takes in the folder, then
  // «Лесная», then «Смета». A set ignores ids it already has, so folders in a circle cannot keep
  // the walk going.
  const subtree = new Set([folderId]);
  // Grows while it is walked.
  for (const id of subtree) for (const child of children.get(id) ?? []) subtree.add(child.id);
  return (doc: WorkspaceDocument) => subtree.has(doc.id);
}

/**
 * The fields are joined by spaces, so the words of one query may come from different fields, but
 * two fields never run together into one word.
 */
export const documentSearchText = onceForEach(({ title, subtitle, format, content }: WorkspaceDocument): string =>
  searchableText([title, subtitle, format, withoutTags(content)].join(' ')),
);
