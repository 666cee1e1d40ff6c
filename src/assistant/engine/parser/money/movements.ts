import { DEFAULT_CURRENCY } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import { newUuid } from '../../../../core/records/ids.ts';
import { readMoney } from '../../../../core/text/amount.ts';
import { capitalize } from '../../../../core/text/normalizeText.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { assetSectionName, checkEventRoute, resolveEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { says } from '../../../../reports/requests/requestWords.ts';
import { act, ask, type IntentContext, type IntentResult, isReply, PASS, type ParserStep } from '../intentTypes.ts';
import { named } from '../namePattern.ts';
import { findMoneyAccount, type MoneyKind, moneyUnitOf } from './accounts.ts';
import { DATIVE, MONEY_WORDINGS, type MoneyEventType, SUM } from './moneyWordings.ts';
import { parseMoneyTransfer } from './transfer.ts';

const GOODS = russian`задач|склад|позици|товар|материал|инструмент`;
const CASH_WORD = russian`касс|бюджет|счет`;
const MONEY_WORD = russian`касс|счет|бюджет|руб|₽|приход|расход`;
const DEBT_WORD = russian`долг`;

function speaksOf(kind: MoneyKind, text: string): boolean {
  if (kind === 'debt') return says(text, DEBT_WORD);
  return says(text, MONEY_WORD) && (!says(text, DEBT_WORD) || says(text, CASH_WORD));
}

/** Income or expense of an account, income or repayment of a debt. */
export function parseMoneyMovement(text: string, context: IntentContext, kind: MoneyKind): IntentResult | null {
  if (says(text, GOODS) || !speaksOf(kind, text)) return null;
  const found = MONEY_WORDINGS[kind]
    .map(({ type, pattern }) => ({ type, match: text.match(pattern) }))
    .find(({ match }) => match);
  const amount = readMoney(found?.match?.groups?.amount);
  if (!found || !amount) return null;

  const name = named(found.match, 'name');
  const spoken = name || (found.match?.groups?.account ?? '');
  const account = findMoneyAccount(context.assets, context.sections, spoken, kind);
  if (!isReply(account)) return moneyEventIntent(text, context, amount, found.type, account, kind);
  const isMissingDebt = kind === 'debt' && found.type === 'received' && !account.say.startsWith('Какой долг');
  return isMissingDebt ? newDebtIntent(text, context, amount, name) : account;
}

export const parseCashMovement = (text: string, context: IntentContext) => parseMoneyMovement(text, context, 'cash');
export const parseDebtMovement = (text: string, context: IntentContext) => parseMoneyMovement(text, context, 'debt');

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
      { client_ref: ref, name, quantity: 0, unit, category: 'Обязательство', status: 'available' },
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

export function newDebtAccountName(text: string, fallback: string): string {
  const name = text
    .replace(/[«»"]/g, '')
    .trim()
    .replace(/^(?:мне|пожалуйста)\s+/i, '');
  return capitalize(name || fallback);
}

const PARTY = '[«"]?(?<party>[^»",.!?]{2,40}?)(?= (?:на|в|за|для|кому|по) |[»",.!?]|$)';
const PAID_TO = russian`${SUM} (?<party>${DATIVE}(?: ${DATIVE})?)(?= |$)`;
const PAYER = russian`\<от (?:кого )?${PARTY}`;
const RECIPIENT = russian` (?:кому|для) ${PARTY}`;

/** One money movement on a known account, or the question about its places. */
export function moneyEventIntent(
  text: string,
  context: IntentContext,
  amount: number,
  type: MoneyEventType,
  card: Asset,
  kind: MoneyKind,
): IntentResult {
  const payer = text.match(PAYER)?.groups?.party.trim() ?? '';
  const purpose = type === 'issued' ? (kind === 'debt' ? 'погашение' : 'расход') : '';
  const recipient = (text.match(RECIPIENT) ?? text.match(PAID_TO))?.groups?.party.trim() ?? purpose;
  const [source, target] = type === 'received' ? [payer, card.name] : [card.name, recipient];
  const route = resolveEventRoute(type, assetSectionName(card, context.sections) || card.name, source, target);
  const event = {
    event_type: type,
    quantity_change: amount,
    asset_id: card.id,
    asset_name: card.name,
    unit: moneyUnitOf(text, context, card),
    asset_kind: kind,
    source_location: route.source,
    target_location: route.target,
    note: type === 'received' ? payer : recipient,
  };
  const question = checkEventRoute(event);
  if (question) return ask(question);
  return act(kind === 'debt' ? 'Пишу в долги.' : 'Записала.', text, context, ['CREATE_INVENTORY_EVENT_DRAFT', event]);
}

export const recordMoney: ParserStep = ({ text }, context) =>
  parseMoneyTransfer(text, context) ?? parseDebtMovement(text, context) ?? parseCashMovement(text, context) ?? PASS;
