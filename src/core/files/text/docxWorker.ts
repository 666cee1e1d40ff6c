/*
 * Lets the Word reader answer with the text it extracts.
 */
import { extractDocxText } from './docxText.ts';
import { answerWithText } from './readBesidePage.ts';

answerWithText(extractDocxText);
