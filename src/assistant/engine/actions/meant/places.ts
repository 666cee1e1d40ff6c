import { normalizeText, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { firstMatch, russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import type { KnownStock } from './knownRecords.ts';
import { peopleNamed } from './peopleNamed.ts';
import { type Direction, hasTakenOneself, saidDirections } from './spokenMovement.ts';
import { saysTheyDid } from './stillToCome.ts';

const DESTINATIONS = [
  russian`(?:^| )(?:на|во?|для) (?<place>[^\d,.!?]{2,80})[.!]?$`,
  russian`\<(?:на|для) (?<place>[а-яё]{3,20}) (?:мы )?(?:ушл|ушел|пошл|пошел|взял|выдал|отдал|расход|потрат)`,
];
const MOST_WORDS = 4;
const SOLD = russian`\<(?:рас)?прода(?:л|н|ж)`;

/** Where goods go that nobody has got. */
export const USED = 'Расход';

/** «На новую кухню» → «новая кухня» */
const asCalled = (word: string): string =>
  word
    .replace(/([ую])ю$/, (_, before) => (before === 'у' ? 'ая' : 'яя'))
    .replace(/у$/, 'а')
    .replace(/ю$/, 'я');

/** Where goods went by the user's own words; empty when they don't say it. */
function saidTarget(text: string): string {
  if (says(text, SOLD)) return 'Продажа';
  const place = firstMatch(numeralsToDigits(text), DESTINATIONS)?.groups?.place ?? '';
  const words = place.split(' ');
  if (words.length > MOST_WORDS) return '';
  // «На костёр забрали», but «в торговый отдел»
  const last = words.at(-1) ?? '';
  const isVerb = words.length > 1 && (saidDirections(last).length > 0 || saysTheyDid(last));
  return words
    .slice(0, isVerb ? -1 : undefined)
    .map(asCalled)
    .join(' ');
}

/** «Роман забрал канистру»: the one colleague whom the words name, or who is speaking. */
function personSaid({ text, people = [], speaker = '' }: KnownStock): string {
  const said = peopleNamed(text, people);
  if (said.length === 0 && hasTakenOneself(text)) return speaker;
  return said.length === 1 ? said[0] : '';
}

const ORDER_TO_WRITE_OFF = russian`\<спи(?:са|ш)`;
const CLAUSE = /(?:[,:;()]|\s[–—-])\s|[).]+$/;

/** «Спиши 2 кило сахара, отсырел» tells the reason beside the order; «Пылесос сгорел» is one. */
const saidReason = (text: string): string =>
  says(text, ORDER_TO_WRITE_OFF)
    ? (text
        .split(CLAUSE)
        .map(trimText)
        .find((words) => words.length >= 3 && !says(words, ORDER_TO_WRITE_OFF)) ?? '')
    : trimText(text);

/** The place that a movement names and that is no shelf: somebody who took the goods, a site, a car. */
export function outsidePlace({ target_location }: ActionPayload, { sections }: Pick<KnownStock, 'sections'>): string {
  const place = trimText(target_location);
  return place && !findSection(sections, place) && !/^склад/.test(normalizeText(place)) ? place : '';
}

/** What a movement of this card still has to say, from its shelf and from the user's words. */
export function placesOf(type: Direction, card: Asset, given: ActionPayload, stock: KnownStock): ActionPayload {
  const shelf = sectionNameById(stock.sections, card.section_id) ?? '';
  switch (type) {
    case 'received':
      return { target_location: shelf };
    case 'issued':
      return {
        source_location: shelf,
        // «Ушло 10 кг картошки»: nobody has got it.
        target_location: outsidePlace(given, stock) || saidTarget(stock.text) || personSaid(stock) || USED,
      };
    default:
      return { source_location: shelf, note: trimText(given.note) || saidReason(stock.text) };
  }
}
