const CORS_HEADERS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'POST, OPTIONS',
  'Access-Control-Allow-Headers': 'authorization, apikey, content-type, x-client-info',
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

/** What every function does alike: preflight without sign-in, POST alone, refusals as JSON, any page may read the answer. */
export function answering(handler: Handler): Handler {
  return async (request) => {
    const answer = await answerOrRefuse(request, handler);
    for (const [name, value] of Object.entries(CORS_HEADERS)) answer.headers.set(name, value);
    return answer;
  };
}

async function answerOrRefuse(request: Request, handler: Handler): Promise<Response> {
  if (request.method === 'OPTIONS') return new Response(null, { status: 204 });
  try {
    if (request.method !== 'POST') throw new Refusal(405, 'Запрос не поддерживается.');
    return await handler(request);
  } catch (error) {
    if (error instanceof Refusal) return Response.json({ error: error.message }, { status: error.status });
    console.error(error instanceof Error ? error.message : error);
    return Response.json({ error: 'Сервер не справился с запросом. Попробуйте ещё раз.' }, { status: 500 });
  }
}
