/*
 * Shows the two legal documents in a sheet with a tab for each. LegalDocumentsDialog holds which
 * one is shown; DocumentTabs reports a choice, and chooseLegalDocument turns the id and the
 * current language into the text that DocumentText lays out. Opening the sheet returns it to the
 * document its caller asked for.
 */
import Check from 'lucide-react/icons/check';
import FileText from 'lucide-react/icons/file-text';
import ShieldCheck from 'lucide-react/icons/shield-check';
import { useEffect, useRef, useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { mergeClassNames } from '../../ui/controls/classNames.ts';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { hapticSelection } from '../../ui/motion/haptics.ts';
import { chooseLegalDocument } from './chooseLegalDocument.ts';
import type { LegalDocument, LegalDocumentId } from './legalDocument.ts';

/**
 * Each LegalDocumentId needs an entry here, since the dialog title is looked up without a
 * fallback. A third tab would also need another column in the tab grid. `label` is the short name
 * on the tab and `title` the heading of the sheet.
 */
const TABS = [
  { id: 'terms', icon: FileText, label: 'Оферта / Соглашение', title: 'Пользовательское соглашение' },
  { id: 'privacy', icon: ShieldCheck, label: 'Конфиденциальность', title: 'Политика конфиденциальности' },
] as const;

interface LegalDocumentsDialogProps {
  open: boolean;
  onClose: () => void;
  initialDoc?: LegalDocumentId;
}

/** The user agreement and the privacy policy, side by side. */
export function LegalDocumentsDialog({ open, onClose, initialDoc = 'terms' }: LegalDocumentsDialogProps) {
  const { lang } = useLanguage();
  // `initialDoc` counts here only on the first render; the effect below handles later openings.
  const [shown, setShown] = useState<LegalDocumentId>(initialDoc);
  // The scrolling box around the text, needed to move it back to the top.
  const text = useRef<HTMLDivElement>(null);

  // Without this, a dialog that stays mounted would reopen on the tab last chosen. Closing changes
  // nothing, so the text does not switch as the sheet goes away. While it is open, the user's
  // choice holds until `initialDoc` changes.
  useEffect(() => {
    if (open) setShown(initialDoc);
  }, [open, initialDoc]);

  const choose = (id: LegalDocumentId) => {
    hapticSelection();
    setShown(id);
    // The same box serves both documents, so its scroll position would otherwise carry over and
    // the new text could open in the middle. The ref is empty while the box is not mounted, hence
    // the `?.`.
    text.current?.scrollTo({ top: 0 });
  };

  // The box takes the height left under the tabs and scrolls by itself, which keeps the tabs in
  // view.
  return (
    <SheetDialog open={open} onClose={onClose} title={tx(TABS.find(({ id }) => id === shown)!.title)}>
      <div className="flex max-h-[75dvh] flex-col gap-3">
        <DocumentTabs shown={shown} onChoose={choose} />
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keyboard can't scroll the text */}
        <div ref={text} role="tabpanel" tabIndex={0} className="min-h-0 overflow-y-auto overscroll-contain">
          <DocumentText document={chooseLegalDocument(shown, lang)} />
        </div>
      </div>
    </SheetDialog>
  );
}

interface DocumentTabsProps {
  shown: LegalDocumentId;
  onChoose: (id: LegalDocumentId) => void;
}

/**
 * Holds no state: the parent's `shown` decides which tab is marked, so the mark moves only after
 * `onChoose` has changed it.
 */
function DocumentTabs({ shown, onChoose }: DocumentTabsProps) {
  const { tx } = useLanguage();
  // `aria-selected` tells assistive technology what the raised background shows by eye. On very
  // narrow screens the icons disappear, leaving the space to the labels.
  return (
    <div role="tablist" className="grid shrink-0 grid-cols-2 rounded-control bg-sunken p-1">
      {TABS.map(({ id, icon: Icon, label }) => (
        <button
          key={id}
          type="button"
          role="tab"
          aria-selected={id === shown}
          onClick={() => onChoose(id)}
          className={mergeClassNames(
            'flex min-h-11 min-w-0 items-center justify-center gap-1.5 rounded-[9px] px-2 font-medium text-caption text-muted leading-tight sm:text-small',
            id === shown && 'bg-card text-text shadow-card',
          )}
        >
          <Icon
            size={16}
            aria-hidden
            className={`shrink-0 max-[20rem]:hidden ${id === shown ? 'text-accent-text' : ''}`}
          />
          <span className="min-w-0">{tx(label)}</span>
        </button>
      ))}
    </div>
  );
}

/**
 * Lays out any LegalDocument. The parameter hides the browser's global `document` inside this
 * function.
 */
function DocumentText({ document }: { document: LegalDocument }) {
  const { tx } = useLanguage();
  // The document's own strings are shown as they are, since they were already chosen by language;
  // only the fixed labels go through `tx`. Section titles, and the paragraphs within a section,
  // serve as React keys and so must not repeat. A paragraph that starts with '•' is indented as a
  // list item, and `whitespace-pre-line` keeps line breaks inside a paragraph. An empty footer
  // notice leaves out its box.
  return (
    <article className="flex flex-col gap-4 wrap-anywhere">
      <header className="rounded-card border border-border p-4">
        <h3 className="font-semibold text-title">{document.title}</h3>
        <p className="mt-1 text-muted text-small">{document.subtitle}</p>
        <p className="mt-2 flex flex-wrap items-center gap-x-1.5 font-mono text-caption text-muted">
          {tx('Редакция от:')} {document.lastUpdated} •
          <span className="inline-flex items-center gap-1 text-success">
            <Check size={12} aria-hidden />
            {tx('Действующая версия')}
          </span>
        </p>
      </header>
      <p className="rounded-card bg-accent/12 p-4">{document.intro}</p>
      {document.sections.map(({ title, paragraphs }) => (
        <section key={title} className="flex flex-col gap-2">
          <h4 className="border-border border-b pb-1.5 font-semibold">{title}</h4>
          {paragraphs.map((paragraph) => (
            <p key={paragraph} className={`whitespace-pre-line ${paragraph.startsWith('•') ? 'pl-4' : ''}`}>
              {paragraph}
            </p>
          ))}
        </section>
      ))}
      {document.footerNotice && <p className="rounded-card bg-sunken p-4 text-muted italic">{document.footerNotice}</p>}
    </article>
  );
}
