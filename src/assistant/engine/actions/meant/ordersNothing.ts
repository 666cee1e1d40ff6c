import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { CLAUSE } from './clausesOfTask.ts';
import { ORDER } from './orders.ts';
import { withoutPeople } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { onlyStays, tellsOfDeed } from './spokenMovement.ts';
import { saysWhen } from './withoutUnsaid.ts';
import { withoutWhen } from './workInTitle.ts';

/** «Если завод рамы не привезёт, сдвинем», «Тимур спрашивает, кто печатает», «эх, вторую бы газель», «просит третью печь, обойдётся» */
const OPEN = russian`\<(?:если (?!что\>)|спрашива[ею]т|рассказ(?:ал|ыв)|ворч[аи]т|жалу[ею]тся|мечта[ею]т|(?:пока|еще|я) дума[а-яё]{1,3}\>|обойд[е](?:тся|мся|шься)|перебь[е]тся|ну (?:его|ее|их)\>|отказал|(?:я|хоть) бы\>)|^эх\>`;
/** «Нам бы второй прицеп», «купить бы нам секатор» */
const WISHES = russian`\<(?:вот|был[аио]?|нам|мне) бы\>(?! не забыть)|\<(?!забыть\>)[а-яё]{2,20} бы (?:нам|мне)\>`;
/** «Её ещё 14 рулонов» */
const IN_STOCK = russian`\<(?:еще|есть|хватает|осталось)\>`;
/** «Не закрывай», «пока не заказываем», «не надо» */
const REFUSED = russian`\<решил[аи]? не\>|\<не согласил|\<(?:остав[а-яё]{2,5}|пусть)(?: вс[её])? как (?:есть|был)|\<не (?:надо|нужно|стоит|буд(?:у|ем)|[а-яё]{2,20}(?:[аеуя]й|[вдж]ь|[дзнтшкрпсм]и)(?:те)?|[а-яё]{2,20}(?:[еи]м(?:ся)?|[ую]))\>`;

/** «К четвергу, иначе не успеем» says when what was ordered before is to be done. */
const isOnlyWhen = (text: string): boolean => saysWhen(text) && !/[а-яё]{3}/i.test(withoutWhen(text));

/** Whether a message only wishes, refuses or considers something: there is nothing to write yet. */
export function ordersNothing(said: string, people: readonly string[] = []): boolean {
  // «Не Тимуру, Даше»
  const text = withoutPeople(said, people);
  const rest = text
    .split(CLAUSE)
    .filter((clause) => !says(clause, REFUSED) && !says(clause, WISHES))
    .join('');
  // «Отдай 20 тысяч, пока нас не отключили»
  if (says(replaceAllMatches(text, REFUSED, ' '), ORDER)) return false;
  // «Забрали две трёшки, вернут, если не утонут»
  const [before] = text.split(OPEN);
  if (says(text, OPEN)) return !tellsOfDeed(before);
  const isIdle = rest !== text && wordsInstead(said, '') === null;
  return (
    isIdle &&
    !says(rest, INFINITIVE) &&
    (!/\d/.test(rest) || says(rest, IN_STOCK)) &&
    !isOnlyWhen(rest) &&
    (!tellsOfDeed(rest) || onlyStays(rest))
  );
}
