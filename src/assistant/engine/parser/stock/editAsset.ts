/*
 * Changes cards and sections that already exist: serial numbers, description, name, quantity or
 * balance, and shelf. Each exported step tries its own patterns on the request and returns PASS
 * when they don't fit, leaving the request to other steps. The name found in the order goes
 * through findCard, which narrows it to one card or has the user choose. Most steps then end in
 * change, which builds an UPDATE_ASSET_DRAFT; renaming a section and moving a card build their own
 * actions.
 */
import { DEFAULT_CURRENCY, moneyUnitFor } from '../../../../core/money/currencies.ts';
import { formatMoney } from '../../../../core/money/formatMoney.ts';
import { isDebt, isMoneyAccount, menCalled } from '../../../../core/money/ledger.ts';
import { AMOUNT, readMoney } from '../../../../core/text/amount.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { firstMatch, russian, says, textAfter } from '../../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../../core/text/unitWords.ts';
import { findAssets, findOnShelf, findSection } from '../../../../core/warehouse/findAssets.ts';
import { cardsBeside, takenName } from '../../../../core/warehouse/takenName.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import {
  act,
  ask,
  type IntentContext,
  type IntentResult,
  PASS,
  type ParserStep,
  refuse,
  STOP,
  type UserRequest,
} from '../intentTypes.ts';
import { moneyKindOf, saysRoubles } from '../money/accounts.ts';
import { BEFORE_NOTE, longName, named, quotedName, shortName, unquoted } from '../namePattern.ts';
import { chooseCard } from '../whichItem.ts';
import { inNominative } from './newItemName.ts';
import { amountOf, spokenWord } from './units.ts';

/** «Масло из кладовой», «масла на полке Кладовая» */
const ON_SHELF = russian`^(?<card>.{2,50}) (?:со?|из|на|во?) (?<shelf>.{2,50})$`;

/**
 * The hint is split at its last preposition, and the split counts only if the second part is a
 * known section. «ключ на 17» therefore stays a whole name unless there is a section «17», while
 * «ключ на 17 из кладовой» looks for «ключ на 17» on that shelf.
 */
function findCalled(hint: string, { assets, sections }: IntentContext): Asset[] {
  const { card = '', shelf = '' } = hint.match(ON_SHELF)?.groups ?? {};
  const section = findSection(sections, shelf);
  return section ? findOnShelf(assets, card, section) : findAssets(assets, hint);
}

/**
 * The one card of that name, or the question which of several is meant; null when there is none. «счёт Сбер» is no goods,
 * whatever their name.
 */
function findCard(hint: string, context: IntentContext, account = ''): Asset | null {
  // Any account word limits this search to money accounts. Debts matched by menCalled are added
  // afterwards whether or not such a word was said, and the Set keeps a card returned by both
  // searches from being offered twice.
  const found = findCalled(hint, context).filter((card) => !account || isMoneyAccount(card));
  const cards = [...new Set([...found, ...menCalled(context.assets.filter(isDebt), hint)])];
  return cards.length > 0 ? chooseCard(cards, context) : null;
}

/**
 * The name_match field holds the card's present name. In a rename the new one travels separately,
 * as name among the fields.
 */
const change = (card: Asset, say: string, fields: ActionPayload, text: string, context: IntentContext): IntentResult =>
  act(say, text, context, ['UPDATE_ASSET_DRAFT', { id: card.id, name_match: card.name, ...fields }]);

const MONEY_WORD = russian`счет|касс|долг|бюджет`;

const cardNotSeen = (name: string, text: string): IntentResult =>
  ask(`Не вижу «${name}» ${says(text, MONEY_WORD) ? 'в кассе и счетах' : 'на складе'}.`);

/** A serial number is Latin and holds a digit; the shortest card name leaves the whole list to it. */
const SERIAL = String.raw`(?=[a-z_/.-]{0,30}\d)[a-z0-9_/.-]{2,40}`;
/**
 * Up to 31 serials parted by commas or semicolons, and they must run to the end of the order, so a
 * sentence that goes on in Russian doesn't match.
 */
const SERIALS = `(?<serials>${SERIAL}(?: ?[,;] ?${SERIAL}){0,30})[.!]?$`;
const SERIAL_ORDERS = [
  russian`\<(?:серийн[а-яё]{0,6}|sn|s/n) (?:номер[а-яё]{0,2} )?(?:для )?${shortName('card', 2, 50)}(?: ?[:=] ?| )${SERIALS}`,
  russian`\<(?:у|для) ${shortName('card', 2, 50)} серийн[а-яё]{0,6}(?: номер[а-яё]{0,2})? ?[:=]? ?${SERIALS}`,
];

/** «серийник дрели AB-1234, AB-1235» */
export const writeSerialNumbers: ParserStep = ({ text }, context) => {
  const match = firstMatch(text, SERIAL_ORDERS);
  if (!match) return PASS;
  const card = findCard(named(match, 'card'), context);
  if (!card) return STOP;
  const serials = (match.groups?.serials ?? '').split(/[,;]/).map((serial) => serial.trim());
  // «AB-1234, AB-1235» gives a list of both, and the single field takes the first, «AB-1234».
  const fields = { serial_numbers: serials, serial_number: serials[0] };
  return change(card, `Пишу серийники для «${card.name}».`, fields, text, context);
};

/**
 * Each pattern has to end right where the description starts, because describeCard takes
 * everything behind the match. That is why the first one only looks ahead at the next character:
 * «описание для дрели: синяя, 18 вольт» leaves «синяя, 18 вольт».
 */
const DESCRIPTION_ORDERS = [
  russian`(?:описан|примечан|комментар|пометк)[а-яё]{0,5} (?:(?:для|к|у|на) )?${shortName('card', 2, 50)} ?[:=] ?(?=\S)`,
  russian`\<(?:у|для|к) ${shortName('card', 2, 50)} (?:описан|примечан|комментар)[а-яё]{0,5}${BEFORE_NOTE}`,
];
const TASK = russian`задач`;

/** «описание для дрели: синяя, 18 вольт» */
export const describeCard: ParserStep = ({ text, unnamed }, context) => {
  const match = firstMatch(text, DESCRIPTION_ORDERS);
  // The word for a task must stand both in the matched words and in unnamed.addressed before the
  // request is passed on; in the matched words alone it may belong to a card's name.
  if (!match || (says(match[0], TASK) && says(unnamed.addressed, TASK))) return PASS;
  const description = unquoted(textAfter(match));
  const name = named(match, 'card');
  const card = findCard(name, context);
  if (!card) return cardNotSeen(name, text);
  return change(card, `Обновляю описание «${card.name}».`, { description, _adds_text: true }, text, context);
};

/**
 * «Назови» also means "list", so it is no rename when « на складе» follows within 80 characters.
 * The section and account groups record which noun was said; the nouns for goods are matched but
 * not kept.
 */
const RENAME = russian`(?:переименуй|назови(?!.{1,80} на складе)) (?:(?:(?<section>раздел)|позицию|позиция|товар|актив|(?<account>счет|кассу|кассы|кассе|касса|долг)) )?${longName('old', 2, 50)} (?:в|на) ${longName('name', 2, 50)}`;

/**
 * Nothing is returned, and the callers go straight on to build the action, so it is refuse itself
 * that must break off the step.
 */
function refuseNameOf(taken: { name: string } | undefined): void {
  if (taken) refuse(`«${taken.name}» уже есть. Выберите другое название.`);
}

/** «переименуй дрель в перфоратор», «переименуй раздел Бар в Кафе» */
export const rename: ParserStep = ({ text, order }, context) => {
  const match = order.match(RENAME);
  if (!match) return PASS;
  const [old, name] = [named(match, 'old'), inNominative(named(match, 'name'))];
  // Looked up even when «раздел» was not said, because the check below needs to know whether the
  // old name could mean a section as well.
  const section = findSection(context.sections, old);
  if (match.groups?.section) {
    if (!section) return ask(`Не вижу раздел «${old}».`);
    refuseNameOf(takenName(section, name, context.sections));
    return act(`Переименовываю раздел «${section.name}» → «${name}».`, text, context, [
      'UPDATE_ASSET_SECTION_DRAFT',
      { id: section.id, name_match: section.name, name },
    ]);
  }
  const card = findCard(old, context, match.groups?.account);
  if (!card) return STOP;
  // «переименуй Бар в Кафе» beside the section «Бар» and the account «Касса бар»
  if (section && !match.groups?.account && nameStems(card.name) !== nameStems(section.name)) {
    // Reached when the card's name differs from the section's, as «Касса бар» does from «Бар». If
    // their stems are equal, the card is renamed without this question.
    return ask(`Если это раздел, скажите: «переименуй раздел ${section.name} в ${name}».`);
  }
  refuseNameOf(takenName(card, name, cardsBeside(card, context.assets)));
  return change(card, `Переименовываю «${card.name}» → «${name}».`, { name, ...moneyKindOf(card) }, text, context);
};

const BALANCE = '(?:остаток|количество|qty|баланс|долг)';
const ACCOUNT = '(?:(?<account>касс[уе]|счет[аеу]?|долг[аеу]?) )?';
const CARD = shortName('card', 2, 50);
const COUNT = String.raw`${AMOUNT} ?(?:${UNIT_WORD}|руб(?:лей|ля|ль|\.)?|₽|р\.?)?[.!]?$`;
/**
 * With a verb the order may stand anywhere and needs no sign before the number. Without one it
 * must open the sentence and have «:» or «=», so «остаток гвозди 150» alone sets nothing.
 */
const BALANCE_ORDERS = [
  russian`(?:поставь|установи|сделай|смени) ${BALANCE} (?:(?:у|на) )?${ACCOUNT}${CARD}(?: ?[:=] ?| )${COUNT}`,
  russian`^${BALANCE} (?:(?:у|на) )?${ACCOUNT}${CARD} ?[:=] ?${COUNT}`,
  russian`^на (?:складе|касс[уе]|счете|счету) ${CARD} (?:теперь|стало|=) ?${COUNT}`,
];
const STATED_BALANCE = russian`${quotedName('card', 2, 50)} (?:теперь|стало) ?${COUNT}`;

/** «поставь остаток гвозди 150», «баланс кассы Основная: 5000» */
export const setQuantity: ParserStep = (request, context) => {
  const { text, order } = request;
  const ordered = firstMatch(order, BALANCE_ORDERS);
  const match = ordered ?? order.match(STATED_BALANCE);
  if (!match) return PASS;

  const name = named(match, 'card');
  const card = findCard(name, context, match.groups?.account);
  // An explicit order deserves a reply that the card is missing. A statement like ««Молоко» теперь
  // 95» may be about something else, so it is passed on.
  if (!card) return ordered ? cardNotSeen(name, text) : PASS;
  // ««Молоко» теперь 95 рублей» is a price.
  if (saysRoubles(order) && !isMoneyAccount(card)) return PASS;
  return quantityIntent(card, match.groups?.amount ?? '', request, context);
};

/** «остаток трубы 20 100» of the card «Труба 20» */
function holdsNumberOf({ name }: Asset, written: string): boolean {
  // «20 100» splits into «20» and «100», and «20» is a word of «Труба 20», so the figure is
  // ambiguous. For a card without that number, «20 100» is one amount with a spaced thousand. A
  // figure without spaces is never doubted.
  const [first, ...rest] = written.split(/\s/);
  return rest.length > 0 && name.split(/\s+/).includes(first);
}

function quantityIntent(card: Asset, written: string, { text, order }: UserRequest, context: IntentContext) {
  // Roubles named in the request win over the context's currency; the default comes last. It
  // matters only for money cards.
  const currency = saysRoubles(text) ? 'RUB' : (context.currency ?? DEFAULT_CURRENCY);
  // «Термокружка 450 мл 3»: the card's own size counts nothing.
  const counted = order.slice(order.lastIndexOf(written));
  const isOwed = isDebt(card);
  const isMoney = isMoneyAccount(card);
  const amount = isMoney
    ? (readMoney(written) ?? 0)
    : amountOf(card, context, holdsNumberOf(card, written) ? '' : written, spokenWord(counted, card));

  // The fallback «шт» is for the message only: a card without a unit gets no unit written to it
  // below.
  const shown = isMoney ? formatMoney(amount, currency) : `${amount} ${card.unit || 'шт'}`;
  // The debt is tested first, so a card that is both a debt and a money account is called «долг».
  const what = isOwed ? 'долг' : isMoney ? 'баланс' : 'остаток';
  const unit = isMoney ? moneyUnitFor(currency) : card.unit;
  const fields = {
    quantity: amount,
    ...(unit && { unit }),
    ...(card.category && { category: card.category }),
    ...moneyKindOf(card),
  };
  // A unit such as «упак.» brings its own full stop; it is cut so that «5 упак.» doesn't end the
  // sentence with two.
  return change(card, `Ставлю ${what} «${card.name}» = ${shown.replace(/\.$/, '')}.`, fields, text, context);
}

const MOVE = russian`(?:перенес|перемест|положи|кинь) ${longName('card', 2, 50)} (?:в|на) (?:(?:раздел|полк[уеа]?) )?${longName('section', 2, 40)}[.!]?$`;

/** «положи дрель на полку Инструмент»: the whole card moves. Money and counted goods are for the steps that follow. */
export const moveCard: ParserStep = ({ text }, context) => {
  const match = text.match(MOVE);
  if (/^\d/.test(named(match, 'card'))) return PASS;
  // The section comes first: findCard may ask which card is meant, and that question makes sense
  // only once the target is known to be a section. If either is not found, the request is passed
  // on without a reply.
  const section = match && findSection(context.sections, named(match, 'section'));
  const card = section && findCard(named(match, 'card'), context);
  if (!card) return PASS;
  return act(`Переношу «${card.name}» → «${section.name}».`, text, context, [
    'UPDATE_ASSETS_BATCH',
    { items: [{ id: card.id, name_match: card.name, section_id: section.id, section_name: section.name }] },
  ]);
};
