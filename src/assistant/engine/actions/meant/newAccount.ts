import { nameStems } from '../../../../core/text/matchNames.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { kindFromWords } from '../../../../core/warehouse/kindFromWords.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { MONEY_CATEGORIES, moneyAssetKind } from '../moneyAssetKind.ts';
import { CREATE } from './cardCalls.ts';
import { owes } from './whoPays.ts';

/** «Заведи нам новый счёт», «запиши этот долг» */
const ORDERED = russian`\<(?:заве(?:д|ст)|созда|откр|добав|запиш|нов(?:ый|ая|ое|ую))[а-яё]{0,4} (?:(?:[а-яё]{1,20}(?:ый|ий|ой|ую|ая|ое)|этот|нам|мне|еще|один|одну) ){0,3}(?<what>[а-яё]{3,20})`;
const QUOTED = /[«"„](?<name>[^«»"“”„]{1,60})[»"“”]/;
/** What a record is, and no part of its name. */
const KIND = russian`^(?:счет|касса|кошелек|копилка|фонд|бюджет|долг|позиция|товар) `;
const OTHER_CATEGORY = russian`\<категори`;

/** A new account or debt is of the kind that was ordered, has its usual category and the name that was quoted. */
export function newAsOrdered(action: ProposedAction, text: string): ProposedAction {
  if (action.type !== CREATE) return action;
  const { payload } = action;
  const [what = '', quoted = ''] = [text.match(ORDERED)?.groups?.what, text.match(QUOTED)?.groups?.name];
  const given = trimText(payload.name);
  // «Счёт «Сборы»» is called «Сборы».
  const name = quoted && nameStems(given.replace(KIND, '')) === nameStems(quoted) ? quoted : given;
  const ordered = kindFromWords({ name: what });
  const sent = moneyAssetKind(payload);
  const isDebt = ordered === 'debt' || kindFromWords({ name: given }) === 'debt' || owes(text);
  const kind = ordered === 'account' ? 'cash' : isDebt && (sent || ordered === 'debt') ? 'debt' : sent;
  if (!kind) return { ...action, payload: { ...payload, name } };
  const category = says(text, OTHER_CATEGORY) ? payload.category : MONEY_CATEGORIES[kind];
  return { ...action, payload: { ...payload, name, category, asset_kind: kind } };
}
