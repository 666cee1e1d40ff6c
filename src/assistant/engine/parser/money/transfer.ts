import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { firstMatch, russian, says } from '../../../../core/text/russianPattern.ts';
import { act, ask, type IntentContext, type IntentResult, isReply } from '../intentTypes.ts';
import { named, shortName } from '../namePattern.ts';
import { CURRENCY_MARK, findCashAccount, moneyUnitOf } from './accounts.ts';
import { saysMoreThanMoney } from './moneyWordings.ts';

const ACCOUNT = '(?:(?:касс[уыае]|счет[аеу]?) )?';
const SUM = `${AMOUNT}${CURRENCY_MARK}`;
const FROM = `(?:со?|из) ${ACCOUNT}${shortName('from')}`;
const TO = `(?:на|в) ${ACCOUNT}${shortName('to', 2, 80, '[^«»",]')}`;
const TRANSFERS = [
  [SUM, FROM, TO],
  [SUM, TO, FROM],
  [FROM, SUM, TO],
  [TO, SUM, FROM],
].map((parts) => russian`^(?:сделай )?(?:переведи|переведь|перевод|перекинь) ${parts.join(' ')}[.!]?$`);
const GOODS = russian`склад|позици|товар|материал|инструмент|\<шт\>`;

/** «переведи 500 с кассы Основная на счёт Сбер», «перекинь со Сбера 500 в кассу» */
export function parseMoneyTransfer(text: string, order: string, context: IntentContext): IntentResult | null {
  const match = firstMatch(order, TRANSFERS);
  const amount = readMoney(match?.groups?.amount);
  if (!match || !amount || says(order, GOODS) || saysMoreThanMoney(order)) return null;

  const from = findCashAccount(context, named(match, 'from'), true);
  if (isReply(from)) return from;
  const to = findCashAccount(context, named(match, 'to'));
  if (isReply(to)) return to;
  if (from.id === to.id) return ask('Это один и тот же счёт.');
  return act(`Перевод ${amount} с «${from.name}» на «${to.name}». Подтверди.`, text, context, [
    'TRANSFER_MONEY',
    {
      from_asset_id: from.id,
      to_asset_id: to.id,
      source_location: from.name,
      target_location: to.name,
      quantity_change: amount,
      unit: moneyUnitOf(order, context),
    },
  ]);
}
