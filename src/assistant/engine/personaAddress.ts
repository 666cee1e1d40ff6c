/*
 * Strips the assistant's name from the start or end of a message; between other words it stays.
 */
import { replaceAllMatches, russian } from '../../core/text/russianPattern.ts';
import { PERSONA_NAMES } from './personaNames.ts';

const ADDRESS = russian`^ ?@?${PERSONA_NAMES}[,:\s]{1,9}|(?:^|[\s,.–—-]{1,9})${PERSONA_NAMES}(?= ?[.!?)…]{0,3}$)`;

/** «Duroz, выдай дрель» → «выдай дрель» */
export const stripPersonaAddress = (text: string): string => replaceAllMatches(text.trim(), ADDRESS).trim();
