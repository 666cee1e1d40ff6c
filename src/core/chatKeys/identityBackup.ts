import { supabase } from '../backend/client.ts';
import { currentTime } from '../time/currentTime.ts';
import { decryptBackupBlob, encryptToBackupBlob, publicJwkFromPrivate } from './primitives.ts';

export interface StoredIdentity {
  publicJwk: string | null;
  privWrapped: string | null;
}

/** Older backends keep the backup in a column of this table that ours lacks. */
const OLDER_PLACE: string = 'profiles';

const MISSING_TABLE = /chat_identity_backups|schema cache|does not exist/i;

/**
 * What the backend holds of a person's identity. A failed read fails the load: taken for "nothing there" it would
 * replace the published key and its backup by new ones.
 */
export async function loadIdentityBackup(userId: string): Promise<StoredIdentity> {
  const [profile, backup] = await Promise.all([
    supabase.from('profiles').select('chat_pubkey').eq('id', userId).maybeSingle(),
    supabase.from('chat_identity_backups').select('priv_wrapped').eq('user_id', userId).maybeSingle(),
  ]);
  if (profile.error) throw profile.error;
  if (!profile.data) throw new Error('profile not readable');
  const publicJwk: string | null = profile.data.chat_pubkey || null;
  if (!backup.error) return { publicJwk, privWrapped: backup.data?.priv_wrapped || null };
  if (!MISSING_TABLE.test(backup.error.message)) throw backup.error;

  const older = await supabase.from(OLDER_PLACE).select('chat_priv_wrapped').eq('id', userId).maybeSingle();
  if (older.error) throw older.error;
  return { publicJwk, privWrapped: older.data?.chat_priv_wrapped || null };
}

/** Best effort: the next load writes the backup again. */
export async function saveIdentityBackup(
  userId: string,
  privateJwk: string,
  backupKey: CryptoKey | null,
): Promise<void> {
  if (!backupKey) return;
  try {
    const priv_wrapped = await encryptToBackupBlob(privateJwk, backupKey);
    const row = { user_id: userId, priv_wrapped, updated_at: currentTime().toISOString() };
    const { error } = await supabase.from('chat_identity_backups').upsert(row, { onConflict: 'user_id' });
    if (error && MISSING_TABLE.test(error.message)) {
      await supabase.from(OLDER_PLACE).update({ chat_priv_wrapped: priv_wrapped }).eq('id', userId);
    }
  } catch {
    // No network, or a key that can't encrypt.
  }
}

export function samePublicKey(a: string, b: string): boolean {
  try {
    const [first, second] = [JSON.parse(a), JSON.parse(b)] as JsonWebKey[];
    return first.n === second.n && first.e === second.e && (first.kty ?? 'RSA') === (second.kty ?? 'RSA');
  } catch {
    return a === b;
  }
}

/** The backed-up private key, unless it belongs to another public key than the expected one. */
export async function restorePrivateKeyFromBackup(
  blob: string | null,
  backupKey: CryptoKey | null,
  expectedPublicJwk: string | null,
): Promise<string | null> {
  if (!blob || !backupKey) return null;
  try {
    const privateJwk = await decryptBackupBlob(blob, backupKey);
    const fits = !expectedPublicJwk || samePublicKey(publicJwkFromPrivate(privateJwk), expectedPublicJwk);
    return fits ? privateJwk : null;
  } catch {
    return null;
  }
}
