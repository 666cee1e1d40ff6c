const CORS_HEADERS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'POST, OPTIONS',
  'Access-Control-Allow-Headers': 'authorization, apikey, content-type, x-client-info',
  'Access-Control-Expose-Headers': 'x-language-model',
};

/** An answer that is no success; its text is a Russian sentence for the user. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

type Handler = (request: Request) => Promise<Response>;
type RefusalForm = (message: string, status: number) => Response;

const asJson: RefusalForm = (message, status) => Response.json({ error: message }, { status });

/** For callers that show the body as it is. */
export const asText: RefusalForm = (message, status) => new Response(message, { status });

/** What every function does alike: preflight without sign-in, POST alone, refusals, any page may read the answer. */
export function answering(handler: Handler, refuse = asJson): Handler {
  return async (request) => {
    const answer = await answerOrRefuse(request, handler, refuse);
    for (const [name, value] of Object.entries(CORS_HEADERS)) answer.headers.set(name, value);
    return answer;
  };
}

async function answerOrRefuse(request: Request, handler: Handler, refuse: RefusalForm): Promise<Response> {
  if (request.method === 'OPTIONS') return new Response(null, { status: 204 });
  try {
    if (request.method !== 'POST') throw new Refusal(405, 'Запрос не поддерживается.');
    return await handler(request);
  } catch (error) {
    if (error instanceof Refusal) return refuse(error.message, error.status);
    console.error(error instanceof Error ? error.message : error);
    return refuse('Сервер не справился с запросом. Попробуйте ещё раз.', 500);
  }
}
