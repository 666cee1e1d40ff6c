/*
 * Builds the question to ask when an item's name leads to no single card: which of the matches is
 * meant, or, with no match, which section a new card should go to. It changes nothing itself; the
 * reply waits for the user's next message.
 */
import { stripLeadingUnitWord } from '../../../core/text/matchNames.ts';
import { sectionNameById } from '../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../core/warehouse/warehouseTypes.ts';
import { ask, type IntentResult } from './intentTypes.ts';

/**
 * Limits matches and sections alike, so a long list is cut without notice.
 */
const NAMES_SHOWN = 4;

/** The answer to an item that fits several cards, or none. */
export function assetNotFoundReply(
  hint: string,
  matches: readonly Pick<Asset, 'name' | 'section_id'>[],
  sections: readonly Pick<AssetSection, 'id' | 'name'>[],
): IntentResult {
  if (matches.length > 0) {
    // When the matches share one name, only the shelf tells them apart: «Поднос (Кухня), Поднос
    // (Витрина)». With different names the shelf is left out.
    const isOneArticle = new Set(matches.map(({ name }) => name)).size === 1;
    const names = matches.slice(0, NAMES_SHOWN).map(({ name, section_id }) => {
      const shelf = isOneArticle && sectionNameById(sections, section_id);
      return shelf ? `${name} (${shelf})` : name;
    });
    return ask(`Какая позиция: ${names.join(', ')}?`);
  }
  // A hint that is nothing but a unit word would be stripped to an empty name, so the hint itself
  // is used then.
  const item = stripLeadingUnitWord(hint) || hint;
  if (sections.length === 0) {
    return ask(
      `Позиции «${item}» пока нет на складе. Сначала добавьте позицию «${item}» на склад, чтобы к ней можно было привязать операцию.`,
    );
  }
  const names = sections.slice(0, NAMES_SHOWN).map(({ name }) => `«${name}»`);
  return ask(
    `Позиции «${item}» пока нет на складе. В какой раздел склада её добавить (${names.join(', ')})? Скажите, например: «Добавь позицию ${item} в раздел ${sections[0].name || 'Склад'}», и я сразу заведу её и проведу операцию.`,
  );
}
