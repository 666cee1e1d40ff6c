/*
 * Shows a bottom-up flow for starting a workspace from a template: browse or generate, check the
 * content, then write it. `selected` steers the view: null renders `TemplateList`, a template
 * renders `TemplateDetail` and brings up the footer. Picking from the list and generating both end
 * in `show`, so a generated template is checked like a catalogue one before anything is written.
 * One `isBusy` flag covers generating and applying, and locks the fields, the footer button and
 * closing.
 */
import Check from 'lucide-react/icons/check';
import { useEffect, useRef, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { useAction } from '../../ui/controls/useAction.ts';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { WorkspaceKindLine } from '../../ui/layout/WorkspaceKindLine.tsx';
import { hapticSelection, hapticSuccess } from '../../ui/motion/haptics.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { applyIndustryTemplate } from './applyTemplate.ts';
import { generateIndustryTemplate } from './generateTemplate.ts';
import type { IndustryTemplate } from './industryTemplate.ts';
import type { QuickStartTemplatesProps } from './QuickStartTemplatesDialog.tsx';
import { TemplateDetail } from './TemplateDetail.tsx';
import { TemplateList, type TemplateQuery } from './TemplateList.tsx';

export default function QuickStartTemplatesPanel({ open, onClose, workspaceId }: QuickStartTemplatesProps) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { isBusy, run } = useAction();
  // Held here because `TemplateList` unmounts while a template is open. Going back restores the
  // same filter, search and description.
  const [query, setQuery] = useState<TemplateQuery>({ sphere: 'all', search: '', description: '' });
  const [selected, setSelected] = useState<IndustryTemplate | null>(null);
  const [addSampleItems, setAddSampleItems] = useState(false);
  // Serves scrolling and focus, and also tells after an await whether the panel is still mounted,
  // since React sets it to null on unmount.
  const content = useRef<HTMLFieldSetElement>(null);

  // Reopening starts at the list, while `query` is kept. A leftover `addSampleItems` does no harm,
  // as `show` clears it with the next template.
  useEffect(() => {
    if (open) setSelected(null);
  }, [open]);

  // Moves both ways: a template opens its detail, null returns to the list. The checkbox is reset
  // so that a choice made for one template can't carry over to another.
  function show(template: IndustryTemplate | null) {
    setSelected(template);
    setAddSampleItems(false);
    hapticSelection();
    // The scrolling element lies outside the fieldset, hence `closest`. Focus goes to the fieldset
    // because the control just pressed disappears with its view, and `preventScroll` keeps the
    // position set here.
    content.current?.closest('[data-dialog-body]')?.scrollTo(0, 0);
    content.current?.focus({ preventScroll: true });
  }

  const generate = () =>
    run(tx('Ошибка генерации'), async () => show(await generateIndustryTemplate(query.description, workspaceId)));

  const applySelectedTemplate = (preset: IndustryTemplate, into: string) =>
    run(tx('Не удалось применить шаблон'), async () => {
      const made = await applyIndustryTemplate({ workspaceId: into, preset, addSampleItems });
      // The space was changed meanwhile, and this panel with it.
      if (!content.current) return;
      hapticSuccess();
      toast.success(
        tx('Шаблон «{title}» применён', { title: tx(preset.title) }),
        tx('Создано разделов: {sections}, счетов: {accounts}, позиций: {items}', {
          sections: made.sectionsCount,
          accounts: made.accountsCount,
          items: made.itemsCount,
        }),
      );
      // Calls the prop directly: the sheet's own handler ignores closing while `isBusy`, and this
      // still runs inside the action.
      onClose();
    });

  // Null without a selection, so the list has no footer. The button needs its own `disabled`
  // because it sits outside the fieldset.
  const footer = selected && (
    <>
      <Button
        disabled={isBusy || !workspaceId}
        onClick={() => workspaceId && applySelectedTemplate(selected, workspaceId)}
        className="w-full"
      >
        {isBusy ? <InlineLoader size={18} /> : <Check size={18} aria-hidden />}
        {tx(isBusy ? 'Применение...' : 'Применить шаблон')}
      </Button>
      <p className="mt-2 text-center text-muted text-small">
        {tx(workspaceId ? 'Существующие данные сохранятся.' : 'Пространство не выбрано')}
      </p>
    </>
  );

  return (
    <SheetDialog
      open={open}
      title={tx('Шаблоны быстрого старта')}
      subtitle={<WorkspaceKindLine workspaceId={workspaceId} />}
      onClose={() => isBusy || onClose()}
      footer={footer}
    >
      <fieldset ref={content} tabIndex={-1} disabled={isBusy} className="flex min-w-0 flex-col gap-3 outline-none">
        {selected ? (
          <TemplateDetail
            template={selected}
            addSampleItems={addSampleItems}
            onAddSampleItems={setAddSampleItems}
            onBack={() => show(null)}
          />
        ) : (
          <TemplateList
            query={query}
            isGenerating={isBusy}
            onQuery={(changes) => setQuery({ ...query, ...changes })}
            onGenerate={generate}
            onSelect={show}
          />
        )}
      </fieldset>
    </SheetDialog>
  );
}
