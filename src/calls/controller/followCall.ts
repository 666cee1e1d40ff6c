import { tx } from '../../core/i18n/translate.ts';
import { CALL_OUTCOMES, type CallOutcome } from '../../messaging/data/callEvents.ts';
import type { CallRow } from '../signals/callRows.ts';
import { type Call, isOver, isRingingOut } from './call.ts';
import { outcomeOfTheirHangup } from './callOutcome.ts';
import { dropCall, endCall } from './endCall.ts';

/** Does here what the backend says of the call. It may say the same many times. */
export function followCall(call: Call, row: CallRow): void {
  if (isOver(call)) return;
  if (isHeldElsewhere(call, row)) {
    dropCall(call);
  } else if (row.ended_at) {
    const outcome = CALL_OUTCOMES.find((known) => known === row.outcome) ?? outcomeOfTheirHangup(call.view);
    tellOfEnd(call, outcome);
    endCall(call, outcome);
  }
}

/** Another device of the callee has answered. */
const isHeldElsewhere = ({ view, deviceId }: Call, { answered_at, callee_device }: CallRow) =>
  !view.info.outgoing && answered_at !== null && callee_device !== deviceId;

export function tellOfEnd({ line: { toast }, view: { phase } }: Call, outcome: CallOutcome): void {
  const isRefusal = outcome === 'declined' || outcome === 'busy';
  if (isRingingOut(phase) && outcome === 'busy') toast.warning(tx('Занято'));
  else if (isRingingOut(phase) && outcome === 'declined') toast.info(tx('Отклонили'));
  else if (isRingingOut(phase) && outcome === 'missed') toast.info(tx('Не ответили'));
  // The user has refused it on another device.
  else if (phase !== 'in' || !isRefusal) toast.info(tx('Звонок завершён'));
}
