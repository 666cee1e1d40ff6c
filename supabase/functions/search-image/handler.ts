/*
 * Turns a written wish into a picture, passing the checks in a fixed order: sign-in, a usable
 * query, the right to edit the workspace, the allowance of uses, and then the drawing. Use is
 * counted after the other checks, so a request they refuse costs the caller nothing. Refusals
 * leave as thrown errors, while a failed drawing is answered normally with an empty list and an
 * error code.
 */
import { answering, Refusal } from '../_shared/answers.ts';
import { signedInCaller } from '../_shared/backend.ts';
import { countUse } from '../_shared/countUse.ts';
import { modelService } from '../_shared/modelServices.ts';
import { readJson } from '../_shared/readBody.ts';
import { workspaceAccess } from '../_shared/workspaceAccess.ts';
import { drawPicture } from './drawPicture.ts';

const REQUEST_LIMIT = 64 * 1024;
const QUERY_LIMIT = 2000;

/** Draws a picture. It comes as data, since the service's own links soon die. */
export const handle = answering(async (request) => {
  const caller = await signedInCaller(request);
  if (!caller) throw new Refusal(401, 'Войдите в аккаунт, чтобы получить картинку.');
  const { query, image_model, workspace_id } = await readOrder(request);
  const { gate } = await workspaceAccess(caller, workspace_id);
  if (!gate.canEdit) throw new Refusal(403, 'В этом пространстве вы можете только смотреть.');

  const service = modelService('IMAGE');
  if (service && !(await countUse(caller, 'IMAGE'))) {
    throw new Refusal(429, 'Вы попросили очень много картинок. Продолжим через час или завтра.');
  }
  try {
    // Thrown inside the try, so that a server without a picture model gives the same answer as a
    // failed drawing.
    if (!service) throw new Error('no picture model is set up');
    return Response.json({ images: [{ url: await drawPicture(service, query, image_model), source: 'generated' }] });
  } catch (failure) {
    console.error(`picture: ${(failure as Error).message}`);
    return Response.json({ images: [], error: 'generation_failed' });
  }
});

async function readOrder(request: Request) {
  const order = (await readJson(request, REQUEST_LIMIT)) as Record<string, unknown> | null;
  // Trimming comes before both checks: a query of spaces is refused as empty, and 2000 characters
  // pass where 2001 do not.
  const query = typeof order?.query === 'string' ? order.query.trim() : '';
  if (!query || query.length > QUERY_LIMIT) throw new Refusal(400, 'Опишите картинку короче.');
  return { query, image_model: order?.image_model, workspace_id: order?.workspace_id };
}
