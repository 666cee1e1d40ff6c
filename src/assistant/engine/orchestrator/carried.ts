import { russian, says } from '../../../core/text/russianPattern.ts';
import type { ProposedAction } from './requestTypes.ts';
import type { Answer } from './said.ts';
import { saysAgain } from './sameOrder.ts';

/** «Верни», «унесли назад» */
const BACK = russian`\<(?:верн[а-яё]{1,4}|возвра[а-яё]{2,6}|назад|обратно|на место)\>`;

/** Whether goods are carried to where they come from, though nobody has named a shelf: «2 дрели переехали», «ещё 5 туда же». */
export function isCarriedAmiss({ payload }: ProposedAction, { said, records }: Pick<Answer, 'said' | 'records'>) {
  const { asset_id, source_location: source, target_location: target } = payload;
  const item = records.assets.find(({ id }) => id === asset_id);
  const home = records.named.find(({ id }) => id === item?.section_id)?.name;
  const carried = records.events.filter((one) => one.event_type === 'transferred' && one.asset_id === asset_id);
  const [last] = carried.sort((one, other) => other.created_at.localeCompare(one.created_at));
  if (last && saysAgain(said.text)) return source === last.target_location;
  if (says(said.text, BACK)) return source === home;
  return target === home && !carried.some((one) => one.target_location === source);
}
