import { stripLeadingUnitWord } from '../../../core/text/unitWords.ts';
import { sectionNameById } from '../../../core/warehouse/findAssets.ts';
import { stockSections } from '../../../core/warehouse/stockSections.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { CHOICES_SHOWN, inOrder, oneOf } from './answers.ts';
import { answerOrAsk, ask, type IntentContext, type IntentResult } from './intentTypes.ts';

/** The card that is meant where a name fits one or more; which of several is the user's to say. */
export function chooseCard(found: readonly Asset[], context: IntentContext): Asset | IntentResult {
  if (found.length === 1) return found[0];
  const isOneArticle = new Set(found.map(({ name }) => name)).size === 1;
  const shelfOf = (card: Asset) => (isOneArticle && sectionNameById(context.sections, card.section_id)) || '';
  const labelOf = (card: Asset) => (shelfOf(card) ? `${card.name} (${shelfOf(card)})` : card.name);
  const cards = inOrder(found, labelOf);
  const question = `Какая позиция: ${cards.slice(0, CHOICES_SHOWN).map(labelOf).join(', ')}?`;
  return answerOrAsk(
    question,
    oneOf(cards, (card) => [labelOf(card), shelfOf(card)].filter(Boolean)),
    context,
  );
}

/** The section for goods that no card stands for yet: with it the card is made together with its movement. */
export function askForSection(hint: string, context: IntentContext): AssetSection | IntentResult {
  const byName = inOrder(stockSections(context.sections, context.assets), ({ name }) => name);
  const sections = byName.toSorted((one, other) => one.sort_order - other.sort_order);
  const item = stripLeadingUnitWord(hint) || hint;
  if (sections.length === 0) {
    return ask(
      `Позиции «${item}» пока нет на складе. Сначала добавьте позицию «${item}» на склад, чтобы к ней можно было привязать операцию.`,
    );
  }
  const names = sections.slice(0, CHOICES_SHOWN).map(({ name }) => `«${name}»`);
  return answerOrAsk(
    `Позиции «${item}» пока нет на складе. В какой раздел склада её добавить (${names.join(', ')})? Скажите, например: «Добавь позицию ${item} в раздел ${sections[0].name || 'Склад'}», и я сразу заведу её и проведу операцию.`,
    // «создай раздел Крепёж» is an order of its own.
    (words, isExact) =>
      /^(?:создай|заведи)/i.test(words) ? null : oneOf(sections, ({ name }) => [name])(sectionIn(words), isExact),
    context,
  );
}

/** «добавь её в раздел Крепёж» → «Крепёж» */
const sectionIn = (words: string): string =>
  words.replace(/[.!]+$/, '').replace(/^(?:.{0,200}\s)?(?:раздел[еа]?|полк[уеа])\s+/i, '');
