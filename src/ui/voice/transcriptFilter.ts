import { singleSpaced } from '../../core/text/normalizeText.ts';

/** What speech models make of silence and music, in lower case. */
const HEARD_NOTHING =
  /^(thanks for watching|thank you\.?|you|the|a|uh+|um+|подпишись|music|\[.*\]|\(.*\)|вас не слышно!)$/;

/** Whether a transcript holds somebody's words and may stand for the recording. */
export function isMeaningfulTranscript(text: string | null | undefined): boolean {
  const words = singleSpaced(text ?? '');
  if (words.length < 2 || HEARD_NOTHING.test(words.toLowerCase())) return false;
  return /[а-яё]/i.test(words) || words.length >= 6;
}
