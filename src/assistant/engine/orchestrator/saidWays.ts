import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { recordsHeard } from './heard.ts';

/** What people say of goods, and what books that. «Забрали» may mean either way, so it stands nowhere here. */
const GOODS: readonly [words: RegExp, ...booked: string[]][] = [
  [russian`\<(?:(?:при|за)вез(?:ли|ла)|поступил|пришло|верну(?:л|ла)\>|(?:за)?купил)`, 'received'],
  [
    russian`\<(?:спи(?:сал|ши)|ушло|выда(?:л|й)|раздал|отгрузи|продал|потрати|израсходова)`,
    ...['issued', 'consumed', 'written_off'],
  ],
  [russian`\<(?:оста(?:лось|лся|лись)|стало|[а-яё]{2,4}считал|взвеси|по факту|теперь \d)`, 'quantity'],
];

/** «Съели», «надоили», but neither «соли» nor «недели» */
const DONE = russian`\<(?:[а-яё]{2,15}(?:[аия]|[згрс])|съе)ли\>`;

/** What may book the goods that somebody speaks of: kinds of movements, or a new balance. Nothing for words that don't tell. */
export function goodsTold(text: string): string[] {
  const heard = GOODS.filter(([words]) => says(text, words));
  // «Съели 2 банки»: some went or came, and nobody has counted the rest.
  const told = heard.length === 0 && says(text, DONE) ? GOODS.slice(0, 2) : heard;
  return told.flatMap(([, ...booked]) => booked);
}

/** «На карту», «из сейфа», but not «в кассе» */
const PLACE = russian`\<(?:(?<to>на|во?)|со?|из) (?<place>(?![а-яё]{2,20}е\>)[а-яё]{3,20}(?: [а-яё]{3,20})?)`;

/** The accounts that money came to or left, as somebody tells it; one place may mean several of them. */
export const accountsTold = (text: string, items: readonly Asset[]): { accounts: Asset[]; comes: boolean }[] => {
  const accounts = items.filter(({ kind }) => kind === 'account');
  return allMatches(text, PLACE)
    .map(({ groups = {} }) => ({ accounts: recordsHeard(accounts, groups.place), comes: Boolean(groups.to) }))
    .filter((place) => place.accounts.length > 0);
};
