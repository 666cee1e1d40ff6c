import { WRITE_OFF_STEM } from '../../requests/stockMove.ts';

/** Verbs of stock movements, as pieces for `russian` patterns. */
export const ISSUE_VERB = `(?:выда|${WRITE_OFF_STEM}|отправ)[а-яё]{0,12}`;
export const RECEIPT_VERB = '(?:(?:пришл|поступ|приня|прими|приход|завед|оприход)[а-яё]{0,12}|добавь на склад)';
/** Told in passing. People also take days off and sell flats, so only what has a card counts. */
export const TOLD_ISSUE = '(?:(?:взял|забрал|отдал|продал|ушл)[аио]?|дай)';
export const TOLD_RECEIPT = '(?:пришел|привез(?:ли|ла)?|получил[аи]?|добавь)';
export const MOVEMENT_VERB = `(?:${ISSUE_VERB}|${RECEIPT_VERB}|${TOLD_ISSUE}|${TOLD_RECEIPT})`;
