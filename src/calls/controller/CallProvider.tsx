import { type ReactNode, useEffect, useMemo, useState } from 'react';
import type { Profile } from '../../core/auth/authContext.ts';
import { CallContext, type CallState } from '../../core/navigation/callContext.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { type Call, type CallLine, NO_CALL } from './call.ts';
import { listenForCalls } from './callIntake.ts';
import { dropCall, hangup, reject } from './endCall.ts';
import { accept } from './incomingCall.ts';
import { toggleCam, toggleMute } from './localMedia.ts';
import { startCall } from './outgoingCall.ts';
import { isIncomingUiSuppressed, useCallDevice, usePageHidden } from './useCallDevice.ts';

/** The calls of one signed-in user. When he signs out, a call ends without a word and without a record. */
export function CallProvider({ profile, children }: { profile: Profile; children: ReactNode }) {
  const toast = useToast();
  const isHidden = usePageHidden();
  const [view, setView] = useState(NO_CALL);
  const [line] = useState<CallLine>(() => ({
    userId: profile.id,
    toast,
    current: null,
    loggedCallIds: new Set(),
    publish() {
      setView(this.current?.view ?? NO_CALL);
    },
  }));

  useEffect(() => {
    const stopListening = listenForCalls(line);
    return () => {
      stopListening();
      if (line.current) dropCall(line.current);
    };
  }, [line]);

  const state = useMemo((): CallState => {
    const onCurrent = (act: (call: Call) => unknown) => async () => {
      if (line.current) await act(line.current);
    };
    const caller = { name: personDisplayName(profile), avatar: profile.avatar_url ?? null };
    return {
      ...view,
      suppressIncomingUi: isIncomingUiSuppressed(view, isHidden),
      startCall: (callee) => startCall(line, callee, caller),
      accept: onCurrent(accept),
      reject: onCurrent(reject),
      hangup: onCurrent(hangup),
      toggleMute: onCurrent(toggleMute),
      toggleCam: onCurrent(toggleCam),
    };
  }, [line, view, isHidden, profile]);
  useCallDevice(state, isHidden);

  return <CallContext value={state}>{children}</CallContext>;
}
