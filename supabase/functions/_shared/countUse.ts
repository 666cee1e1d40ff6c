import { answerOf, type SignedInCaller, serviceBackend } from './backend.ts';

/** Requests of one account in an hour and in a day; `<USE>_LIMITS` sets others, such as `300/2000`. */
const LIMITS = { ASSISTANT: '300/2000', SPEECH: '300/2000', IMAGE: '40/150' };

/** Counts one more request to a service of models; false when the account has had its share. */
export function countUse({ user }: SignedInCaller, use: keyof typeof LIMITS): Promise<boolean> {
  const [p_hourly, p_daily] = (process.env[`${use}_LIMITS`] || LIMITS[use]).split('/').map(Number);
  return answerOf(
    serviceBackend().rpc('count_use', { p_user_id: user.id, p_what: use.toLowerCase(), p_hourly, p_daily }),
  );
}
