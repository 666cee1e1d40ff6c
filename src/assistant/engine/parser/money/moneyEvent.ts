import { isDebt } from '../../../../core/money/ledger.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { assetSectionName, resolveEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { act, type IntentContext } from '../intentTypes.ts';
import { withRoute } from '../stock/askedRoute.ts';
import { moneyKindOf, moneyUnitOf } from './accounts.ts';

const ENDING = '(?:[иь](?:те)?|те|ить|ил[аио]?|ено|ение)?';
/** «Добавь расход», «внесите приход» */
export const RECORD = '(?:(?:запиши|добавь|внеси|оформи|проведи|создай|сделай)(?:те)? )?';
/** Ordered or done; «зачислят» is a plan. */
export const BRINGS = russian`^(?:${RECORD}(?:(?:при|до)ход|поступлени[ея])|оприходуй|(?:пополн|закинь|полож|внеси|зачисл|начисл)${ENDING})\>`;
/** So much is added to many things: these speak of money only beside an account. */
export const ADDS = russian`^(?:(?:добав|запиш)${ENDING}|(?:поступил|пришл)[аои]?)\>`;
export const REPAYS = russian`^(?:погас|погаш|спиш|закрой)${ENDING}\>`;

/** What money is called that somebody hands over. «Выдай аванс 5000» issues no 5,000 pieces. */
export const MONEY_NAME = russian`^(?:(?:пред|до)?оплат|аванс|задат|залог|зарплат|выручк|преми|чаев|сдач|комисси|штраф|налог|взнос|платеж|ден[ье]г|наличн|пенси|стипенди|отпускн|к[еэ]шб[еэ]к|(?:зп|перевод(?:[аы]|ом)?)\>)`;

/** «Выдай банщику 3500»: so many things are hardly handed out to anybody. */
export const LEAST_SUM = 100;

export const OTHER_RECORDS = russian`\<(?:задач|склад|позици|товар|материал|инструмент)`;
export const DEBT_WORD = russian`долг`;

export interface MoneyMovement {
  type: 'received' | 'issued';
  amount: number;
  /** Who pays, or is paid. */
  party: string;
  purpose: string;
}

/** One money movement on a known account, or the question about its places. */
export function moneyEventIntent(text: string, context: IntentContext, movement: MoneyMovement, card: Asset) {
  const { type, amount, party, purpose } = movement;
  const isIncome = type === 'received';
  const outgoing = isDebt(card) ? 'погашение' : 'расход';
  const [source, target] = isIncome ? [party, card.name] : [card.name, party || outgoing];
  // «по кредиту на машину»: the end of the account's own name.
  const aim = nameStems(card.name).includes(nameStems(purpose)) ? '' : purpose;
  const route = resolveEventRoute(type, assetSectionName(card, context.sections) || card.name, source, target);
  const event = withRoute(
    {
      event_type: type,
      quantity_change: amount,
      asset_id: card.id,
      asset_name: card.name,
      unit: moneyUnitOf(text, context),
      ...moneyKindOf(card),
      source_location: route.source,
      target_location: route.target,
      note: [party, aim].filter(Boolean).join(', ') || (isIncome ? '' : outgoing),
    },
    context,
  );
  return act(isDebt(card) ? 'Пишу в долги.' : 'Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', event]);
}
