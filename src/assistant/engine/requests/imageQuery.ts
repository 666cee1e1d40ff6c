import { trimText } from '../../../core/text/normalizeText.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import {
  buildPersonaImagePrompt,
  extractImageSubject,
  IMAGE_QUERY_MAX_LENGTH,
  isSelfPictureRequest,
} from './personaPicture.ts';
import { isImageRequest, isRepeatPictureRequest } from './pictures.ts';

/** What the newest picture request among earlier messages was about. */
function latestImageSubject(earlierTexts: readonly string[]): string {
  const request = earlierTexts.findLast(
    (text) =>
      text.trim() !== '' && !isRepeatPictureRequest(text) && (isSelfPictureRequest(text) || isImageRequest(text)),
  );
  if (!request) return '';
  if (isSelfPictureRequest(request)) return buildPersonaImagePrompt(request);
  return extractImageSubject(request) || request.slice(0, IMAGE_QUERY_MAX_LENGTH);
}

/** What the picture service is asked for; «другую» repeats the last query. */
export function pickImageQuery(text: string, earlierTexts: readonly string[] = [], lastQuery = ''): string {
  const request = text.trim();
  if (isSelfPictureRequest(request)) return buildPersonaImagePrompt(request);
  const repeated = isRepeatPictureRequest(request) ? lastQuery.trim() || latestImageSubject(earlierTexts) : '';
  const subject = repeated || (isImageRequest(request) && extractImageSubject(request)) || request;
  return subject.slice(0, IMAGE_QUERY_MAX_LENGTH);
}

export function buildGenerateImageAction(
  text: string,
  earlierTexts: readonly string[] = [],
  lastQuery = '',
): ProposedAction {
  const showsHerself = isSelfPictureRequest(trimText(text));
  return {
    type: 'GENERATE_IMAGE',
    payload: {
      query: pickImageQuery(text, earlierTexts, lastQuery),
      subject: showsHerself ? 'self' : 'other',
      mood: showsHerself ? 'happy' : '',
      image_url: '',
      deliver_say: 'Готово.',
    },
    confidence: 'HIGH',
    requires_human_confirmation: false,
  };
}
