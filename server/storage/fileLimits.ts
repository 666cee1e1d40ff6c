import type { Database } from '../database/types.ts';
import type { Settings } from '../settings.ts';

const MEGABYTE = 1024 * 1024;

/** Where the access rules and the uploads look for them. Without the setting, those of the migrations hold. */
export async function setFileLimits(database: Database, limits: Settings['fileLimits']): Promise<void> {
  if (!limits) return;
  const [file, hour, day] = limits;
  await database.query("update storage.buckets set file_size_limit = $1 where id = 'chat-attachments'", [
    file * MEGABYTE,
  ]);
  await database.query(
    `insert into public.backend_settings (name, value) values ('file_limits', $1)
     on conflict (name) do update set value = excluded.value`,
    [`${hour}/${day}`],
  );
}
