import { cleanQuotedName } from '../../../../core/tasks/materials/parseLines.ts';
import { stripLeadingUnitWord } from '../../../../core/text/unitWords.ts';
import { sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { parseStockMoveSentence } from '../../requests/stockMove.ts';
import { CHOICES_SHOWN, oneOf } from '../answers.ts';
import type { AnswerReader } from '../intentTypes.ts';

type Candidate = Pick<Asset, 'name' | 'status'> & { section?: string };

export const withSections = (hits: readonly Asset[], sections: readonly AssetSection[]) =>
  hits.map((card) => ({ ...card, section: sectionNameById(sections, card.section_id) }));

const isWrittenOff = ({ status }: Candidate): boolean => status === 'written_off';

/** Asks which of several cards is meant, by what sets them apart. */
export function whichCardQuestion(hits: readonly Candidate[], needle: string): string {
  const name = stripLeadingUnitWord(cleanQuotedName(needle)) || hits[0]?.name || 'позицию';
  const writtenOff = hits.filter(isWrittenOff).length;
  const sections = new Set(hits.map(({ section }) => section).filter(Boolean));
  if (writtenOff > 0 && writtenOff < hits.length) return `${name} есть в наличии и в списанных. Какой брать?`;
  if (sections.size > 1) return `${name} в нескольких разделах. Какой брать?`;
  const names = [...new Set(hits.map((card) => card.name))];
  const candidates = names.length > 1 ? `: ${names.slice(0, CHOICES_SHOWN).join(', ')}` : '';
  return `${name} есть в нескольких карточках${candidates}. Какой брать?`;
}

/** Reads the answer to that question: «второй», «UTP», «из гаража», «из списанных». */
export const whichOf =
  <Card extends Candidate>(hits: readonly Card[]): AnswerReader<Card> =>
  (words) =>
    // «выдай 2 лампы со склада на объект» chooses nothing.
    parseStockMoveSentence(words)
      ? null
      : oneOf(hits, (card) => {
          const states = isWrittenOff(card) ? ['списанные'] : ['наличие', 'склад'];
          return [card.name, ...(card.section ? [card.section] : []), ...states];
        })(words, false);
