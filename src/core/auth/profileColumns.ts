/**
 * Column lists for reading `profiles`, from the fullest to the barest, for `readProfileRow` to
 * fall back through.
 */
const COMPLETE =
  'id full_name company_id created_at updated_at onboarding_completed invite_code block_chat_invites block_team_invites block_chat_share avatar_url hide_online last_seen_at nickname use_nickname frequency_open';

/**
 * The comma and space matter: the `replace` below looks for exactly `, frequency_open`.
 */
export const PROFILE_COLUMNS = COMPLETE.split(' ').join(', ');

/** For backends that lack the newest columns. */
export const PROFILE_COLUMNS_WITHOUT_FREQUENCY = PROFILE_COLUMNS.replace(', frequency_open', '');
/**
 * Rows read with this list leave the nickname and privacy fields undefined.
 */
export const PROFILE_COLUMNS_MINIMAL =
  'id, full_name, company_id, created_at, updated_at, onboarding_completed, invite_code, avatar_url';
