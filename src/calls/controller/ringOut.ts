import { withFallbackTimeout } from '../../core/backend/withTimeout.ts';
import { tx } from '../../core/i18n/translate.ts';
import { loadCall } from '../signals/callRows.ts';
import { after, type Call, isOver, isRingingOut } from './call.ts';
import { leaveCall } from './endCall.ts';
import { followCall } from './followCall.ts';

const ASK_MS = 3000;
/** An answered call whose connection does not begin: the other page may be gone. */
const CONNECT_MS = 30_000;

/** It has rung long enough, unless somebody has answered at the last moment. */
export async function ringOut(call: Call): Promise<void> {
  if (!isUnanswered(call)) return;
  const row = await withFallbackTimeout(loadCall(call.record.callId), ASK_MS, undefined);
  if (row) followCall(call, row);
  if (isOver(call) || !isUnanswered(call)) return;
  if (row?.answered_at) return after(call, CONNECT_MS, () => isUnanswered(call) && leaveCall(call, 'failed'));
  if (call.view.info.outgoing) call.line.toast.info(tx('Не ответили'));
  leaveCall(call, 'missed');
}

const isUnanswered = ({ view: { phase } }: Call) => phase === 'in' || isRingingOut(phase);
