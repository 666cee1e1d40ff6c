/*
 * Delivers a picture into a chat message, either from an address in the payload or drawn by the
 * backend. The request is first turned into a query and a subject, then a usable address is found,
 * and a picture that came as data is uploaded before it is attached. Session memory carries the
 * last query between runs, so that a later request can build on it. Stickers and stock photos are
 * refused from both sources by the same check.
 */
import { getSessionAccessToken } from '../../../core/backend/session.ts';
import { readSettings } from '../../../core/backend/settings.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { pickImageQuery } from '../../engine/requests/imageQuery.ts';
import { buildPersonaImagePrompt, isSelfPictureRequest } from '../../engine/requests/personaPicture.ts';
import { attachFileToMessage } from '../thread/messageAttachments.ts';
import { setMessageText } from '../thread/messageEdits.ts';
import type { ActionRun, Executor } from './actionRun.ts';

const NO_PICTURE_MESSAGE = 'Не удалось сделать фото. Попробуйте ещё раз.';
const EARLIER_TEXTS = 8;
/** A little longer than the backend waits for its model. */
const DRAWING_LIMIT_MS = 110_000;

export const generateImage: Executor = async (run) => {
  const { session, action, payload, messageId } = run;
  const home = session.personalWorkspaceId ?? run.workspaceId;
  // Throws when there is nothing to draw, before any request goes out.
  const { query, subject } = describePicture(run);
  const given = trimText(payload.image_url);
  const order = {
    query,
    subject,
    mood: trimText(payload.mood).toLowerCase() || undefined,
    workspace_id: home,
    user_id: run.userId,
  };
  // An empty address counts as unusable, so a payload without one leads to drawing.
  const image = isUnusableImageUrl(given) ? await draw(order) : given;

  const name = `doroz-${Date.now()}.png`;
  // Only a `data:` picture is uploaded. A remote one leaves `stored` false and is attached by its
  // own address, as is a `data:` one whose upload returned no path.
  const stored =
    image.startsWith('data:') &&
    (await uploadWorkspaceFile(await (await fetch(image)).blob(), 'generated', name, home)).path;
  await attachFileToMessage(
    session.thread,
    action.id,
    { url: stored || image, name, type: 'image/png', size: 0 },
    messageId,
  );
  // Written only once the picture is attached, so a failed run leaves the earlier query in place.
  session.memory.lastImageQuery = query;
  await setMessageText(session.thread, messageId, trimText(payload.deliver_say));
  return undefined;
};

function describePicture({ session, action, payload }: ActionRun): { query: string; subject: 'self' | 'other' } {
  const asked = trimText(payload.query);
  // The last eight user messages at most, oldest first; the assistant's own texts are left out.
  const earlier = session.thread.messages
    .filter(({ role }) => role === 'user')
    .slice(-EARLIER_TEXTS)
    .map(({ content }) => content);
  const picked = pickImageQuery(asked || action.message, earlier, session.memory.lastImageQuery);
  // Tested before the check for an empty pick, so a request for a self picture goes through even
  // when no query could be picked.
  if (payload.subject === 'self' || isSelfPictureRequest(`${action.message} ${asked} ${picked}`)) {
    // The prompt builder leaves out a description of the persona that its text already holds.
    return { query: buildPersonaImagePrompt(`${action.message} ${picked}`), subject: 'self' };
  }
  if (!picked) throw new Error('Не поняла, что нарисовать. Напишите, что должно быть на фото.');
  return { query: picked, subject: 'other' };
}

/** A picture that was not drawn for this request gets one more try. */
async function draw(order: object): Promise<string> {
  // Only an unusable picture leads to the second request. An error thrown by the request itself,
  // such as a timeout or a refused login, ends the loop at once.
  for (let tries = 0; tries < 2; tries += 1) {
    const { url, source } = await requestGeneratedImage(order);
    if (!isUnusableImageUrl(url, source)) return url;
  }
  throw new Error(NO_PICTURE_MESSAGE);
}

const STOCK_PHOTO_SERVICES = /unsplash|pexels|pixabay/i;

/** Stickers and stock photos are never delivered as a drawn picture. */
function isUnusableImageUrl(url: string, source = ''): boolean {
  // An address from the payload comes without a source, so it is judged by the address alone.
  if (!url || source.toLowerCase() === 'canon' || STOCK_PHOTO_SERVICES.test(source)) return true;
  // The bytes of a data address may spell anything.
  if (url.startsWith('data:')) return false;
  return /^asset:|\/stickers\/|\/canon\//i.test(url) || STOCK_PHOTO_SERVICES.test(url.split('/')[2] ?? '');
}

async function requestGeneratedImage(order: object): Promise<{ url: string; source: string }> {
  const token = await getSessionAccessToken();
  if (!token) throw new Error('Нужна авторизация');
  const { backendUrl, anonKey, imageModel } = readSettings();
  const response = await fetch(`${backendUrl}/functions/v1/search-image`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}`, apikey: anonKey },
    body: JSON.stringify({ ...order, mode: 'generate', allow_stock: false, generate: true, image_model: imageModel }),
    signal: AbortSignal.timeout(DRAWING_LIMIT_MS),
  });
  if (response.status === 401) throw new Error('Нужна авторизация');
  // A body that is not JSON becomes null, so the status checks below still decide which message is
  // shown.
  const answer = await response.json().catch(() => null);
  // The limit message is passed on in the server's own words; without one, 429 falls under the
  // general failure below.
  if (response.status === 429 && answer?.error) throw new Error(answer.error);
  if (!response.ok) throw new Error(NO_PICTURE_MESSAGE);

  // Takes the first entry whose address is not blank; null entries are skipped. When `images` is
  // not an array the result is false.
  const image =
    Array.isArray(answer?.images) && answer.images.find((entry: { url?: unknown } | null) => trimText(entry?.url));
  if (image) return { url: trimText(image.url), source: trimText(image.source) };
  // Reached only with a successful status and no picture. A reported `generation_failed` gets
  // advice to shorten the description, anything else the general message.
  if (answer?.error !== 'generation_failed') throw new Error(NO_PICTURE_MESSAGE);
  throw new Error('Модель не отдала картинку. Попробуйте короче описать или чуть позже.');
}
