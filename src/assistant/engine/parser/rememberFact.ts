/*
 * Turns an addressed «запомни …» into a REMEMBER_FACT action whose title is the fact, and passes
 * on what it cannot keep.
 */
import { russian, says } from '../../../core/text/russianPattern.ts';
import { act, PASS, type ParserStep } from './intentTypes.ts';

/**
 * The fact must stay on one line and hold 3 to 1000 characters, or nothing matches.
 */
const REMEMBER = russian`^запомни(?: ?,? ?что)? ?[:,—-]?\s{1,9}(?<fact>[^\r\n]{3,1000})$`;
const SECRET = russian`парол|password|api.?key|токен|секретный ключ`;

/** Passwords and keys are never kept. */
export const holdsSecret = (text: string): boolean => says(text, SECRET);

/** «запомни, что поставщик приезжает по вторникам». */
export const rememberFact: ParserStep = ({ text, addressed }, context) => {
  const fact = addressed.match(REMEMBER)?.groups?.fact.trim();
  // Spaces alone would trim to an empty fact.
  if (!fact || holdsSecret(fact)) return PASS;
  return act('Сохраняю заметку. Учесть её в разговоре сможет языковая модель, когда она подключена.', text, context, [
    'REMEMBER_FACT',
    { title: fact },
  ]);
};
