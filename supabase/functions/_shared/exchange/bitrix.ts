import { setTimeout as wait } from 'node:timers/promises';
import * as v from 'valibot';
import type { Reach } from '../outsideFetch.ts';
import { asStored, holdsFields, itemOfTask, PortalTask, portalFields, TASK_FIELDS } from './bitrixTasks.ts';
import {
  type Access,
  changedMeanwhile,
  checkSize,
  connectionTo,
  ExchangeFailure,
  type Fields,
  failureOfStatus,
  type Item,
  type OtherSystem,
  tooManyRequests,
  unreadableAnswer,
  type Write,
} from './otherSystem.ts';

/** A portal takes a burst of 50 requests, then two a second. */
const BURST = 40;
const PAUSE_MS = 500;

const Failure = v.object({ error: v.union([v.string(), v.number()]), error_description: v.nullish(v.string(), '') });
const Page = v.object({ result: v.object({ tasks: v.array(PortalTask) }), next: v.nullish(v.number()) });
const Written = v.object({ result: v.object({ task: v.object({ id: PortalTask.entries.id }) }) });
/** A task that is gone or hidden comes as an empty list. */
const Read = v.object({ result: v.union([v.object({ task: PortalTask }), v.strictTuple([])]) });

/** The tasks of one project, through the portal's inbound webhook. */
export function bitrix(access: Access, reach?: Reach): OtherSystem {
  const post = connectionTo(access, reach);
  let requests = 0;
  let tasksBeforeRepeats: Promise<Item[]> | undefined;

  async function call<Schema extends v.GenericSchema>(method: string, body: object, schema: Schema) {
    if (++requests > BURST) await wait(PAUSE_MS);
    const { status, json } = await post(`tasks.task.${method}`, body);
    const failure = v.safeParse(Failure, json);
    if (failure.success) throw describeFailure(status, failure.output);
    if (status >= 300) throw failureOfStatus(status);
    const answer = v.safeParse(schema, json);
    if (!answer.success) throw unreadableAnswer();
    return answer.output;
  }

  // By rising id and not by offset: a task deleted between two pages would make an offset skip another.
  const readPage = (afterId: string) =>
    call(
      'list',
      { filter: { GROUP_ID: access.group_id, '>ID': afterId }, select: TASK_FIELDS, order: { ID: 'asc' } },
      Page,
    );

  async function list(): Promise<Item[]> {
    const items: Item[] = [];
    for (;;) {
      const { result, next } = await readPage(items.at(-1)?.id ?? '0');
      items.push(...result.tasks.map(itemOfTask));
      checkSize(items);
      if (!next || result.tasks.length === 0) return items;
    }
  }

  /** The portal knows no idempotency key: a repeat first looks whether the task is there already. */
  async function add({ originId, data, changed }: Write['body'], isRepeat: boolean): Promise<Item> {
    if (isRepeat) {
      tasksBeforeRepeats ??= list().catch((failure: Error) => {
        throw new ExchangeFailure('stop', failure.message);
      });
      const known = (await tasksBeforeRepeats).find((item) => item.originId === originId);
      if (known) return asSent(known.id, data);
    }
    const place = { GROUP_ID: access.group_id, RESPONSIBLE_ID: access.responsible_id, XML_ID: originId };
    const { result } = await call('add', { fields: { ...portalFields(data, changed), ...place } }, Written);
    return readBack(result.task.id, data);
  }

  /** Nor a conditional update: the task is read again just before. */
  async function update(taskId: string, { expectedVersion, data, changed }: Write['body']): Promise<Item> {
    const { result } = await call('get', { taskId, select: TASK_FIELDS }, Read);
    if (!('task' in result)) throw new ExchangeFailure('refused', 'во внешней системе этой записи больше нет.');
    const now = itemOfTask(result.task);
    if (holdsFields(now, data, changed)) return asSent(taskId, data);
    if (now.version !== expectedVersion) throw changedMeanwhile();
    await call('update', { taskId, fields: portalFields(data, changed) }, Written);
    return readBack(taskId, data);
  }

  /** A portal cuts long texts and stores some in its own way, which must not look like an edit made there. */
  async function readBack(taskId: string, data: Fields): Promise<Item> {
    const answer = await call('get', { taskId, select: TASK_FIELDS }, Read).catch(() => null);
    return answer && 'task' in answer.result ? itemOfTask(answer.result.task) : asSent(taskId, data);
  }

  return {
    async verify() {
      await readPage('0');
    },
    list,
    write: ({ body }, isRepeat) => (body.id ? update(body.id, body) : add(body, isRepeat)),
  };
}

/** The next list brings the version. */
const asSent = (id: string, data: Fields): Item => ({ id, version: '', data: asStored(data) });

function describeFailure(status: number, failure: v.InferOutput<typeof Failure>): ExchangeFailure {
  if (failure.error === 'QUERY_LIMIT_EXCEEDED') return tooManyRequests();
  if (status > 400) return failureOfStatus(status);
  const reason = failure.error_description
    .replace(/<[^<>]*>/g, ' ')
    .trim()
    .slice(0, 200);
  return new ExchangeFailure('refused', `Битрикс24 отклонил запрос. ${reason}`.trim());
}
