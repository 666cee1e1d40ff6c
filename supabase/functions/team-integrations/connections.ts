import { Refusal } from '../_shared/answers.ts';
import { answerOf, serviceBackend } from '../_shared/backend.ts';
import { seal, unseal } from '../_shared/exchange/sealedText.ts';
import type { ConnectionSettings } from './connectionForm.ts';

const table = () => serviceBackend().from('exchange_connections');

/** Never with address or token. */
export async function listConnections(workspaceId: string) {
  const rows = await answerOf(
    table()
      .select('id, provider, source, entity, direction, status, last_run, enabled, pending, report')
      .eq('workspace_id', workspaceId)
      .order('created_at'),
  );
  return (rows ?? []).map((row) => ({ ...row, last_run: row.last_run ?? '' }));
}

/** Saving under a known name replaces its settings: that is how an expired token is renewed. */
export async function saveConnection(workspaceId: string, userId: string, settings: ConnectionSettings): Promise<void> {
  if (await isConnectedUnderAnotherName(workspaceId, settings)) {
    throw new Refusal(400, 'Эта система уже подключена. Чтобы изменить настройки, укажите название её подключения.');
  }
  if (await hasExchangedElsewhere(workspaceId, settings)) {
    throw new Refusal(400, 'Под этим названием уже шёл обмен с другой базой или проектом. Укажите другое название.');
  }
  const row = {
    ...settings,
    endpoint: await seal(settings.endpoint, workspaceId),
    token: await seal(settings.token, workspaceId),
    workspace_id: workspaceId,
    created_by: userId,
    enabled: false,
    status: 'paused',
  };
  await answerOf(table().upsert(row, { onConflict: 'workspace_id,provider,source,entity' }));
}

/** Two connections to one place would each take the other's copies for new records, and copy them without end. */
async function isConnectedUnderAnotherName(workspaceId: string, settings: ConnectionSettings): Promise<boolean> {
  const { provider, entity, source } = settings;
  const others = await answerOf(
    table().select('endpoint, group_id').match({ workspace_id: workspaceId, provider, entity }).neq('source', source),
  );
  for (const { endpoint: sealed, group_id } of others ?? []) {
    // What an earlier key has sealed cannot run any more.
    const endpoint = await unseal(sealed, workspaceId).catch(() => null);
    if (endpoint && placeOf({ provider, endpoint, group_id }) === placeOf(settings)) return true;
  }
  return false;
}

/** The links of a name hold the ids of one place; at another the same ids belong to other records. */
async function hasExchangedElsewhere(workspaceId: string, settings: ConnectionSettings): Promise<boolean> {
  const { provider, entity, source } = settings;
  const scope = { workspace_id: workspaceId, provider, entity, source };
  const [known] = (await answerOf(table().select('endpoint, group_id').match(scope))) ?? [];
  const endpoint = known && (await unseal(known.endpoint, workspaceId).catch(() => null));
  if (!endpoint || baseOf({ provider, endpoint, group_id: known.group_id }) === baseOf(settings)) return false;
  const links = serviceBackend().from('exchange_links').select('id').match(scope).not('remote_version', 'is', null);
  return Boolean((await answerOf(links.limit(1)))?.length);
}

/** A 1C server that has moved to another host keeps the names of its bases. */
const baseOf = (place: Place) => (place.provider === '1c' ? placeOf(place).replace(/^[^/]*/, '') : placeOf(place));

type Place = Pick<ConnectionSettings, 'provider' | 'endpoint' | 'group_id'>;

/** A portal has many webhooks for one project; a 1C host has many bases. */
function placeOf({ provider, endpoint, group_id }: Place) {
  const { host, pathname } = new URL(endpoint);
  return provider === 'bitrix24' ? `${host}/${group_id}` : host + pathname.replace(/\/$/, '').toLowerCase();
}

const SWITCHES = {
  pause: { enabled: false, status: 'paused' },
  resume: { enabled: true, status: 'queued' },
  sync: { status: 'queued' },
};

/** The database wakes the job for a connection that is queued. */
export async function switchConnection(workspaceId: string, id: string, action: keyof typeof SWITCHES): Promise<void> {
  const which = { id, workspace_id: workspaceId, ...(action === 'sync' && { enabled: true }) };
  const changed = await answerOf(table().update(SWITCHES[action]).match(which).select('id'));
  if (!changed?.length)
    throw new Refusal(404, action === 'sync' ? 'Сначала включите обмен.' : 'Подключение не найдено.');
}
