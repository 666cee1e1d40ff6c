import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { listenExactly, listenTo } from './heard.ts';
import type { KnownStock } from './knownRecords.ts';
import { BROUGHT_BACK } from './movementPutRight.ts';
import { isSpokenAbout, peopleNamed } from './peopleNamed.ts';
import { outsidePlace, placesOf, USED } from './places.ts';
import { spokenMoney } from './spokenMoney.ts';
import { type Direction, isLooselyTaken, saidDirections, tellsOfDeed } from './spokenMovement.ts';
import { BOUGHT_FROM_US } from './spokenSums.ts';
import { hasEarned } from './whoPays.ts';

export const isIncoming = (type: unknown): boolean => type === 'received';

const ONLY_HAPPENED = russian`^[а-яё]{3,20}л(?:[аио]|ось|ись|ась|ся)?$`;

/** What has come back, was made or stands on a bill has come, too. */
const MADE = russian`\<верну|\<(?:(?:со?|на|из|ис|от|до|вы)?(?:бра|пек|вари|дела|печата|ши|нес|дои|готов|лепи|реза|сня|коси|копа)|(?:на|от)ли)л|\<(?:испек|приход|накладн|поставк)`;
const UNCLEAR = 'event_type: issued — кому-то отдали или потратили; испортилось или пропало — это written_off';

const RETURNED = russian`\<(?:верну(?:л|т)|возврат|обратно\>)`;
const BEGINS_WITH_RETURN = russian`^(?:мы )?верну(?:л|т)`;
const RETURNED_TO_US = russian`^(?!(?:мы|я)\>)(?:[а-яё]{1,30} ){1,3}вернула?\>|^(?!мы\>)[а-яё]{3,30} вернули\>|\<вернул[аи]? нам\>|\<нам вернул|\<вернули (?:со?|из|от)\>`;

/** «Клиентка купила крем»: ours has left. */
const BOUGHT = russian`\<(?:ку|заку|раску)пил`;
/** «Мы им 3 пледа» */
const GONE_TO_THEM = russian`${BOUGHT_FROM_US}|\<мы (?:им|ему|ей) (?![а-яё]{2,20}л[аи]\>)`;

/** «Дала бабушке таблетку», though a shelf is called so */
const GAVE = russian`\<дал[аи]?\>`;

/** «Привезли шлифкруги» and then «и клея 6 кило» */
const GOES_ON = russian`^(?:и|а|плюс)\>`;

/** «Прожёг», «испёк» */
const BURNT = russian`е[гкзс]$`;
const TO_US = russian`\<нам\>`;
const FROM_THEM = russian`\<(?:у|от) (?:них|него|нее)\>`;
const TO_THEM = russian`\<(?:им|ему|ей|туда)\>`;

const EITHER_WAY = 'event_type: нам вернули — received, мы кому-то вернули — issued';
const RETURNED_HERE = 'event_type: это нам вернули, received';
const RECEIVER = russian`\<вернул[аи]? (?<receiver>[а-яё]{3,20}(?:[бвгджзклмнпрстфхцчшщ]ю|у|е|[ая]м))\>`;

/** «Вернули поставщику 3 стула»: behind the verb stands who has got them. */
function isGivenAway({ name }: Asset, text: string): boolean {
  const receiver = text.match(RECEIVER)?.groups?.receiver;
  return receiver !== undefined && unitOfWord(receiver) === null && listenTo(receiver)(name).length === 0;
}

/**
 * A movement of goods the way the user told it. One that a model sent the other way round is turned, and booked only
 * once it is confirmed: «привезли на объект» is an issue, whatever the verb.
 */
export function movementAsSaid(
  movement: ActionPayload,
  stock: KnownStock,
  isOneWay: boolean,
  message = stock.text,
): ActionPayload {
  const { event_type, asset_id } = movement;
  const card = stock.assets.find(({ id }) => id === asset_id);
  if (!card || isMoneyAccount(card)) return movement;
  if (event_type === 'transferred') {
    // «Принесли из печи»: what comes from no shelf of ours was not in stock, and what goes to none has left.
    const [from, to] = [movement.source_location, movement.target_location].map((place) => trimText(place));
    const shelf = findSection(stock.sections, to);
    const isBrought = shelf?.id === card.section_id && saidDirections(stock.text).every(isIncoming);
    const comes = shelf && (from ? !findSection(stock.sections, from) : isBrought);
    if (comes) return { ...turned(movement, 'received'), _to_confirm: true };
    return outsidePlace(movement, stock) ? { ...movement, event_type: 'issued', _to_confirm: true } : movement;
  }
  // «Вернули издательству» and «вернули из проката» begin alike.
  if (isIncoming(event_type) && isGivenAway(card, stock.text))
    return { ...movement, _to_confirm: true, _hint: EITHER_WAY };
  if (isIncoming(event_type) && says(stock.text, BEGINS_WITH_RETURN)) return { ...movement, _to_confirm: true };
  const place = outsidePlace(movement, stock);
  // «Муку вернула мельнице» names who has got it back.
  const isGivenBack = listenTo(stock.text)(place).length > 0 && !isSpokenAbout(stock.text, place);
  // «Вернули платье, отдала 1200 с карты»
  const isRefunded =
    says(message, RETURNED) && spokenMoney({ ...stock, text: message }).sums.some(({ leaves }) => leaves);
  if (!isIncoming(event_type) && !isGivenBack && (isRefunded || says(stock.text, RETURNED_TO_US))) {
    const { source_location: _, target_location: __, ...returned } = movement;
    return { ...returned, event_type: 'received', _to_confirm: true, _hint: RETURNED_HERE };
  }
  const goesOn = says(stock.text, GOES_ON) && !tellsOfDeed(stock.text);
  const spoken = saidDirections(goesOn ? stock.earlier : stock.text);
  // «Соседи нам 6 литров масла», «взяли у них 2 бидона»
  const isOurs =
    (spoken.length === 0 && says(stock.text, TO_US)) ||
    (says(stock.text, FROM_THEM) && (spoken.length === 0 || isLooselyTaken(stock.text)));
  const told: Direction[] = isOurs ? ['received'] : says(stock.text, GONE_TO_THEM) ? ['issued'] : spoken;
  const isReturned = isOneWay && place === '' && told.length === 0 && says(stock.text, RETURNED);
  if (event_type === 'issued' && isReturned)
    return { ...movement, ...placesOf('issued', card, movement, stock), _to_confirm: true, _hint: EITHER_WAY };
  const shelf = findSection(stock.sections, trimText(movement.target_location));
  const receiver = trimText(movement.source_location);
  const isAtHome = shelf?.id === card.section_id || !trimText(movement.target_location);
  const isSwapped = isAtHome && receiver !== '' && !findSection(stock.sections, receiver);
  // «Выдай перчатки» and then «Феде» as an issue from Федя to the shelf where they lie
  if (event_type === 'issued' && isSwapped && saidDirections(`${stock.earlier} ${stock.text}`).includes('issued'))
    return { ...movement, ...placesOf('issued', card, { target_location: receiver }, stock) };
  // «Вера сдала в цех 2 тачки» as an issue from Вера
  const home = sectionNameById(stock.sections, card.section_id) ?? '';
  const isBrought = says(stock.text, BROUGHT_BACK) || listenExactly(stock.text)(home).length > 0;
  if (event_type === 'issued' && isSwapped && told.length === 0 && isBrought)
    return { ...turned(movement, 'received'), _to_confirm: true, _hint: RETURNED_HERE };
  const isCarried = event_type === 'issued' && told.length === 0 && !says(stock.text, GAVE);
  // Goods that go to another shelf of ours have not left.
  if (isCarried && shelf && shelf.id !== card.section_id) return { ...movement, event_type: 'transferred' };
  const [direction] = told;
  // «Привёз нам из погреба»
  const source = findSection(stock.sections, trimText(movement.source_location));
  const isFromShelf = source !== null && listenExactly(stock.text)(source.name).length > 0;
  const isOpposite =
    isOneWay &&
    told.length > 0 &&
    told.every((one) => isIncoming(one) !== isIncoming(event_type)) &&
    !(isFromShelf && event_type === 'issued');
  const elsewhere = saidDirections(message.replace(stock.text, ' '));
  // «Кефир прокис, вылила» and «возьму два» as receipts: what has come is told by a verb, now or before.
  const heard = `${stock.earlier} ${message}`;
  const isUnproven = told.length === 0 && !says(heard, MADE) && !saidDirections(heard).some(isIncoming);
  if (isIncoming(event_type) && isUnproven) return { ...movement, _to_confirm: true, _hint: UNCLEAR };
  // «Мы им 6 полотенец, они нам 2 куба дров»: of the wood nobody says that it has gone there.
  const isElsewhere = listenTo(message)(place).length > 0 && listenTo(stock.text)(place).length === 0;
  // «Вика привезла» names who has brought the goods, and not where they went.
  const isBuyer = says(stock.text, BOUGHT) && !peopleNamed(message, stock.people ?? []).includes(place);
  const isGiver = isSpokenAbout(stock.text, place) && !isLooselyTaken(stock.text) && !isBuyer;
  const leaves = place !== '' && !isGiver && !(isElsewhere && !says(stock.text, TO_THEM));
  if (isOpposite) {
    // Whoever says «привезли» of other goods means by «забрали» that these have left.
    const isTaken = !leaves && isLooselyTaken(stock.text) && !elsewhere.some(isIncoming);
    // «Взяли шесть бутылок, закинули на дачу»
    if (isIncoming(event_type) && isTaken && shelf && listenExactly(stock.text)(shelf.name).length > 0) return movement;
    const fitsPlace = isIncoming(event_type) ? isTaken : leaves;
    return { ...(fitsPlace ? movement : turned(movement, direction)), _to_confirm: true };
  }
  const isPerson = peopleNamed(message, stock.people ?? []).includes(place);
  const isDoer = isPerson && isSpokenAbout(stock.text, place);
  const isOut = event_type === 'issued' || event_type === 'consumed';
  // «Лида пролила 5 литров масла» as an issue to Лида, with the deed for its reason
  const [deed] = trimText(movement.note).split(' ');
  if (
    isOut &&
    isDoer &&
    told.length === 0 &&
    (tellsOfDeed(deed) || says(deed, BURNT)) &&
    listenExactly(stock.text)(deed).length > 0
  )
    return { ...turned(movement, 'written_off'), _to_confirm: true, _hint: UNCLEAR };
  // «Лопнули, выкинула» as an issue to «Мусор»
  // «Нина разбила 6 стаканов» names nobody who has got them.
  const isReceived = isPerson && !isDoer;
  if (told.length === 1 && direction === 'written_off' && isOut && !isReceived) {
    return turned(movement, direction);
  }
  // «Продали 3 куклы»
  if (event_type === 'written_off' && told.length === 1 && direction === 'issued' && hasEarned(stock.text))
    return turned(movement, direction);
  if (event_type === 'written_off') {
    const { note } = placesOf('written_off', card, movement, stock);
    return note ? { ...movement, note } : movement;
  }
  const hasHappened = tellsOfDeed(`${stock.earlier} ${stock.text}`);
  // What has left is not on its shelf any more.
  const lacksTarget =
    (event_type === 'issued' || event_type === 'consumed') &&
    (!trimText(movement.target_location) || shelf?.id === card.section_id);
  if (!lacksTarget) return movement;
  const { target_location } = placesOf('issued', card, { ...movement, target_location: undefined }, stock);
  // Who has got it is worth a look, unless it was used up.
  const isOpen = target_location === USED && event_type === 'issued' && ((told.length > 0 && !goesOn) || !hasHappened);
  // «Пять гуппи сдохли» as an issue with that note
  if (says(movement.note, ONLY_HAPPENED)) return { ...movement, target_location, _to_confirm: true, _hint: UNCLEAR };
  return { ...movement, target_location, ...(isOpen && { _to_confirm: true }) };

  function turned({ source_location: _, target_location: __, ...others }: ActionPayload, type: Direction) {
    return { ...others, event_type: type, ...placesOf(type, card as (typeof stock.assets)[number], movement, stock) };
  }
}
