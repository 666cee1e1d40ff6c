import type { SupabaseClient } from '@supabase/supabase-js';

interface StoredFile {
  bucket: string;
  name: string;
}

/** Removes stored files whose message, conversation, space or owner is gone. Another run may be doing the same. */
export async function removeFiles(backend: SupabaseClient): Promise<void> {
  let before = '';
  for (;;) {
    const { data } = await backend.rpc('files_to_remove').throwOnError();
    const files = data as StoredFile[];
    if (files.length === 0) return;
    const listed = JSON.stringify(files);
    // Listed again, they would keep this going for ever.
    if (listed === before) throw new Error(`files of ${files[0].bucket} stay`);
    before = listed;
    for (const bucket of new Set(files.map((file) => file.bucket))) {
      const names = files.filter((file) => file.bucket === bucket).map((file) => file.name);
      const removed = await backend.storage.from(bucket).remove(names);
      if (removed.error) throw new Error(`files of ${bucket} stay: ${removed.error.message}`);
    }
  }
}
