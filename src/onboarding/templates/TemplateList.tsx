/*
 * Filters the built-in catalogue by sphere and search text, and offers a form that asks for a
 * template from a description. All input lives in the parent's `query`: each field reports its
 * change through `onQuery` and shows the value that comes back. A row click hands over the whole
 * template, whereas the form only signals `onGenerate`, and the parent reads the description from
 * its own state.
 */
import type { SubmitEvent } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { SearchField } from '../../ui/controls/SearchField.tsx';
import { Select } from '../../ui/controls/Select.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { CollapsibleSection } from '../../ui/layout/CollapsibleSection.tsx';
import { LinkRow } from '../../ui/layout/LinkRow.tsx';
import { ListSurface } from '../../ui/layout/ListSurface.tsx';
import type { IndustryTemplate } from './industryTemplate.ts';
import { INDUSTRY_TEMPLATES } from './industryTemplates.ts';
import { templateIcon } from './templateIcons.ts';
import { TEMPLATE_SPHERES } from './templateSpheres.ts';

export interface TemplateQuery {
  /**
   * An `id` from `TEMPLATE_SPHERES`; 'all' switches this filter off.
   */
  sphere: string;
  /**
   * Kept exactly as typed. Trimming and lowercasing happen only for the comparison, so spaces
   * don't vanish from the field while typing.
   */
  search: string;
  /** Of the business, for the assistant. */
  description: string;
}

interface TemplateListProps {
  query: TemplateQuery;
  isGenerating: boolean;
  /**
   * Carries just the changed keys, which the parent spreads over the current query. The other two
   * values survive.
   */
  onQuery: (changes: Partial<TemplateQuery>) => void;
  onGenerate: () => void;
  onSelect: (template: IndustryTemplate) => void;
}

export function TemplateList({ query, isGenerating, onQuery, onGenerate, onSelect }: TemplateListProps) {
  const { tx } = useLanguage();
  // An empty or blank search becomes '', which every string includes, so it hides nothing.
  const search = query.search.trim().toLocaleLowerCase();
  // The sphere test passes when the query is 'all' or equals the template's own sphere:
  // 'it_digital' keeps just the templates of that sphere. The search runs over the translated
  // title and subtitle, the words that the row shows, and not over the description.
  const templates = INDUSTRY_TEMPLATES.filter(
    ({ sphere, title, subtitle }) =>
      ['all', sphere].includes(query.sphere) && `${tx(title)} ${tx(subtitle)}`.toLocaleLowerCase().includes(search),
  );

  // Without `preventDefault` the browser would submit the form and reload the page. A blank
  // description disables the submit button, and HTML then blocks submitting with Enter as well.
  function generate(event: SubmitEvent) {
    event.preventDefault();
    onGenerate();
  }

  return (
    <>
      <p className="text-muted">{tx('Выберите сферу — затем проверьте, что добавить в пространство.')}</p>
      <div className="grid items-center gap-3 sm:grid-cols-2">
        <SearchField
          compact
          allTabs={false}
          placeholder={tx('Найти шаблон')}
          value={query.search}
          onChange={(typed) => onQuery({ search: typed })}
        />
        <Select
          aria-label={tx('Сфера деятельности')}
          value={query.sphere}
          options={TEMPLATE_SPHERES.map(({ id, label }) => ({ value: id, label: tx(label) }))}
          onChange={(sphere) => onQuery({ sphere })}
        />
      </div>
      <CollapsibleSection title={tx('Подобрать с Dudedu')}>
        <form onSubmit={generate} className="flex flex-col gap-2">
          <p className="text-muted text-small">
            {tx('Опишите деятельность — Duroz предложит структуру для проверки.')}
          </p>
          <TextInput
            aria-label={tx('Ваша деятельность')}
            placeholder={tx('Например: студия звукозаписи')}
            maxLength={500}
            value={query.description}
            onChange={(description) => onQuery({ description })}
          />
          <Button type="submit" variant="secondary" disabled={!query.description.trim()}>
            {isGenerating && <InlineLoader size={18} />}
            {tx(isGenerating ? 'Подбираем структуру…' : 'Подобрать шаблон')}
          </Button>
        </form>
      </CollapsibleSection>
      {templates.length === 0 ? (
        <p role="status" className="py-6 text-center text-muted">
          {tx('Шаблон не найден. Измените поиск или опишите деятельность Zerud.')}
        </p>
      ) : (
        <section aria-label={tx('Каталог шаблонов')}>
          <ListSurface>
            {templates.map((template) => (
              <TemplateRow key={template.id} template={template} onClick={() => onSelect(template)} />
            ))}
          </ListSurface>
        </section>
      )}
    </>
  );
}

/**
 * Resolves the icon by name first. The variable is capitalised because JSX takes a lowercase tag
 * for an HTML element.
 */
function TemplateRow({ template, onClick }: { template: IndustryTemplate; onClick: () => void }) {
  const { tx } = useLanguage();
  const Icon = templateIcon(template.icon);
  return (
    <LinkRow
      label={tx(template.title)}
      description={tx(template.subtitle)}
      icon={<Icon size={18} aria-hidden />}
      onClick={onClick}
    />
  );
}
