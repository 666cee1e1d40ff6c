/*
 * Sends each proposal down one of three paths, as a new card, a movement or anything else, all
 * against one shared view of the stock. The results are then split into actions and doubts.
 */
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isMovement, isNew } from './cardCalls.ts';
import { withCard, withoutDoubt } from './cardMeant.ts';
import { actionsOf, type Doubt, isDoubt } from './doubt.ts';
import type { KnownStock } from './knownRecords.ts';
import { existingInstead, withoutItsReceipt } from './newCards.ts';
import { wordsOfThings } from './peopleNamed.ts';

/** Each movement and edit with the one card that it means, or the question which one that is. */
export function onKnownCards(
  proposed: readonly ProposedAction[],
  known: KnownStock,
): { actions: ProposedAction[]; doubts: Doubt[] } {
  const created = proposed.filter(isNew);
  const { people = [], assets, sections } = known;
  const ofThings = (text: string) => wordsOfThings(text, people, [...assets, ...sections]);
  // The spread comes first, so that the filtered words replace the full ones; `moved` holds
  // undefined for a proposal without an asset_id.
  const stock = {
    ...known,
    text: ofThings(known.text),
    earlier: ofThings(known.earlier),
    moved: proposed.map(({ payload }) => payload.asset_id),
  };
  const found = proposed.map((action) => {
    if (isNew(action)) return existingInstead(withoutItsReceipt(action, proposed), proposed, stock, known.text);
    if (isMovement(action)) return withCard(action, created, stock);
    // An `entity_id` counts only where `id` is null or undefined: an empty `id` still wins.
    return withoutDoubt(action, action.payload.id ?? action.payload.entity_id, stock);
  });
  return { actions: found.flatMap(actionsOf), doubts: found.filter(isDoubt) };
}
