import { tx } from '../i18n/translate.ts';
import { isCompanyName } from './companyNames.ts';

/** Longest nickname in characters. */
export const NICKNAME_MAX = 40;

export interface PersonName {
  full_name?: string | null;
  nickname?: string | null;
  use_nickname?: boolean | null;
}

const PATRONYMIC_ENDINGS = /(ович|евич|овна|евна|ична|инична)$/i;
/** Wider on purpose: when a person is addressed, every "-ич" counts as a patronymic. */
const CALL_PATRONYMIC_ENDINGS = /(ович|евич|ич|овна|евна|ична)$/i;
/** «Лев» is no surname: something stands before the ending. */
const SURNAME_ENDINGS = /..(ов|ова|ев|ева|ёв|ёва|ский|ская|ый|ой|ых|их|енко|ук|юк|швили|дзе|[^ь]ян)$/i;
/** Those that first names have too, such as «Карина». */
const POSSIBLE_SURNAME_ENDINGS = /..(ин|ина|ын|ына|ко)$/i;
/** Of two words without such an ending, as in «Лейла Ким», this one is the first name. */
const FIRST_NAME_ENDINGS = /[ая]$/i;

const COMMON_FIRST_NAMES = new Set(
  `александр александра алексей алина алиса алла анастасия анатолий андрей анна антон артем артём борис вадим валентин
  валентина валерий валерия василий вера виктор виктория виталий владимир владислав вячеслав галина геннадий георгий
  григорий данил даниил дарья денис диана дмитрий евгений евгения егор екатерина елена елизавета иван игорь илья ирина
  кирилл константин кристина ксения лариса леонид людмила максим маргарита марина мария михаил надежда наталья никита
  николай нина оксана олег ольга павел пётр петр полина роман светлана сергей софия софья станислав степан татьяна
  тимофей фёдор федор юлия юрий яна ярослав`.split(/\s+/),
);

/** How a person is written everywhere: the chosen nickname, else the surname with initials («Петров С. И.»). */
export function personDisplayName(person: PersonName | null | undefined, fallback = tx('Участник')): string {
  return chosenNickname(person) || formatDisplayName(person?.full_name?.trim()) || fallback;
}

export function formatDisplayName(text: string | null | undefined): string {
  if (!text) return '';
  if (text.includes('@')) {
    const mailbox = text.split('@')[0];
    const pieces = mailboxWords(mailbox);
    return pieces.length > 1 ? surnameWithInitials(pieces) : capitalize(mailbox);
  }
  const words = text.trim().split(/\s+/);
  return words.length > 1 && !isCompanyName(text) ? surnameWithInitials(words) : text;
}

/** The first name alone, for greetings. */
export function formatFirstName(text: string | null | undefined): string {
  if (!text) return '';
  if (text.includes('@')) {
    const mailbox = text.split('@')[0];
    return capitalize(mailboxWords(mailbox)[0] ?? mailbox);
  }
  return capitalize(firstNameOf(text.trim().split(/\s+/)));
}

/** How to address the person: the nickname or one word of the name, as written. */
export function personCallName(person: PersonName | null | undefined): string {
  return chosenNickname(person) || firstNameOf((person?.full_name ?? '').trim().split(/\s+/));
}

function firstNameOf(words: string[]): string {
  if (words.length === 1) return words[0];
  const { given } = splitName(words);
  const known = given.find((word) => isFirstName(word) && !PATRONYMIC_ENDINGS.test(word));
  // Russians often write the surname first, but not before a patronymic; «Emma Brown» is called Emma.
  const isFirst = !words.some(isCyrillic) || CALL_PATRONYMIC_ENDINGS.test(words[1]);
  return known ?? (isFirst ? words[0] : given[0]);
}

const isCyrillic = (word: string): boolean => /[а-яё]/i.test(word);

function chosenNickname(person: PersonName | null | undefined): string {
  return (person?.use_nickname && person.nickname?.trim()) || '';
}

function surnameWithInitials(words: string[]): string {
  const { surname, given } = splitName(words);
  return [surname, ...given.map((word) => `${[...word][0].toUpperCase()}.`)].join(' ');
}

/** Names are typed in any order; patronymics, known first names and the endings of surnames tell which. */
function splitName(words: string[]): { surname: string; given: string[] } {
  const [first, second, third] = words;
  if (words.length > 2 && PATRONYMIC_ENDINGS.test(second)) return { surname: words.at(-1)!, given: words.slice(0, -1) };
  if (words.length > 2 && PATRONYMIC_ENDINGS.test(third) && isSecondTheSurname(first, second)) {
    return { surname: second, given: [first, ...words.slice(2)] };
  }
  if (words.length === 2 && isSecondTheSurname(first, second)) return { surname: second, given: [first] };
  return { surname: first, given: words.slice(1) };
}

function isSecondTheSurname(first: string, second: string): boolean {
  if (isFirstName(first) !== isFirstName(second)) return isFirstName(first);
  return surnameLikeness(second) > surnameLikeness(first);
}

function surnameLikeness(word: string): number {
  if (SURNAME_ENDINGS.test(word)) return 2;
  if (POSSIBLE_SURNAME_ENDINGS.test(word)) return 1;
  return FIRST_NAME_ENDINGS.test(word) ? -1 : 0;
}

function isFirstName(word: string): boolean {
  return COMMON_FIRST_NAMES.has(word.toLowerCase());
}

function mailboxWords(mailbox: string): string[] {
  return mailbox.split(/[._-]/).filter(Boolean);
}

function capitalize(word: string): string {
  const [first = '', ...rest] = word;
  return first.toUpperCase() + rest.join('');
}
