/*
 * Carries out three kinds of action: opening a section of the app, changing the user's own profile
 * and inviting a colleague by code. Each executor checks its payload first and throws a sentence
 * for the user when something is missing, so nothing is opened, saved or sent on bad input. The id
 * returned is the view, the user or the code that was acted on.
 */
import { supabase } from '../../../core/backend/client.ts';
import { setLanguage } from '../../../core/i18n/language.ts';
import { type NavigationRequest, navigate } from '../../../core/navigation/views.ts';
import { readCode } from '../../../core/people/codes.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { inviteTeamMember } from '../../../core/workspace/membership.ts';
import type { Executor } from './actionRun.ts';

/**
 * Most views map to themselves. «work» opens the tasks, and «finance» opens the tasks on the
 * «kassa» tab. A word outside this map is refused in openAppView.
 */
const VIEWS = new Map<string, NavigationRequest>([
  ...(
    ['chat', 'direct_chat', 'team_chat', 'tasks', 'resources', 'documents', 'analytics', 'profile', 'learning'] as const
  ).map((view) => [view, view] as const),
  ['work', 'tasks'],
  ['finance', { view: 'tasks', tab: 'kassa' }],
]);

export const openAppView: Executor = async ({ payload }) => {
  const view = trimText(payload.view);
  const request = VIEWS.get(view);
  if (!request) throw new Error('Укажите раздел: чаты, дела, ресурсы, бюджет, документы или профиль.');
  navigate(request);
  return { id: view };
};

const NAME_MAX_LENGTH = 80;

export const updateProfile: Executor = async ({ session, payload, userId }) => {
  // A key absent from the payload stays out of the update, so that column keeps its value. A key
  // that is present but blank fails in readName instead of erasing the name.
  const names = {
    ...('full_name' in payload && { full_name: readName(payload.full_name) }),
    ...('nickname' in payload && { nickname: readName(payload.nickname) }),
    ...('use_nickname' in payload && { use_nickname: payload.use_nickname === true }),
  };
  const language = payload.language || undefined;
  if (language !== undefined && language !== 'ru' && language !== 'en') throw new Error('Доступны русский и English.');
  const changesNames = Object.keys(names).length > 0;
  if (!changesNames && !language) throw new Error('Уточните, что изменить в профиле.');

  if (changesNames) {
    const { data } = await supabase.from('profiles').update(names).eq('id', userId).select('id');
    // The update selects the ids it changed, so a failed request (null) and an update that matched
    // no row (empty list) both end here.
    if (!data?.length) throw new Error('Профиль не обновился. Попробуйте ещё раз.');
    await session.reloadProfile();
  }
  // The language changes last: if the names could not be saved, it stays as it was.
  if (language) setLanguage(language);
  return { id: userId, ...names, ...(language && { language }) };
};

function readName(value: unknown): string {
  const name = trimText(value);
  if (!name || name.length > NAME_MAX_LENGTH) throw new Error('Имя должно содержать от 1 до 80 символов.');
  return name;
}

export const inviteColleague: Executor = async ({ payload, workspaceId, isTeam }) => {
  const code = readCode(trimText(payload.invite_code));
  if (!code) throw new Error('Пришли код приглашения из профиля коллеги.');
  await inviteTeamMember(code, isTeam ? workspaceId : null);
  return { id: code };
};
