/*
 * Draws one row of the document library: a thumbnail or icon, the title, an optional subtitle, a
 * line on kind and size, and a menu of actions. The document travels down from the card to its
 * parts, and clicks travel back up through the handlers with that same document. The row changes
 * nothing itself; only downloading is started here, through its own hook. Whether the change
 * handler is given decides what the menu offers, so rights are settled by the caller.
 */
import ChevronRight from 'lucide-react/icons/chevron-right';
import FileIcon from 'lucide-react/icons/file';
import FileSpreadsheet from 'lucide-react/icons/file-spreadsheet';
import FileText from 'lucide-react/icons/file-text';
import Folder from 'lucide-react/icons/folder';
import ImageIcon from 'lucide-react/icons/image';
import Pin from 'lucide-react/icons/pin';
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { RowMenu } from '../../../ui/controls/RowMenu.tsx';
import { ROW_TITLE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import {
  dateAndSize,
  documentKindLabel,
  documentType,
  isFolderDocument,
  isPhotoDocument,
  type WorkspaceDocument,
} from './documentKinds.ts';
import { usePreviewAddress } from './photoPreview.ts';
import { useDocumentDownload } from './useDocumentDownload.ts';

export interface DocumentHandlers {
  /**
   * Gets folders as well as files: the title button passes on whatever document the row shows.
   */
  onOpen: (doc: WorkspaceDocument) => void;
  /** Missing for those who may only read. */
  onChange?: (change: 'edit' | 'move' | 'pin' | 'trash', doc: WorkspaceDocument) => void;
}

interface DocumentCardProps extends DocumentHandlers {
  doc: WorkspaceDocument;
  /** Of a folder. */
  childCount?: number;
}

/**
 * A folder that no document names as its parent comes with an undefined count, and the default
 * turns it into 0, which reads as empty.
 */
export function DocumentCard({ doc, childCount = 0, ...handlers }: DocumentCardProps) {
  const isFolder = isFolderDocument(doc);
  // In a wide container the row has three columns. Without a subtitle the title spans the first
  // two, so that the line on kind and size still lands in the third and stays aligned with the
  // other rows.
  return (
    <article className="relative flex items-center gap-3 py-2.5 pl-3 hover:bg-accent/4">
      {isPhotoDocument(doc) ? <Thumbnail doc={doc} /> : <DocumentIcon doc={doc} />}
      <div className="grid min-w-0 flex-1 grid-cols-1 items-center gap-x-6 @3xl:grid-cols-[5fr_3fr_13rem]">
        <Title doc={doc} onOpen={handlers.onOpen} className={doc.subtitle ? '' : '@3xl:col-span-2'} />
        {doc.subtitle && <DescriptionText value={doc.subtitle} className="line-clamp-1 text-small" />}
        <p className="text-caption text-muted @3xl:text-right @3xl:text-small">
          {documentKindLabel(doc)} · {isFolder ? countChildren(childCount) : dateAndSize(doc)}
        </p>
      </div>
      {isFolder && <ChevronRight size={16} aria-hidden className="shrink-0 text-muted @3xl:hidden" />}
      <div className="relative -ml-3 min-w-6">
        <DocumentMenu doc={doc} {...handlers} />
      </div>
    </article>
  );
}

function Title({ doc, onOpen, className = '' }: Pick<DocumentCardProps, 'doc' | 'onOpen'> & { className?: string }) {
  return (
    <h3 className={`flex min-w-0 items-center gap-2 ${className}`}>
      <button type="button" onClick={() => onOpen(doc)} className={`${ROW_TITLE_CLASS} min-w-0`}>
        <span className="line-clamp-2">{doc.title}</span>
      </button>
      {doc.is_pinned && <Pin size={13} role="img" aria-label={tx('Закреплено')} className="shrink-0 text-muted" />}
    </h3>
  );
}

function Thumbnail({ doc }: { doc: WorkspaceDocument }) {
  const address = usePreviewAddress(doc.file_url);
  // Keeps the address that failed and not a mere flag: once the preview address changes, it no
  // longer equals the broken one and the new picture gets a try of its own.
  const [brokenAddress, setBrokenAddress] = useState('');
  // The same icon stands in while there is no address and after the picture has failed to load.
  // Both have the size of the thumbnail, so the row doesn't jump.
  if (!address || address === brokenAddress) return <DocumentIcon doc={doc} />;
  return (
    <img
      src={address}
      alt=""
      loading="lazy"
      decoding="async"
      onError={() => setBrokenAddress(address)}
      className="size-10 shrink-0 rounded-control border border-border bg-sunken object-cover"
    />
  );
}

/**
 * Looked up by the result of documentType with no fallback, so a new type needs an entry here.
 */
const ICONS = { folder: Folder, photo: ImageIcon, pdf: FileText, table: FileSpreadsheet, other: FileIcon };

function DocumentIcon({ doc }: { doc: WorkspaceDocument }) {
  const type = documentType(doc);
  const Icon = ICONS[type];
  // The square behind the icon is a tint of the current text colour, so this one class colours
  // both.
  const tone = type === 'folder' ? 'text-accent-text' : 'text-muted';
  return (
    <span aria-hidden className={`grid size-10 shrink-0 place-items-center rounded-control bg-current/11 ${tone}`}>
      <Icon size={20} />
    </span>
  );
}

function countChildren(n: number): string {
  if (n === 0) return tx('пусто');
  if (n === 1) return tx('{n} элемент', { n });
  return n < 5 ? tx('{n} элемента', { n }) : tx('{n} элементов', { n });
}

/**
 * Someone with onChange gets all six actions on a file, and edit, pin and delete on a folder.
 * Without it a file keeps viewing and downloading, while for a folder every entry of the list is
 * undefined or false.
 */
function DocumentMenu({ doc, onOpen, onChange }: DocumentCardProps) {
  const download = useDocumentDownload(doc);
  const isFile = !isFolderDocument(doc);
  // The loader takes the place of the menu while the file is being fetched, so this row can't
  // start a second download meanwhile.
  if (download.isBusy) {
    return (
      <span className="grid size-11 place-items-center">
        <InlineLoader size={18} />
      </span>
    );
  }
  return (
    <RowMenu
      label={tx('Действия с документом {name}', { name: doc.title })}
      actions={[
        onChange && { label: tx('Редактировать'), onClick: () => onChange('edit', doc) },
        onChange && isFile && { label: tx('Переместить в папку'), onClick: () => onChange('move', doc) },
        onChange && { label: doc.is_pinned ? tx('Открепить') : tx('Закрепить'), onClick: () => onChange('pin', doc) },
        isFile && { label: isPhotoDocument(doc) ? tx('Увеличить') : tx('Просмотр'), onClick: () => onOpen(doc) },
        isFile && { label: tx('Скачать'), onClick: download.save },
        onChange && { label: tx('Удалить'), danger: true, onClick: () => onChange('trash', doc) },
      ]}
    />
  );
}
