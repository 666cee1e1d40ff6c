import { DEFAULT_CURRENCY } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import { ACCOUNT_WORD } from '../../../../core/money/ledger.ts';
import { newUuid } from '../../../../core/records/ids.ts';
import { capitalize } from '../../../../core/text/normalizeText.ts';
import { firstMatch, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { act, type IntentContext, type IntentResult, isReply } from '../intentTypes.ts';
import { isRecipient } from '../stock/recipient.ts';
import { findCashAccount, findMoneyAccount, moneyUnitOf } from './accounts.ts';
import { ADDS, BRINGS, DEBT_WORD, moneyEventIntent, OTHER_RECORDS, REPAYS } from './moneyEvent.ts';
import { comesTo, leavesFrom, type MoneyPhrase, readSum, type SpokenSum } from './spokenSum.ts';

/** «внеси 5000 в долги Орлов», «погаси долг 300 по Семёнову с кассы» */
export function parseDebtMovement(text: string, order: string, context: IntentContext): IntentResult | null {
  if (!says(order, DEBT_WORD) || says(order, OTHER_RECORDS)) return null;
  const verb = firstMatch(order, [REPAYS, BRINGS, ADDS]);
  const sum = verb && readSum(textAfter(verb), context.assets);
  if (!sum) return null;
  return says(order, REPAYS) ? repayDebt(text, sum, context) : addToDebt(text, sum, context);
}

const namesDebt = ({ preposition }: MoneyPhrase): boolean => /^(?:|по|перед)$/.test(preposition);
const nameOf = (phrases: readonly MoneyPhrase[]): string =>
  phrases
    .map(({ said }) => said)
    .join(' ')
    .replace(ACCOUNT_WORD, '');
const purposeOf = (phrases: readonly MoneyPhrase[]): string => phrases.map(({ said }) => said).join(', ');

function repayDebt(text: string, { amount, phrases }: SpokenSum, context: IntentContext): IntentResult {
  const source = phrases.find(leavesFrom);
  const payer = source && findCashAccount(context, source.said, true);
  if (isReply(payer)) return payer;
  const debt = findMoneyAccount(context, nameOf(phrases.filter(namesDebt)), 'debt');
  if (isReply(debt)) return debt;
  if (!payer) {
    const purpose = purposeOf(phrases.filter((phrase) => !namesDebt(phrase)));
    return moneyEventIntent(text, context, { type: 'issued', amount, party: '', purpose }, debt, 'debt');
  }
  return act(`Выплата ${amount} с «${payer.name}» по долгу «${debt.name}». Подтверди.`, text, context, [
    'PAY_DEBT',
    {
      quantity_change: amount,
      unit: moneyUnitOf(text, context),
      debt_asset_id: debt.id,
      debt_name: debt.name,
      cash_asset_id: payer.id,
      cash_name: payer.name,
    },
  ]);
}

function addToDebt(text: string, { amount, phrases }: SpokenSum, context: IntentContext): IntentResult | null {
  const place = phrases.find((phrase) => comesTo(phrase) && says(phrase.said, /^долг/i));
  if (!place) return null;
  // «добавь в долги 3000 Марине»
  const isCreditor = ({ preposition, said }: MoneyPhrase) =>
    !preposition && isRecipient(said.split(' '), context.people);
  const named = [place, ...phrases.filter(isCreditor)];
  const others = phrases.filter((phrase) => !named.includes(phrase));
  const name = nameOf(named);
  // «в кассу в долг от Марины» tells of an account and of somebody else's debt.
  if (others.some(({ preposition, said }) => (!name && preposition === 'от') || says(said, ACCOUNT_WORD))) return null;
  const debt = findMoneyAccount(context, name, 'debt');
  if (!isReply(debt)) {
    const movement = { type: 'received', amount, party: '', purpose: purposeOf(others) } as const;
    return moneyEventIntent(text, context, movement, debt, 'debt');
  }
  if (debt.awaitsAnswer) return debt;
  // A new debt has no place for more than its name.
  return others.length > 0 ? null : newDebtIntent(text, context, amount, capitalize(name || 'Долги'));
}

function newDebtIntent(text: string, context: IntentContext, amount: number, name: string): IntentResult {
  const ref = `new-debt-${newUuid()}`;
  const unit = moneyUnitOf(text, context);
  return act(
    `Завожу долг «${name}» на ${formatMoney(amount, context.currency ?? DEFAULT_CURRENCY)}.`,
    text,
    context,
    [
      'CREATE_ASSET_DRAFT',
      { client_ref: ref, name, quantity: 0, unit, category: 'Обязательство', asset_kind: 'debt', status: 'available' },
    ],
    [
      'CREATE_INVENTORY_EVENT_DRAFT',
      {
        asset_ref: ref,
        asset_name: name,
        event_type: 'received',
        quantity_change: amount,
        unit,
        asset_kind: 'debt',
        source_location: '',
        target_location: name,
      },
    ],
  );
}
