import { goodsCounted } from '../../../core/text/unitWords.ts';
import { findSection, sectionNameById, standsElsewhere } from '../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../core/warehouse/stockSections.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { agreement, CHOICES_SHOWN, inOrder, oneOf } from './answers.ts';
import { answerOrAsk, type IntentContext, refuse, type SaidBefore } from './intentTypes.ts';

/** Which of these is meant is the user's to say, by any of its names. */
export function chooseOne<Item>(
  which: string,
  found: readonly Item[],
  namesOf: (item: Item) => readonly string[],
  before: SaidBefore,
): Item {
  const choices = inOrder(found, (item) => namesOf(item)[0]);
  const labels = choices.slice(0, CHOICES_SHOWN).map((item) => namesOf(item)[0]);
  const read = oneOf(choices, namesOf);
  return answerOrAsk(
    `${which}: ${labels.join(', ')}?`,
    (words, isExact) => (choices.length === 1 && agreement(words, isExact) ? choices[0] : read(words, isExact)),
    before,
  );
}

/** The card that is meant where a name fits one or more. Goods of another shelf than `source` are asked about, also a single one. */
export function chooseCard(found: readonly Asset[], context: IntentContext, source = ''): Asset {
  if (found.length === 1 && !standsElsewhere(found[0], source, context)) return found[0];
  const isOneArticle = new Set(found.map(({ name }) => name)).size === 1;
  const shelfOf = (card: Asset) => (isOneArticle && sectionNameById(context.sections, card.section_id)) || '';
  const namesOf = (card: Asset) => (shelfOf(card) ? [`${card.name} (${shelfOf(card)})`, shelfOf(card)] : [card.name]);
  return chooseOne('Какая позиция', found, namesOf, context);
}

/** The section for goods that no card stands for yet: with it the card is made together with its movement. */
export function askForSection(hint: string, context: IntentContext, otherwise = ''): AssetSection {
  const byName = inOrder(stockSections(context.sections, context.assets), ({ name }) => name);
  const sections = byName.toSorted((one, other) => one.sort_order - other.sort_order);
  const item = goodsCounted(hint);
  if (sections.length === 0) {
    return refuse(
      `Позиции «${item}» пока нет на складе. Сначала добавьте позицию «${item}» на склад, чтобы к ней можно было привязать операцию.${otherwise}`,
    );
  }
  const names = sections.slice(0, CHOICES_SHOWN).map(({ name }) => `«${name}»`);
  return answerOrAsk(
    `Позиции «${item}» пока нет на складе. В какой раздел склада её добавить (${names.join(', ')})? Скажите, например: «Добавь позицию ${item} в раздел ${sections[0].name || 'Склад'}», и я сразу заведу её и проведу операцию.${otherwise}`,
    // «создай раздел Крепёж» is an order of its own.
    (words, isExact) =>
      /^(?:создай|заведи)/i.test(words) ? null : oneOf(sections, ({ name }) => [name])(sectionIn(words), isExact),
    context,
  );
}

/** The section of that name, or the question which is meant: a place that nobody knows is not passed over. */
export function knownSection(name: string, context: IntentContext): AssetSection {
  const sections = stockSections(context.sections, context.assets);
  return (
    findSection(sections, name) ??
    answerOrAsk(
      `Не вижу раздел «${name}». Уточни название как в списке.`,
      oneOf(sections, (section) => [section.name]),
      context,
    )
  );
}

/** «добавь её в раздел Крепёж» → «Крепёж» */
const sectionIn = (words: string): string => words.replace(/^(?:.{0,200}\s)?(?:раздел[еа]?|полк[уеа])\s+/i, '');
