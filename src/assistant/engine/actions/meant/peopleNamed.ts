import { SHORT_FORMS } from '../../../../core/people/shortNames.ts';
import { isNameOf, nameMatchKey, peopleCalled } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { capitalize, normalizeText } from '../../../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { TAKES_AWAY } from '../../orchestrator/readFields.ts';
import { BORDER } from './clauses.ts';
import { listenExactly, listenTo } from './heard.ts';

const SELF = russian`\<(?:я|мне|меня|мной|мы|нам|у нас со?|сам[аи]?|себе|себя)\>`;

/** Whether the words speak of the person who says them. */
export const speaksOfSelf = (text: string): boolean => says(text, SELF);

/** Whoever is to be reminded does it. */
export const REMINDS = russian`\<(?:мне|напомни(?:те)?)\>`;

export const namesIn = (names: unknown): string[] => (names ? String(names).split(/, ?/) : []);

/** «Осмотрим крышу с Ильёй» */
const OUR_DEED = russian`\<[а-яё]{3,20}(?:[её]м|им)(?:ся)?\>`;
export const speaksOfUs = (text: string, people: readonly string[]): boolean =>
  speaksOfSelf(text) || says(withoutPeople(text, people), OUR_DEED);

const WORD = /[А-ЯЁа-яё]{2,20}/g;
const wordsOf = (text: string): string[] => text.match(WORD) ?? [];

/** A capital letter within a sentence: whoever writes them writes names with one. */
const CAPITAL = /[^.!?\s]\s+[А-ЯЁ][а-яё]/;

const itself = (name: string): string => name;

/** Tells whom a word of this text means. What was typed in a hurry calls them «ксюша», also beside «Ленина 31». */
function listenForPeople(text: string, people: readonly string[]): (word: string) => string[] {
  const isPlain = /^[а-яё]/.test(text) || !CAPITAL.test(text);
  return (word) => {
    if (/^[А-ЯЁ]/.test(word)) return peopleCalled(word, people, itself);
    return isPlain ? peopleCalled(word, people, itself) : [];
  };
}

/** Those of the people whom a text, or a part of it, names: «Гале Шустовой» is one of two Галинас. */
export function peopleNamed(part: string, people: readonly string[], text = part): string[] {
  const called = listenForPeople(text, people);
  const words = wordsOf(replaceAllMatches(part, NOT_THEM, ' '));
  const named = words.flatMap((word, place) => {
    const whole = [words[place - 1], words[place + 1]].flatMap((other) => (other ? called(`${word} ${other}`) : []));
    return whole.length > 0 ? whole : called(word);
  });
  return people.filter((person) => named.includes(person));
}

/** «Данила» and «Кирилл» end as deeds do. */
export const withoutPeople = (part: string, people: readonly string[], text = part): string =>
  part.replace(WORD, (word) => (peopleNamed(word, people, text).length > 0 ? '' : word));

const FIRST_NAMES = [...new Set(SHORT_FORMS.map(([, name]) => name))];
/** «Оля», whoever she is */
export const isFirstName = (word: string): boolean =>
  /^[А-ЯЁ]/.test(word) && peopleCalled(word, FIRST_NAMES, itself).length > 0;

/**
 * What a message says of things: «Света взяла лампочку» wants no «светодиодная» one. Where a thing is called after
 * somebody, the name is its own.
 */
export function wordsOfThings(text: string, people: readonly string[], things: readonly { name: string }[]): string {
  const called = listenForPeople(text, people);
  const isPerson = (word: string) => isFirstName(word) || called(word).length > 0;
  const isThing = (word: string) => things.some(({ name }) => listenExactly(word)(name).length > 0);
  return text.replace(/[А-ЯЁа-яё]{2,20}/g, (word) => (isPerson(word) && !isThing(word) ? '' : word));
}

const wordsBeside = (title: string, text: string): string[] => {
  const heard = listenTo(title);
  return wordsOf(text).filter((word) => heard(word).length === 0);
};

/** The same of the words that a task's title leaves out: «белому» is a name there, however it is written. */
export const peopleBeside = (title: string, text: string, people: readonly string[]): string[] =>
  peopleNamed(wordsBeside(title, text).map(capitalize).join(' '), people);

/** The text with a capital letter for each word that the title leaves out: «отгонит школин» */
export const withCapitals = (title: string, text: string): string => {
  const heard = listenTo(title);
  return text.replace(WORD, (word) => (heard(word).length > 0 ? word : capitalize(word)));
};

/** Any word has a capital letter there. */
const FIRST_WORDS = /(?:^|[.!?«"]\s*)[А-ЯЁ][а-яё]*/g;

/** «Скажи Рыжему»: a name that nobody bears, and that can therefore be anybody's. */
export const hasNickname = (title: string, text: string, people: readonly string[]): boolean =>
  wordsBeside(title, text.replace(FIRST_WORDS, ' ')).some(
    (word) => /^[А-ЯЁ]/.test(word) && peopleCalled(word, people, itself).length === 0,
  );

const TELLER = russian`^[а-яё]{2,20} (?:передал|сказал|говорит|пишет|написал|просит|велел)[аи]?,? `;
/** «Тарас просит купить масло, поставь Савелию»: whoever says so is only spoken of. */
export const withoutTeller = (text: string): string => replaceAllMatches(text, TELLER, ' ');

/** «Не Нине, а Алле» */
const NOT_THEM = russian`\<не [а-яё]{2,20}`;

/** «Максик», «Сергей», «Вера» */
const isNominative = (word: string, people: readonly string[]): boolean =>
  /^(?:я|мы)$|(?:[^аеиоуыэюяйм]|[^ое]м)$/.test(word) ||
  SHORT_FORMS.some(([short]) => short === normalizeText(word)) ||
  people.some((person) => normalizeText(person).split(' ').includes(normalizeText(word)));

/** What before a name says that nothing is given to its bearer: «у Веры», «с Романом», «не на Артёме», «вместо Юли». */
const NOT_GIVEN = russian`\<(?:не|без|вместо|для|из-за|кроме|от|при|про|со?|у|через)(?: (?:на|со?|у))? $`;
/** «Зое не давай» */
const NOT_TO_THEM = russian`^ не (?:да|пору|став|постав|отда)`;
const ITSELF = russian`^(?:я|мы|мне|меня|мной)$`;
/** «Даниле, у Оли отпуск» names no two in a row. */
const FIRST_WORD = /^[а-яё]+/i;

/**
 * «Даше и Тимуру»: all of them are meant together. In «Отдай Денису, Лариса болеет» the other is only spoken of, and in
 * «Вера делает печь, Роман в отпуске» a clause begins. Of «мне и Юре» one is who is speaking.
 */
export function peopleInRow(text: string, people: readonly string[], speaker = ''): string[] {
  const called = (word: string) => (speaker && says(word, ITSELF) ? [speaker] : peopleNamed(word, people, text));
  const parts = replaceAllMatches(text, NOT_THEM, ' не ').split(/(,\s*|\s+(?:и(?! так)|со?)\s+)/);
  const row = new Set<string>();
  for (let place = 1; place < parts.length; place += 2) {
    const [word = '', next = ''] = [wordsOf(parts[place - 1]).at(-1), parts[place + 1].match(FIRST_WORD)?.[0]];
    const [left, right] = [word, next].map(called);
    const isSubject = isNominative(word, left);
    const isLast = wordsOf(parts[place + 1]).length === 1;
    // «Розы для Нины, Кириллу», «отдай Федоту, Оксану сними»
    const isOwn = says(parts[place - 1].slice(0, -word.length), NOT_GIVEN);
    const isOther = isOwn || says(parts[place + 1], TAKES_AWAY) || says(parts[place + 1], AWAY);
    const isList = !parts[place].startsWith(',') || (!isOther && (!isSubject || isLast));
    // «Наташа с Сергеем»
    const isOneCase = /^\s+с/.test(parts[place]) || isSubject === isNominative(next, right);
    if (left.length === 1 && right.length === 1 && isList && isOneCase)
      for (const one of [...left, ...right]) row.add(one);
  }
  return [...row];
}

/** Whoever is spoken of so does nothing now: «Вера больна», but not «больная корова», «больница» or «база отдыха». */
export const AWAY = russian`\<(?:не (?:буд|может|сможет|придет|выйдет|успева|до\>)|(?:за|при)?боле(?:л|ет|ют|н\>)|больн[аы]\>|(?:в|из) отпуск|в командировк|на (?:больничн|сесси|смене)|уеха|уезжа|выходн(?:ой|ая)\>|некогда|отд(?:ыха(?:ет|ют|л)|охн)|и так\>|занята?\>|отказ(?:ал|ыв))`;

const HAS_DONE = russian`\<[а-яё]{2,20}л[аи]?(?:с[ья])?\>`;
const WILL_DO = russian`\<(?:пусть|[а-яё]{2,20}[аеиуюя]т(?:ся)?)\>`;
const DENIED = russian`\<не [а-яё]{2,20}`;

/** «Только Зое не давай» */
export const isRefusedTo = (text: string, person: string): boolean =>
  [...text.matchAll(WORD)].some(
    ({ 0: word, index }) => isNameOf(word, person) && says(text.slice(index + word.length), NOT_TO_THEM),
  );

/** Those who get something to do: «поставь Лиану», «на Марата», «Витя съездит», but not «Витя сказал» and «Вити не будет». */
export function peopleGiven(text: string, people: readonly string[]): string[] {
  const row = peopleInRow(text, people);
  const given = text.split(BORDER).flatMap((clause) => {
    if (says(clause, AWAY)) return [];
    const isNews =
      (says(withoutPeople(clause, people, text), HAS_DONE) && !says(clause, WILL_DO)) || says(clause, DENIED);
    return [...clause.matchAll(WORD)].flatMap(({ 0: word, index }) =>
      says(clause.slice(0, index), NOT_GIVEN)
        ? []
        : peopleNamed(word, people, text).filter((one) => !isNews || !isSpokenAbout(word, one)),
    );
  });
  return peopleNamed(text, people).filter(
    (person) => (given.includes(person) || row.includes(person)) && !isRefusedTo(text, person),
  );
}

/** «С Натальей», but «с Натальи» */
const WITH = russian`\<со? (?<name>[а-яё]{2,20}(?:[оеё][йм]|ью))\>`;
export const partnersIn = (text: string): string =>
  allMatches(text, WITH)
    .map(({ groups }) => groups?.name)
    .join(' ');

/** Whether the words name this person, in whatever case. */
export const isMentioned = (text: string, person: string): boolean =>
  wordsOf(text).some((word) => isNameOf(word, person));

export const timesNamed = (text: string, person: string): number =>
  wordsOf(text).filter((word) => isNameOf(word, person)).length;

/** Whether the words name this person only as the title does, in the same case. */
export function isNamedAs(title: string, text: string, person: string): boolean {
  const [own, said] = [title, text].map((words) =>
    wordsOf(words.toLowerCase()).filter((word) => isNameOf(word, person)),
  );
  return said.length > 0 && said.every((word) => own.includes(word));
}

/** «Ксюша заболела», «забери у Рустама»: somebody who is neither given anything nor joined by others. */
export const isSpokenAbout = (text: string, person: string): boolean =>
  wordsOf(text).some((word) => isNameOf(word, person) && (isNominative(word, [person]) || /[аяыи]$/.test(word)));

/** «Игорю педали, скрипят», «подстрахует Саню» */
export const isGivenTo = (text: string, person: string): boolean =>
  isMentioned(text, person) && !isSpokenAbout(text, person);

const SHORTEST = 3;

/** «Фархад» and «Фарход», «Наталья» and «Наталия»: people spell names in more ways than one. */
const soundOf = (key: string): string => key.slice(0, SHORTEST) + key.slice(SHORTEST).replace(/[аеиоуыэюяйьъ]/g, '*');

/** Whether a word of the text may well mean this person: «Серому» is Сергей. */
export function mayName(text: string, person: string): boolean {
  const keys = person.split(' ').map(nameMatchKey);
  const means = (said: string) =>
    said.length >= SHORTEST && keys.some((key) => key.startsWith(said) || soundOf(key) === soundOf(said));
  return wordsOf(text).some((word) => isNameOf(capitalize(word), person) || means(nameMatchKey(word)));
}
