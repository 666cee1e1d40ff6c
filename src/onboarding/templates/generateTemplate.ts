/*
 * Turns a typed description into a template. Offline it goes straight to the keyword matcher;
 * otherwise it sends a prompt, cuts the JSON out of the reply and runs it through the schemas,
 * which repair small gaps and reject the rest. A failed call and an unusable answer both end at
 * the keyword matcher, so of these cases only a blank description throws.
 */
import * as v from 'valibot';
import { callOrchestrator } from '../../assistant/chat/pipeline/orchestratorClient.ts';
import { isMoneyUnit } from '../../core/money/currencies.ts';
import { isBrowserOffline } from '../../core/offline/connectivity.ts';
import { parseJsonObject } from '../../core/records/parseJsonObject.ts';
import type { IndustryTemplate } from './industryTemplate.ts';
import { matchIndustryTemplate } from './matchTemplate.ts';
import { templatePrompt } from './templatePrompt.ts';

const LARGEST_SAMPLE = 1_000_000;

/**
 * Numbers are accepted and become text: 5 gives '5'. Blank text fails.
 */
const Text = v.pipe(v.union([v.string(), v.number()]), v.transform(String), v.trim(), v.nonEmpty());
/**
 * One bad element fails the whole list, and an empty list fails too.
 */
const Texts = v.pipe(
  v.array(Text),
  v.nonEmpty(),
  v.transform((texts) => [...new Set(texts)]),
);
const textOr = (fallback: string) => v.fallback(Text, fallback);

/**
 * Bad fields are replaced one by one: a quantity of '4' becomes 4, while -3 or 1e30 becomes 1 and
 * is not clipped. An element that is no object, such as null, still fails the answer.
 */
const SampleItem = v.object({
  name: textOr('Товар'),
  category: textOr(''),
  unit: textOr('шт'),
  quantity: v.fallback(v.pipe(v.unknown(), v.transform(Number), v.gtValue(0), v.maxValue(LARGEST_SAMPLE)), 1),
  minQuantity: v.fallback(v.optional(v.pipe(v.number(), v.minValue(0))), undefined),
  description: v.fallback(v.optional(Text), undefined),
});

/**
 * Only `title`, `categories` and `sampleItems` have no fallback, so these decide whether an answer
 * is usable.
 */
const Answer = v.object({
  title: Text,
  subtitle: textOr('Индивидуальный шаблон от Dudov'),
  description: textOr(''),
  icon: textOr('Sparkles'),
  sphere: textOr('services_horeca'),
  categories: Texts,
  units: v.fallback(Texts, ['шт', 'компл', 'упак', 'кг']),
  baseAccounts: v.fallback(Texts, ['Расчетный счет', 'Торговый эквайринг', 'Подотчет']),
  expenseCategories: v.fallback(Texts, ['Закупка материалов', 'Зарплата персонала', 'Аренда помещения']),
  // An item counted in money would stand in the books as an account with an invented balance.
  sampleItems: v.pipe(
    v.array(SampleItem),
    v.filterItems(({ unit }) => !isMoneyUnit(unit)),
    v.nonEmpty(),
  ),
});

/** The assistant's template for a described business; whenever it gives no usable one, that of the keywords. */
export async function generateIndustryTemplate(
  typed: string,
  workspaceId: string | null = null,
): Promise<IndustryTemplate> {
  const description = typed.trim();
  if (!description) throw new Error('Укажите сферу или название деятельности');
  if (isBrowserOffline()) return matchIndustryTemplate(description);
  const request = { message: templatePrompt(description), workspace_id: workspaceId, force_mode: 'action' } as const;
  const reply = await callOrchestrator(request).catch(() => null);
  return readTemplateAnswer(reply?.user_message ?? '', description) ?? matchIndustryTemplate(description);
}

/** Models like to wrap their JSON in prose or in a fenced block. */
export function readTemplateAnswer(text: string, description: string): IndustryTemplate | undefined {
  // Takes the text from the first '{' to the last '}'. Without braces this is slice(-1, 0), an
  // empty string.
  const answer = v.safeParse(Answer, parseJsonObject(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)));
  if (!answer.success) return undefined;
  const template = answer.output;
  // `||` replaces the empty fallbacks set by the schema. `categories[0]` exists because `Texts`
  // rejects an empty list.
  return {
    ...template,
    id: `custom_ai_${Date.now()}`,
    description: template.description || `Автоматически сгенерированная структура для «${description}»`,
    sampleItems: template.sampleItems.map((item) => ({ ...item, category: item.category || template.categories[0] })),
  };
}
