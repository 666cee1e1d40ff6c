/*
 * Captures the user's own microphone and camera for a call, hands them to the peer, and later
 * mutes them by switching tracks on and off. The toggles change the tracks and the view together.
 */
import { captureCallMedia, stopMediaStream } from '../media/captureMedia.ts';
import { fetchIceServers } from '../media/iceServers.ts';
import { type Call, isOver, show } from './call.ts';

/** Takes microphone and camera and gives them to the call's peer. The user may have muted or hung up meanwhile. */
export async function attachLocalMedia(call: Call): Promise<void> {
  // Asked for before the capture is awaited, so the two waits overlap.
  const iceServers = fetchIceServers();
  const stream = await captureCallMedia(call.record.kind);
  if (isOver(call)) return stopMediaStream(stream);
  // Mute pressed before there was a stream changed only the view, so it is applied to the new
  // tracks here.
  enable(stream.getAudioTracks(), !call.view.muted);
  show(call, { localStream: stream, camOff: stream.getVideoTracks().length === 0 });
  const servers = await iceServers;
  if (!isOver(call)) call.peer.attach(stream, servers);
}

export function toggleMute(call: Call): void {
  const muted = !call.view.muted;
  enable(call.view.localStream?.getAudioTracks() ?? [], !muted);
  show(call, { muted });
}

export function toggleCam(call: Call): void {
  const tracks = call.view.localStream?.getVideoTracks() ?? [];
  if (tracks.length === 0) return;
  const camOff = !call.view.camOff;
  enable(tracks, !camOff);
  show(call, { camOff });
}

function enable(tracks: MediaStreamTrack[], isOn: boolean): void {
  for (const track of tracks) track.enabled = isOn;
}
