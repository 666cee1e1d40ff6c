import { supabase } from '../../core/backend/client.ts';

interface Introduction {
  userId: string | undefined;
  workspaceId: string | null;
  name: string;
  /** Becomes the name of the space; empty leaves that as it is. */
  company: string;
}

/** The name stays stored when the space's cannot be. */
export async function saveOnboardingName({ userId, workspaceId, name, company }: Introduction): Promise<void> {
  if (!userId) throw new Error('Сессия истекла — войдите снова');
  const profile = await supabase
    .from('profiles')
    .update({ full_name: name })
    .eq('id', userId)
    .select('id')
    .maybeSingle();
  if (!profile.data) throw profile.error ?? new Error('Не удалось сохранить имя. Попробуйте ещё раз.');
  if (!company) return;

  if (!workspaceId) throw new Error('Не удалось определить пространство карточки.');
  const space = await supabase
    .from('workspaces')
    .update({ name: company })
    .match({ id: workspaceId, owner_id: userId })
    .select('id')
    .maybeSingle();
  if (!space.data) throw space.error ?? new Error('Не удалось сохранить название пространства.');
}
