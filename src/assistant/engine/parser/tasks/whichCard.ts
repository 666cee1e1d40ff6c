import { cleanQuotedName } from '../../../../core/tasks/materials/parseLines.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { stripLeadingUnitWord } from '../../../../core/text/unitWords.ts';
import { findUniqueAsset, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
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

const WRITTEN_OFF_WORD = /списан/;
const IN_STOCK_WORD = /налич|склад|жив|доступн/;
const WORD_BREAK = /[\s,.:;!?«»()"'—–-]+/;
const TASK_WORDS = new Set('создавай создай задач задачу бери возьми выбираю выбери ставь поставь'.split(' '));

/** Reads the answer to that question: «второй», «UTP», «из списанных». */
export const whichOf =
  <Card extends Candidate & { id: string }>(hits: readonly Card[]): AnswerReader<Card> =>
  (words) =>
    // «выдай 2 лампы со склада на объект» chooses nothing.
    parseStockMoveSentence(words)
      ? null
      : (oneOf(hits, ({ name, section = '' }) => [name, section].filter(Boolean))(words, true) ??
        pickCardFromAnswer(hits, words) ??
        findUniqueAsset(hits, words));

/** The card that an answer chooses; null when it chooses none, or several. */
export function pickCardFromAnswer<Card extends Candidate>(hits: readonly Card[], text: string): Card | null {
  const answer = normalizeText(text);
  if (!answer) return null;
  const pool = byAvailability(hits, answer);
  if (pool.length === 1) return pool[0];

  const names = pool.map((card) => normalizeText(card.name));
  const inSection = pool.filter(({ section }) => section && answer.includes(normalizeText(section)));
  if (inSection.length === 1) return inSection[0];

  for (const word of answer.split(WORD_BREAK)) {
    if (word.length < 2 || TASK_WORDS.has(word)) continue;
    const named = pool.filter((_, index) => names[index].includes(word));
    if (named.length === 1) return named[0];
  }
  const whole = pool.filter((_, index) => names[index].includes(answer) || answer.includes(names[index]));
  return whole.length === 1 ? whole[0] : null;
}

function byAvailability<Card extends Candidate>(hits: readonly Card[], answer: string): readonly Card[] {
  if (WRITTEN_OFF_WORD.test(answer)) return hits.filter(isWrittenOff);
  return IN_STOCK_WORD.test(answer) ? hits.filter((card) => !isWrittenOff(card)) : hits;
}
