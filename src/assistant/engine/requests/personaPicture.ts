/*
 * Recognizes requests for a picture of the assistant, builds the prompt for one, and separately
 * reduces a picture request to its subject. Recognition and mood work on normalized text, while
 * scene and subject are cut out of the user's own wording by removing request phrases one after
 * another. The functions share no state and take unknown input, where null or undefined counts as
 * empty text.
 */
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { PERSONA_NAMES } from '../personaNames.ts';

/** Every picture of the assistant shows the same character, so its description is fixed. */
export const PERSONA_IMAGE_PROMPT =
  'Anime digital assistant mascot named Doroz, short dark purple bob hair, thin antenna rods with glowing tips on head, navy blazer, white shirt, navy skirt, black tights, full body anime illustration, consistent character, high quality, no watermark, not a real photo, not a selfie';

/**
 * Has to stay the lower-case opening of PERSONA_IMAGE_PROMPT: it is sought in lowercased text, and
 * a finished prompt is recognized by it alone.
 */
const PERSONA_DESCRIBED = 'anime digital assistant mascot';
const HERSELF = `(?:себя|себе|тебя|тебе|${PERSONA_NAMES.join('|')})`;

/**
 * The word start before the verbs matters: without it «дай» inside «выдай дрель себе» would turn a
 * stock order into a picture request.
 */
const SELF_PICTURE = [
  russian`\<(?:фотк[ауие]|фото|картинк|пикч|рисунк|сфоткай|нарисуй|скинь|пришли|покажи|дай).{0,28}${HERSELF}`,
  russian`${HERSELF}.{0,20}(?:фотк|фото|картинк)`,
  russian`как ты (?:выгляд|раду|сегодня\>)`,
  russian`(?:^|\s)(?:фото|фотк[ауие]) мне\>`,
];

/** «скинь фотку себя», «как ты выглядишь» */
export function isSelfPictureRequest(text: unknown): boolean {
  const request = normalizeText(text);
  return request.includes(PERSONA_DESCRIBED) || SELF_PICTURE.some((wording) => says(request, wording));
}

/** The first mood whose word the text holds, also inside a longer word. */
const MOODS: readonly [RegExp, string][] = [
  [/грустн|печал|плач|слез|sad/, 'soft sad expression, gentle mood'],
  [/зл|сердит|angry|хмур/, 'mildly annoyed expression'],
  [/смущ|стесня|blush/, 'shy blushing expression'],
  [/радост|улыб|happy|весел|счастлив/, 'bright happy smile'],
  [/ноч|лун|вечер/, 'evening soft lighting'],
  [/неб|закат|рассвет|облак/, 'outdoors under sky'],
  [/офис|работ|кабинет/, 'office desk background'],
];

function personaMoodHint(text: unknown): string {
  const request = normalizeText(text);
  // Order in MOODS decides: «грустной под луной» fits both the sad and the evening entry, and gets
  // only the sad one because it stands first.
  return MOODS.find(([words]) => words.test(request))?.[1] ?? '';
}

const PERSONA_REQUEST = russian`(?:скинь|пришли|покажи|дай|нарисуй|сфоткай|сгенерируй) ?(?:мне )?(?:(?:фотк\w{1,3}|фото|картинк\w{0,3})\>)? ?(?:${HERSELF}[уыа]?\>)?`;
const HOW_SHE_LOOKS = russian`как ты выгляд\w{0,6}`;
/**
 * Compared with the whole remaining scene, so one of these words is dropped when it stands alone
 * but kept within a longer scene.
 */
const NO_SCENE = new Set(['себя', 'тебя', 'мне', 'пожалуйста', 'плиз', ...PERSONA_NAMES]);
const SCENE_MAX_LENGTH = 120;

/** The picture's description: the character, its mood and whatever else the user wants to see. */
export function buildPersonaImagePrompt(text: unknown): string {
  const request = String(text ?? '');
  const described = request.toLowerCase().indexOf(PERSONA_DESCRIBED);
  // Whatever follows the fixed description belongs to an earlier prompt; keeping it would repeat
  // the character's description as a scene.
  const words = described < 0 ? request : request.slice(0, described);
  // From «нарисуй себя грустной под луной» the first phrase takes «нарисуй себя », which leaves
  // «грустной под луной».
  const scene = [PERSONA_REQUEST, HOW_SHE_LOOKS]
    .reduce((rest, phrase) => replaceAllMatches(rest, phrase), words)
    .trim()
    .slice(0, SCENE_MAX_LENGTH);
  const hint = scene && !NO_SCENE.has(scene.toLowerCase()) ? `scene hint: ${scene}` : '';
  // Empty parts are filtered out first, so a request without mood or scene yields the bare prompt
  // with no trailing comma.
  return [PERSONA_IMAGE_PROMPT, personaMoodHint(text), hint].filter(Boolean).join(', ');
}

const POLITE_WORD = russian`(?:пожалуйста|плиз|pls|please)\s{0,9}`;
const PICTURE_WORD = '(?:фотк[ауие]|фото|картинк[а-яё]{0,4}|пикч[а-яё]{0,4}|рисунк[а-яё]{0,4}|изображен[а-яё]{0,4})';
const PICTURE_REQUEST = russian`(?:скинь|пришли|покажи|дай|закинь|отправь|нарисуй|сфоткай|сгенерируй) ?(?:мне )?(?:${PICTURE_WORD}\>)? ?(?:(?:с|про|как) )?`;
const LEFT_PICTURE_WORD = russian`${PICTURE_WORD}\> ?(?:(?:с|про|как) )?`;
export const IMAGE_QUERY_MAX_LENGTH = 400;

/** What is to be drawn: the request without its request words. */
export function extractImageSubject(text: unknown): string {
  // The order counts: with the polite word gone, «нарисуй пожалуйста картинку с котом» has verb,
  // picture word and «с» side by side, and one match removes them all. The last phrase catches
  // picture words that had no such verb, as in «фото заката».
  return [POLITE_WORD, PICTURE_REQUEST, LEFT_PICTURE_WORD]
    .reduce((rest, phrase) => replaceAllMatches(rest, phrase), String(text ?? '').trim())
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, IMAGE_QUERY_MAX_LENGTH);
}
