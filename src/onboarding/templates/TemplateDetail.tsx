/*
 * Lays out one template so that the user can see what applying it would add. It keeps no state:
 * the checkbox value and the way back both belong to the parent, which passes them in as props.
 * Sections, accounts and expense items share the `Names` list, while sample goods get rows of
 * their own with quantities.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import Check from 'lucide-react/icons/check';
import { translateSentence } from '../../core/i18n/sentences.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { normalizeUnit } from '../../core/warehouse/stockVocabulary.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { CheckRow } from '../../ui/controls/CheckRow.tsx';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import type { IndustryTemplate } from './industryTemplate.ts';

interface TemplateDetailProps {
  /**
   * May come from the catalogue, from keywords or from a model's answer, so the texts and list
   * lengths here are not fixed.
   */
  template: IndustryTemplate;
  addSampleItems: boolean;
  /**
   * Receives the new checkbox value. The tick shows only after the parent passes it back as
   * `addSampleItems`.
   */
  onAddSampleItems: (add: boolean) => void;
  onBack: () => void;
}

export function TemplateDetail({ template, addSampleItems, onAddSampleItems, onBack }: TemplateDetailProps) {
  const { tx } = useLanguage();
  // These lists differ in effect. Applying writes `categories` as sections and `baseAccounts` as
  // accounts, writes `sampleItems` only when the box is ticked, and leaves `units` and
  // `expenseCategories` unread. The examples can be viewed either way. Their rows use the name as
  // React key, so names should be unique within a template; applying likewise creates just one
  // asset per name.
  const { categories, baseAccounts, units, expenseCategories, sampleItems } = template;
  return (
    <>
      <Button variant="ghost" size="sm" onClick={onBack} className="-ml-2 self-start px-2 text-accent-text">
        <ArrowLeft size={16} aria-hidden />
        {tx('Все шаблоны')}
      </Button>
      <div className="wrap-anywhere">
        <h3 className="font-bold text-heading leading-tight tracking-tight">{tx(template.title)}</h3>
        <p className="mt-1 text-muted">{translateSentence(template.description)}</p>
        <p className="mt-1 font-medium text-small">
          {tx('Разделов: {sections} · Счетов: {accounts}', {
            sections: categories.length,
            accounts: baseAccounts.length,
          })}
        </p>
      </div>
      <ListSurface>
        <div className="p-3">
          <h4 className="mb-1 font-semibold">{tx('Разделы склада')}</h4>
          <Names names={categories} />
        </div>
        <CollapsibleSection title={tx('Счета и единицы измерения')}>
          <Names names={baseAccounts} />
          <p className="mt-2 text-muted text-small">
            {tx('Единицы измерения')}: {units.map((unit) => tx(unit)).join(', ')}
          </p>
        </CollapsibleSection>
        <CollapsibleSection title={tx('Рекомендации по расходам')}>
          <p className="mb-2 text-muted text-small">{tx('Эти статьи можно указывать при создании расходов.')}</p>
          <Names names={expenseCategories} />
        </CollapsibleSection>
      </ListSurface>
      <ListSurface>
        <CheckRow checked={addSampleItems} onChange={onAddSampleItems} className="p-3">
          <span className="block font-semibold">{tx('Добавить примеры товаров')}</span>
          <span className="block text-muted text-small">
            {tx('{n} позиций с примерными остатками. Для чистого старта оставьте выключенным.', {
              n: sampleItems.length,
            })}
          </span>
        </CheckRow>
        <CollapsibleSection title={tx('Посмотреть примеры')}>
          {sampleItems.map(({ name, quantity, unit }) => (
            <p key={name} className="flex justify-between gap-3 py-1 text-small">
              <span className="wrap-anywhere">{translateSentence(name)}</span>
              <span className="whitespace-nowrap font-semibold">
                {quantity} {normalizeUnit(unit, quantity)}
              </span>
            </p>
          ))}
        </CollapsibleSection>
      </ListSurface>
    </>
  );
}

/**
 * Drops repeated names before rendering, since the name is also the React key: ['Мёд', 'Мёд']
 * gives one row. First occurrences keep their order. The comparison is made on the untranslated
 * text, so two names that happen to share a translation still get separate rows and distinct keys.
 */
function Names({ names }: { names: string[] }) {
  const { tx } = useLanguage();
  return (
    <ul className="text-small">
      {[...new Set(names)].map((name) => (
        <li key={name} className="flex gap-2 py-1 wrap-anywhere">
          <Check size={16} aria-hidden className="mt-0.5 shrink-0 text-accent-text" />
          {tx(name)}
        </li>
      ))}
    </ul>
  );
}
