/*
 * Decides before an action runs whether the user may take it in the current workspace, and words
 * the refusal. An action is split into steps, each is judged by itself, and the first refusal
 * stands for the whole. A step meets the account and workspace checks first, then the rules of
 * particular action types, and last what its tool spec demands in editing rights and sections.
 * Nothing is stored between calls.
 */
import { ERROR_CODE_MESSAGES, type ErrorCode, TEAM_ACCESS_DENIED_TEXT } from '../../../core/errors/errorCodes.ts';
import { normalizeText, trimText } from '../../../core/text/normalizeText.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import type { OperationResult } from './operationResult.ts';
import { QUERY_SECTIONS, VIEW_SECTIONS } from './querySections.ts';
import { stepsOf } from './steps.ts';
import { toolNameForAction, toolSpecForAction } from './toolName.ts';

export const NO_ACCESS_MESSAGE = ERROR_CODE_MESSAGES.permission_denied;

/** What the current user may do in the current workspace. */
export interface ActionGateContext {
  userId: string | null;
  workspaceId: string | null;
  /** A shared workspace, a team's or a family's. */
  isTeam: boolean;
  isOwner: boolean;
  canEdit: boolean;
  /** The sections a member may see; null means all of them. */
  visibleTabs: readonly string[] | null;
}

/**
 * No tab means that the thing belongs to no section and is open; an empty list hides every named
 * tab.
 */
export const isTabVisible = (visibleTabs: readonly string[] | null, tab: string | null): boolean =>
  !tab || !visibleTabs || visibleTabs.includes(tab);

function gateDenied(operation: string, code: ErrorCode, message: string): OperationResult {
  return { ok: false, operation, error_code: code, user_message: message };
}

/** Actions of another section that also read or change the stock. */
function needsStock({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>): boolean {
  if (type === 'UPDATE_TASK_RESOURCES') return true;
  // A status change needs the stock only when it is aimed at an asset: with «task» as entity_type
  // it does not ask for the resources section.
  return type === 'PROPOSE_STATUS_CHANGE' && /^assets?$/.test(normalizeText(payload?.entity_type));
}

/**
 * Refuses what the user may not do here; null lets the action pass. This only spares a failed write: what protects the
 * data are the backend's access rules.
 */
export const checkActionAllowed = (
  action: Pick<ProposedAction, 'type' | 'payload'>,
  context: ActionGateContext,
): OperationResult | null =>
  stepsOf(action)
    .map((step) => checkStepAllowed(step, context))
    .find(Boolean) ?? null;

function checkStepAllowed(
  action: Pick<ProposedAction, 'type' | 'payload'>,
  context: ActionGateContext,
): OperationResult | null {
  const payload = action.payload ?? {};
  const operation = toolNameForAction(action.type, payload) ?? action.type;
  const noAccess = () => gateDenied(operation, 'permission_denied', NO_ACCESS_MESSAGE);
  const noTeamAccess = () => gateDenied(operation, 'permission_denied', TEAM_ACCESS_DENIED_TEXT);
  const isMember = context.isTeam && !context.isOwner;
  // Sections limit only members who do not own the team. An owner, or anybody in a workspace that
  // is not shared, passes whatever visibleTabs holds.
  const sees = (tab: string | null) => !isMember || isTabVisible(context.visibleTabs, tab);

  if (!context.userId) return noAccess();
  if (!context.workspaceId) return gateDenied(operation, 'not_found', ERROR_CODE_MESSAGES.not_found);
  if (action.type === 'UPDATE_TEAM_ACCESS' && !context.isOwner) {
    return gateDenied(operation, 'permission_denied', 'Права участников меняет только владелец команды.');
  }
  if (action.type === 'QUERY_WORKSPACE') {
    const entity = trimText(payload.entity);
    // Only own keys count, so an inherited name such as «constructor» is no section.
    if (!Object.hasOwn(QUERY_SECTIONS, entity)) {
      return gateDenied(operation, 'not_found', 'Уточните раздел для поиска.');
    }
    if (!sees(QUERY_SECTIONS[entity])) return noTeamAccess();
  }
  // A view without a section becomes null and passes here, so a member who sees no section still
  // opens his profile.
  if (action.type === 'OPEN_APP_VIEW' && !sees(VIEW_SECTIONS[trimText(payload.view)] ?? null)) return noTeamAccess();
  if (needsStock({ type: action.type, payload }) && !sees('resources')) return noTeamAccess();

  const spec = toolSpecForAction(action.type, payload);
  const isPicture = action.type === 'GENERATE_IMAGE';
  const namedWorkspace = trimText(payload.workspace_id);
  // Pictures pass without a tool spec; any other action without one is unknown. A payload that
  // names no workspace means the current one.
  if ((!spec && !isPicture) || (namedWorkspace && namedWorkspace !== context.workspaceId)) return noAccess();

  const needsEdit = isPicture || spec?.canEdit;
  if (isMember && needsEdit && !context.canEdit) return noTeamAccess();
  return sees(spec?.tab ?? null) ? null : noTeamAccess();
}
