/*
 * Turns an order to move money from one account to another into a TRANSFER_MONEY action. The
 * opening verb is cut off, readSum splits what is left into a sum and phrases, and the preposition
 * of each phrase marks it as source or target. Both accounts must be found and must differ before
 * the action is built.
 */
import { russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { act, ask, type IntentContext, type IntentResult } from '../intentTypes.ts';
import { findCashAccount, moneyUnitOf } from './accounts.ts';
import { OTHER_RECORDS } from './moneyEvent.ts';
import { comesTo, leavesFrom, readSum } from './spokenSum.ts';

const TRANSFER = russian`^(?:сделай )?(?:перевед[иь](?:те)?|перевод|перекинь(?:те)?)\>`;

/** «переведи 500 с кассы Основная на счёт Сбер», «перекинь со Сбера 500 в кассу» */
export function parseMoneyTransfer(text: string, order: string, context: IntentContext): IntentResult | null {
  const verb = order.match(TRANSFER);
  const sum = verb && !says(order, OTHER_RECORDS) ? readSum(textAfter(verb), context.assets) : null;
  const source = sum?.phrases.find(leavesFrom);
  const target = sum?.phrases.find(comesTo);
  // A transfer has no place for a third phrase: «500 с кассы на счёт за аренду» has three, so it
  // is not read here.
  if (!sum || !source || !target || sum.phrases.length > 2) return null;

  const from = findCashAccount(context, source.said, true);
  const to = findCashAccount(context, target.said);
  if (from.id === to.id) return ask('Это один и тот же счёт.');
  return act(`Перевод ${sum.amount} с «${from.name}» на «${to.name}». Подтверди.`, text, context, [
    'TRANSFER_MONEY',
    {
      from_asset_id: from.id,
      to_asset_id: to.id,
      source_location: from.name,
      target_location: to.name,
      quantity_change: sum.amount,
      unit: moneyUnitOf(order, context),
    },
  ]);
}
