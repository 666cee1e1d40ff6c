import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection } from '../../../../core/warehouse/findAssets.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { guessed, isDoubt, joined, type Outcome } from './doubt.ts';
import type { HeardRecords, KnownStock } from './knownRecords.ts';
import { SHELF } from './saidKind.ts';

const NEW_SHELF = russian`\<${SHELF}\>`;

/** «Заведи полку Аксессуары, туда 12 сумок» as the new card alone */
export function withNewShelf(action: ProposedAction, { text, sections }: KnownStock): ProposedAction[] {
  const name = trimText(action.payload.section_name);
  const isNew = name && !findSection(sections, name) && says(text, NEW_SHELF);
  return isNew ? [{ ...action, type: 'CREATE_ASSET_SECTION_DRAFT', payload: { name } }, action] : [action];
}

const SHELVES_SHOWN = 10;

/** «Отдали в ремонт» as the shelf «Ремонт»: one that nobody has made holds nothing. */
export function onKnownShelves(outcome: Outcome, { sections, callTypes }: HeardRecords): Outcome {
  if (isDoubt(outcome) || callTypes.includes('CREATE_ASSET_SECTION_DRAFT')) return outcome;
  return joined(outcome.map((action) => onKnownShelf(action, sections)));
}

function onKnownShelf(action: ProposedAction, sections: KnownStock['sections']): Outcome {
  const { section_name, ...others } = action.payload;
  const name = trimText(section_name);
  // «Бетономешалку перевезли на Заречную» as a note that says «Заречная»
  const place = name || others.section_id ? null : findSection(sections, trimText(others.description));
  if (action.type === 'UPDATE_ASSET_DRAFT' && place) {
    const { description: _, ...rest } = others;
    return [{ ...action, payload: { ...rest, section_name: place.name } }];
  }
  if (action.type !== 'UPDATE_ASSET_DRAFT' || !name || others.section_id || findSection(sections, name))
    return [action];
  const known = sections.slice(0, SHELVES_SHOWN).map((shelf) => `«${shelf.name}»`);
  const hint = `полки «${name}» нет, есть ${known.join(', ')}`;
  return changedFields(others).length > 0
    ? [guessed({ ...action, payload: others }, hint)]
    : { ask: `Полки «${name}» нет. Куда положить?`, hint };
}
