import { DEFAULT_CURRENCY } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import { newUuid } from '../../../../core/records/ids.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { capitalize } from '../../../../core/text/normalizeText.ts';
import { allMatches, firstMatch, russian, says } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { assetSectionName, resolveEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import { findAssets } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { agreement } from '../answers.ts';
import {
  act,
  answerOrAsk,
  ask,
  asProposal,
  type IntentContext,
  type IntentResult,
  isReply,
  PASS,
  type ParserStep,
} from '../intentTypes.ts';
import { withRoute } from '../stock/askedRoute.ts';
import { recipientAt } from '../stock/recipient.ts';
import {
  CURRENCY_MARK,
  FURTHER_PART,
  findCashAccount,
  findMoneyAccount,
  type MoneyKind,
  moneyUnitOf,
} from './accounts.ts';
import { type MoneyOrder, readMoneyOrder } from './moneyWordings.ts';
import { parseMoneyTransfer } from './transfer.ts';

const OTHER_RECORDS = russian`задач|склад|позици|товар|материал|инструмент`;
const CASH_WORD = russian`касс|бюджет|счет`;
const MONEY_WORD = russian`касс|бюджет|счет|руб|₽|приход|расход`;
const DEBT_WORD = russian`долг`;

function readCashOrder(order: string, context: IntentContext): MoneyOrder | null {
  if (says(order, OTHER_RECORDS) || (says(order, DEBT_WORD) && !says(order, CASH_WORD))) return null;
  const read = readMoneyOrder(order, 'cash');
  // «внеси 500 на Сбер»: the account's own name says as much as a word for money.
  const namesMoney = says(order, MONEY_WORD) || (read?.name && !isReply(findCashAccount(context, read.name)));
  const found = namesMoney ? read : null;
  // «расход 500 с кассы на погашение долга» would leave the debt as it was.
  const paysDebt = found?.type === 'issued' && says(`${found.name} ${found.purpose}`, DEBT_WORD);
  return paysDebt ? null : found;
}

/** Income or expense of a cash account. */
function parseCashMovement(text: string, spoken: string, context: IntentContext): IntentResult | null {
  const order = sayingToWhom(spoken, context);
  const found = readCashOrder(order, context);
  if (!found) return null;
  if (namesTwoAccounts(order, context)) return ask(SAY_TRANSFER);
  const paysOut = found.type === 'issued';
  const find = (name: string) => findCashAccount(context, name, paysOut);
  const account = find(`${found.accountWord} ${found.name}`.trim());
  if (!isReply(account)) return moneyEventIntent(text, order, context, found, account, 'cash');
  if (says(found.name, FURTHER_PART)) return null;

  // «расход 500 руб на бензин»: no such account, so this is what the money went on.
  const isPurpose = paysOut && !found.accountWord && order.includes(` на ${found.name}`);
  const begun = isPurpose ? null : accountAtStart(found, find);
  if (begun) {
    const told = { ...found, purpose: begun.purpose };
    return asProposal(moneyEventIntent(text, order, context, told, begun.account, 'cash'));
  }
  const payer = isPurpose ? find('') : account;
  if (isReply(payer)) return payer;
  return moneyEventIntent(text, order, context, { ...found, purpose: found.name }, payer, 'cash');
}

/** «на карту предоплата»: behind the account most likely stands what the money is. */
function accountAtStart({ accountWord, name, purpose }: MoneyOrder, find: (name: string) => Asset | IntentResult) {
  const words = name.split(/\s+/);
  for (let end = words.length - 1; end > 0; end -= 1) {
    const account = find(`${accountWord} ${words.slice(0, end).join(' ')}`.trim());
    const rest = words.slice(end).join(' ');
    if (!isReply(account)) return { account, purpose: [rest, purpose].filter(Boolean).join(', ') };
  }
  return null;
}

const PAYS_OUT = russian`^(?:запиши )?(?:расход|выплати|оплати|сними)`;

/** «выплати 5000 с кассы Рустаму»: the member at the end is no part of the account's name. */
function sayingToWhom(order: string, { people }: IntentContext): string {
  const words = order.replace(/[.!\s]+$/, '').split(' ');
  const at = recipientAt(words, people);
  const isSaid = at < 0 || !says(order, PAYS_OUT) || /^кому$/i.test(words[at - 1]);
  return isSaid ? order : [...words.slice(0, at), 'кому', ...words.slice(at)].join(' ');
}

const SAY_TRANSFER = 'Если это перевод между счетами, скажите так: «переведи 500 с кассы на Сбер».';
const PLACE = russian` (?:со?|из|во?|на) (?<place>[^\d,.!]{2,60}?)(?= (?:со?|из|во?|на|за|от|для) | ?\d|[,.!]|$)`;

/** «сними 500 со Сбера в кассу» is neither an income nor an expense. */
function namesTwoAccounts(order: string, context: IntentContext): boolean {
  const places = allMatches(order, PLACE);
  if (places.length < 2) return false;
  const accounts = places
    .map(({ groups }) => findCashAccount(context, groups?.place ?? ''))
    .filter((found) => !isReply(found));
  return new Set(accounts).size > 1;
}

/** Income or repayment of a debt. */
function parseDebtMovement(text: string, order: string, context: IntentContext): IntentResult | null {
  const found = says(order, DEBT_WORD) && !says(order, OTHER_RECORDS) && readMoneyOrder(order, 'debt');
  if (!found) return null;
  const paid = found.type === 'issued' ? payFromAccount(text, order, found, context) : null;
  if (paid) return paid;
  const account = findMoneyAccount(context, found.name || found.accountWord, 'debt');
  if (!isReply(account)) return moneyEventIntent(text, order, context, found, account, 'debt');
  if (found.type === 'issued' || account.say.startsWith('Какой долг')) return account;
  if (says(found.name, FURTHER_PART)) return null;
  return newDebtIntent(text, context, found.amount, found.name);
}

const FROM_ACCOUNT = russian` (?:со?|из) (?<account>[^\d,.!]{2,60})[.!]{0,3}$`;
const DEBT_BEFORE = russian`^(?<debt>.{2,60}) (?:со?|из) `;

/** «погаси долг 300 с кассы», «погаси долг 300 по Семёнову с кассы»: the money leaves an account, and the debt goes down. */
function payFromAccount(
  text: string,
  order: string,
  { amount, name }: MoneyOrder,
  context: IntentContext,
): IntentResult | null {
  const account = order.match(FROM_ACCOUNT)?.groups?.account;
  const payer = account ? findCashAccount(context, account, true) : null;
  if (!payer || (isReply(payer) && !payer.awaitsAnswer)) return null;
  if (isReply(payer)) return payer;
  const named = name === account ? '' : (name.match(DEBT_BEFORE)?.groups?.debt ?? name);
  const debt = findMoneyAccount(context, named, 'debt');
  if (isReply(debt)) return debt;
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

function newDebtIntent(text: string, context: IntentContext, amount: number, given: string): IntentResult {
  const name = newDebtAccountName(given, 'Долги');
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

function newDebtAccountName(text: string, fallback: string): string {
  const name = text
    .replace(/[«»"]/g, '')
    .trim()
    .replace(/^(?:мне|пожалуйста)\s+/i, '');
  return capitalize(name || fallback);
}

const PARTY = '[«"]?(?<party>[^\\d»",.!?]{2,40}?)(?= (?:на|в|за|для|кому|по) | ?\\d|[»",.!?]|$)';
const PAYER = russian`\<от (?:кого )?${PARTY}`;
const RECIPIENT = russian` (?:кому|для) ${PARTY}`;

/** One money movement on a known account, or the question about its places. */
function moneyEventIntent(
  text: string,
  order: string,
  context: IntentContext,
  { type, amount, purpose }: MoneyOrder,
  card: Asset,
  kind: MoneyKind,
): IntentResult {
  const isIncome = type === 'received';
  const party = order.match(isIncome ? PAYER : RECIPIENT)?.groups?.party.trim() ?? '';
  const outgoing = kind === 'debt' ? 'погашение' : 'расход';
  const [source, target] = isIncome ? [party, card.name] : [card.name, party || outgoing];
  // «по кредиту на машину»: the end of the account's own name.
  const aim = nameStems(card.name).includes(nameStems(purpose)) ? '' : purpose;
  const told = aim.includes(party) ? aim : [party, aim].filter(Boolean).join(', ');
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
      note: told || (isIncome ? '' : outgoing),
    },
    context,
  );
  if (isReply(event)) return event;
  return act(kind === 'debt' ? 'Пишу в долги.' : 'Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', event]);
}

const FLOW = '(?<flow>расход|приход)';
const CURRENCY = `(?<currency>${CURRENCY_MARK})`;
const PURPOSE =
  '(?:(?:на|за) )?(?<what>(?!(?:со?|из|на|за|по|от|для|к|у|во?|р|руб[а-яё]{0,4})\\>)[а-яё](?:(?! (?:со?|из) )[а-яё ]){2,60}?)';
const PLACE_BEHIND =
  '(?<place> (?<preposition>со?|из|на|во?) (?<account>(?:(?! (?:со?|из|на|во?) )[^\\d,]){2,40}))?[.!]?$';
const FOR_PURPOSE = [
  russian`^${FLOW} ${AMOUNT}${CURRENCY} (?!${UNIT_WORD})${PURPOSE}${PLACE_BEHIND}`,
  russian`^${FLOW} ${PURPOSE} ${AMOUNT}${CURRENCY}${PLACE_BEHIND}`,
];

/** «расход 2300 продукты»: without a currency the number might count goods, and «приход 20 кружек» surely does. */
export const recordPurpose: ParserStep = ({ text, order }, context) => {
  const {
    flow,
    amount,
    currency,
    what,
    place = '',
    preposition,
    account,
  } = firstMatch(order, FOR_PURPOSE)?.groups ?? {};
  if (!what) return PASS;
  // «такси в аэропорт» names no account.
  const isAccount = /^(?:со?|из)$/i.test(preposition ?? '') || (account && !isReply(findCashAccount(context, account)));
  const unit = currency || (context.currency ?? DEFAULT_CURRENCY) === 'RUB' ? ' руб' : '';
  const movement = `${flow} ${amount}${unit}${isAccount ? `${place} за ${what}` : ` за ${what}${place}`}`;
  if (!currency) {
    if (/приход/i.test(flow) || findAssets(context.assets, what).length > 0) return PASS;
    const isMoney = answerOrAsk(`Если это деньги, скажите: «${movement}».`, agreement, context);
    if (isReply(isMoney)) return isMoney;
  }
  return parseCashMovement(text, movement, context) ?? PASS;
};

export const recordMoney: ParserStep = ({ text, order }, context) =>
  parseMoneyTransfer(text, order, context) ??
  parseDebtMovement(text, order, context) ??
  parseCashMovement(text, order, context) ??
  PASS;
