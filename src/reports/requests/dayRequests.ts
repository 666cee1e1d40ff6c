/*
 * Tells whether a text names one calendar day, and whether naming a day is all that it does. The
 * first check searches anywhere in the text. The second normalizes it and matches whole shapes
 * from ^ to $, so a word outside those shapes makes it fail.
 */
import { normalizeText } from '../../core/text/normalizeText.ts';
import { russian, says } from '../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { FOR_A_SPAN } from '../period/trailingPeriods.ts';

const WRITTEN_DATE = russian`(?:^|[^\d])\d{1,2}[./-]\d{1,2}(?:[./-]\d{2,4})?(?!\d)`;

/**
 * «Сегодня» is absent here, though BARE_DAYS accepts it.
 */
const YESTERDAY = russian`позавчера|\<вчера\>`;
const DAY_AND_MONTH = russian`(?:^|[^\da-z])\d{1,2} ?${ANY_MONTH}`;
const FOR_A_DAY = russian`\<за \d{1,2}(?!\d)`;

/** Whether the text names one day. */
export function mentionsSpecificDay(text: unknown): boolean {
  // «за 5» is a day and «за 5 дней» a span, so FOR_A_SPAN overrules only this last pattern.
  return (
    says(text, YESTERDAY) ||
    says(text, WRITTEN_DATE) ||
    says(text, DAY_AND_MONTH) ||
    (says(text, FOR_A_DAY) && !says(text, FOR_A_SPAN))
  );
}

const BARE_DAYS = [
  russian`^(?:(?:ну|так|и) ){0,9}(?:а )?(?:за )?(?:вчера|позавчера|сегодня)[?.!\s]{0,64}$`,
  russian`^(?:а )?за \d{1,2}(?:-е|-го)?(?: ?(?:числ\w{0,6}|${ANY_MONTH}))?[?.!\s]{0,64}$`,
  russian`^(?:а )?\d{1,2} ?${ANY_MONTH}[?.!\s]{0,64}$`,
];

/** A short follow-up that only names a day: «ну вчера?», «а за 5 числа», «12 марта». */
export function isBareDateFollowUp(text: unknown): boolean {
  const question = normalizeText(text);
  return question.length > 0 && question.length <= 64 && BARE_DAYS.some((shape) => shape.test(question));
}
