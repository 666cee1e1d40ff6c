import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { TOMORROW } from '../../parser/russianDay.ts';
import { BORDER } from './clauses.ts';
import type { Doubt } from './doubt.ts';
import { ORDER } from './orders.ts';
import { saidDirections, tellsOfDeed } from './spokenMovement.ts';

const WILL_BE = russian`\<(?:при|за|под|до|у|вы)везут|\<прид(?:е|у)т|\<приед(?:е|у)т|\<доставят|\<(?:за)?берут|\<поступ(?:и|я)т\>|\<(?:за|о)плат(?:им|ит|ят|ить)\>`;

/** «Хочу 3 полотенца забрать», but «хочу списать» orders it. */
const MEANS_TO = russian`\<(?:хо[чт]|собира[ею]|планиру|мог[ул]|может|буд[еу])[а-яё]{0,4} (?:[^,.]{1,40} )?(?!спис|прин|внес|выда|запис|офор)[а-яё]{2,15}(?:ть|ти)\>`;
const WANTED = russian`\<(?:бы\>|не хвата|прос(?:ил|ит|ят)|надо\>|нужн|пусть|закаж|заказа|закуп(?:и|ать)(?!л)|купи(?:ть|те)?\>|напомни|не забы|(?:за)?кончается|заканчивается)`;

/** «Понадобится 6 банок эмали»: no noun ends so, and «эмали» looks like a deed. */
const WILL = russian`\<(?:по(?!ль)|при)[а-яё]{3,12}[иуюя]е?тся\>|\<(?:у|по)йд[еу]т\>`;
const HAPPENED = russian`\<[а-яё]{3,20}ли\>`;

/** «Привезли», «починили»: fewer nouns look so than like the deed of one person. */
export const saysTheyDid = (text: string): boolean => says(text, HAPPENED);

const isToCome = (text: string): boolean =>
  says(text, WILL_BE) ||
  says(text, MEANS_TO) ||
  (saidDirections(text).length === 0 &&
    (says(text, WILL) || (!saysTheyDid(text) && (says(text, WANTED) || says(text, TOMORROW)))));

/** «Кинули 40 тысяч», «взял домой каркассон» */
const tellsOfMove = (clause: string): boolean =>
  saidDirections(clause).length > 0 ||
  (/\d/.test(numeralsToDigits(clause)) && (tellsOfDeed(clause) || says(clause, ORDER)));

/**
 * Nothing has moved yet: it is only planned, wanted or ordered. What is said beside a movement says nothing of it: «взял
 * каркассон, будет тёщу учить».
 */
export const isStillToCome = (text: string): boolean =>
  isToCome(text) && !text.split(BORDER).some((clause) => tellsOfMove(clause) && !isToCome(clause));

/** «Заказали 200» */
export const ORDERED = russian`\<(?:до)?заказал`;

export const stillToCome = ({ name }: Asset): Doubt => ({
  ask: `«${name}»: это уже произошло, или поставить задачу?`,
  hint: 'человек говорит о том, что ещё будет. Движение записывают, когда оно произошло: поставь задачу, CREATE_TASK_DRAFT',
});
