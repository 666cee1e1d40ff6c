/*
 * Provides the two halves of one exchange: a question about which of several cards is meant, and a
 * reader that picks a card from the answer. Both must get the same cards, or the answer would be
 * matched against others than those asked about.
 */
import { cleanQuotedName } from '../../../../core/tasks/materials/parseLines.ts';
import { stripLeadingUnitWord } from '../../../../core/text/unitWords.ts';
import { sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { tellsMovement } from '../../../../reports/requests/movementRequests.ts';
import { CHOICES_SHOWN, oneOf } from '../answers.ts';
import type { AnswerReader } from '../intentTypes.ts';

const isWrittenOff = ({ status }: Asset): boolean => status === 'written_off';

/** Asks which of several cards is meant, by what sets them apart. */
export function whichCardQuestion(hits: readonly Asset[], needle: string, sections: readonly AssetSection[]): string {
  // Stripping can leave nothing of the needle; the first card's name then stands in, so hits must
  // not be empty.
  const name = stripLeadingUnitWord(cleanQuotedName(needle)) || hits[0].name;
  const writtenOff = hits.filter(isWrittenOff).length;
  const shelves = new Set(hits.map((card) => sectionNameById(sections, card.section_id)).filter(Boolean));
  // Written-off cards matter only beside available ones: one of two asks this, two of two fall
  // through to the checks below.
  if (writtenOff > 0 && writtenOff < hits.length) return `${name} есть в наличии и в списанных. Какой брать?`;
  if (shelves.size > 1) return `${name} в нескольких разделах. Какой брать?`;
  const names = [...new Set(hits.map((card) => card.name))];
  const candidates = names.length > 1 ? `: ${names.slice(0, CHOICES_SHOWN).join(', ')}` : '';
  return `${name} есть в нескольких карточках${candidates}. Какой брать?`;
}

/** Reads the answer to that question: «второй», «UTP», «из гаража», «из списанных». */
export const whichOf =
  (hits: readonly Asset[], sections: readonly AssetSection[] = []): AnswerReader<Asset> =>
  (words) => {
    // «выдай 2 лампы со склада на объект» chooses nothing.
    if (tellsMovement(words)) return null;
    const states = (card: Asset) => (isWrittenOff(card) ? ['списанные'] : ['наличие', 'склад']);
    const namesOf = (card: Asset) => [card.name, sectionNameById(sections, card.section_id) ?? '', ...states(card)];
    // Cards without a known section yield an empty name, which is dropped before matching.
    return oneOf(hits, (card) => namesOf(card).filter(Boolean))(words, false);
  };
