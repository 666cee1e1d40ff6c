import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { findSection, sectionNameById } from '../../../../core/warehouse/findAssets.ts';
import type { Asset, AssetSection } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { BORDER } from './clauses.ts';
import { partAbout } from './clausesOfTask.ts';
import { listenExactly, listenTo } from './heard.ts';
import type { HeardRecords, KnownStock } from './knownRecords.ts';
import { BROUGHT_BACK } from './movementPutRight.ts';
import { isGivenTo, isSpokenAbout, peopleGiven, peopleNamed } from './peopleNamed.ts';
import { outsidePlace, placesOf, USED } from './places.ts';
import { NOT } from './sameWork.ts';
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
const RETURNED_TO_US = russian`^(?!(?:мы|я)\>)(?:[а-яё\d]{1,30} ){1,6}вернула?\>|\<(?:сдал|при(?:ве|не)с?з?л?)[аио]? (?:обратно|назад)\>|^(?!мы\>)[а-яё]{3,30} вернули\>|\<вернул[аи]? нам\>|\<нам вернул|\<вернули (?:со?|из|от)\>`;
/** «Кофемашина вернулась», but «туристы вернулись, 2 стула сломали» */
const CAME_BACK = russian`\<вернул(?:ся|ась|ось|ись)\>(?! ко?\>)`;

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

/** A movement that a model sent, with what was said of it. */
interface Heard {
  movement: ActionPayload;
  card: Asset;
  stock: KnownStock;
  message: string;
  /** The model chose between the two ways, and not what exactly has happened. */
  isOneWay: boolean;
  /** Where the goods went or came from, beside our shelves. */
  place: string;
  /** The shelf that they went to. */
  shelf: AssetSection | null;
  /** All ways that the words tell of. */
  told: Direction[];
  /** The verb stands in the message before. */
  goesOn: boolean;
}

/**
 * A movement of goods the way the user told it. One that a model sent the other way round is turned, and booked only
 * once it is confirmed: «привезли на объект» is an issue, whatever the verb.
 */
export function movementAsSaid(
  movement: ActionPayload,
  stock: KnownStock & Pick<HeardRecords, 'booked'>,
  isOneWay: boolean,
  message = stock.text,
): ActionPayload {
  const card = stock.assets.find(({ id }) => id === movement.asset_id);
  if (!card || isMoneyAccount(card)) return movement;
  const goesOn = says(stock.text, GOES_ON) && !tellsOfDeed(stock.text);
  const heard: Heard = {
    ...{ movement, card, stock, message, isOneWay, goesOn },
    place: outsidePlace(movement, stock),
    shelf: findSection(stock.sections, trimText(movement.target_location)),
    told: isPaidFor(stock)
      ? ['issued']
      : waysTold(stock.text, goesOn ? stock.earlier : stock.text, movement.event_type === 'written_off'),
  };
  for (const rule of RULES) {
    const said = rule(heard);
    if (said) return said;
  }
  return movement;
}

/** «Палатку купили, 18500 положила в кассу»: somebody has paid us for it. */
const isPaidFor = ({ text, assets, booked = [] }: KnownStock & Pick<HeardRecords, 'booked'>): boolean =>
  says(text, BOUGHT) &&
  booked.some(
    ({ payload: { event_type, asset_id } }) =>
      isIncoming(event_type) && assets.some((item) => item.id === asset_id && item.kind === 'account'),
  );

type Rule = (heard: Heard) => ActionPayload | null;

function waysTold(text: string, withVerb: string, isLost: boolean): Direction[] {
  const spoken = saidDirections(withVerb);
  // «Сахар на выброс, кота бы нам»
  if (isLost) return spoken;
  // «Соседи нам 6 литров масла», «взяли у них 2 бидона»
  const isOurs =
    (spoken.length === 0 && says(text, TO_US)) ||
    (says(text, FROM_THEM) && (spoken.length === 0 || isLooselyTaken(text)));
  if (isOurs) return ['received'];
  return says(text, GONE_TO_THEM) ? ['issued'] : spoken;
}

function turned({ movement, card, stock }: Heard, event_type: Direction): ActionPayload {
  const { source_location: _, target_location: __, ...others } = movement;
  return { ...others, event_type, ...placesOf(event_type, card, movement, stock) };
}

const FROM = russian`\<(?:со?|из) (?<place>[а-яё]{3,20})`;

/** «С балкона унесли в гараж» as a transfer from Гараж to Балкон */
function fromWhereSaid(movement: ActionPayload, { text }: KnownStock): ActionPayload {
  const { source_location, target_location } = movement;
  const from = listenExactly(
    allMatches(text, FROM)
      .map(({ groups }) => groups?.place)
      .join(' '),
  );
  const isSwapped = from(trimText(target_location)).length > 0 && from(trimText(source_location)).length === 0;
  return isSwapped ? { ...movement, source_location: target_location, target_location: source_location } : movement;
}

/** «Принесли из печи»: what comes from no shelf of ours was not in stock, and what goes to none has left. */
const transferAsSaid: Rule = (heard) => {
  const { movement, card, stock, place, shelf } = heard;
  if (movement.event_type !== 'transferred') return null;
  const from = trimText(movement.source_location);
  const isBrought = shelf?.id === card.section_id && saidDirections(stock.text).every(isIncoming);
  const comes = shelf && (from ? !findSection(stock.sections, from) : isBrought);
  if (comes) return { ...turned(heard, 'received'), _to_confirm: true };
  return place ? { ...movement, event_type: 'issued', _to_confirm: true } : fromWhereSaid(movement, stock);
};

/** «Вернули издательству» and «вернули из проката» begin alike. */
const returnAsSaid: Rule = ({ movement, card, stock, message, isOneWay, place, told }) => {
  const { text } = stock;
  if (isIncoming(movement.event_type)) {
    if (isGivenAway(card, text)) return { ...movement, _to_confirm: true, _hint: EITHER_WAY };
    return says(text, BEGINS_WITH_RETURN) ? { ...movement, _to_confirm: true } : null;
  }
  // «Муку вернула мельнице» names who has got it back.
  const isGivenBack = listenTo(text)(place).length > 0 && !isSpokenAbout(text, place);
  // «Вернули платье, отдала 1200 с карты»
  const isRefunded =
    says(message, RETURNED) && spokenMoney({ ...stock, text: message }).sums.some(({ leaves }) => leaves);
  const isBack = says(text, RETURNED_TO_US) || says(partAbout(text, card.name), CAME_BACK);
  if (!isGivenBack && (isRefunded || isBack)) {
    const { source_location: _, target_location: __, ...returned } = movement;
    return { ...returned, event_type: 'received', _to_confirm: true, _hint: RETURNED_HERE };
  }
  const isOpen = isOneWay && place === '' && told.length === 0 && says(text, RETURNED);
  return movement.event_type === 'issued' && isOpen
    ? { ...movement, ...placesOf('issued', card, movement, stock), _to_confirm: true, _hint: EITHER_WAY }
    : null;
};

/** An issue that names its receiver as the place where the goods come from. */
const swappedAsSaid: Rule = (heard) => {
  const { movement, card, stock, shelf, told } = heard;
  const receiver = trimText(movement.source_location);
  const isAtHome = shelf?.id === card.section_id || !trimText(movement.target_location);
  const isSwapped = isAtHome && receiver !== '' && !findSection(stock.sections, receiver);
  if (movement.event_type !== 'issued' || !isSwapped) return null;
  // «Выдай перчатки» and then «Феде» as an issue from Федя to the shelf where they lie
  if (saidDirections(`${stock.earlier} ${stock.text}`).includes('issued'))
    return { ...movement, ...placesOf('issued', card, { target_location: receiver }, stock) };
  // «Вера сдала в цех 2 тачки» as an issue from Вера
  const home = sectionNameById(stock.sections, card.section_id) ?? '';
  const isBrought = says(stock.text, BROUGHT_BACK) || listenExactly(stock.text)(home).length > 0;
  return told.length === 0 && isBrought
    ? { ...turned(heard, 'received'), _to_confirm: true, _hint: RETURNED_HERE }
    : null;
};

/** Goods that go to another shelf of ours have not left. */
const carriedAsSaid: Rule = ({ movement, card, stock, shelf, told }) => {
  const isCarried = movement.event_type === 'issued' && told.length === 0 && !says(stock.text, GAVE);
  return isCarried && shelf && shelf.id !== card.section_id ? { ...movement, event_type: 'transferred' } : null;
};

/** «Кефир прокис, вылила» and «возьму два» as receipts: what has come is told by a verb, now or before. */
const receiptAsSaid: Rule = ({ movement, stock, message, told }) => {
  const heard = `${stock.earlier} ${message}`;
  const isUnproven = told.length === 0 && !says(heard, MADE) && !saidDirections(heard).some(isIncoming);
  return isIncoming(movement.event_type) && isUnproven ? { ...movement, _to_confirm: true, _hint: UNCLEAR } : null;
};

/** Whether the words say that the goods went to the place that was named. */
function leaves({ stock, message, place }: Heard): boolean {
  const { text, people = [] } = stock;
  // «Мы им 6 полотенец, они нам 2 куба дров»: of the wood nobody says that it has gone there.
  const isElsewhere = listenTo(message)(place).length > 0 && listenTo(text)(place).length === 0;
  // «Вика привезла» names who has brought the goods, and not where they went.
  const isBuyer = says(text, BOUGHT) && !peopleNamed(message, people).includes(place);
  const isGiver = isSpokenAbout(text, place) && !isLooselyTaken(text) && !isBuyer;
  return place !== '' && !isGiver && !(isElsewhere && !says(text, TO_THEM));
}

const oppositeAsSaid: Rule = (heard) => {
  const { movement, stock, message, isOneWay, shelf, told } = heard;
  const isReceipt = isIncoming(movement.event_type);
  // «Привёз нам из погреба»
  const source = findSection(stock.sections, trimText(movement.source_location));
  const isFromShelf = source !== null && listenExactly(stock.text)(source.name).length > 0;
  const isOpposite = told.length > 0 && told.every((one) => isIncoming(one) !== isReceipt);
  if (!isOneWay || !isOpposite || (isFromShelf && movement.event_type === 'issued')) return null;
  // Whoever says «привезли» of other goods means by «забрали» that these have left.
  const elsewhere = saidDirections(message.replace(stock.text, ' '));
  const isTaken = !leaves(heard) && isLooselyTaken(stock.text) && !elsewhere.some(isIncoming);
  // «Взяли шесть бутылок, закинули на дачу»
  if (isReceipt && isTaken && shelf && listenExactly(stock.text)(shelf.name).length > 0) return movement;
  const fitsPlace = isReceipt ? isTaken : leaves(heard);
  return { ...(fitsPlace ? movement : turned(heard, told[0])), _to_confirm: true };
};

const isOut = (type: unknown): boolean => type === 'issued' || type === 'consumed';

/** What is gone for good, though it was sent as an issue, and what was sold, though it was sent as written off. */
const lossAsSaid: Rule = (heard) => {
  const { movement, card, stock, message, place, told } = heard;
  const isPerson = peopleNamed(message, stock.people ?? []).includes(place);
  const isDoer = isPerson && isSpokenAbout(stock.text, place);
  if (isOut(movement.event_type)) {
    // «Лида пролила 5 литров масла» as an issue to Лида, with the deed for its reason
    const [deed] = trimText(movement.note).split(' ');
    const isDeed = (tellsOfDeed(deed) || says(deed, BURNT)) && listenExactly(stock.text)(deed).length > 0;
    if (isDoer && told.length === 0 && isDeed)
      return { ...turned(heard, 'written_off'), _to_confirm: true, _hint: UNCLEAR };
    // «Лопнули, выкинула» as an issue to «Мусор», and «Нина разбила 6 стаканов» as one to Нина
    const isLost = told.length === 1 && told[0] === 'written_off' && (!isPerson || isDoer);
    return isLost ? turned(heard, 'written_off') : null;
  }
  if (movement.event_type !== 'written_off') return null;
  // «Продали 3 куклы», «на Лесную ушло 3 кнопки»
  if (told.length === 1 && told[0] === 'issued' && (hasEarned(stock.text) || place)) return turned(heard, 'issued');
  const { note } = placesOf('written_off', card, movement, stock);
  return note ? { ...movement, note } : movement;
};

const TOOK = russian`^(?:[а-яё]{2,20} ){1,2}(?:взял|забрал)а?\>`;
/** «Рая выдала Роме 5 пар, Тамаре не надо» as an issue to Рая or to Тамара: the goods are his to whom they were given. */
const receiverAsSaid: Rule = ({ movement, stock: { text, people = [] }, place }) => {
  const given = text
    .split(BORDER)
    .flatMap((part) => (says(part, NOT) ? [] : peopleGiven(part, people).filter((one) => isGivenTo(part, one))));
  // «Оля взяла у меня» as an issue to whoever tells it
  if (given.length === 0 && says(text, TOOK)) given.push(...peopleNamed(text, people));
  const isOther = isOut(movement.event_type) && people.includes(place) && !given.includes(place);
  return isOther && given.length === 1 ? { ...movement, target_location: given[0] } : null;
};

/** What has left is not on its shelf any more. */
const issueAsSaid: Rule = ({ movement, card, stock, shelf, told, goesOn }) => {
  const { event_type, target_location: given, note } = movement;
  if (!isOut(event_type) || (trimText(given) && shelf?.id !== card.section_id)) return null;
  const { target_location } = placesOf('issued', card, { ...movement, target_location: undefined }, stock);
  // «Пять гуппи сдохли» as an issue with that note
  if (says(note, ONLY_HAPPENED)) return { ...movement, target_location, _to_confirm: true, _hint: UNCLEAR };
  // Who has got it is worth a look, unless it was used up.
  const isTold = (told.length > 0 && !goesOn) || !tellsOfDeed(`${stock.earlier} ${stock.text}`);
  const isOpen = target_location === USED && event_type === 'issued' && isTold;
  return { ...movement, target_location, ...(isOpen && { _to_confirm: true }) };
};

const RULES: readonly Rule[] = [
  transferAsSaid,
  returnAsSaid,
  swappedAsSaid,
  carriedAsSaid,
  receiptAsSaid,
  oppositeAsSaid,
  lossAsSaid,
  receiverAsSaid,
  issueAsSaid,
];
