/*
 * Ties the sound mode, ringtone, wake lock, notification and back button to the state of the call.
 * `useCallDevice` first derives a few values from that state and the page's visibility, and its
 * effects depend on those values alone. The sound mode, ringtone and wake lock are undone by their
 * effects' cleanups when a value changes or the component goes.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { onWindowEvent } from '../../core/events/windowEvents.ts';
import { onVisibilityChange } from '../../core/live/onVisibilityChange.ts';
import { bringToFront } from '../../core/native/callWake.ts';
import { isAndroidShell, isNativeShell } from '../../core/native/platform.ts';
import type { CallState } from '../../core/navigation/callContext.ts';
import { useHardwareBack } from '../../ui/dialogs/hardwareBack.ts';
import { setCallSoundMode } from '../../ui/sound/playSound.ts';
import { SOUND_PREFERENCES_EVENT } from '../../ui/sound/soundPreferences.ts';
import { showCallNotification } from '../media/callNotification.ts';
import { startRingtone, stopRingtone } from '../media/ringtone.ts';
import { acquireScreenWakeLock, releaseScreenWakeLock } from '../media/wakeLock.ts';
import { reportIncoming } from '../signals/phoneCallScreen.ts';
import type { CallView } from './call.ts';

export function usePageHidden(): boolean {
  return useSyncExternalStore(onVisibilityChange, () => document.hidden);
}

/** While the caller is being looked up, and while the phone's own call screen shows the call. */
export function isIncomingUiSuppressed({ phase, info }: CallView, isHidden: boolean): boolean {
  // `ring` begins a call with an empty `peerId` and fills it in after at most about three seconds,
  // which ends the first case.
  return phase === 'in' && (!info?.peerId || (isHidden && isNativeShell()));
}

/** What a call does to the device. All of it follows from the state, so no way of ending a call can leave it on. */
export function useCallDevice(call: CallState, isHidden: boolean): void {
  const { phase, info, suppressIncomingUi } = call;
  const isOn = phase !== 'idle';
  // The phase itself is the value, so going from one ringing phase to the other restarts the
  // effect with the other sound. Null means silence.
  const ringtone = (phase === 'in' || phase === 'out') && !suppressIncomingUi && !isHidden ? phase : null;
  const unseenCall = phase === 'in' && isHidden && info?.peerId ? info : null;

  useEffect(() => {
    setCallSoundMode(isOn);
    return () => setCallSoundMode(false);
  }, [isOn]);

  useEffect(() => {
    if (!ringtone) return;
    startRingtone(ringtone);
    // A change of the sound settings during the ringing starts the ringtone again.
    const stopFollowing = onWindowEvent(SOUND_PREFERENCES_EVENT, () => startRingtone(ringtone));
    return () => {
      stopFollowing();
      stopRingtone();
    };
  }, [ringtone]);

  useEffect(() => {
    // Browsers let go of a wake lock when the page is hidden, so it is taken anew once the page
    // shows again.
    if (!isOn || isHidden) return;
    acquireScreenWakeLock();
    return releaseScreenWakeLock;
  }, [isOn, isHidden]);

  useEffect(() => {
    if (!unseenCall) return;
    showCallNotification(unseenCall);
    void reportIncoming(unseenCall);
    if (isAndroidShell()) void bringToFront();
  }, [unseenCall]);

  // Back refuses a call that is still coming in, and hangs up in the later phases.
  useHardwareBack(isOn, phase === 'in' ? call.reject : call.hangup, true);
}
