/*
 * Draws the record of a call, with an icon and a colour chosen by its outcome and by who called.
 */
import Phone from 'lucide-react/icons/phone';
import PhoneIncoming from 'lucide-react/icons/phone-incoming';
import PhoneMissed from 'lucide-react/icons/phone-missed';
import PhoneOutgoing from 'lucide-react/icons/phone-outgoing';
import Video from 'lucide-react/icons/video';
import { type CallEvent, callEventLine } from '../../data/callEvents.ts';

/** The record of a call stands in the middle of the feed, on neither side. */
export function CallPill({ call, userId }: { call: CallEvent; userId: string }) {
  // A video call keeps the camera icon whatever the outcome, so there the colour alone carries the
  // result of `lookOf`.
  const { Icon, colour } = lookOf(call, call.callerId === userId);
  return (
    <p
      className={`mx-auto flex w-fit items-center gap-2 rounded-chip border border-border bg-card px-3 py-1.5 font-medium text-small ${colour}`}
    >
      {call.kind === 'video' ? <Video size={16} aria-hidden /> : <Icon size={16} aria-hidden />}
      {callEventLine(call, userId)}
    </p>
  );
}

function lookOf({ outcome }: CallEvent, isCaller: boolean) {
  // A missed or failed call is red for both sides, a cancelled or busy one just for the person
  // called. The caller sees his own cancelled call in the muted look, as does any outcome not
  // named here.
  const isMissed = ['missed', 'failed'].includes(outcome) || (!isCaller && ['cancelled', 'busy'].includes(outcome));
  if (isMissed) return { Icon: PhoneMissed, colour: 'text-danger' };
  if (outcome === 'completed') return { Icon: isCaller ? PhoneOutgoing : PhoneIncoming, colour: 'text-success' };
  return { Icon: Phone, colour: 'text-muted' };
}
