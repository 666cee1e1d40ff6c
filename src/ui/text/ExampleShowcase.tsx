/*
 * Lets a reader try out sample requests: the audience picks a list of scenarios, `allows` filters
 * it, and an index picks the one that is drawn as a short exchange of request and answer. The
 * audience comes from `team` when that is given, otherwise from local state that the chips change.
 * Texts stay untranslated in the table and go through `tx` while rendering. With `onChoose`, a
 * button hands over the translated prompt.
 */
import Boxes from 'lucide-react/icons/boxes';
import FileText from 'lucide-react/icons/file-text';
import ListChecks from 'lucide-react/icons/list-checks';
import { useState } from 'react';
import { tx } from '../../core/i18n/translate.ts';
import { Button } from '../controls/Button.tsx';
import { Segments } from '../controls/Segments.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../layout/surfaceClasses.ts';

/** The action of the assistant that a suggested request leads to, by which one knows who may ask for it. */
export interface SuggestedAction {
  type: string;
  /**
   * Narrows the type, as `entity: 'assets'` does for QUERY_WORKSPACE; the other types in the table
   * go without it.
   */
  payload?: Record<string, string>;
}

/**
 * `asksFor` is not shown and only feeds the `allows` filter, so it has to be kept in step with
 * `prompt` by hand.
 */
interface Example {
  /**
   * A component and not an element, so that `Scenario` can set its size.
   */
  icon: typeof ListChecks;
  label: string;
  prompt: string;
  asksFor: SuggestedAction;
  title: string;
  detail: string;
  result: string;
}

/**
 * These are also the keys of EXAMPLE_SCENARIOS, so a new audience does not compile until it has
 * its examples.
 */
type Audience = 'personal' | 'team';

/** What people could ask for and what they would get, by who they are. */
export const EXAMPLE_SCENARIOS: Record<Audience, Example[]> = {
  personal: [
    {
      icon: ListChecks,
      label: 'Дела',
      prompt: 'Создай задачу: купить продукты завтра',
      asksFor: { type: 'CREATE_TASK_DRAFT' },
      title: 'Купить продукты',
      detail: 'Завтра · новая задача',
      result: 'Планы становятся задачами, которые легко найти и завершить.',
    },
    {
      icon: Boxes,
      label: 'Вещи',
      prompt: 'Покажи мои вещи и где они находятся',
      asksFor: { type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } },
      title: 'Вещи на своих местах',
      detail: 'Название · количество · место',
      result: 'Проверяйте, что уже есть дома, прежде чем покупать снова.',
    },
    {
      icon: FileText,
      label: 'Документы',
      prompt: 'Помоги составить список документов для поездки',
      asksFor: { type: 'GENERATE_DOCUMENT' },
      title: 'Подготовка к поездке',
      detail: 'Черновик списка документов',
      result: 'Собирайте полезные списки и документы в одном разговоре.',
    },
  ],
  team: [
    {
      icon: ListChecks,
      label: 'Задачи',
      prompt: 'Создай задачу: проверить оборудование завтра',
      asksFor: { type: 'CREATE_TASK_DRAFT' },
      title: 'Проверить оборудование',
      detail: 'Завтра · новая задача',
      result: 'Поручения, сроки и подтверждение результата в одном месте.',
    },
    {
      icon: Boxes,
      label: 'Склад',
      prompt: 'Покажи остатки материалов',
      asksFor: { type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } },
      title: 'Материалы под контролем',
      detail: 'Остатки · приход · выдача',
      result: 'Сверяйте наличие материалов до начала работы.',
    },
    {
      icon: FileText,
      label: 'Документы',
      prompt: 'Помоги подготовить акт по выполненной задаче',
      asksFor: { type: 'GENERATE_DOCUMENT' },
      title: 'Акт выполненных работ',
      detail: 'Черновик по данным задачи',
      result: 'Переходите от выполненной работы к документу в том же чате.',
    },
  ],
};

/**
 * The order is that of the chips. `Choices` reports a position in this list, which is mapped back
 * to the value.
 */
const AUDIENCES: readonly { value: Audience; label: string }[] = [
  { value: 'personal', label: 'Для себя и семьи' },
  { value: 'team', label: 'Для команды и бизнеса' },
];

interface ExampleShowcaseProps {
  /** Whether the reader works in a team; without it the reader chooses. */
  team?: boolean;
  /** Leaves out what the reader would be refused. */
  allows?: (action: SuggestedAction) => boolean;
  /** Gets the example's request in the reader's language. */
  onChoose?: (prompt: string) => void;
}

export function ExampleShowcase({ team, allows = () => true, onChoose }: ExampleShowcaseProps) {
  // Counts only while `team` is undefined.
  const [chosenAudience, setAudience] = useState<Audience>('personal');
  // A position in the filtered list, not in the table. It survives a change of audience: with
  // nothing refused, place 1 is 'Вещи' for a person and 'Склад' for a team.
  const [index, setIndex] = useState(0);
  // Only undefined leaves the choice to the reader; an explicit `false` means personal and hides
  // the chips.
  const audience = team === undefined ? chosenAudience : team ? 'team' : 'personal';
  // Filtering shifts the places: with QUERY_WORKSPACE refused, the personal list is 'Дела' and
  // 'Документы', so index 1 now means 'Документы', and a remembered index 2 finds nothing and
  // falls back to the first.
  const scenarios = EXAMPLE_SCENARIOS[audience].filter(({ asksFor }) => allows(asksFor));
  // The rights may change while one of the last is shown.
  const scenario = scenarios[index] ?? scenarios[0];
  // With every example refused nothing is drawn, the chips included. The hooks stand above this
  // return because React needs the same ones on each render.
  if (!scenario) return null;

  // The segments get the place of `scenario` and not `index`, so that after a fallback the marked
  // segment is the one on show. Their values are strings, hence the conversion both ways.
  return (
    <div className="flex flex-col gap-3">
      {team === undefined && (
        <Choices
          label={tx('Для кого Duroz')}
          labels={AUDIENCES.map(({ label }) => label)}
          chosen={AUDIENCES.findIndex(({ value }) => value === audience)}
          onChoose={(place) => setAudience(AUDIENCES[place].value)}
        />
      )}
      <section className="rounded-card border border-border bg-card p-3 shadow-card">
        <div className="flex items-center justify-between gap-2">
          <h3 className="font-semibold">{tx('Попробуйте на примере')}</h3>
          <span className="rounded-chip bg-sunken px-2 py-0.5 font-medium text-caption text-muted">{tx('Демо')}</span>
        </div>
        <div className="my-2">
          <Segments
            label={tx('Выберите сценарий')}
            options={scenarios.map(({ label }, place) => ({ value: String(place), label: tx(label) }))}
            value={String(scenarios.indexOf(scenario))}
            onChange={(place) => setIndex(Number(place))}
          />
        </div>
        <Scenario scenario={scenario} />
        {onChoose && (
          <div className="mt-2 flex items-center gap-3">
            <Button onClick={() => onChoose(tx(scenario.prompt))}>{tx('Подготовить запрос')}</Button>
            <p className="text-balance text-caption text-muted">{tx('Измените текст перед отправкой')}</p>
          </div>
        )}
      </section>
    </div>
  );
}

/**
 * Draws the prompt as a bubble at the right and the sample outcome as one at the left, with the
 * benefit below. The polite live region lets a screen reader announce a newly chosen example
 * without interrupting.
 */
function Scenario({ scenario }: { scenario: Example }) {
  // The capital matters: JSX takes a lower-case tag for an HTML element.
  const { icon: Icon, prompt, title, detail, result } = scenario;
  return (
    <div aria-live="polite" className="text-small">
      <div className="-mx-3 flex flex-col gap-1.5 bg-bg px-3 py-2.5">
        <p className="self-end rounded-card rounded-br-[6px] border border-accent/25 bg-accent/12 px-2.5 py-1.5">
          {tx(prompt)}
        </p>
        <div className="flex items-center gap-2.5 self-start rounded-card rounded-bl-[6px] border border-border bg-card p-2 pr-3">
          <span aria-hidden className="grid size-9 shrink-0 place-items-center rounded-[10px] bg-sunken text-muted">
            <Icon size={18} />
          </span>
          <div className="min-w-0 leading-tight">
            <p className="font-semibold text-body leading-tight">{tx(title)}</p>
            <p className="text-muted">{tx(detail)}</p>
          </div>
        </div>
      </div>
      <p className="mt-2 text-muted">{tx(result)}</p>
    </div>
  );
}

/**
 * `label` arrives translated, while `labels` are translated by `Choices`. `chosen` is a place in
 * `labels`; -1 would mark none.
 */
interface ChoicesProps {
  label: string;
  labels: string[];
  chosen: number;
  onChoose: (place: number) => void;
}

/**
 * The fieldset is exposed as a group under its label, and `aria-pressed` tells which button is
 * chosen. The untranslated label serves as key, so labels must differ from each other.
 */
function Choices({ label, labels, chosen, onChoose }: ChoicesProps) {
  return (
    <fieldset aria-label={label} className="flex min-w-0 flex-wrap gap-2">
      {labels.map((text, place) => (
        <button
          key={text}
          type="button"
          aria-pressed={place === chosen}
          onClick={() => onChoose(place)}
          className={`${CHIP_CLASS} ${place === chosen ? CHIP_ACTIVE_CLASS : ''}`}
        >
          {tx(text)}
        </button>
      ))}
    </fieldset>
  );
}
