import * as v from 'valibot';
import type { Reach } from '../outsideFetch.ts';
import {
  type Access,
  checkSize,
  ExchangeFailure,
  failureOfStatus,
  type Item,
  type OtherSystem,
  postJson,
  unreadableAnswer,
} from './otherSystem.ts';

const PAGE = 100;

const ItemSchema = v.object({
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  version: v.string(),
  originId: v.nullish(v.string()),
  data: v.record(v.string(), v.unknown()),
});
const Page = v.object({ items: v.array(ItemSchema), nextCursor: v.nullish(v.string()) });
const Stored = v.object({ item: ItemSchema });

/** A service that follows `public/integrations/1c-protocol`. */
export function oneC(access: Access, reach?: Reach): OtherSystem {
  const { entity } = access;

  async function call<Schema extends v.GenericSchema>(method: string, body: object, schema: Schema) {
    const { status, json } = await postJson(access, method, body, reach);
    if (status >= 300) throw failureOfStatus(status);
    const answer = v.safeParse(schema, json);
    if (!answer.success) throw unreadableAnswer();
    return answer.output;
  }

  return {
    async verify() {
      const Fitting = v.object({
        protocol: v.literal('doroz/1'),
        entities: v.pipe(v.array(v.string()), v.includes(entity as string)),
        idempotency: v.literal(true),
        optimisticConcurrency: v.literal(true),
      });
      if (!v.is(Fitting, await call('capabilities', {}, v.looseObject({})))) {
        throw new ExchangeFailure(
          'stop',
          'Сервис 1С не поддерживает этот обмен. Сверьте его с требованиями к подключению.',
        );
      }
    },

    async list() {
      const items: Item[] = [];
      let cursor: string | null | undefined = null;
      do {
        const page: v.InferOutput<typeof Page> = await call('list', { entity, cursor, limit: PAGE }, Page);
        items.push(...page.items);
        checkSize(items);
        // Empty pages that promise more would never end.
        if (page.nextCursor && page.items.length === 0) throw unreadableAnswer();
        cursor = page.nextCursor;
      } while (cursor);
      return items;
    },

    async write({ key, body: { id, originId, expectedVersion, data } }) {
      const request = { entity, id, originId, expectedVersion, idempotencyKey: key, data };
      return (await call('upsert', request, Stored)).item;
    },
  };
}
