import { russian, says } from '../../../../core/text/russianPattern.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { CLAUSE } from './clausesOfTask.ts';
import { withoutPeople } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { tellsOfDeed } from './spokenMovement.ts';

const ORDERED =
  '(?:(?:вы|за|от|при|до|у|на|по)?став|(?:за|в|до|при|от|под|с)?пи[сш]|на?пом|запом|добав|дополн|внес|внос|пере(?:н|кин|дви|став|вед|имен|да)|сдви|двига|откл|отл[оа]ж|выда|спи[сш]|закр|удал|уб[еи]р|зав[ео]д|созда|(?:от|по)ме[тч]|оформ|поруч|назнач|отда|исправ|поправ|(?:из|по|за)?мен|назов|назыв|сн[ия]м|верн|возвращ|выч[её]рк|скин)';
/** What people tell the assistant to do: «закрой», «закрывай». */
const ORDER = russian`\<(?:${ORDERED}[а-яё]{0,5}[йьи](?:те)?|пусть|давай|списание)\>`;

/** «Если завод рамы не привезёт, сдвинем», «эх, нам бы второй прицеп», «Тимур спрашивает, кто печатает» */
const OPEN = russian`\<(?:спрашива[ею]т|рассказ(?:ал|ыв))|\<(?:пока|еще|я) дума[а-яё]{1,3}\>|\<(?:если|вдруг)\>|^эх\>|\<(?:вот|был[аио]?|нам|мне) бы\>|\<(?!забыть\>)[а-яё]{2,20} бы (?:нам|мне)\>`;
/** «Не закрывай», «пока не заказываем», «не надо» */
const REFUSED = russian`\<не (?:надо|нужно|стоит|буд(?:у|ем)|[а-яё]{2,20}(?:[аеуя]й|[вдж]ь|[дзнтшк]и)(?:те)?|[а-яё]{2,20}[еи]м(?:ся)?)\>`;

/** Whether a message only wishes, refuses or considers something: there is nothing to write yet. */
export function ordersNothing(text: string, people: readonly string[] = []): boolean {
  const rest = text
    .split(CLAUSE)
    .filter((clause) => !says(clause, REFUSED))
    .join('');
  if (says(rest, ORDER)) return false;
  if (says(text, OPEN)) return true;
  const isRefused = rest !== text && wordsInstead(text, '') === null;
  return (
    isRefused && ![INFINITIVE, /\d/].some((other) => says(rest, other)) && !tellsOfDeed(withoutPeople(rest, people))
  );
}
