/*
 * Takes a request to the assistant from sign-in to a JSON reply. The caller is identified before
 * the body is read, and workspace access is looked up only once the request is known to need it.
 * nextActions gets the first word; if it has nothing, the language model answers, or the engine
 * when no model is connected or its uses are spent. Requests with an id then go through
 * answerOnce, the others through directly.
 */
import { MODEL_NO_REPLY_MESSAGE } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { MODEL_LIMIT, saidWithoutModel } from '../../../src/assistant/engine/orchestrator/withoutModel.ts';
import { answering, asText, Refusal } from '../_shared/answers.ts';
import { signedInCaller } from '../_shared/backend.ts';
import { countUse } from '../_shared/countUse.ts';
import { modelService } from '../_shared/modelServices.ts';
import { workspaceAccess } from '../_shared/workspaceAccess.ts';
import { answerOnce } from './answerOnce.ts';
import { answerWithEngine } from './answerWithEngine.ts';
import { answerWithModel } from './answerWithModel.ts';
import { describeItems } from './describeItems.ts';
import { firstActions, nextActions } from './nextActions.ts';
import { forPage } from './olderPages.ts';
import { readRequest } from './readRequest.ts';
import { type Conversation, type Reply, responseOf, say } from './reply.ts';
import { writeTemplate } from './writeTemplate.ts';

/** Each answer says whether a language model is connected: only then are questions left to the service. */
export const handle = async (request: Request): Promise<Response> => {
  const answer = await answerRequest(request);
  answer.headers.set('X-Language-Model', modelService('ASSISTANT') ? 'connected' : 'none');
  return answer;
};

/**
 * What the assistant says and proposes. It changes no record itself: proposals run in the person's own application,
 * with the person's rights. A request with an id is answered exactly once, however often it arrives; one without is
 * answered directly.
 */
const answerRequest = answering(async (request) => {
  const caller = await signedInCaller(request);
  if (!caller) throw new Refusal(401, 'Войдите в аккаунт, чтобы говорить с помощником.');
  const asked = await readRequest(request, caller);
  const service = modelService('ASSISTANT');
  // Descriptions and templates can only come from a model, so without one they are refused here;
  // other purposes go on to the engine.
  if (!service && (asked.purpose === 'descriptions' || asked.purpose === 'template')) {
    throw new Refusal(422, 'Языковая модель на сервере не настроена.');
  }
  // Kept as a function so that countUse runs only when a model is about to be asked: a request
  // that nextActions settles never reaches it.
  const mayAskModel = () => countUse(caller, 'ASSISTANT');
  if (service && asked.purpose === 'template') {
    // A template needs no workspace: it leaves before access is looked up, with isTeam given as
    // false, and takes this way with or without an id.
    return directly(async () => ((await mayAskModel()) ? writeTemplate(service, asked) : say(MODEL_LIMIT)), false);
  }

  const access = await workspaceAccess(caller, asked.workspaceId);
  const conversation = { caller, asked, access };
  const answer = async () => {
    if (!service) return answerWithEngine(conversation);
    if (!(await mayAskModel())) return answerAtLimit(conversation);
    return asked.purpose === 'descriptions'
      ? describeItems(service, conversation)
      : answerWithModel(service, conversation);
  };
  const run = async () => {
    // The right side runs only if nextActions gives nothing, so answer() is not called for a reply
    // that is already there.
    const reply =
      (await nextActions(conversation, service !== undefined)) ?? firstActions(conversation, await answer());
    return { ...reply, actions: forPage(reply.actions, asked.capabilities) };
  };
  if (!asked.requestId) return directly(run, access.gate.isTeam);
  return Response.json(await answerOnce(conversation, asked.requestId, run));
}, asText);

/** Direct orders need no model. */
async function answerAtLimit(conversation: Conversation): Promise<Reply> {
  if (conversation.asked.purpose === 'descriptions') return say(MODEL_LIMIT);
  const reply = await answerWithEngine(conversation);
  // An engine reply whose text saidWithoutModel recognises gives way to the limit message; any
  // other stands as it is.
  return saidWithoutModel(reply.text) ? say(MODEL_LIMIT) : reply;
}

/**
 * Calls run inside the try, so whatever fails in it, even a Refusal with another status, comes out
 * as a 503 with one fixed text. The real message goes to the log alone.
 */
async function directly(run: () => Promise<Reply>, isTeam: boolean): Promise<Response> {
  try {
    return Response.json(responseOf(await run(), isTeam, crypto.randomUUID()));
  } catch (failure) {
    console.error(`assistant: ${(failure as Error).message}`);
    throw new Refusal(503, MODEL_NO_REPLY_MESSAGE);
  }
}
