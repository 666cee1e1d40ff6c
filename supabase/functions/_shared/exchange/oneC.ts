/*
 * Fits an HTTP service to the OtherSystem contract with three remote methods: capabilities, list
 * and upsert. All of them pass through call, which turns a bad status or an answer of the wrong
 * shape into an ExchangeFailure. The connection made at the start counts time and received letters
 * across all calls, so an adapter serves one run and is then replaced.
 */
import * as v from 'valibot';
import type { Reach } from '../outsideFetch.ts';
import {
  type Access,
  checkSize,
  connectionTo,
  ExchangeFailure,
  failureOfStatus,
  type Item,
  type OtherSystem,
  unreadableAnswer,
} from './otherSystem.ts';

const PAGE = 100;

/** Anything else that a record holds would only wait in memory. */
const FIELDS = ['title', 'description', 'status', 'priority', 'due_date', 'name', 'unit', 'quantity'];

/** The database judges them by their text. */
const Value = v.pipe(
  v.unknown(),
  v.transform((value) => (value && typeof value === 'object' ? JSON.stringify(value) : value)),
);

/**
 * Keys outside FIELDS are dropped in parsing, and a known field may be missing. One record with an
 * empty id, or one above 200 characters, makes its whole page unreadable.
 */
const ItemSchema = v.object({
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  version: v.string(),
  originId: v.nullish(v.string()),
  data: v.object(Object.fromEntries(FIELDS.map((field) => [field, v.optional(Value)]))),
});
const Page = v.object({ items: v.array(ItemSchema), nextCursor: v.nullish(v.string()) });
const Stored = v.object({ item: ItemSchema });

/** A service that follows `public/integrations/1c-protocol`. */
export function oneC(access: Access, reach?: Reach): OtherSystem {
  const { entity } = access;
  const post = connectionTo(access, reach);

  async function call<Schema extends v.GenericSchema>(method: string, body: object, schema: Schema) {
    const { status, json } = await post(method, body);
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
      // The call itself asks for no more than an object, so that unfit terms end here as a stop
      // with advice and not as an unreadable answer, which would count as passing.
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
        // Checked after each page, so a list that is too long stops as soon as it passes 500.
        checkSize(items);
        // Empty pages that promise more would never end.
        if (page.nextCursor && page.items.length === 0) throw unreadableAnswer();
        // A null, missing or empty cursor ends the loop: with full pages, 250 records come as 100,
        // 100 and 50.
        cursor = page.nextCursor;
      } while (cursor);
      return items;
    },

    async write({ key, body: { id, originId, expectedVersion, data } }) {
      // A repeated write carries the same key, by which the service can recognize it; hence verify
      // insists on idempotency, and isRepeat is not needed here. A null id is sent as it is, since
      // upsert covers both new and known records.
      const request = { entity, id, originId, expectedVersion, idempotencyKey: key, data };
      return (await call('upsert', request, Stored)).item;
    },
  };
}
