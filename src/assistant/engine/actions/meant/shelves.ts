import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed, isDoubt, joined, type Outcome } from './doubt.ts';
import { saysAll } from './heard.ts';
import type { HeardRecords, KnownStock } from './knownRecords.ts';
import { SHELF } from './saidKind.ts';
import { names } from './spokenAmounts.ts';
import { STAYS, tellsOfDeed } from './spokenMovement.ts';

const NEW_SHELF = russian`\<${SHELF}\>`;

/** «Заведи полку Аксессуары, туда 12 сумок» as the new card alone */
export function withNewShelf(action: ProposedAction, { text, sections }: KnownStock): ProposedAction[] {
  const name = trimText(action.payload.section_name);
  const isNew = name && !findSection(sections, name) && says(text, NEW_SHELF);
  return isNew ? [{ ...action, type: 'CREATE_ASSET_SECTION_DRAFT', payload: { name } }, action] : [action];
}

/** «На кухне» is the shelf «Кухня», and «в боксе у окна» says more than «Бокс». */
function shelfAt(place: string, sections: KnownStock['sections']): AssetSection | null {
  // «р1 Кухня»
  const bare = place.replace(/^(?:на|во?|из|со?|\p{L}\d{1,5}) /iu, '');
  return findSection(sections, place) ?? findSection(sections, bare);
}

/** What lies «у Руслана в машине» is in the «Машина Руслана», too. */
export function shelfCalled(place: string, sections: KnownStock['sections']): AssetSection | null {
  const named = sections.filter(({ name }) => saysAll(place, name));
  return shelfAt(place, sections) ?? (named.length === 1 ? named[0] : null);
}

const WRITES_NOTE = russian`\<(?:описани|примечани|заметк|пометк)`;
const AT_PLACE = russian`^(?:(?<before>[^,.;]{2,60}) )?(?<place>(?:на|во?) [^,.;]{2,40})[.!]?$`;

/** «Генератор отвезли в гараж» as the note «отвезли в гараж»: where a thing lies is its shelf, and no text. */
export function withShelfTold(action: ProposedAction, { text, assets, sections }: KnownStock): ProposedAction {
  const { description, ...others } = action.payload;
  const card = assets.find(({ id }) => id === others.id);
  if (action.type !== 'UPDATE_ASSET_DRAFT' || !card || says(text, WRITES_NOTE) || isOfPart(text, card)) return action;
  const note = trimText(description);
  const { before = '', place = note } = note.match(AT_PLACE)?.groups ?? {};
  const isOnlyPlace = before.split(' ').every((word) => !word || tellsWhere(word) || names(word, card.name));
  const shelf = isOnlyPlace && place ? shelfAt(place, sections) : null;
  const given = others.section_id ?? others.section_name;
  if (!shelf || (given && given !== shelf.id && given !== shelf.name)) return action;
  return { ...action, payload: { section_name: shelf.name, ...others } };
}

/** «У станка чехол в подвале»: the machine itself is where it was. */
function isOfPart(text: string, { name }: Asset): boolean {
  const words = text.split(/\s+/);
  return words.some(
    // «Машинка для стрижки» is a name.
    (word, at) =>
      OF.test(word) && !names(words[at - 1], name) && words.slice(at + 1, at + 3).some((next) => names(next, name)),
  );
}
const OF = /^(?:у|от|для|ко?)$/i;

const tellsWhere = (word: string): boolean => says(word, STAYS) || tellsOfDeed(word);

const SHELVES_SHOWN = 10;

/** «Отдали в ремонт» as the shelf «Ремонт»: one that nobody has made holds nothing. */
export function onKnownShelves(outcome: Outcome, { sections, callTypes }: HeardRecords): Outcome {
  if (isDoubt(outcome) || callTypes.includes('CREATE_ASSET_SECTION_DRAFT')) return outcome;
  return joined(outcome.map((action) => onKnownShelf(action, sections)));
}

function onKnownShelf(action: ProposedAction, sections: KnownStock['sections']): Outcome {
  const { section_name, ...others } = action.payload;
  const name = trimText(section_name);
  if (action.type !== 'UPDATE_ASSET_DRAFT' || !name || others.section_id || findSection(sections, name))
    return [action];
  const known = sections.slice(0, SHELVES_SHOWN).map((shelf) => `«${shelf.name}»`);
  const hint = `полки «${name}» нет, есть ${known.join(', ')}`;
  return changedFields(others).length > 0
    ? [guessed({ ...action, payload: others }, hint)]
    : { ask: `Полки «${name}» нет. Куда положить?`, hint };
}
