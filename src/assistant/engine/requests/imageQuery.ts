/*
 * Turns a chat message into the query for a picture and wraps it in a GENERATE_IMAGE action.
 * Requests for a picture of the persona get a built prompt; others get their extracted subject, or
 * the whole text if none is found.
 */
import { trimText } from '../../../core/text/normalizeText.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import {
  buildPersonaImagePrompt,
  extractImageSubject,
  IMAGE_QUERY_MAX_LENGTH,
  isSelfPictureRequest,
} from './personaPicture.ts';
import { isImageRequest, isRepeatPictureRequest } from './pictures.ts';

/** What a request wants to see. */
const subjectOf = (request: string): string =>
  isSelfPictureRequest(request)
    ? buildPersonaImagePrompt(request)
    : (isImageRequest(request) && extractImageSubject(request)) || request;

/** What the picture service is asked for; «другую» repeats the last query, or the newest picture request before it. */
export function pickImageQuery(text: string, earlierTexts: readonly string[] = [], lastQuery = ''): string {
  const request = text.trim();
  if (isSelfPictureRequest(request)) return buildPersonaImagePrompt(request);
  // Searches from the newest text back and passes over repeats, which don't say themselves what to
  // draw.
  const earlier = earlierTexts.findLast(
    (one) => !isRepeatPictureRequest(one) && (isSelfPictureRequest(one) || isImageRequest(one)),
  );
  // A non-blank lastQuery goes before the earlier request. With neither, the repeat is treated
  // like any other request.
  const repeated = isRepeatPictureRequest(request) && (lastQuery.trim() || (earlier && subjectOf(earlier)));
  return (repeated || subjectOf(request)).slice(0, IMAGE_QUERY_MAX_LENGTH);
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
