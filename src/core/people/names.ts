import { tx } from '../i18n/translate.ts';
import { isCompanyName } from './companyNames.ts';
import { isFirstName } from './firstNames.ts';

/** Longest nickname in characters. */
export const NICKNAME_MAX = 40;

export interface PersonName {
  full_name?: string | null;
  nickname?: string | null;
  use_nickname?: boolean | null;
}

/** What `Avatar` takes. Made in one place, so that a person looks the same in tasks and chats. */
export interface Face {
  name: string;
  url: string | null;
}

export const faceOf = (person: PersonName & { avatar_url?: unknown }): Face => ({
  name: personDisplayName(person),
  url: (person.avatar_url as string | null | undefined) || null,
});

const PATRONYMIC_ENDINGS = /(ович|евич|овна|евна|ична|инична)$/i;
/** Wider on purpose: when a person is addressed, every "-ич" counts as a patronymic. */
const CALL_PATRONYMIC_ENDINGS = /(ович|евич|ич|овна|евна|ична)$/i;
/** «Лев» is no surname: something stands before the ending. First names that no list has end in "-ин" and "-ина", too. */
const SURNAME_ENDINGS = /..(ов|ова|ев|ева|ёв|ёва|ский|ская|ый|ой|ых|их|енко|ук|юк|швили|дзе|[^ь]ян)$/i;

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
  const whole = words.filter((word) => !isInitial(word));
  if (whole.length <= 1) return whole[0] ?? words[0];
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

/** Names are typed in any order, most often with the surname first: only what is known tells otherwise. */
function splitName(words: string[]): { surname: string; given: string[] } {
  const [first, second, third] = words;
  if (words.length > 2 && PATRONYMIC_ENDINGS.test(second)) return { surname: words.at(-1)!, given: words.slice(0, -1) };
  if (words.length > 2 && PATRONYMIC_ENDINGS.test(third) && isSecondTheSurname(first, second)) {
    return { surname: second, given: [first, ...words.slice(2)] };
  }
  if (words.length === 2 && isSecondTheSurname(first, second)) return { surname: second, given: [first] };
  return { surname: first, given: words.slice(1) };
}

/** «Тамара Петровна» has told no surname; «Рабинович» may be one. */
const WOMANS_PATRONYMIC = /(овна|евна|ична)$/i;

function isSecondTheSurname(first: string, second: string): boolean {
  // «Белая А.» has been shortened already.
  if (isInitial(first) !== isInitial(second)) return isInitial(first);
  if (WOMANS_PATRONYMIC.test(second)) return false;
  if (isFirstName(first) !== isFirstName(second)) return isFirstName(first);
  return SURNAME_ENDINGS.test(second) && !SURNAME_ENDINGS.test(first);
}

const isInitial = (word: string): boolean => /^\p{L}\.?$/u.test(word);

function mailboxWords(mailbox: string): string[] {
  return mailbox.split(/[._-]/).filter(Boolean);
}

function capitalize(word: string): string {
  const [first = '', ...rest] = word;
  return first.toUpperCase() + rest.join('');
}
