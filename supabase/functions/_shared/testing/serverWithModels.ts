import { afterAll, afterEach, beforeEach, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../../server/testing/testServer.ts';
import { type ModelPeer, startModelPeer } from './modelPeer.ts';

/** A running server, and a service of models that each test sets up by the functions' settings. */
export async function serverWithModels(
  settings: (model: ModelPeer) => Record<string, string>,
): Promise<{ server: TestServer; model: ModelPeer }> {
  const [server, model] = await Promise.all([startTestServer(), startModelPeer()]);
  afterAll(async () => {
    await model.close();
    await server.close();
  });
  beforeEach(() => {
    // The functions report every failure of a model.
    vi.spyOn(console, 'error').mockReturnValue();
    for (const [name, value] of Object.entries(settings(model))) vi.stubEnv(name, value);
    model.received.length = 0;
    model.replies.length = 0;
  });
  afterEach(() => {
    vi.unstubAllEnvs();
    vi.restoreAllMocks();
  });
  return { server, model };
}
