import { isDebt } from '../core/money/ledger.ts';
import { parseMoneyNote } from '../core/money/moneyNote.ts';
import { isFirstName, isNameInDative } from '../core/people/firstNames.ts';
import { isNameOf, peopleCalled } from '../core/tasks/assignees/assigneeMatching.ts';
import { findNamed } from '../core/text/findNamed.ts';
import { itemStems, nameStems, wordStem } from '../core/text/matchNames.ts';
import { normalizeForMatch } from '../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../core/text/russianPattern.ts';
import { PAST } from '../core/warehouse/movementTable.ts';
import { movementsAsked } from '../core/warehouse/movementWords.ts';
import { namedInFull } from './namedInFull.ts';
import { withoutPeriod } from './period/spokenPeriods.ts';
import { MOVEMENTS, TAKEN } from './requests/requestWords.ts';
import { addsNothing } from './requests/unreadWords.ts';
import {
  itemsEverHad,
  type ReportAsset,
  type ReportEvent,
  type ReportSection,
  type ReportWarehouse,
  reportSignedQuantity,
} from './warehouseRows.ts';

interface Parties {
  /** As the movements write them. */
  names: string[];
  /** As they were said. */
  words: string[];
}

/** Whom or where goods and money went to, or came from: «Пётр Соколов», «Лицей №4». */
function othersOf({ event_type, quantity_change, source_location, target_location, note }: ReportEvent): string[] {
  const place = reportSignedQuantity(event_type, quantity_change) > 0 ? source_location : target_location;
  return [place, parseMoneyNote(note).counterparty].flatMap((name) => name || []);
}

/** The same, and what for: «Обеды». */
const partiesOf = (event: ReportEvent): string[] =>
  [...othersOf(event), parseMoneyNote(event.note).category].filter(Boolean);

/**
 * Whether a movement is with any of the parties. «Зарплата Петру» means what was both: neither what others earned nor what
 * else he got.
 */
export function isWithAny(names: readonly string[], events: readonly ReportEvent[]): (event: ReportEvent) => boolean {
  const isNamed = (name: string) => names.includes(name);
  const isForBoth = (event: ReportEvent) => {
    const { category } = parseMoneyNote(event.note);
    if (!isNamed(category)) return false;
    const own = nameStems(category).split(' ');
    const isOther = (name: string) =>
      !nameStems(name)
        .split(' ')
        .some((stem) => own.includes(stem));
    return partiesOf(event).some((name) => isNamed(name) && isOther(name));
  };
  return events.some(isForBoth) ? isForBoth : (event) => partiesOf(event).some(isNamed);
}

/** «Что взял Пётр»: what somebody takes was issued. */
export const takenAsIssued = (request: string): string =>
  replaceAllMatches(request, russian`\<${TAKEN}`, ' выдали').trimStart();

/** «Шкаф 2», «12 номер» */
const NUMBER = /^\d{1,4}$/;
/** «5А» is a class, a house or a flat. */
const CODE = /^\d{1,3}[а-я]$/;
const EATEN = `(?:съе|выпи)${PAST}`;
const MOVES = russian`^${MOVEMENTS}`;

/** «В цех», «на витрину», «в кладовую», but not «в цеху» and «на витрине» */
const isWayTo = (word: string, before: string | undefined, shelves: readonly ReportSection[]): boolean =>
  (before === 'в' || before === 'на') &&
  shelves.some(({ name }) =>
    normalizeForMatch(name)
      .split(' ')
      .some((own) => word === own.replace(/ая$/, 'ую').replace(/а$/, 'у').replace(/я$/, 'ю')),
  );

/** «Роза», «Розе», «Глебу», but not «розу» and «розы», which are goods */
const isSomebody = (word: string, names: readonly string[]): boolean =>
  ((isFirstName(word) || isNameInDative(word)) && names.some((name) => isNameOf(word, name))) ||
  names.some((name) =>
    normalizeForMatch(name)
      .split(' ')
      .some((own) => /[ая]$/.test(own) && (word === own || word === own.replace(/.$/, 'е'))),
  );

/** «Что выдали курам», where hens are kept as goods, too. «Отчёт по курам» is about those, unless «курам» was written. */
const areSomebody = (word: string, before: string | undefined, names: readonly string[]): boolean =>
  /[ая]м$/.test(word) &&
  names.some((name) =>
    normalizeForMatch(name)
      .split(' ')
      .some((own) => own === word || (before !== 'по' && wordStem(own) === wordStem(word))),
  );

/** «Сколько овса съели козы» */
const hasEaten = (word: string, message: string, names: readonly string[]): boolean =>
  says(message, russian`\<${EATEN} ${word}\>|\<${word} ${EATEN}`) &&
  names.some((name) => nameStems(name).split(' ').includes(wordStem(word)));

/** «Сколько ушло на Барсика», where a «Корм Барсику» lies on the shelf, too */
const TO_SOMEBODY = russian`^(?:на|для|от|к|у)$`;
/** «Сколько пришло на Сбер»: that account is ours, also where a transfer has gone to it. */
const FROM_SOMEBODY = russian`^(?:для|от|к|у)$`;

/** The parties that a request names, in whatever case: «лицею», «у Пети». Other words of our own goods and shelves are none. */
export function partiesSaid(request: string, warehouse: ReportWarehouse, message: string = request): Parties {
  const { sections, events } = warehouse;
  // What is deleted by now was ours all the same, when those movements were written.
  const assets = itemsEverHad(warehouse);
  const asksGone = movementsAsked(message).some((type) => type !== 'received');
  const stemsOf = (named: readonly { name: string }[]) => new Set(named.flatMap((one) => itemStems(one).split(' ')));
  const owned = assets.filter((item) => !isDebt(item));
  const goods = stemsOf(owned);
  const shelves = stemsOf(sections);
  const parties = [...new Set(events.flatMap(partiesOf))];
  // «Отчёт по муке» is about the flour, also where money was spent on «Мука».
  const others = [...new Set(events.flatMap(othersOf))];
  const called = others.filter((name) => !assets.some((item) => item.name === name));
  const words = normalizeForMatch(withoutPeriod(namedInFull(request, owned).rest))
    .split(' ')
    .filter((word, at, all) =>
      shelves.has(wordStem(word))
        ? asksGone && (isWayTo(word, all[at - 1], sections) || NUMBER.test(word))
        : !goods.has(wordStem(word)) ||
          says(all[at - 1], asksGone ? TO_SOMEBODY : FROM_SOMEBODY) ||
          isSomebody(word, called) ||
          areSomebody(word, all[at - 1], others) ||
          hasEaten(word, message, others),
    );
  return namedBy(words, [...parties, ...sections.map(({ name }) => name)]);
}

const TO_OR_FROM = '(?:во?|на|ко?|у|от|для|из|со?|по|за) ';
export const GOT = russian`\<(?:купил|покупал|получ[иа]л|принял)[ао]?\>`;

/** «Что купил турклуб», «что получила школа»: it has left us. */
export const haveGot = (message: string, parties: readonly string[]): boolean =>
  says(message, GOT) && !says(message, russian`\<${TO_OR_FROM}${parties}\>`);

export const withoutParties = (message: string, parties: readonly string[]): string =>
  replaceAllMatches(message, russian`\<(?:${TO_OR_FROM})?${parties}\>`, ' ');

/** Which of the names the words mean, in whatever case: «Оле Беловой» */
function namedBy(request: readonly string[], among: readonly string[]): Parties {
  const words = request.filter(
    (word) => (word.length > 2 || CODE.test(word)) && !addsNothing(word) && !says(word, MOVES),
  );
  if (words.length === 0) return { names: [], words };

  const places = [...new Set(among)].map((name) => ({ name }));
  const said = words.flatMap((word) => {
    const people = peopleCalled(word, places, ({ name }) => name);
    const meant = people.length > 0 ? people : findNamed(places, word);
    return meant.length > 0 ? { word, meant } : [];
  });
  // «Петру Соколову» is no other Пётр, and «группе 12» no «группа 14».
  const numbers = request.filter((word) => NUMBER.test(word));
  const wordsOf = (place: { name: string }) => {
    const own = normalizeForMatch(place.name).split(' ');
    return said.filter(({ meant }) => meant.includes(place)).length + numbers.filter((one) => own.includes(one)).length;
  };
  const names = said.flatMap(({ meant }) => {
    const most = Math.max(...meant.map(wordsOf));
    return meant.filter((place) => wordsOf(place) === most).map(({ name }) => name);
  });
  return { names: [...new Set(names)], words: said.map(({ word }) => word) };
}

/** «Сколько должны за аренду», «сколько мы должны Оле» */
export function debtsNamed<Item extends Pick<ReportAsset, 'kind' | 'name'>>(message: string, assets: readonly Item[]) {
  const debts = assets.filter(isDebt);
  const { names, words } = namedBy(
    normalizeForMatch(message).split(' '),
    debts.map(({ name }) => name),
  );
  const items = debts.filter(({ name }) => names.includes(name));
  return items.length > 0 ? { title: words.join(' '), items } : null;
}
