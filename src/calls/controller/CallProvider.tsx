/*
 * Joins the call controller to React. A mutable `line`, made once, holds the current call; the
 * controller changes it and calls `publish`, which copies the view into state and so renders the
 * screens. The buttons go the other way, through the context to functions that act on the line.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import type { Profile } from '../../core/auth/authContext.ts';
import { createRefreshRunner } from '../../core/live/refreshRunner.ts';
import { CallContext, type CallState } from '../../core/navigation/callContext.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { type Call, type CallLine, NO_CALL } from './call.ts';
import { followCalls, listenForCalls } from './callIntake.ts';
import { dropCall, hangup, reject } from './endCall.ts';
import { accept } from './incomingCall.ts';
import { toggleCam, toggleMute } from './localMedia.ts';
import { startCall } from './outgoingCall.ts';
import { isIncomingUiSuppressed, useCallDevice, usePageHidden } from './useCallDevice.ts';

/** The calls of one signed-in user. Signing out ends a call without a word and without a record. */
export function CallProvider({ profile, children }: { profile: Profile; children: ReactNode }) {
  const toast = useToast();
  const isHidden = usePageHidden();
  const [view, setView] = useState(NO_CALL);
  // The initializer runs once, so callbacks and timers share one line object across renders.
  const [line] = useState(() => {
    const line: CallLine = {
      userId: profile.id,
      toast,
      current: null,
      heard: new Set(),
      isClosed: false,
      follow: createRefreshRunner(
        () => followCalls(line),
        () => !line.isClosed,
      ),
      publish: () => setView(line.current?.view ?? NO_CALL),
    };
    return line;
  });

  useEffect(() => {
    // Needed when React runs the effect again on the same line, as Strict Mode does: the cleanup
    // has left it closed.
    line.isClosed = false;
    const stopListening = listenForCalls(line);
    return () => {
      // Set before the call is dropped, so that the guard given to `follow` already sees the line
      // closed.
      line.isClosed = true;
      stopListening();
      if (line.current) dropCall(line.current);
    };
  }, [line]);

  const state = useMemo((): CallState => {
    // Looks up the call when the button is pressed, not when the state was built; without a call
    // it does nothing.
    const onCurrent = (act: (call: Call) => unknown) => async () => {
      if (line.current) await act(line.current);
    };
    return {
      ...view,
      suppressIncomingUi: isIncomingUiSuppressed(view, isHidden),
      startCall: (callee) => startCall(line, callee),
      accept: onCurrent(accept),
      reject: onCurrent(reject),
      hangup: onCurrent(hangup),
      toggleMute: onCurrent(toggleMute),
      toggleCam: onCurrent(toggleCam),
    };
  }, [line, view, isHidden]);
  useCallDevice(state, isHidden);

  return <CallContext value={state}>{children}</CallContext>;
}
