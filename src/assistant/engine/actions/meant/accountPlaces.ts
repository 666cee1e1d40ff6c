import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { nameStems } from '../../../../core/text/matchNames.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { BORDER } from './clauses.ts';
import { listenExactly, saysExactly } from './heard.ts';

/** Where a message names an account, and which ones its words fit. */
export interface Place {
  at: number;
  accounts: readonly Asset[];
  /** «Вход» may be the account «Касса входа», and is rather a place of goods. */
  isCalledSo: boolean;
  /** Undefined of money that only lies there, and of «наличкой», which may go either way. */
  leaves?: boolean;
}

const PREPOSITION = '(?<preposition>со?|из|во?|на)';
const PLACE = russian`(?:^|[^а-яё])${PREPOSITION} (?<place>[а-яё]{2,30}(?: (?!(?:со?|из|во?|на|за|от|для|по|к|и)\>)[а-яё]{2,30}){0,3})`;
const OUT_OF = /^(?:со?|из)$/i;
/** «Оттуда же», «из неё же», «туда же»: the account that was named last. */
const SAME_PLACE = russian`\<(?:(?<out>от(?:туда|сюда)|(?:из|с) н(?:ее|его)\>(?: же\>)?)|туда же\>)`;
/** «Деньги в кассе» lie there already. */
const LIES = russian`^(?:(?:мо|сво)ей )?[а-яё]{1,30}[^иы]е\>`;
const OWN = russian`\<(?:мо|сво)(?:я|ей|ю|его|ему|ем)\>`;
/** «В счёт долга» names no account. */
const TOWARDS = russian`^в счет `;

const CASH = russian`\<нал(?:ом|ичк[а-яё]{1,2}|ичн[а-яё]{1,3})?\>`;
const CASH_PLACE = russian`\<(?:касс|налич|сейф|кошел)`;
const BY_CARD = russian`\<карт(?:очк)?ой\>`;
const CARD = russian`\<карт`;

/** «Наличкой» is what lies in the till. */
export const isPaidFrom = (text: string, { name }: Pick<Asset, 'name'>): boolean =>
  (says(text, CASH) && says(name, CASH_PLACE)) || (says(text, BY_CARD) && says(name, CARD));

/** «Наличкой» is nothing that lies on a card. */
export const isNotPaidFrom = (text: string, { name }: Asset): boolean =>
  says(text, CASH) !== says(text, BY_CARD) && says(name, says(text, CASH) ? CARD : CASH_PLACE);

export const isCash = ({ name }: Asset): boolean => says(name, CASH);

/** Where money lies, and not what is owed. */
export const accountsOf = (assets: readonly Asset[]): Asset[] => assets.filter(({ kind }) => kind === 'account');

/** «Касса на рынке» is called «касса»: «на рынок» may also lead to a shelf. */
const calledFirst = (name: string): string => name.split(/ (?:на|во?|у|по|для|за|от|со?) /, 1)[0];

/** «Касса» of «Касса входа»: whose it is, or for what, only tells it from the others. */
const nounOf = (name: string): string[] => {
  const words = calledFirst(name).split(' ');
  return words.slice(0, words.findIndex((word) => !says(word, ADJECTIVE)) + 1 || words.length);
};
const ADJECTIVE = russian`(?:[ыио]й|[ая]я|[ое]е|ые|ие)$`;

/** All places of money that a message names, in their order. */
export function accountPlaces(said: string, assets: readonly Asset[], speaker: string): Place[] {
  const accounts = accountsOf(assets);
  const placeOf = readerOfPlaces(accounts, said, speaker);
  const named = allMatches(said, PLACE).map(placeOf);
  const ways = [CASH, BY_CARD].flatMap((way) =>
    allMatches(said, way).map(({ index: at = 0, 0: word }) => ({
      at,
      isCalledSo: true,
      accounts: accounts.filter((account) => isPaidFrom(word, account)),
    })),
  );
  const again = allMatches(said, SAME_PLACE).map(({ index: at = 0, groups }) => ({
    at,
    isCalledSo: true,
    accounts: named.findLast((place) => place.at < at && place.accounts.length > 0)?.accounts ?? [],
    leaves: groups?.out !== undefined,
  }));
  return [...named, ...ways, ...again, ...plainlyNamed(said, accounts)]
    .filter(({ accounts: { length }, isCalledSo }) => length === 1 || (length > 0 && isCalledSo))
    .sort((one, other) => one.at - other.at);
}

/** «Копилка минус 700», «через терминал 4500» */
function plainlyNamed(said: string, accounts: readonly Asset[]): Place[] {
  let end = 0;
  return said.split(BORDER).map((part) => {
    const at = end;
    end += part.length;
    const rest = [PLACE, CASH, BY_CARD].reduce((words, known) => replaceAllMatches(words, known, ' '), part);
    return { at, accounts: accounts.filter(({ name }) => saysExactly(rest, name)), isCalledSo: true };
  });
}

const TO_ME = russian`\<мне\>`;

/** What is said with a place, but not with another sum: «1000 Марату на карту, 1500 Степану на карту». */
function besideThat(said: string, at: number): string {
  let end = 0;
  const isNear = (part: string) => {
    const start = end;
    end += part.length;
    return (at >= start && at < end) || !/\d/.test(part);
  };
  return said.split(BORDER).filter(isNear).join('');
}

/** «На ремонт» */
const LINK = russian`^(?:на|по|за|от|до|из|во|со|для)$`;

/** Finds the accounts that words behind a preposition name: «с карты Серёжи», «на свою». */
function readerOfPlaces(accounts: readonly Asset[], said: string, speaker: string): (found: RegExpMatchArray) => Place {
  const isMine = ({ name }: Asset) => speaker !== '' && name.split(' ').some((word) => isNameOf(word, speaker));
  return ({ index: at = 0, groups: { preposition = '', place = '' } = {} }) => {
    const words = place.split(' ');
    // «Из кошелька»
    const isSaidBy = (word: string, own: string) => isNameOf(word, own) || nameStems(word) === nameStems(own);
    const isSaid = (own: string) => words.some((word) => isSaidBy(word, own));
    const isOwn = says(place, OWN);
    const beside = besideThat(said, at);
    const heard = listenExactly(beside);
    // «В наличку»
    const cash = says(words[0], CASH) ? words[0] : '';
    const fit = accounts.map((account) => ({
      account,
      isCalledSo: isOwn || cash !== '' || nounOf(account.name).some(isSaid),
      words:
        calledFirst(account.name)
          .split(' ')
          .filter((own) => !says(own, LINK) && isSaid(own)).length +
        // «Из кассы Веронике на карту»
        (nounOf(account.name).some((own) => isSaidBy(words[0], own)) ? 1 : 0) +
        (isOwn && isMine(account) ? 2 : 0) +
        (isPaidFrom(cash, account) ? (isCash(account) ? 2 : 1) : 0),
      // «Из кассы на рынке»
      others: heard(account.name).length + (says(beside, TO_ME) && isMine(account) ? 1 : 0),
    }));
    const most = Math.max(1, ...fit.map((one) => one.words));
    const best = says(`${preposition} ${place}`, TOWARDS) ? [] : fit.filter((one) => one.words === most);
    const nearest = Math.max(...best.map(({ others }) => others));
    const leaves = OUT_OF.test(preposition);
    return {
      at,
      isCalledSo: best.some(({ isCalledSo }) => isCalledSo),
      accounts: best.filter(({ others }) => others === nearest).map(({ account }) => account),
      leaves: leaves || !says(place, LIES) ? leaves : undefined,
    };
  };
}
