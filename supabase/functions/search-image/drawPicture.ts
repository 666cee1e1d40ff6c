import { Buffer } from 'node:buffer';
import { askService, type ModelService, ServiceFailure } from '../_shared/modelServices.ts';
import { outsideFetch } from '../_shared/outsideFetch.ts';
import { readBody } from '../_shared/readBody.ts';

/** Together with the time for fetching the picture 100 seconds, after which nobody waits any more. */
const TIME_LIMIT = 80_000;
const FETCH_LIMIT = 20_000;
const PICTURE_LIMIT = 10 * 1024 * 1024;
const ANSWER_LIMIT = 2 * PICTURE_LIMIT;

/** How the formats begin, in base64. */
const FORMATS = [
  ['iVBORw0KGgo', 'image/png'],
  ['/9j/', 'image/jpeg'],
  ['UklGR', 'image/webp'],
];

/** The picture as a data URL. `wanted` counts when it is one of the models that the setting lists. */
export async function drawPicture(service: ModelService, prompt: string, wanted: unknown): Promise<string> {
  const models = service.model.split(',').map((name) => name.trim());
  const order = { model: models.find((name) => name === wanted) ?? models[0], prompt, n: 1 };
  const signal = AbortSignal.timeout(TIME_LIMIT);
  const answer = await askService(service, '/images/generations', order, signal, ANSWER_LIMIT);
  const [picture] = (answer as { data?: { b64_json?: unknown; url?: unknown }[] } | null)?.data ?? [];
  const bytes = picture?.b64_json
    ? Buffer.from(String(picture.b64_json), 'base64')
    : await fetchPicture(service, String(picture?.url));
  const data = bytes.toString('base64');
  const format = FORMATS.find(([beginning]) => data.startsWith(beginning));
  if (!format) throw new ServiceFailure('the answer holds no picture');
  return `data:${format[1]};base64,${data}`;
}

/** A link into our own network counts only when it leads to the service itself, which may stand on this machine. */
async function fetchPicture({ address }: ModelService, url: string): Promise<Buffer> {
  if (new URL(url).origin !== new URL(address).origin) {
    return (await outsideFetch(url, {}, undefined, PICTURE_LIMIT)).body;
  }
  const response = await fetch(url, { redirect: 'error', signal: AbortSignal.timeout(FETCH_LIMIT) });
  return Buffer.from((await readBody(response, PICTURE_LIMIT)) ?? []);
}
