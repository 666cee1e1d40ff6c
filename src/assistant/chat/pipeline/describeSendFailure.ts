import { describeError } from '../../../core/errors/describeError.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { PHOTO_UNREADABLE_MESSAGE } from '../../../core/images/compressImage.ts';

const ASSISTANT_FAILED_MESSAGE = 'Duroz не смогла ответить. Попробуйте ещё раз.';

/** Why a message to the assistant has got no answer, for the chat's error line. */
export function describeSendFailure(failure: unknown): string {
  const text = failure instanceof Error ? failure.message : String(failure);
  if (/Invalid URL|image_url|chat\/\S+\.(?:jpe?g|png|webp)/.test(text)) return tx(PHOTO_UNREADABLE_MESSAGE);
  const isRefused = /Сервер вернул ошибку|[45]00:|\(4\d\d\):/.test(text);
  return isRefused ? tx(ASSISTANT_FAILED_MESSAGE) : describeError(failure);
}
