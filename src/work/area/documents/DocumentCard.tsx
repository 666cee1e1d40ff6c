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
import { Tag } from '../../../ui/controls/Tag.tsx';
import { ROW_TITLE_CLASS, SURFACE_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import {
  dateAndSize,
  documentKindLabel,
  isFolderDocument,
  isPhotoDocument,
  type WorkspaceDocument,
} from './documentKinds.ts';
import { usePreviewAddress } from './photoPreview.ts';
import { useDocumentDownload } from './useDocumentDownload.ts';

export interface DocumentHandlers {
  onOpen: (doc: WorkspaceDocument) => void;
  /** Missing for those who may only read. */
  onChange?: (change: 'edit' | 'move' | 'pin' | 'trash', doc: WorkspaceDocument) => void;
}

interface DocumentCardProps extends DocumentHandlers {
  doc: WorkspaceDocument;
  /** Of a folder. */
  childCount?: number;
}

export function DocumentCard(props: DocumentCardProps) {
  return isPhotoDocument(props.doc) ? <PhotoTile {...props} /> : <DocumentRow {...props} />;
}

function DocumentRow({ doc, childCount = 0, ...handlers }: DocumentCardProps) {
  const isFolder = isFolderDocument(doc);
  return (
    <article className="relative flex items-center gap-3 py-2.5 pl-3 hover:bg-accent/4">
      <DocumentIcon doc={doc} />
      <div className="grid min-w-0 flex-1 grid-cols-1 items-center gap-x-6 @3xl:grid-cols-[5fr_3fr_13rem]">
        <Title doc={doc} onOpen={handlers.onOpen} className={doc.subtitle ? '' : '@3xl:col-span-2'} />
        <DescriptionText
          value={doc.subtitle}
          className={`line-clamp-1 text-small ${doc.subtitle ? '' : '@3xl:hidden'}`}
        />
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

function PhotoTile({ doc, ...handlers }: DocumentCardProps) {
  const address = usePreviewAddress(doc.file_url);
  const [brokenAddress, setBrokenAddress] = useState('');
  return (
    <article className={`${SURFACE_CLASS} overflow-hidden`}>
      <button
        type="button"
        title={tx('Увеличить')}
        onClick={() => handlers.onOpen(doc)}
        className="relative grid h-26 w-full place-items-center bg-sunken text-muted -outline-offset-2 lg:h-36"
      >
        <ImageIcon size={28} aria-hidden />
        {address && address !== brokenAddress && (
          <img
            src={address}
            alt=""
            loading="lazy"
            decoding="async"
            onError={() => setBrokenAddress(address)}
            className="absolute inset-0 size-full object-cover"
          />
        )}
        <Tag className="absolute bottom-2 left-2 bg-card text-text">{documentKindLabel(doc)}</Tag>
      </button>
      <div className="relative px-3 pt-2 pb-2.5">
        <div className="pr-7">
          <Title doc={doc} onOpen={handlers.onOpen} />
        </div>
        <DescriptionText value={doc.subtitle} className="line-clamp-1 text-small" />
        <p className="text-caption text-muted">{dateAndSize(doc)}</p>
        <div className="absolute -top-0.75 right-0">
          <DocumentMenu doc={doc} {...handlers} />
        </div>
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

const ICONS = { folder: Folder, pdf: FileText, xls: FileSpreadsheet, xlsx: FileSpreadsheet };

function DocumentIcon({ doc }: { doc: WorkspaceDocument }) {
  const kind = isFolderDocument(doc) ? 'folder' : doc.format.toLowerCase();
  const Icon = Object.hasOwn(ICONS, kind) ? ICONS[kind as keyof typeof ICONS] : FileIcon;
  const tone = kind === 'folder' ? 'text-accent-text' : 'text-muted';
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

function DocumentMenu({ doc, onOpen, onChange }: DocumentCardProps) {
  const download = useDocumentDownload(doc);
  const isFile = !isFolderDocument(doc);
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
