import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { assetSectionName, resolveEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { act, type IntentContext, type IntentResult, isReply } from '../intentTypes.ts';
import { withRoute } from '../stock/askedRoute.ts';
import { type MoneyKind, moneyUnitOf } from './accounts.ts';

const ENDING = '(?:[иь](?:те)?|те|ить|ил[аио]?|ено|ение)?';
/** Ordered or done; «зачислят» is a plan. */
export const BRINGS = russian`^(?:(?:запиши )?(?:приход|поступлени[ея])|оприходуй|(?:пополн|закинь|полож|внеси|зачисл|начисл)${ENDING})\>`;
/** So much is added to many things: these speak of money only beside an account. */
export const ADDS = russian`^(?:(?:добав|запиш)${ENDING}|(?:поступил|пришл)[аои]?)\>`;
export const REPAYS = russian`^(?:погас|погаш|спиш|закрой)${ENDING}\>`;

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
export function moneyEventIntent(
  text: string,
  context: IntentContext,
  { type, amount, party, purpose }: MoneyMovement,
  card: Asset,
  kind: MoneyKind,
): IntentResult {
  const isIncome = type === 'received';
  const outgoing = kind === 'debt' ? 'погашение' : 'расход';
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
      asset_kind: kind,
      source_location: route.source,
      target_location: route.target,
      note: [party, aim].filter(Boolean).join(', ') || (isIncome ? '' : outgoing),
    },
    context,
  );
  if (isReply(event)) return event;
  return act(kind === 'debt' ? 'Пишу в долги.' : 'Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', event]);
}
